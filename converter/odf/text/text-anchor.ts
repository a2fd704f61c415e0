import type { AnchorSide, TextAnchor } from '../../art/text-drawing.ts'
import { emuFromTwips } from '../../drawing/units.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { boxOnItsSide, isOnItsSide, type Place } from '../drawing/place.ts'
import type { WrittenShape } from '../drawing/shape-source.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'
import { pageHeight, pageWidth } from './page-size.ts'
import { addSides, reachOfPaint, reachOfTurn, type Sides } from './seen-reach.ts'
import { readWrap } from './text-wrap.ts'

const horizontalOrigins: ReadonlyMap<string, string> = new Map([
  ['page', 'page'],
  ['page-content', 'margin'],
  ['page-start-margin', 'leftMargin'],
  ['page-end-margin', 'rightMargin'],
  ['char', 'character'],
])
const verticalOrigins: ReadonlyMap<string, string> = new Map([
  ['page', 'page'],
  ['page-content', 'margin'],
  ['page-content-top', 'topMargin'],
  ['page-content-bottom', 'bottomMargin'],
  ['char', 'line'],
  ['line', 'line'],
])
const origins = { horizontal: horizontalOrigins, vertical: verticalOrigins }
const inText: ReadonlySet<string> = new Set(['character', 'line'])
const horizontalAligns: ReadonlyMap<string, string> = new Map([
  ['left', 'left'],
  ['center', 'center'],
  ['right', 'right'],
  ['inside', 'inside'],
  ['outside', 'outside'],
])
const verticalAligns: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['middle', 'center'],
  ['bottom', 'bottom'],
])

/** What styles say of a drawing, and of the paragraph that it belongs to */
interface Looks {
  readonly drawing: Properties
  readonly paragraph: Properties
}

/** Where a drawing stands that isn't in a line: `shape` is what was made of it, or of a part of it. */
export function anchorOf(
  drawing: XmlElement,
  shape: WrittenShape,
  looks: Looks,
  styles: OdfStyles,
): TextAnchor {
  const { place } = shape
  const anchor = readAnchor(drawing, placeOfAnchor(shape), reachOfTurn(place), looks)
  const placed = keepOnPage(anchor, drawing, place, styles)
  // Frames have lines and shadows inside their box, unless they are turned.
  if (drawing.name === 'draw:frame' && place.turn === 0) return placed
  return { ...placed, distance: addSides(placed.distance, reachOfPaint(looks.drawing)) }
}

/** The place that anchors name: that before the drawing was turned, or for shapes that lie on their side the one after. */
function placeOfAnchor({ element, place }: WrittenShape): Place {
  if (!isOnItsSide(place) || element.name.endsWith(':pic')) return place
  const { x, y } = boxOnItsSide(place)
  return { ...place, x, y }
}

/** Frames never leave their page, whatever place they name. Shapes may. */
function keepOnPage(
  anchor: TextAnchor,
  { name }: XmlElement,
  { width, height }: Place,
  styles: OdfStyles,
): TextAnchor {
  if (name !== 'draw:frame') return anchor
  const keep = (side: AnchorSide, size: number, page: number) => {
    if (side.from !== 'page') return side
    const most = Math.max(0, emuFromTwips(page) - size)
    const { offset, inset = 0 } = side
    return { ...side, offset: Math.min(offset, most), inset: Math.min(inset, most) }
  }
  return {
    ...anchor,
    horizontal: keep(anchor.horizontal, width, pageWidth(styles)),
    vertical: keep(anchor.vertical, height, pageHeight(styles)),
  }
}

function readAnchor(
  { name, attributes }: XmlElement,
  place: Place,
  reach: Sides,
  { drawing: look, paragraph }: Looks,
): TextAnchor {
  const isLeftward = runsLeft(paragraph)
  const get = (property: string) => look.get(`style:${property}`) ?? ''
  const isOnPage = attributes['text:anchor-type'] === 'page'
  const originOf = (side: 'horizontal' | 'vertical', rel: string) => {
    const origin = origins[side].get(rel)
    const isInMargins = rel === 'paragraph-content' || (rel === '' && name === 'draw:frame')
    if (isOnPage && isInMargins) return 'margin'
    // What belongs to a page has no letters or lines to stand at.
    return isOnPage && (!origin || inText.has(origin)) ? 'page' : origin
  }
  const distance = addSides(readDistances(look), reach)
  const across = {
    from: originOf('horizontal', get('horizontal-rel')) ?? 'column',
    align: horizontalAligns.get(get('horizontal-pos')),
    offset: place.x,
  }
  const down = {
    from:
      originOf('vertical', look.get('loext:vertical-rel') ?? get('vertical-rel')) ?? 'paragraph',
    align: verticalAligns.get(get('vertical-pos')),
    offset: place.y,
  }
  const placed =
    isLeftward && !isOnPage && !across.align
      ? countFromRight(across, place.width)
      : keepDistance(across, distance.left, distance.right)
  const isIndented = !isOnPage && betweenIndents.has(get('horizontal-rel'))
  return {
    horizontal: isIndented ? keepIndents(placed, paragraph) : placed,
    vertical: keepDistance(down, distance.top, distance.bottom),
    ...readWrap(name, look, isLeftward),
    mayOverlap: look.get('loext:allow-overlap') !== 'false',
    // 0 is left to what fills the page, which lies below all drawings.
    order: 1 + (Number(attributes['draw:z-index']) || 0),
    distance,
  }
}

/** EMU that text keeps from a drawing */
function readDistances(look: Properties): Sides {
  const at = (side: string) => readEmu(sideOf(look, 'frame:margin', side)) ?? 0
  return { top: at('top'), right: at('right'), bottom: at('bottom'), left: at('left') }
}

/**
 * Aligned drawings keep their distance from the edge that they stand at. Modern files align the drawing alone, so its place
 * has to name the distance.
 */
function keepDistance(side: AnchorSide, before: number, after: number): AnchorSide {
  const { align } = side
  if (align === 'left' || align === 'top')
    return { from: side.from, align: undefined, offset: before }
  return align === 'right' || align === 'bottom' ? { ...side, inset: after } : side
}

/** Drawings that are placed by these count from the indents of their paragraph, not from the margins of the page. */
const betweenIndents: ReadonlySet<string> = new Set(['paragraph-content', 'char'])

function keepIndents(side: AnchorSide, paragraph: Properties): AnchorSide {
  const indent = (name: string) => readEmu(sideOf(paragraph, 'fo:margin', name)) ?? 0
  // The left indent is the one before the text, which begins at the right where it runs to the left.
  const [before, behind] = [indent('left'), indent('right')]
  const [left, right] = runsLeft(paragraph) ? [behind, before] : [before, behind]
  const { align, offset, inset = 0 } = side
  if (align === 'right') return { ...side, inset: inset + right }
  if (align === 'center') return { ...side, inset: right - left }
  return align ? side : { ...side, offset: offset + left }
}

/** In paragraphs that run to the left, places count from the right, and to the right edge of the drawing. */
function countFromRight({ from, offset }: AnchorSide, width: number): AnchorSide {
  // Beside a letter, it is still the left edge that has this distance.
  const inset = from === 'character' ? offset - width : offset
  return { from, align: 'right', offset, inset: Math.round(inset) }
}
