import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemReturn } from 'echarts'
import { isRecord } from '#office/model/values/records.ts'
import type { ChartSpansJson } from '../chart-json.ts'
import { colorOr } from '../colors.ts'
import { isNumber, type Unchecked } from '../values.ts'
import type { SeriesOptions } from './library-options.ts'
import { getDash } from './line-dash.ts'

/** More than a chart has room for. */
const mostSpans = 100
/** In all spans together: each range takes longer to draw than a point. */
const mostRanges = 3000
/** px that the short lines at the ends of an error bar reach to either side */
const endReach = 4
/** The chart library's layer for them: over all series (`arrange-series.ts`). */
const spanLayer = 3

interface SpanPlaces {
  /** of a category or point on the horizontal axis; undefined where it isn't drawn */
  readonly placeOf: (at: number) => number | undefined
  /** the position of a series among those that are drawn, -1 where it isn't */
  readonly positionOf: (index: unknown) => number
  /** The categories stand above each other. */
  readonly isLying: boolean
}

/** At how many places all of the spans can be drawn; infinite without any. */
export function countSpanPlaces(spans: unknown): number {
  return Math.floor(mostRanges / listSpans(spans).length)
}

/** Lines and boxes between two values of a category, such as those of share prices. */
export function convertSpans(spans: unknown, places: SpanPlaces): SeriesOptions[] {
  const most = countSpanPlaces(spans)
  return listSpans(spans).map(span => convertSpan(span, places, most))
}

function listSpans(spans: unknown): Unchecked<ChartSpansJson>[] {
  return Array.isArray(spans) ? spans.slice(0, mostSpans).filter(isRecord) : []
}

function convertSpan(
  span: Unchecked<ChartSpansJson>,
  { placeOf, positionOf, ...places }: SpanPlaces,
  most: number,
): SeriesOptions {
  const isFree = span.isFree === true
  // What goes across a chart stands upright where the others lie.
  const isLying = span.isAcross === true ? !places.isLying : places.isLying
  const draw = chooseDrawing(span, isLying)
  return {
    type: 'custom',
    data: listRanges(span.ranges, isFree ? place => place : placeOf).slice(0, most),
    encode: isLying ? { x: [1, 2], y: 0 } : { x: 0, y: [1, 2] },
    renderItem: (_, item) => draw(placeRange(item, isLying)),
    clip: true,
    silent: true,
    z: spanLayer,
    standsOn: isFree ? -1 : positionOf(span.series),
    ...(isFree && { isFree }),
    ...(span.axis2 === true && { [places.isLying ? 'xAxisIndex' : 'yAxisIndex']: 1 }),
  }
}

/** `offset` is how far it stands aside from its place among the categories, as a share of one. */
export type RangeData = readonly [place: number, from: number, to: number, offset: number]

function listRanges(ranges: unknown, placeOf: SpanPlaces['placeOf']): RangeData[] {
  if (!Array.isArray(ranges)) return []
  return ranges.flatMap((range: unknown): RangeData[] => {
    const [at, from, to]: unknown[] = Array.isArray(range) ? range : []
    if (!isNumber(at) || !isNumber(from) || !isNumber(to)) return []
    const place = placeOf(at)
    return place === undefined ? [] : [[place, from, to, 0]]
  })
}

/** px, of one range of values */
interface PlacedRange {
  /** along the categories */
  readonly middle: number
  /** that one category takes up */
  readonly room: number
  /** along the values, like `to` */
  readonly from: number
  readonly to: number
  /** the middle of the next category */
  readonly next: number
}

function placeRange(item: CustomSeriesRenderItemAPI, isLying: boolean): PlacedRange {
  const [at, start, end, offset] = [0, 1, 2, 3].map(dimension => Number(item.value(dimension)))
  /** px along the categories, then along the values */
  const toPlace = (value: number, further = 0) => {
    const place = item.coord(isLying ? [value, at! + further] : [at! + further, value])
    return isLying ? place.toReversed() : place
  }
  const [across, from] = toPlace(start!) as [number, number]
  const [, to] = toPlace(end!) as [number, number]
  const [next] = toPlace(start!, 1) as [number, number]
  const size = item.size!(isLying ? [0, 1] : [1, 0]) as [number, number]
  const room = size[isLying ? 1 : 0]
  return { middle: across + offset! * room, room, from, to, next }
}

type DrawRange = (range: PlacedRange) => CustomSeriesRenderItemReturn

function chooseDrawing(span: Unchecked<ChartSpansJson>, isLying: boolean): DrawRange {
  const boxWidth = isNumber(span.boxWidth) ? span.boxWidth : 0
  if (span.isBridge === true) return drawBridges(span, boxWidth, isLying)
  return boxWidth ? drawBoxes(span, boxWidth) : drawLines(span, isLying)
}

const lineWidthOf = ({ borderWidth }: Unchecked<ChartSpansJson>): number =>
  isNumber(borderWidth) ? borderWidth : 0

/** `share` of a category's room is how wide they are. */
function drawBoxes(span: Unchecked<ChartSpansJson>, share: number): DrawRange {
  const fill = colorOr('transparent', span.backgroundColor)
  const stroke = colorOr('#000000', span.borderColor)
  const lineWidth = lineWidthOf(span)
  return ({ middle, room, from, to }) => {
    const width = room * share
    const [x, y, height] = [middle - width / 2, Math.min(from, to), Math.abs(to - from)]
    return { type: 'rect', shape: { x, y, width, height }, style: { fill, stroke, lineWidth } }
  }
}

/** `share` of a category's room is how wide its bar is. */
function drawBridges(span: Unchecked<ChartSpansJson>, share: number, isLying: boolean): DrawRange {
  const drawThrough = createPen(span, isLying)
  return ({ middle, room, from, to, next }) => {
    const side = (Math.sign(next - middle) * room * share) / 2
    return drawThrough([
      [middle + side, from],
      [next - side, to],
    ])
  }
}

function drawLines(span: Unchecked<ChartSpansJson>, isLying: boolean): DrawRange {
  const reach = span.hasEnds ? endReach : 0
  const drawThrough = createPen(span, isLying)
  // In one go, as there may be thousands, and the library takes its time for each shape.
  return ({ middle, from, to }) =>
    drawThrough([
      [middle - reach, from],
      [middle + reach, from],
      [middle, from],
      [middle, to],
      [middle - reach, to],
      [middle + reach, to],
    ])
}

/** What draws a line through points, which are px along the categories, then along the values. */
function createPen(span: Unchecked<ChartSpansJson>, isLying: boolean) {
  const lineWidth = lineWidthOf(span)
  const stroke = colorOr('#000000', span.borderColor)
  const lineDash = getDash(span.type, lineWidth)
  return (points: readonly (readonly number[])[]): CustomSeriesRenderItemReturn => {
    const shape = { points: points.map(point => (isLying ? point.toReversed() : [...point])) }
    return { type: 'polyline', shape, style: { fill: 'none', stroke, lineWidth, lineDash } }
  }
}
