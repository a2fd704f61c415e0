import { sum } from 'es-toolkit'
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
import {
  bars,
  framedBars,
  itemSize,
  blocks as ofBlocks,
  headedColumns as ofColumns,
  headedRows as ofRows,
} from './proportions.ts'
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

function placeHeadedRows(points: readonly DiagramPoint[], room: Room): HeadedRow[] {
  const heights = points.map(({ shapes: [head, body] }) => {
    return [head?.height ?? 1, ofRows.sheetHeight * (body?.height ?? 1)] as const
  })
  const unit =
    room.height / (sum(heights.map(both => Math.max(...both))) + ofRows.gap * (points.length - 1))
  let top = 0
  return points.map((point, at) => {
    const isSwapped = (point.shapes[0]?.shift ?? 0) > 0.5
    const widths = widthsInRow(point, room)
    const start = (room.width - sum(widths)) / 2
    const lefts = isSwapped ? [start + widths[1]!, start] : [start, start + widths[0]!]
    const middle = top + (unit * Math.max(...heights[at]!)) / 2
    const placeOf = (part: 0 | 1): Place => {
      const height = unit * heights[at]![part]
      return { left: lefts[part]!, top: middle - height / 2, width: widths[part]!, height }
    }
    top = 2 * middle - top + ofRows.gap * unit
    return { point, isSwapped, head: placeOf(0), body: placeOf(1) }
  })
}

/** Both together are never wider than the room, whatever their author chose. */
function widthsInRow({ shapes: [head, body], points }: DiagramPoint, room: Room): number[] {
  const wanted = [
    ofRows.heading * (head?.width ?? 1),
    points.length ? ofRows.sheet * (body?.width ?? 1) : 0,
  ]
  return wanted.map(share => (room.width * share) / Math.max(1, sum(wanted)))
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
  const itemsWidth = (1 - bars.itemsLeft) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      const bar = Math.max(heightOf(headingOf(point, 'l'), size, room.width), bars.bar * em)
      const items = heightOfItems(point, size, itemsWidth)
      return { point, bar, items, height: bar + (items || bars.gap * em) }
    })
  return placeRows(rowsAt, room, ({ point, bar, items }, top, size) => [
    headingIn(point, { left: 0, top, width: room.width, height: bar }, size),
    ...itemsIn(
      point,
      {
        left: bars.itemsLeft * room.width,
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
  const barWidth = framedBars.width * room.width
  const itemsWidth = (1 - 2 * framedBars.left) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      const bar = Math.max(heightOf(headingOf(point, 'l'), size, barWidth), framedBars.bar * em)
      const items = heightOfItems(point, size, itemsWidth)
      const frame = Math.max(bar / 2 + items, framedBars.frame * em)
      return { point, bar, items, frame, height: bar / 2 + frame + framedBars.gap * em }
    })
  return placeRows(rowsAt, room, ({ point, bar, items, frame }, top, size) => [
    {
      place: { left: 0, top: top + bar / 2, width: room.width, height: frame },
      preset: 'rect',
      label: sheetLabel(point, 'conFgAcc1'),
    },
    headingIn(
      point,
      { left: framedBars.left * room.width, top, width: barWidth, height: bar },
      size,
    ),
    ...itemsIn(
      point,
      {
        left: framedBars.left * room.width,
        top: top + bar,
        width: itemsWidth,
        height: items,
      },
      size,
    ),
  ])
}

const heightOfItems = (point: DiagramPoint, size: number, width: number): number =>
  point.points.length ? heightOf(itemsOf(point), size * itemSize, width) : 0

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
  return [{ place, preset: 'rect', label: 'revTx', isBare: true, text, size: size * itemSize }]
}

/** Headings side by side, each over a sheet with what is below it. */
export const headedColumns: Arrange = ({ points }, room) => {
  const width = room.width / (points.length + ofColumns.gap * (points.length - 1))
  const heights = (size: number) => {
    const air = pxFromPt(ofColumns.air * size)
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
    const left = at * (1 + ofColumns.gap) * width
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
  const { height: form, gap } = ofBlocks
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
