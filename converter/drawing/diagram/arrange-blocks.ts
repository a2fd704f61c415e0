/*
 * Lays points out as a centred grid of equal blocks, first choosing the number of columns and then
 * deriving all positions from the width of one block.
 */
import { wholeTextOf } from './diagram-text.ts'
import { fitTogether } from './fit-diagram-text.ts'
import { type Arrange, headLabel, type PlacedShape } from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPlan } from './read-diagram.ts'

/** Blocks in rows, with as many columns as make them largest. The last row is centred. */
export const blocks: Arrange = ({ points }: DiagramPlan, room) => {
  const { height: form, gap } = proportions.blocks
  // Sides with gaps between them but none at the ends, in widths of a block.
  const lengthOf = (count: number, side: number) => count * side + (count - 1) * gap
  const widthIn = (columns: number) =>
    Math.min(
      room.width / lengthOf(columns, 1),
      room.height / lengthOf(Math.ceil(points.length / columns), form),
    )
  // Tries one column up to one per point. Only a strictly larger width wins, so a tie keeps fewer
  // columns.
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
    // Five points in three columns leave min(3, 5 - 3) = 2 for the second row, whose margin grows
    // accordingly.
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
