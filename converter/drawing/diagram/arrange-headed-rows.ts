import { sumBy } from 'es-toolkit'
import { headingOf, itemsOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import {
  type Arrange,
  headLabel,
  type Place,
  type PlacedShape,
  type Room,
  sheetLabel,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPoint } from './read-diagram.ts'

/** Each heading stands beside a sheet with what is below it. */
export const headedRows: Arrange = ({ points }, room) => {
  const rows = placeHeadedRows(points, room)
  const headSizes = fitTogether(rows.map(({ point, head }) => insideRound(headingOf(point), head)))
  const bodySizes = fitTogether(
    rows.map(({ point, body: { width, height } }) => ({ text: itemsOf(point), width, height })),
  )
  return rows.flatMap((row, at) => drawHeadedRow(row, headSizes[at]!, bodySizes[at]!))
}

interface HeadedRow {
  readonly point: DiagramPoint
  readonly head: Place
  readonly body: Place
  /** Some authors have moved the headings to the other side. */
  readonly isSwapped: boolean
}

/** Lengths of a row's heading and of the sheet beside it */
interface Lengths {
  readonly head: number
  readonly body: number
}

function placeHeadedRows(points: readonly DiagramPoint[], room: Room): HeadedRow[] {
  const { gap, sheetHeight } = proportions.headedRows
  const rows = points.map(point => {
    const [head, body] = point.shapes
    const heights = { head: head?.height ?? 1, body: sheetHeight * (body?.height ?? 1) }
    return { point, heights, height: Math.max(heights.head, heights.body) }
  })
  const unit = room.height / (sumBy(rows, row => row.height) + gap * (points.length - 1))
  let top = 0
  return rows.map(({ point, heights, height: rowHeight }) => {
    const isSwapped = (point.shapes[0]?.shift ?? 0) > 0.5
    const widths = widthsInRow(point, room)
    const start = (room.width - widths.head - widths.body) / 2
    const lefts = isSwapped
      ? { head: start + widths.body, body: start }
      : { head: start, body: start + widths.head }
    const middle = top + (unit * rowHeight) / 2
    const placeOf = (part: keyof Lengths): Place => {
      const height = unit * heights[part]
      return { left: lefts[part], top: middle - height / 2, width: widths[part], height }
    }
    top += (rowHeight + gap) * unit
    return { point, isSwapped, head: placeOf('head'), body: placeOf('body') }
  })
}

/** Both together are never wider than the room, whatever their author chose. */
function widthsInRow({ shapes: [head, body], points }: DiagramPoint, room: Room): Lengths {
  const { heading, sheet } = proportions.headedRows
  const headShare = heading * (head?.width ?? 1)
  const bodyShare = points.length ? sheet * (body?.width ?? 1) : 0
  const unit = room.width / Math.max(1, headShare + bodyShare)
  return { head: unit * headShare, body: unit * bodyShare }
}

function drawHeadedRow(
  { point, head, body, isSwapped }: HeadedRow,
  headSize: number,
  bodySize: number,
): PlacedShape[] {
  const heading: PlacedShape = {
    place: head,
    preset: 'roundRect',
    label: headLabel(point),
    point,
    text: headingOf(point),
    size: headSize,
  }
  if (!point.points.length) return [heading]
  const sheet: PlacedShape = {
    place: turned(body),
    preset: 'round2SameRect',
    deg: isSwapped ? 270 : 90,
    label: sheetLabel(point, 'alignAccFollowNode1'),
    point: point.points[0]!,
  }
  // The sheet's outline is turned by a quarter, but its text isn't: that stands in a box of its own.
  const text = { ...sheet, place: body, deg: 0, preset: 'rect', isBare: true }
  return [sheet, heading, { ...text, text: itemsOf(point), size: bodySize }]
}

/** The place that covers this one once it is turned by a quarter. */
const turned = ({ left, top, width, height }: Place): Place => ({
  left: left + (width - height) / 2,
  top: top + (height - width) / 2,
  width: height,
  height: width,
})
