import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemReturn } from 'echarts'
import type { ChartSpansJson } from '../chart-json.ts'
import { colorOr } from '../colors.ts'
import { isNumber, type Unchecked } from '../values.ts'
import { getDash } from './line-dash.ts'

/** px that the short lines at the ends of an error bar reach to either side */
const endReach = 4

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

export function placeRange(item: CustomSeriesRenderItemAPI, isLying: boolean): PlacedRange {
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

export function chooseDrawing(span: Unchecked<ChartSpansJson>, isLying: boolean): DrawRange {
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
