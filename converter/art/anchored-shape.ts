import { emuFromTwips } from '../drawing/units.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { behindFlag, option } from './option-numbers.ts'
import type { ArtBox, Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'
import { uprightBox } from './shape-place.ts'
import { type AnchorSide, type TextSide, type TextWrap, textDrawing } from './text-drawing.ts'
import { type TextShapeSource, textShape } from './text-shape.ts'
import { isWatermark, watermark } from './watermark-element.ts'

/** Where a text keeps a shape, as all old files for texts say it. */
export interface StoredAnchor {
  /** 1/20 pt: the place that the shape takes up */
  readonly box: ArtBox
  /** What the place is measured from, by number. The shape itself may know better. */
  readonly originH: number
  readonly originV: number
  /** how the text keeps out of the way, by number */
  readonly wrap: number
  /** the side at which the text stands, by number: 0 for both */
  readonly textSide: number
  readonly isBehindText: boolean
  /** Shapes with higher ones are drawn over it. */
  readonly order: number
  /** It stands where its character does, like a letter, wherever its place is. */
  readonly isInLine?: boolean
}

/** What a place is measured from; sideways, the text is the column that it stands in. */
export const anchorOrigin = { margin: 0, page: 1, text: 2 } as const

/** By number. 0 and 2 both have the text flow around the shape's place. */
const wraps: readonly TextWrap[] = ['Square', 'TopAndBottom', 'Square', 'None', 'Tight', 'Through']
/** The wrap of a shape that the text pays no heed to */
export const unwrapped = wraps.indexOf('None')

const textSides: readonly (TextSide | undefined)[] = [undefined, 'left', 'right', 'largest']
const horizontalOrigins = ['margin', 'page', 'column', 'character']
const verticalOrigins = ['margin', 'page', 'paragraph', 'line']
const horizontalAligns = [undefined, 'left', 'center', 'right', 'inside', 'outside']
const verticalAligns = [undefined, 'top', 'center', 'bottom', 'inside', 'outside']
/** EMU from the text at both sides: an eighth of an inch */
const usualDistance = 114_300

/** The shape as a drawing at its place of the page. Undefined for one that nobody sees. */
export function anchoredShape(
  shape: Shape,
  anchor: StoredAnchor,
  source: TextShapeSource,
): XmlElement | undefined {
  const { options } = shape
  const seen = emuBox(anchor.box)
  const upright = uprightBox(seen, shape)
  if (isWatermark(options)) return watermark(shape, upright, source)
  const figure = textShape(shape, { ...upright, left: 0, top: 0 }, source)
  if (!figure) return undefined
  const { horizontal, vertical } = sidesOf(options, anchor, seen)
  if (anchor.isInLine || isInLine(horizontal, vertical)) return textDrawing(figure, upright)
  const wrap = wraps[anchor.wrap] ?? 'None'
  const isBehind = options.flag(option.shapeFlags, behindFlag) ?? anchor.isBehindText
  return textDrawing(figure, upright, {
    horizontal,
    vertical,
    wrap,
    textSide: textSides[anchor.textSide],
    // Files also say it of shapes that text flows around, which can't be behind it.
    isBehindText: wrap === 'None' && isBehind,
    order: anchor.order,
    distance: {
      top: options.number(option.wrapTop) ?? 0,
      right: options.number(option.wrapRight) ?? usualDistance,
      bottom: options.number(option.wrapBottom) ?? 0,
      left: options.number(option.wrapLeft) ?? usualDistance,
    },
  })
}

/** What the shape itself says of its place wins over the anchor. */
function sidesOf(
  options: ShapeOptions,
  { originH, originV }: StoredAnchor,
  { left, top }: ArtBox,
): Record<'horizontal' | 'vertical', AnchorSide> {
  return {
    horizontal: {
      from: horizontalOrigins[options.number(option.originH) ?? originH] ?? 'page',
      align: horizontalAligns[options.number(option.alignH) ?? 0],
      offset: left,
    },
    vertical: {
      from: verticalOrigins[options.number(option.originV) ?? originV] ?? 'page',
      align: verticalAligns[options.number(option.alignV) ?? 0],
      offset: top,
    },
  }
}

/** Such a shape stands where its character does, like a letter. */
const isInLine = (horizontal: AnchorSide, vertical: AnchorSide) =>
  horizontal.from === 'character' &&
  vertical.from === 'line' &&
  [horizontal, vertical].every(({ align, offset }) => !align && offset === 0)

const emuBox = ({ left, top, width, height }: ArtBox): ArtBox => ({
  left: emuFromTwips(left),
  top: emuFromTwips(top),
  width: emuFromTwips(width),
  height: emuFromTwips(height),
})
