import { splitByFont } from '#common/fonts/font-slots.ts'
import { isRecord } from '#common/is-record.ts'
import { objectBorder } from '#common/text/engine-measures.ts'
import type { InlineItem, InlineObjectSize } from '#common/text/lines/inline-items.ts'
import { hasSeparateLetters } from '#common/text/measuring/letter-fit.ts'
import { liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { NodeJson } from '../document-json.ts'
import type { UsualLook } from './usual-look.ts'
// Gives the widths of letters, by which texts are measured whose font is missing.
import '#common/fonts/all-letters.ts'
import { inFont, type Marks, noMarks, styleOf } from './marked-style.ts'

/** What stands in a paragraph, for the line breaker, with the place that each piece has in the paragraph's content. */
export interface PlacedItem {
  readonly item: InlineItem
  readonly node: number
  /** UTF-16 units before it in that node's text */
  readonly offset: number
  readonly isUnderlined?: boolean
}

const border = { left: objectBorder, top: objectBorder, right: objectBorder, bottom: objectBorder }

export function itemsOf({ attrs, content = [] }: NodeJson, usual: UsualLook): PlacedItem[] {
  const items: PlacedItem[] = []
  for (const [node, child] of content.entries()) {
    const look = styleOf(child.marks ?? noMarks, usual)
    if (child.text) {
      let offset = 0
      const isSeparate = hasSeparateLetters(child.text)
      for (const { text, font } of splitByFont(child.text, look.fonts, { hint: look.hint })) {
        const drawn = inFont(look, font)
        // Letters that have to be joined, such as Arabic ones, are so whatever the text asks for.
        const style = isSeparate ? drawn : { ...drawn, letterFit: undefined }
        const item: InlineItem = { type: 'text', text, style }
        items.push({ item, node, offset, isUnderlined: look.isUnderlined })
        offset += text.length
      }
      continue
    }
    const item = itemOf(child)
    if (item) items.push({ item: { ...item, style: look.style }, node, offset: 0 })
  }
  if (endsInEmptyLine(content)) {
    const { style } = styleOf((attrs?.textMarks as Marks | undefined) ?? noMarks, usual)
    items.push({ item: { type: 'object', inlineText: '', style }, node: content.length, offset: 0 })
  }
  return items
}

/** Nothing for what takes no room among the text. */
function itemOf({ type, attrs = {} }: NodeJson): InlineItem | undefined {
  if (type === 'hard_break') return { type: 'break' }
  if (type === 'tab') return { type: 'tab' }
  // The number isn't known yet: one digit stands for it.
  if (type === 'page_num_text') return { type: 'object', inlineText: '0' }
  if (type === 'image' || type === 'chart') {
    return { type: 'object', size: sizeOf(attrs), border }
  }
  if (type !== 'shape' && type !== 'connector' && type !== 'picture') {
    return { type: 'object', size: sizeOf(attrs) }
  }
  const config = isRecord(attrs.config) ? attrs.config : {}
  if (liesOverText(config)) return undefined
  const { w, h } = DrawingGeometryInfo.createFromShape({
    ...config,
    schema: type,
  })!.getPaddingRect()
  const depth = Math.max(0, -(Number(config.paddingBottom) || 0))
  return { type: 'object', size: { width: w, height: h, depth } }
}

function sizeOf({ width, height, depth }: Readonly<Record<string, unknown>>): InlineObjectSize {
  const px = (length: unknown) => Number.parseFloat(String(length)) || 0
  return { width: px(width), height: px(height), depth: px(depth) }
}

/** The engine puts a break into such a line, which has the paragraph's own look. */
function endsInEmptyLine(content: readonly NodeJson[]): boolean {
  const last = content.at(-1)
  return !last || last.type === 'hard_break' || (!last.text && !itemOf(last))
}
