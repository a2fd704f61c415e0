import { sum, sumBy } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { type DiagramText, headingOf, itemsOf, wholeTextOf } from './diagram-text.ts'
import {
  findLargestSize,
  fitsShape,
  fitTogether,
  heightOf,
  insideRound,
} from './fit-diagram-text.ts'
import {
  type Arrange,
  headLabel,
  type Place,
  type PlacedShape,
  type Room,
  sheetLabel,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPlan, DiagramPoint } from './read-diagram.ts'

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

/** Headings in bars with what is below them under each. */
export const stack: Arrange = ({ points }, room) => {
  const itemsWidth = (1 - proportions.bars.itemsLeft) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      const bar = Math.max(
        heightOf(headingOf(point, 'l'), size, room.width),
        proportions.bars.bar * em,
      )
      const items = heightOfItems(point, size, itemsWidth)
      return { point, bar, items, height: bar + (items || proportions.bars.gap * em) }
    })
  return placeRows(rowsAt, room, ({ point, bar, items }, top, size) => [
    headingIn(point, { left: 0, top, width: room.width, height: bar }, size),
    ...itemsIn(
      point,
      {
        left: proportions.bars.itemsLeft * room.width,
        top: top + bar,
        width: itemsWidth,
        height: items,
      },
      size,
    ),
  ])
}

/** Like `stack`, with frames around what is below the headings, which begin behind the bars. */
export const framedStack: Arrange = ({ points }, room) => {
  const barWidth = proportions.framedBars.width * room.width
  const itemsWidth = (1 - 2 * proportions.framedBars.left) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      const bar = Math.max(
        heightOf(headingOf(point, 'l'), size, barWidth),
        proportions.framedBars.bar * em,
      )
      const items = heightOfItems(point, size, itemsWidth)
      const frame = Math.max(bar / 2 + items, proportions.framedBars.frame * em)
      return { point, bar, items, frame, height: bar / 2 + frame + proportions.framedBars.gap * em }
    })
  return placeRows(rowsAt, room, ({ point, bar, items, frame }, top, size) => [
    {
      place: { left: 0, top: top + bar / 2, width: room.width, height: frame },
      preset: 'rect',
      label: sheetLabel(point, 'conFgAcc1'),
    },
    headingIn(
      point,
      { left: proportions.framedBars.left * room.width, top, width: barWidth, height: bar },
      size,
    ),
    ...itemsIn(
      point,
      {
        left: proportions.framedBars.left * room.width,
        top: top + bar,
        width: itemsWidth,
        height: items,
      },
      size,
    ),
  ])
}

const heightOfItems = (point: DiagramPoint, size: number, width: number): number =>
  point.points.length ? heightOf(itemsOf(point), size * proportions.itemSize, width) : 0

/** Rows in the middle of the room, with letters as large as all of them have room for. */
function placeRows<Row extends { readonly height: number }>(
  rowsAt: (size: number) => readonly Row[],
  room: Room,
  place: (row: Row, top: number, size: number) => PlacedShape[],
): PlacedShape[] {
  const heightAt = (size: number) => sum(rowsAt(size).map(({ height }) => height))
  const size = findLargestSize(one => heightAt(one) <= room.height)
  let top = Math.max(0, (room.height - heightAt(size)) / 2)
  return rowsAt(size).flatMap(row => {
    const shapes = place(row, top, size)
    top += row.height
    return shapes
  })
}

const headingIn = (point: DiagramPoint, place: Place, size: number): PlacedShape => ({
  place,
  preset: 'roundRect',
  label: headLabel(point),
  point,
  text: headingOf(point, 'l'),
  size,
})

function itemsIn(point: DiagramPoint, place: Place, size: number): PlacedShape[] {
  if (!place.height) return []
  const text = itemsOf(point, 't')
  return [
    {
      place,
      preset: 'rect',
      label: 'revTx',
      isBare: true,
      text,
      size: size * proportions.itemSize,
    },
  ]
}

/** Headings side by side, each over a sheet with what is below it. */
export const headedColumns: Arrange = ({ points }, room) => {
  const width = room.width / (points.length + proportions.headedColumns.gap * (points.length - 1))
  const heights = (size: number) => {
    const air = pxFromPt(proportions.headedColumns.air * size)
    const tallest = (texts: readonly DiagramText[]) =>
      Math.max(...texts.map(text => heightOf(text, size, width))) + air
    return {
      head: tallest(points.map(point => headingOf(point))),
      body: tallest(points.map(point => itemsOf(point))),
    }
  }
  const size = findLargestSize(one => {
    // The headings come first: in narrow columns hardly any size fits them, and the heights of all texts take long.
    const fits = (text: DiagramText) => fitsShape(text, one, width, room.height)
    if (!points.every(point => fits(headingOf(point)))) return false
    if (!points.every(point => fits(itemsOf(point)))) return false
    const { head, body } = heights(one)
    return head + body <= room.height
  })
  const { head, body } = heights(size)
  const top = Math.max(0, (room.height - head - body) / 2)
  return points.flatMap((point, at): PlacedShape[] => {
    const left = at * (1 + proportions.headedColumns.gap) * width
    const heading = { left, top, width, height: head }
    const sheet = { left, top: top + head, width, height: body }
    return [
      {
        place: sheet,
        preset: 'rect',
        label: sheetLabel(point, 'alignAccFollowNode1'),
        point: point.points[0]!,
        text: itemsOf(point, 't'),
        size,
      },
      {
        place: heading,
        preset: 'rect',
        label: headLabel(point, 'alignNode1'),
        point,
        text: headingOf(point),
        size,
      },
    ]
  })
}

/** Blocks in rows, the last of them in the middle. */
export const blocks: Arrange = ({ points }: DiagramPlan, room) => {
  const { height: form, gap } = proportions.blocks
  const lengthOf = (count: number, side: number) => count * side + (count - 1) * gap
  const widthIn = (columns: number) =>
    Math.min(
      room.width / lengthOf(columns, 1),
      room.height / lengthOf(Math.ceil(points.length / columns), form),
    )
  const columns = points.reduce(
    (best, _, at) => (widthIn(at + 1) > widthIn(best) ? at + 1 : best),
    1,
  )
  const width = widthIn(columns)
  const height = form * width
  const start = (room.height - width * lengthOf(Math.ceil(points.length / columns), form)) / 2
  const sizes = fitTogether(points.map(point => ({ text: wholeTextOf(point), width, height })))
  return points.map((point, at): PlacedShape => {
    const row = Math.floor(at / columns)
    const inRow = Math.min(columns, points.length - row * columns)
    const margin = (room.width - width * lengthOf(inRow, 1)) / 2
    return {
      place: {
        left: margin + (at % columns) * (1 + gap) * width,
        top: start + row * (form + gap) * width,
        width,
        height,
      },
      preset: 'rect',
      label: headLabel(point),
      point,
      text: wholeTextOf(point),
      size: sizes[at]!,
    }
  })
}
