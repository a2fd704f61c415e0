import type { ErrorValue } from '../../syntax/error-values.ts'
import type { Whole } from '../evaluate/argument.ts'
import type { EvalContext } from '../evaluate/eval-context.ts'
import type { EvalValue, Matrix, Scalar } from '../evaluate/eval-value.ts'
import { keepNullReading } from '../evaluate/reading-options.ts'
import { type CellCoord, RefValue } from '../evaluate/ref-value.ts'
import { asMatrix } from '../evaluate/value-lists.ts'
import type { VectorIndexes } from './vector-indexes.ts'

export interface Extent {
  readonly height: number
  readonly width: number
  /** Whole columns and whole rows are as long as their sheet. */
  readonly hasAllRows: boolean
  readonly hasAllCols: boolean
}

/** The values of a range or an array, read as far as they are asked for. */
export interface CellArea extends Extent {
  /** A range may reach beyond its sheet, where all cells are empty. */
  readonly usedHeight: number
  readonly usedWidth: number
  readonly indexes?: VectorIndexes | undefined
  /** Null for an empty cell. Counted from the area's own corner. */
  getValue(row: number, col: number): unknown
  /** Most of its cells are empty. */
  isSparse(): boolean
  /** Row by row, without most of the empty cells. */
  forEachHeld(visit: (row: number, col: number) => void): void
  /** The nearest row in the direction, this one included, that may not be empty. May lie outside the area. */
  findHeldRow(row: number, step: 1 | -1): number
}

/** Lends the area for the time of the call. An error is that of a missing sheet. */
export function useArea<Result>(
  source: EvalValue,
  context: EvalContext,
  use: (area: CellArea) => Result,
): Result | ErrorValue {
  if (!(source instanceof RefValue)) return use(toArea(readRows(source, context)))
  const sheet = context.getInstance(source)
  const corners = source.toCellRef(context)
  if (!sheet || !corners) return source.resolve(context) as ErrorValue

  const [from, to] = corners.getCells() as [CellCoord, CellCoord]
  const height = to.row - from.row + 1
  const width = to.col - from.col + 1
  const usedHeight = Math.min(height, sheet.countRows() - from.row)
  const usedWidth = Math.min(width, sheet.countCols() - from.col)
  const size = { height, width, hasAllRows: source.isColRef(), hasAllCols: source.isRowRef() }
  if (usedHeight <= 0 || usedWidth <= 0) {
    return use({ ...toArea([[]]), ...size, usedHeight: 0 })
  }
  return context.createRangeVector(corners, keepNullReading, vector =>
    use({
      ...size,
      usedHeight,
      usedWidth,
      indexes: vector.indexes,
      getValue: (row, col) =>
        row < usedHeight && col < usedWidth
          ? vector.getCellValue(from.row + row, from.col + col)
          : null,
      isSparse: () => vector.isSparse(),
      forEachHeld: visit =>
        vector.forEachHeldCell((row, col) => visit(row - from.row, col - from.col)),
      findHeldRow: (row, step) => vector.findHeldRow(from.row + row, step) - from.row,
    }),
  )
}

export function getExtent(source: EvalValue, context: EvalContext): Extent | ErrorValue {
  return useArea(source, context, ({ height, width, hasAllRows, hasAllCols }) => {
    return { height, width, hasAllRows, hasAllCols }
  })
}

export function hasSameHeight(one: Extent, other: Extent): boolean {
  return one.height === other.height || (one.hasAllRows && other.hasAllRows)
}

export function hasSameWidth(one: Extent, other: Extent): boolean {
  return one.width === other.width || (one.hasAllCols && other.hasAllCols)
}

/** The rows of a range or an array; one value is an array of itself. Empty cells are null. */
export function readRows(source: EvalValue, context: EvalContext): Matrix {
  return asMatrix(source.resolve(context, keepNullReading) as Whole<Scalar>)
}

function toArea(rows: Matrix): CellArea {
  const height = rows.length
  // The list of what stands beyond the end of a sheet has no rows.
  const width = rows[0]?.length ?? 0
  return {
    height,
    width,
    usedHeight: height,
    usedWidth: width,
    hasAllRows: false,
    hasAllCols: false,
    getValue: (row, col) => rows[row]?.[col] ?? null,
    isSparse: () => false,
    forEachHeld(visit) {
      for (let row = 0; row < height; row++) for (let col = 0; col < width; col++) visit(row, col)
    },
    findHeldRow: row => row,
  }
}
