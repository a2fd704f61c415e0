/*
 * Writes shapes that are given by points, as straight lines or as free outlines. For each element
 * a StrokeWriter reads the style once; straight ones go through writeLine, the others become
 * segments for writeOutline. That method decides whether the outline has an inside, and may cut
 * off its ends and write them as separate lines that carry the arrow heads. Both ways meet in
 * #make, which joins names, place, geometry, line, effects and text. Segments are in the
 * coordinates of the view box and places in those of the page, so the cut ends have to be
 * converted.
 */
import { mapped } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { noFill } from '../../drawing/color/no-paint.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { noProperties, type Properties } from '../properties.ts'
import { readTransforms } from './drawing-transform.ts'
import { connectorOutline } from './geometry/connector-outline.ts'
import { cutTip } from './geometry/cut-tip.ts'
import { findViewBox } from './geometry/find-view-box.ts'
import { customGeometry, type ViewBox } from './geometry/outline-path.ts'
import { presetGeometry } from './geometry/preset-geometry.ts'
import { regularPolygon } from './geometry/regular-polygon.ts'
import { boundsOf, isClosed, pathElements, type Segment } from './geometry/segments.ts'
import { readPoints, readSvgPath } from './geometry/svg-path.ts'
import { makeTextFrame } from './graphic-frame.ts'
import { makeEffects } from './paint/effects.ts'
import { makeFill } from './paint/fill.ts'
import { keepDirection } from './paint/keep-direction.ts'
import { makeLine } from './paint/line.ts'
import { type Place, placeBetween, readPlace, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource, WrittenShape } from './shape-source.ts'
import { readShapeStyle, type ShapeStyle } from './shape-style.ts'

/**
 * Laid over the style of an outline in #make, so that the markers named there don't count.
 */
const noHeads: Properties = new Map([
  ['draw:marker-start', ''],
  ['draw:marker-end', ''],
])

/** Writes what is given by its points: lines, connectors, polygons and free outlines. */
export function writeStroke(element: XmlElement, source: ShapeSource): WrittenShape[] {
  const stroke = new StrokeWriter(element, source)
  switch (element.name) {
    case 'draw:line':
    case 'draw:measure':
      return [stroke.writeLine(...readEnds(element))]
    case 'draw:connector':
      return writeConnector(element, stroke)
    default: {
      const segments = readSegments(element)
      const box = findViewBox(segments, element.attributes['svg:viewBox'])
      return stroke.writeOutline(segments, box, readPlace(element))
    }
  }
}

/**
 * Reads both ends in EMU, a missing coordinate as 0, and puts each through the transform of the
 * element. As the ends themselves are moved, the place of a line can be built from them alone.
 */
function readEnds({ attributes }: XmlElement): [Point, Point] {
  const length = (name: string) => readEmu(attributes[name]) ?? 0
  const matrix = readTransforms(attributes['draw:transform'] ?? '')
  return [
    mapped(matrix, { x: length('svg:x1'), y: length('svg:y1') }),
    mapped(matrix, { x: length('svg:x2'), y: length('svg:y2') }),
  ]
}

function readSegments({ name, attributes }: XmlElement): Segment[] {
  if (name === 'draw:path') return readSvgPath(attributes['svg:d'] ?? '')
  if (name === 'draw:regular-polygon') return regularPolygon(attributes)
  // Polygons and polylines are given by the same attribute; only this flag sets them apart.
  return readPoints(attributes['draw:points'], name === 'draw:polygon')
}

function writeConnector(element: XmlElement, stroke: StrokeWriter): WrittenShape[] {
  const [start, end] = readEnds(element)
  const outline = connectorOutline(element, start, end)
  // A connector without an outline of its own is a straight line between its ends.
  if (!outline) return [stroke.writeLine(start, end)]
  // The outline is already in page coordinates. Its bounds serve as view box and as place at once,
  // so that mapping one to the other changes nothing.
  const box = boundsOf(outline)
  const { left: x, top: y, width, height } = box
  return stroke.writeOutline(outline, box, { x, y, width, height, turn: 0 })
}

/**
 * What #cutHeads leaves: `body` is still in view box coordinates and may be nearly empty, while
 * `heads` are finished shapes on the page.
 */
interface CutOutline {
  readonly body: readonly Segment[]
  readonly heads: WrittenShape[]
}

class StrokeWriter {
  readonly #element: XmlElement
  readonly #source: ShapeSource
  readonly #style: ShapeStyle

  constructor(element: XmlElement, source: ShapeSource) {
    this.#element = element
    this.#source = source
    this.#style = readShapeStyle(element, source.styles, source.ground)
  }

  /**
   * No property is changed, so a straight line keeps the markers of its style at both ends.
   */
  writeLine(from: Point, to: Point): WrittenShape {
    return this.#makeLine(from, to, noProperties, this.#writeText())
  }

