import { labelToCoord } from '../../../syntax/coord-labels.ts'
import {
  CellRangeRef,
  ColRangeRef,
  type FormulaRef,
  type PlacedRef,
  RowRangeRef,
} from '../../../syntax/references.ts'

const RefKind = { cell: 0, row: 1, col: 2 } as const
type RefKind = (typeof RefKind)[keyof typeof RefKind]

/** Row and column count from 0; -1 where the text has none. */
type LooseRef = readonly [kind: RefKind, row: number, col: number]

/** A cell, a row as "3" or a column as "C". */
function parseLooseRef(text: string): LooseRef | null {
  const { row = -1, col = -1 } = labelToCoord(text)
  if (col === -1) return row === -1 ? null : [RefKind.row, row, col]
  return [row === -1 ? RefKind.col : RefKind.cell, row, col]
}

/** Null for what is no text of a range, or names a sheet. Rules and commands may hold anything. */
export function parseRefRangeText(text: unknown): PlacedRef | null {
  if (typeof text !== 'string') return null
  const parts = text.split(':').map(parseLooseRef)
  const [first, second = first] = parts
  if (parts.length > 2 || !first || !second || first[0] !== second[0]) return null
  const [kind, row, col] = first
  const [top, bottom] = sortPair(row, second[1])
  const [left, right] = sortPair(col, second[2])
  if (kind === RefKind.row) return new RowRangeRef(top, bottom)
  if (kind === RefKind.col) return new ColRangeRef(left, right)
  return new CellRangeRef({ row: top, col: left }, { row: bottom, col: right })
}

/** Whole rows and columns have no end: they reach up to the largest number. A name has no place: all is -1. */
export function refToBounds(
  ref: FormulaRef,
): [top: number, left: number, bottom: number, right: number] {
  if (ref instanceof CellRangeRef) return [ref.from.row, ref.from.col, ref.to.row, ref.to.col]
  if (ref instanceof RowRangeRef) return [ref.from, 0, ref.to, Number.MAX_VALUE]
  if (ref instanceof ColRangeRef) return [0, ref.from, Number.MAX_VALUE, ref.to]
  return [-1, -1, -1, -1]
}

function sortPair(a: number, b: number): [number, number] {
  return a <= b ? [a, b] : [b, a]
}
