import { isRecord } from '#office/model/values/records.ts'
import { colorOr } from '../colors.ts'
import { isNumber, type JsonRecord } from '../values.ts'
import type { Options } from './converter.ts'

/** More than a chart has room for. */
const MOST_SPANS = 100
const MOST_RANGES = 5000
/** px to either side of a line */
const END_REACH = 4

interface SpanPlaces {
  /** of a category or point on the horizontal axis; undefined where it isn't drawn */
  readonly placeOf: (at: number) => number | undefined
  /** the position of a series among those that are drawn, -1 where it isn't */
  readonly positionOf: (index: unknown) => number
}

/** What the chart library tells of the item to draw; values and places are in px. */
interface SpanItem {
  value(dimension: number): number
  coord(place: readonly [number, number]): [x: number, y: number]
  size(length: readonly [number, number]): [width: number, height: number]
}

/** Lines and boxes between two values of a category, such as those of share prices. */
export function convertSpans(spans: unknown, places: SpanPlaces): Options[] {
  if (!Array.isArray(spans)) return []
  return spans
    .slice(0, MOST_SPANS)
    .filter(isRecord)
    .map(span => convertSpan(span, places))
}

function convertSpan(span: JsonRecord, { placeOf, positionOf }: SpanPlaces): Options {
  const ranges: unknown[] = Array.isArray(span.ranges) ? span.ranges.slice(0, MOST_RANGES) : []
  const data = ranges.flatMap(range => {
    if (!Array.isArray(range) || !range.slice(0, 3).every(isNumber)) return []
    const [at, from, to] = range as [number, number, number]
    const place = placeOf(at)
    return place === undefined ? [] : [[place, from, to, 0]]
  })
  const stroke = colorOr('#000000', span.borderColor)
  const lineWidth = isNumber(span.borderWidth) ? span.borderWidth : 0
  const boxWidth = isNumber(span.boxWidth) ? span.boxWidth : 0
  const fill = colorOr('transparent', span.backgroundColor)
  const renderItem = (_: unknown, item: SpanItem) => {
    const [x, from] = item.coord([item.value(0), item.value(1)])
    const [, to] = item.coord([item.value(0), item.value(2)])
    const [room] = item.size([1, 0])
    const middle = x + item.value(3) * room
    if (boxWidth) {
      const width = room * boxWidth
      const shape = {
        x: middle - width / 2,
        y: Math.min(from, to),
        width,
        height: Math.abs(to - from),
      }
      return { type: 'rect', shape, style: { fill, stroke, lineWidth } }
    }
    const line = (x1: number, y1: number, x2: number, y2: number) => ({
      type: 'line',
      shape: { x1, y1, x2, y2 },
      style: { stroke, lineWidth },
    })
    const end = (y: number) => line(middle - END_REACH, y, middle + END_REACH, y)
    const ends = span.hasEnds ? [end(from), end(to)] : []
    return { type: 'group', children: [line(middle, from, middle, to), ...ends] }
  }
  return {
    type: 'custom',
    data,
    encode: { x: 0, y: [1, 2] },
    renderItem,
    clip: true,
    silent: true,
    z: 3,
    standsOn: positionOf(span.series),
    ...(span.axis2 === true && { yAxisIndex: 1 }),
  }
}