  /**
   * Serves whole lines as well as the ends cut from outlines. Those come with an empty text, or
   * the words of the element would be written more than once.
   */
  #makeLine(
    from: Point,
    to: Point,
    changes: Properties,
    text: readonly XmlElement[],
  ): WrittenShape {
    const place = placeBetween(from, to)
    const inside = [presetGeometry('line'), noFill]
    return { element: this.#make('p:cxnSp', place, inside, changes, text), place }
  }

  /**
   * Gives the outline and then its cut heads. Without an outline to write, the result is the
   * heads, if any, and a text frame where both heads and text exist.
   */
  writeOutline(segments: readonly Segment[], box: ViewBox, place: Place): WrittenShape[] {
    const { styles, parts, hasHeadsOnOutlines } = this.#source
    const { properties } = this.#style
    // Without a line, the inside is all that there is to see of an outline that nobody closed. Connectors have none.
    const isUnseen = properties.get('draw:stroke') === 'none'
    const isConnector = this.#element.name === 'draw:connector'
    const hasInside = !isConnector && (isClosed(segments) || isUnseen)
    // The lines of heads aren't turned: they would stand beside a turned outline.
    const isLeftWhole = hasInside || hasHeadsOnOutlines || Boolean(place.turn)
    // Heads are cut only from an open outline that isn't turned, and only where the source doesn't
    // allow heads on outlines.
    const { body, heads } = isLeftWhole
      ? { body: segments, heads: [] }
      : this.#cutHeads(segments, box, place)
    const text = this.#writeText()
    // An outline this short isn't written as a shape. If no head was cut from it either, the list
    // is empty.
    if (body.length < 2) {
      // Heads may be all that is left of an outline: its text still stands in the middle of it.
      if (heads.length === 0 || text.length === 0) return heads
      return [...heads, { element: makeTextFrame(this.#element, place, text, parts), place }]
    }
    const outline = customGeometry(pathElements(body, box, hasInside))
    const fill = hasInside
      ? keepDirection(makeFill(properties, styles, parts, 'shape', place), place)
      : noFill
    // Markers stay on an outline only where the source allows them there and nothing is filled.
    // Otherwise they are switched off; after a cut, the separate lines carry them, and leaving
    // them here could show them twice.
    const changes = hasHeadsOnOutlines && !hasInside ? noProperties : noHeads
    const element = this.#make('p:sp', place, [outline, fill], changes, text)
    return [{ element, place }, ...heads]
  }

  /** Where outlines have no arrow heads, the stretches that end in one become lines of their own, without the text. */
  #cutHeads(segments: readonly Segment[], box: ViewBox, place: Place): CutOutline {
    // Maps a point of the view box to the page: with a box from 0 to 100 and a place at 1000 that
    // is 500 wide, 50 becomes 1000 + 0.5 * 500 = 1250. A box without width or height is divided by
    // 1, as 0 would give no usable number. The turn of the place isn't applied, so turned outlines
    // must not get here.
    const toPage = ({ x, y }: Point): Point => ({
      x: place.x + ((x - box.left) / (box.width || 1)) * place.width,
      y: place.y + ((y - box.top) / (box.height || 1)) * place.height,
    })
    const heads: WrittenShape[] = []
    let body = segments
    for (const side of ['start', 'end'] as const) {
      if (!this.#style.properties.get(`draw:marker-${side}`)) continue
      // The end is cut from what the start has left, so the same stretch can't be taken twice.
      const cut = cutTip(body, side)
      if (!cut) continue
      const otherSide = side === 'start' ? 'end' : 'start'
      // The other end of this stretch is where it meets the body, so only the marker on the cut
      // side may remain.
      const plain = new Map([[`draw:marker-${otherSide}`, '']])
      heads.push(this.#makeLine(toPage(cut.from), toPage(cut.to), plain, []))
      body = cut.rest
    }
    return { body, heads }
  }

  #writeText(): readonly XmlElement[] {
    // Looks one level deeper than the children: a shape with nothing but empty paragraphs gets no
    // text at all.
    const hasText = elements(this.#element).some(child => child.children.length > 0)
    return hasText ? this.#source.writeText(this.#element, this.#style) : []
  }

  /** `inside` is its outline and what fills that. */
  #make(
    name: string,
    place: Place,
    inside: readonly XmlElement[],
    changes: Properties,
    text: readonly XmlElement[],
  ): XmlElement {
    const { styles, parts } = this.#source
    // The changes come last and so win over the style.
    const properties = new Map([...this.#style.properties, ...changes])
    return makeElement(name, {}, [
      // Whoever reads them takes the names of connectors from this element, too.
      makeNames('p:nvSpPr', this.#element, parts),
      makeElement('p:spPr', {}, [
        transformElement(place),
        ...inside,
        makeLine(properties, styles, 'shape'),
        makeEffects(properties),
      ]),
      ...text,
    ])
  }
}
