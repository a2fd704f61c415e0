import { isRecord } from '#office/model/values/records.ts'
import type { ChartSpansJson } from '../chart-json.ts'
import { isNumber, type Unchecked } from '../values.ts'
import type { SeriesOptions } from './library-options.ts'
import { chooseDrawing, placeRange } from './span-drawings.ts'

/** More than a chart has room for. */
const mostSpans = 100
/** In all spans together: each range takes longer to draw than a point. */
const mostRanges = 3000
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
