import { cssFamilies } from '#common/fonts/css-families.ts'
import { splitByFont } from '#common/fonts/font-slots.ts'
import { isRecord } from '#common/is-record.ts'
import { objectBorder, scriptSize, usualFont } from '#common/text/engine-measures.ts'
import type { DrawingStyle } from '#common/text/lines/drawing-style.ts'
import type { InlineItem, InlineObjectSize } from '#common/text/lines/inline-items.ts'
import { hasSeparateLetters, type LetterFit } from '#common/text/measuring/letter-fit.ts'
import { liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { bulletFont, drawsBullets } from '#office/schema/lists/formats/list-formats.ts'
import type { MarkJson, NodeJson } from '../document-json.ts'
import { engineLook, type UsualLook } from './usual-look.ts'
// Gives the widths of letters, by which texts are measured whose font is missing.
import '#common/fonts/all-letters.ts'

/** What stands in a paragraph, for the line breaker, with the place that each piece has in the paragraph's content. */
export interface PlacedItem {
  readonly item: InlineItem
  readonly node: number
  /** UTF-16 units before it in that node's text */
  readonly offset: number
  readonly isUnderlined?: boolean
}

export type Marks = readonly MarkJson[]
type FontMark = Partial<Record<'value' | 'eastAsia' | 'complexScript' | 'hint' | 'fit', unknown>>

interface MarkedStyle {
  readonly style: DrawingStyle
  readonly fonts: Readonly<Record<'latin' | 'eastAsia' | 'complexScript', string>>
  readonly hint: string
  readonly isUnderlined: boolean
}

const border = { left: objectBorder, top: objectBorder, right: objectBorder, bottom: objectBorder }

const noMarks: Marks = []
const engineFamily = usualFont.family

/** The texts of a document share a few sets of marks. */
const knownStyles = new WeakMap<UsualLook['font'], WeakMap<Marks, MarkedStyle>>()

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

const inFont = ({ style, fonts }: MarkedStyle, font: string): DrawingStyle =>
  font === fonts.latin ? style : withFamily(style, font)

function withFamily(style: DrawingStyle, font: string): DrawingStyle {
  const fontFamily = cssFamilies(font)
  const reference = style.verticalAlignReferenceStyle
  return {
    ...style,
    fontFamily,
    ...(reference && { verticalAlignReferenceStyle: { ...reference, fontFamily } }),
  }
}

function styleOf(marks: Marks, { font }: UsualLook): MarkedStyle {
  let known = knownStyles.get(font)
  if (!known) {
    known = new WeakMap()
    knownStyles.set(font, known)
  }
  let style = known.get(marks)
  if (!style) {
    style = readStyle(marks, font)
    known.set(marks, style)
  }
  return style
}

function readStyle(marks: Marks, { family, size }: UsualLook['font']): MarkedStyle {
  const find = (name: MarkJson['_']) => marks.find(({ _ }) => _ === name)
  const isOn = (name: MarkJson['_']) => {
    const mark = find(name)
    return mark !== undefined && mark.value !== false
  }
  const usualFamily: FontMark = typeof family === 'string' ? { value: family } : family
  const ownFamily: FontMark | undefined = find('font_family')
  const { value, eastAsia, complexScript, hint, fit } = { ...usualFamily, ...ownFamily }
  const sized = find('font_size')
  const points = Number(sized ? (sized.exact ?? sized.value) : size)
  const spacing = find('letter_spacing')
  const around: DrawingStyle = {
    fontStyle: isOn('em') ? 'italic' : 'normal',
    fontWeight: isOn('strong') ? 'bold' : 'normal',
    fontSize: `${points}pt`,
    ...(spacing && { letterSpacing: `${spacing.value}pt` }),
    ...(fit !== undefined && { letterFit: fit as LetterFit }),
  }
  const fonts = {
    latin: String(value ?? engineFamily),
    eastAsia: String(eastAsia ?? engineFamily),
    complexScript: String(complexScript ?? engineFamily),
  }
  const fontFamily = cssFamilies(fonts.latin)
  const verticalAlign = isOn('superscript') ? 'super' : isOn('subscript') ? 'sub' : undefined
  const style = {
    ...around,
    fontFamily,
    // The engine's own font makes the line higher, too, in the size of the piece.
    additionalLineStyles: around,
    ...(verticalAlign && {
      verticalAlign,
      fontSize: `${points * scriptSize}pt`,
      verticalAlignReferenceStyle: { ...around, fontFamily },
    }),
  }
  const isUnderlined = find('underline') !== undefined
  return { style, fonts, hint: String(hint ?? 'default'), isUnderlined }
}

/** A marker's text has only what its list says of it. Bullets are drawn in a font of their own. */
export function markerStyle(marks: Marks, lineHeight: number, isBullet: boolean): DrawingStyle {
  const { style, fonts } = readStyle(marks, engineLook.font)
  const { additionalLineStyles: _, ...look } = style
  const own = { ...look, lineHeight }
  if (!isBullet || drawsBullets(fonts.latin)) return own
  return {
    ...own,
    fontFamily: cssFamilies(bulletFont),
    fontWeight: 'normal',
    additionalLineStyles: own,
  }
}
