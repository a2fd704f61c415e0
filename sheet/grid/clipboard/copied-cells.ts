import { partitionPoint } from '#common/partition-point.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { RangeTree } from '../../range/range-tree.ts'
import { SheetRange } from '../../range/sheet-range.ts'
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
  readonly #sheet: Sheet
  /** Merged cells by the places of their rows, from left to right. Looked up when a row is asked for. */
  readonly #merged: (readonly CopiedCell[] | undefined)[] = []
  readonly #joined = new RangeTree()

  /**
   * Cells that are `joined` are one in the copy alone. They hold all of the merged ones that they
   * reach into.
   */
  constructor(sheet: Sheet, range: SheetRange, joined: readonly SheetRange[] = []) {
    this.#sheet = sheet
    for (const cells of joined) this.#joined.insert(cells)
    this.rows = range.listRows().filter(row => !sheet.isHiddenRow(row))
    this.cols = range.listCols().filter(col => !sheet.isHiddenCol(col))
  }

  get count(): number {
    return this.rows.length * this.cols.length
  }

  at(rowPlace: number, colPlace: number): CopiedCell {
    this.#merged[rowPlace] ??= this.#findMerged(this.rows[rowPlace]!)
    const merged = this.#merged[rowPlace]
    if (merged.length > 0) {
      const cell = merged[partitionPoint(merged, one => one.colPlace <= colPlace) - 1]
      if (cell && colPlace < cell.colPlace + cell.colSpan) return cell
    }
    const source = { row: this.rows[rowPlace]!, col: this.cols[colPlace]! }
    return { source, rowPlace, colPlace, rowSpan: 1, colSpan: 1 }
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

  #findMerged(row: number): readonly CopiedCell[] {
    const whole = new SheetRange(row, this.cols[0]!, row, this.cols.at(-1)!)
    const joined = this.#joined.getOverlap(whole)
    const merged = this.#sheet.getMergePlugin()?.getOverlap(whole) ?? []
    return merged
      .filter(range => !joined.some(cells => cells.includesRange(range)))
      .concat(joined)
      .map(({ from, to }) => {
        const [rowPlace, rowEnd] = findPlaces(this.rows, from.row, to.row)
        const [colPlace, colEnd] = findPlaces(this.cols, from.col, to.col)
        const [rowSpan, colSpan] = [rowEnd - rowPlace, colEnd - colPlace]
        return { source: from, rowPlace, colPlace, rowSpan, colSpan }
      })
      .filter(({ colSpan }) => colSpan > 0)
      .sort((one, other) => one.colPlace - other.colPlace)
  }
}

/** The place of the first line between the two, and the place after the last one. */
function findPlaces(lines: readonly number[], first: number, last: number): [number, number] {
  return [lowerBound(lines, first), lowerBound(lines, last + 1)]
}
