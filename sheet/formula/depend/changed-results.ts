import { getCellNumber } from '../../model/cells/cell-number.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import type { Coord } from '../../range/coord.ts'
import { CellRangeRef, type PlacedRef } from '../../syntax/references.ts'

/** The cells of a sheet whose formulas give something else than the file stores. */
export class ChangedResults {
  readonly #cells = new Set<number>()

  get size(): number {
    return this.#cells.size
  }

  add({ row, col }: Readonly<Coord>): void {
    this.#cells.add(getCellNumber(row, col))
  }

  /** Goes through the cells of the area where these are fewer: a hundred thousand formulas may ask for one cell each. */
  isAnyIn(area: PlacedRef): boolean {
    if (area instanceof CellRangeRef) {
      const { from, to } = area
      const lastCol = Math.min(to.col, sheetLimits.cols - 1)
      if ((to.row - from.row + 1) * (lastCol - from.col + 1) < this.#cells.size) {
        for (let row = from.row; row <= to.row; row++) {
          for (let col = from.col; col <= lastCol; col++) {
            if (this.#cells.has(getCellNumber(row, col))) return true
          }
        }
        return false
      }
    }
    for (const cell of this.#cells) {
      if (area.includes(Math.floor(cell / sheetLimits.cols), cell % sheetLimits.cols)) return true
    }
    return false
  }
}
