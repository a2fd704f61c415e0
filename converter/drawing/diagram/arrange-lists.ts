/*
 * Stacks headings in bars with their items below, plain or framed. Each arrangement supplies one
 * function that measures its rows at a letter size and another that turns a measured row into
 * shapes. `placeRows` searches the size with the first and draws with the second, so what is
 * measured must match what is drawn.
 */
import { sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { headingOf, itemsOf } from './diagram-text.ts'
import { findLargestSize, heightOf } from './fit-diagram-text.ts'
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

/** Headings in bars with what is below them under each. */
export const stack: Arrange = ({ points }, room) => {
  const itemsWidth = (1 - proportions.bars.itemsLeft) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      // A bar grows with a heading that wraps, but isn't lower than its minimum in ems.
      const bar = Math.max(
        heightOf(headingOf(point, 'l'), size, room.width),
        proportions.bars.bar * em,
      )
      const items = heightOfItems(point, size, itemsWidth)
      // Items of height 0 fall through to the gap, so a bare heading keeps its distance from the
      // next bar.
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
  // The items are inset by the same share on both sides of the frame.
  const itemsWidth = (1 - 2 * proportions.framedBars.left) * room.width
  const rowsAt = (size: number) =>
    points.map(point => {
      const em = pxFromPt(size)
      const bar = Math.max(
        heightOf(headingOf(point, 'l'), size, barWidth),
        proportions.framedBars.bar * em,
      )
      const items = heightOfItems(point, size, itemsWidth)
      // The frame starts at the middle of the bar, so it holds the bar's lower half and the items.
      // A bar of 20 with items of 60 needs 70, and the row is 10 + 70 plus the gap.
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

/**
 * Measures at the reduced size that `itemsIn` writes with; the two must change together.
 */
const heightOfItems = (point: DiagramPoint, size: number, width: number): number =>
  point.points.length ? heightOf(itemsOf(point), size * proportions.itemSize, width) : 0

/** Rows in the middle of the room, with letters as large as all of them have room for. */
function placeRows<Row extends { readonly height: number }>(
  rowsAt: (size: number) => readonly Row[],
  room: Room,
  place: (row: Row, top: number, size: number) => PlacedShape[],
): PlacedShape[] {
  // Row heights depend on the size, so the rows are measured anew for each size that is tried.
  const heightAt = (size: number) => sum(rowsAt(size).map(({ height }) => height))
  const size = findLargestSize(one => heightAt(one) <= room.height)
  // Rows that are too tall even at the chosen size start at the top edge instead of above it.
  let top = Math.max(0, (room.height - heightAt(size)) / 2)
  return rowsAt(size).flatMap(row => {
    const shapes = place(row, top, size)
    // Moves on by the full row height, which includes gaps that `place` doesn't draw.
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
  // A height of 0 means that nothing is below the heading, so no empty text box is made.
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
