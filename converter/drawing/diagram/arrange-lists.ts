import { sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { type DiagramText, headingOf, itemsOf, wholeTextOf } from './diagram-text.ts'
import { findLargestSize, fitsShape, fitTogether, heightOf } from './fit-diagram-text.ts'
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

/**
 * Like `stack`, with frames around what is below the headings. The upper side of a frame runs behind the middle of its bar.
 */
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
        point: point.points[0],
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

/** Blocks in rows, with as many columns as make them largest. The last row is centred. */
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
