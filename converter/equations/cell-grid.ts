import { clamp } from 'es-toolkit'
import { readInteger } from '../drawing/read-values.ts'
import { childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import {
  boxAround,
  type EquationBox,
  type PlacedBox,
  textAscent,
  textDescent,
} from './equation-box.ts'
import { propertyOf } from './part-properties.ts'

interface Column {
  /** the share of a narrower cell's free room that is left of it: 0 to 1 */
  readonly place: number
  /** between the column and the one before, in terms of the text's size */
  readonly gap: number
}

type Columns = (index: number) => Column

/** Between the rows and columns of a grid, and at its sides, in terms of the text's size */
const rowGap = 0.3
const columnGap = 0.8
const sideMargin = 0.1

export interface CellGrid extends EquationBox {
  /** px from the baseline of the first row down to that of each row */
  readonly baselines: readonly number[]
}

/** Cells in rows and columns, around the baseline of the first row. */
export function cellGrid(
  rows: readonly (readonly EquationBox[])[],
  em: number,
  columnAt: Columns,
): CellGrid {
  const widths: number[] = []
  for (const row of rows) {
    row.forEach((cell, column) => {
      widths[column] = Math.max(widths[column] ?? 0, cell.width)
    })
  }
  const parts: PlacedBox[] = []
  const baselines: number[] = []
  let y = 0
  /** how far the row before reaches below its baseline */
  let reach = 0
  for (const row of rows) {
    const ascent = row.reduce((most, cell) => Math.max(most, cell.ascent), textAscent * em)
    if (baselines.length > 0) y += reach + rowGap * em + ascent
    baselines.push(y)
    let x = sideMargin * em
    row.forEach((cell, index) => {
      const { gap, place } = columnAt(index)
      if (index > 0) x += gap * em
      parts.push({ box: cell, x: x + (widths[index]! - cell.width) * place, y })
      x += widths[index]!
    })
    reach = row.reduce((most, cell) => Math.max(most, cell.descent), textDescent * em)
  }
  const box = boxAround(parts)
  return { ...box, width: box.width + sideMargin * em, baselines }
}

/** What office programs allow; the places of further columns are the usual ones. */
const mostColumns = 64

/** The columns of a matrix stand apart, and say what side their cells keep to. */
export function matrixColumns(matrix: XmlElement): Columns {
  const columns = childrenNamed(descendant(matrix, 'm:mPr', 'm:mcs'), 'm:mc').flatMap(column => {
    const count = clamp(readInteger(propertyOf(column, 'm:count')), 1, mostColumns)
    const place = placeOf(propertyOf(column, 'm:mcJc'))
    return new Array<Column>(count).fill({ place, gap: columnGap })
  })
  return index => columns[index] ?? { place: 0.5, gap: columnGap }
}

/** The `place` of a cell that keeps to a side */
export const placeOf = (side: string | undefined) =>
  side === 'left' ? 0 : side === 'right' ? 1 : 0.5

/** Rows line up by "&" signs: the first stands before the "=", the second between two equations, and so on in turns. */
export const alignedColumns: Columns = index =>
  index % 2 === 0 ? { place: 1, gap: columnGap } : { place: 0, gap: 0 }

/** Rows that begin below each other */
export const leftColumn: Columns = () => ({ place: 0, gap: 0 })
