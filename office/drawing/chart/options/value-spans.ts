import { isRecord } from '#office/model/values/records.ts'
import { colorOr } from '../colors.ts'
import { isNumber, type JsonRecord } from '../values.ts'
import type { SeriesOptions } from './library-options.ts'

/** More than a chart has room for. */
const mostSpans = 100
const mostRanges = 5000
/** px to either side of a line */
const endReach = 4

interface SpanPlaces {
  /** of a category or point on the horizontal axis; undefined where it isn't drawn */
  readonly placeOf: (at: number) => number | undefined
  /** the position of a series among those that are drawn, -1 where it isn't */
  readonly positionOf: (index: unknown) => number
}

/** Lines and boxes between two values of a category, such as those of share prices. */
export function convertSpans(spans: unknown, places: SpanPlaces): SeriesOptions[] {
  if (!Array.isArray(spans)) return []
  return spans
    .slice(0, mostSpans)
    .filter(isRecord)
    .map(span => convertSpan(span, places))
}

function convertSpan(span: JsonRecord, { placeOf, positionOf }: SpanPlaces): SeriesOptions {
  const ranges: unknown[] = Array.isArray(span.ranges) ? span.ranges.slice(0, mostRanges) : []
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
  const renderItem: SeriesOptions['renderItem'] = (_, item) => {
    const [at, start, end, offset] = [0, 1, 2, 3].map(dimension => Number(item.value(dimension)))
    const [x, from] = item.coord([at!, start!]) as [number, number]
    const [, to] = item.coord([at!, end!]) as [number, number]
    const [room] = item.size!([1, 0]) as [number, number]
    const middle = x + offset! * room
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
      type: 'line' as const,
      shape: { x1, y1, x2, y2 },
      style: { stroke, lineWidth },
    })
    const cross = (y: number) => line(middle - endReach, y, middle + endReach, y)
    const ends = span.hasEnds ? [cross(from), cross(to)] : []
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
