import { type Area, isInside } from '../area.ts'
import { emptyText } from './cell-values.ts'
import type { SettledCell } from './settled-cell.ts'

/** Comparisons of cells with areas. After so many, all formulas count as computed. */
const mostComparisons = 5_000_000

/** Whether any formula has a result. Some programs store 0 or an empty text for each and leave it to others to compute them. */
export function hasAnyResult(cells: readonly SettledCell[]): boolean {
  return cells.some(({ hasResult, isZero, entry }) => hasResult && !isZero && entry.v !== emptyText)
}

/** The cells of a sheet whose values are only known once their formulas are computed. */
export class UncomputedCells {
  readonly #cells: readonly SettledCell[]
  #comparisons = 0

  constructor(settled: readonly SettledCell[]) {
    const hasResults = hasAnyResult(settled)
    this.#cells = settled.filter(
      ({ hasResult, isZero, isError }) => !isError && (!hasResult || (isZero && !hasResults)),
    )
  }

  isAnyIn(areas: readonly Area[]): boolean {
    this.#comparisons += areas.length * this.#cells.length
    if (this.#comparisons > mostComparisons) return false
    return this.#cells.some(({ row, col }) => areas.some(area => isInside(area, row, col)))
  }
}
