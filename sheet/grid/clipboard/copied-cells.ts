import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { lowerBound } from '../../shared/sorted-search.ts'

/** A cell of the copy, or several merged ones, of which only those count that are copied. */
export interface CopiedCell {
  /** Whose content it shows. Of merged cells this one may be hidden, or lie outside what is copied. */
  readonly source: Coord
  /** The first place that it takes, in the lists of copied rows and columns. */
  readonly rowPlace: number
  readonly colPlace: number
  readonly rowSpan: number
  readonly colSpan: number
}

/** A range without its hidden rows and columns, in which merged cells are one. */
export class CopiedCells {
  readonly rows: readonly number[]
  readonly cols: readonly number[]
  /** By each place that they take. */
  readonly #merged = new Map<number, CopiedCell>()

  constructor(sheet: Sheet, range: SheetRange) {
    this.rows = range.listRows().filter(row => !sheet.isHiddenRow(row))
    this.cols = range.listCols().filter(col => !sheet.isHiddenCol(col))
    for (const merged of sheet.getMergePlugin()?.getOverlap(range) ?? []) this.#addMerged(merged)
  }

  get count(): number {
    return this.rows.length * this.cols.length
  }

  at(rowPlace: number, colPlace: number): CopiedCell {
    const source = { row: this.rows[rowPlace]!, col: this.cols[colPlace]! }
    return (
      this.#merged.get(this.indexOf(rowPlace, colPlace)) ?? {
        source,
        rowPlace,
        colPlace,
        rowSpan: 1,
        colSpan: 1,
      }
    )
  }

  /** From left to right, merged ones only where they begin. */
  *listRow(rowPlace: number): Generator<CopiedCell> {
    for (let colPlace = 0; colPlace < this.cols.length; colPlace++) {
      const cell = this.at(rowPlace, colPlace)
      if (cell.rowPlace === rowPlace && cell.colPlace === colPlace) yield cell
    }
  }

  /** Places count row by row. */
  indexOf(rowPlace: number, colPlace: number): number {
    return rowPlace * this.cols.length + colPlace
  }

  #addMerged({ from, to }: SheetRange): void {
    const [rowPlace, rowEnd] = findPlaces(this.rows, from.row, to.row)
    const [colPlace, colEnd] = findPlaces(this.cols, from.col, to.col)
    const cell: CopiedCell = {
      source: from,
      rowPlace,
      colPlace,
      rowSpan: rowEnd - rowPlace,
      colSpan: colEnd - colPlace,
    }
    for (let row = rowPlace; row < rowEnd; row++) {
      for (let col = colPlace; col < colEnd; col++) this.#merged.set(this.indexOf(row, col), cell)
    }
  }
}

/** The place of the first line between the two, and the place after the last one. */
function findPlaces(lines: readonly number[], first: number, last: number): [number, number] {
  return [lowerBound(lines, first), lowerBound(lines, last + 1)]
}
