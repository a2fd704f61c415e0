import { type DrawingStyle, stripVerticalAlign } from '#common/text/lines/drawing-style.ts'
import type { InlineItem, ObjectItem } from '#common/text/lines/inline-items.ts'
import { hasSeparateLetters, type LetterFit } from '#common/text/measuring/letter-fit.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { KindName, OfKind } from '#office/model/schema/kinds.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { textOrderOf } from '#office/schema/marks/text-direction.ts'
import { probeMinimumFontSize } from './minimum-font-size.ts'
import { getCssLineHeight } from './paragraph-line-height.ts'

/** An item that is to look like its marks. */
export type MarkedItem = Omit<InlineItem, 'style'> & { readonly style: MarkSet }

export interface InlineItemManagerOptions {
  /** what a node is to the line breaker, without the style of its marks */
  readonly createRawInlineItem: (node: Node) => InlineItem
}

/** The CSS properties that change how much room a text takes. */
const styleNames: readonly (readonly [property: string, field: keyof DrawingStyle])[] = [
  ['font-style', 'fontStyle'],
  ['font-weight', 'fontWeight'],
  ['font-size', 'fontSize'],
  ['font-family', 'fontFamily'],
  ['letter-spacing', 'letterSpacing'],
  ['vertical-align', 'verticalAlign'],
]

function letterFitOf(css: Readonly<Record<string, unknown>>): LetterFit | undefined {
  if (css['font-kerning'] === 'none') return 'apart'
  return css['font-variant-ligatures'] === 'none' ? 'kerned' : undefined
}

/** Describes what stands in a paragraph to the line breaker. */
export class InlineItemManager {
  readonly defaultBlockDrawingStyle: DrawingStyle
  readonly #createRawInlineItem: InlineItemManagerOptions['createRawInlineItem']
  /** Most texts of a document share a few sets of marks. */
  readonly #styles = new WeakMap<MarkSet, DrawingStyle>()

  constructor(schema: Schema, { createRawInlineItem }: InlineItemManagerOptions) {
    this.#createRawInlineItem = createRawInlineItem
    this.defaultBlockDrawingStyle = probeMinimumFontSize(
      this.mapInlineDrawingStyle(schema.getDefaultContentStyles()),
    )
  }

  mapInlineDrawingStyle(css: Readonly<Record<string, unknown>>): DrawingStyle {
    const style: Record<string, unknown> = {}
    for (const [property, field] of styleNames) if (css[property]) style[field] = css[property]
    const letterFit = letterFitOf(css)
    if (letterFit) style.letterFit = letterFit
    return style
  }

  createInlineDrawingStyle(marks: MarkSet): DrawingStyle {
    const known = this.#styles.get(marks)
    if (known) return known
    const own = this.mapInlineDrawingStyle(setToStyle(marks))
    const mapWithout = (...ignoreMarks: KindName[]) =>
      this.mapInlineDrawingStyle(setToStyle(marks, { ignoreMarks }))
    const style = {
      ...own,
      ...(isShifted(own) && { verticalAlignReferenceStyle: mapWithout('Script') }),
      // The line is at least as high as the paragraph's own font would make it in the size of this text.
      ...(own.fontSize &&
        own.fontFamily && { additionalLineStyles: mapWithout('FontFamily', 'Script') }),
    }
    this.#styles.set(marks, style)
    return style
  }

  createParagraphDrawingStyle(paragraph: Node): DrawingStyle {
    const lineHeight = getCssLineHeight(paragraph)
    return stripVerticalAlign({ ...this.defaultBlockDrawingStyle, lineHeight })
  }

  createListDrawingStyle(paragraph: Node): DrawingStyle {
    const base = this.createParagraphDrawingStyle(paragraph)
    const own = this.mapInlineDrawingStyle(setToStyle(paragraph.listMarks))
    return { ...base, ...own, ...(isShifted(own) && { verticalAlignReferenceStyle: base }) }
  }

  createInlineItemByNode(node: Node): InlineItem {
    const item = this.#createRawInlineItem(node)
    const isJoined = item.type === 'text' && !hasSeparateLetters(item.text)
    const style = {
      ...this.createInlineDrawingStyle(node.marks),
      // Arabic letters, for one, are drawn as "joined" whatever the marks ask for, which is what no `letterFit` means.
      ...(isJoined && { letterFit: undefined }),
      ...item.style,
    }
    return { ...item, style: probeMinimumFontSize(style) }
  }

  createInlineItemByItem(item: InlineItem | MarkedItem): InlineItem {
    const style = isMarkSet(item.style) ? this.createInlineDrawingStyle(item.style) : item.style
    return { ...item, style: style && probeMinimumFontSize(style) } as InlineItem
  }

  createInlineItem(source: Node | InlineItem | MarkedItem): InlineItem {
    return isNode(source)
      ? this.createInlineItemByNode(source)
      : this.createInlineItemByItem(source)
  }
}

const isNode = (source: Node | InlineItem | MarkedItem): source is Node =>
  typeof source.type !== 'string'

function isShifted({ verticalAlign }: DrawingStyle): boolean {
  return verticalAlign === 'super' || verticalAlign === 'sub'
}

function isMarkSet(style: DrawingStyle | MarkSet | undefined): style is MarkSet {
  return Array.isArray(style)
}

/** The item of a node whose size is known before it is drawn. */
export function sizedItem(node: OfKind<Node, 'InlineObject'>): ObjectItem {
  const { type } = node
  return {
    type: 'object',
    size: type.getObjectSize(node),
    border: type.getObjectBorder(node),
    order: textOrderOf(node.marks),
  }
}
