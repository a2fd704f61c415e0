import type { Sheet } from '../../model/cells/sheet.ts'
import { lowerBound, upperBound } from '../../shared/sorted-search.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'

/** A guess: of ranges with more columns than this, few rows will be full. Where it is wrong, searches take longer. */
const manyCols = 100

type RowSpan = readonly [first: number, last: number]

/**
 * Tells where in a sheet a value can be: in stored cells, and where formulas fill others. One formatted cell
 * at its end makes a sheet a million rows long, and whole columns are what most formulas name.
 */
export class HeldCells {
  readonly #sheet: Sheet
  /** Rows that the results of formulas fill. Undefined until somebody asks, and after `forgetSpills`. */
  #spills: readonly RowSpan[] | undefined
  /** The rows that the sheet had when `#spills` was listed: more of a result shows when it grows. */
  #rowCount = 0
  /** All rows with values: those of `#filled` and `#spills` together */
  #rows: readonly number[] | undefined
  #filled: readonly number[] | undefined

  constructor(sheet: Sheet) {
    this.#sheet = sheet
  }

  /** The results of formulas fill other cells than they did. */
  forgetSpills(): void {
    this.#spills = undefined
  }

  /** Formulas fill cells that aren't stored. */
  get hasSpills(): boolean {
    return this.#listSpills().length > 0
  }

  /** In ascending order. */
  listRows(top: number, bottom: number): readonly number[] {
    const rows = this.#listRows()
    return rows.slice(lowerBound(rows, top), upperBound(rows, bottom))
  }

  /**
   * Whether most cells of the range are empty, as far as that can be told quickly: most rows have no cells, or there
   * are so many columns that few rows will fill them.
   */
  isSparse({ from, to }: CellRangeRef): boolean {
    const rows = this.#listRows()
    const count = upperBound(rows, to.row) - lowerBound(rows, from.row)
    return 2 * count < to.row - from.row + 1 || to.col - from.col >= manyCols
  }

  /** Row by row. Once formulas fill cells of the sheet, all cells of the rows count, as those aren't stored. */
  forEachCell({ from, to }: CellRangeRef, visit: (row: number, col: number) => void): void {
    const worksheet = this.#sheet.getDataModel()
    const { hasSpills } = this
    for (const row of this.listRows(from.row, to.row)) {
      const cells = worksheet.getRow(row)?.cells ?? []
      const last = hasSpills ? to.col : Math.min(to.col, cells.length - 1)
      for (let col = from.col; col <= last; col++) if (hasSpills || cells[col]) visit(row, col)
    }
  }

  /** The nearest row with a value in the direction, this one included. Beyond all rows where there is none. */
  findRow(row: number, step: 1 | -1): number {
    const rows = this.#listRows()
    if (step > 0) return rows[lowerBound(rows, row)] ?? Number.POSITIVE_INFINITY
    return rows[upperBound(rows, row) - 1] ?? -1
  }

  #listRows(): readonly number[] {
    const spills = this.#listSpills()
    const filled = this.#sheet.getDataModel().listFilledRows()
    if (spills.length === 0) return filled
    if (filled !== this.#filled || !this.#rows) {
      this.#filled = filled
      this.#rows = unite(filled, spills)
    }
    return this.#rows
  }

  #listSpills(): readonly RowSpan[] {
    const rowCount = this.#sheet.countRows()
    if (this.#spills && rowCount === this.#rowCount) return this.#spills
    this.#rowCount = rowCount
    const spills: RowSpan[] = []
    for (const range of dependenciesOf(this.#sheet).getSpillContainer().getAllFormulaRanges()) {
      if (!range.getSpillItem()) continue
      const { from, to } = range.getRange()
      spills.push([from.row, Math.min(to.row, rowCount - 1)])
    }
    this.#spills = spills.sort(([one], [other]) => one - other)
    this.#rows = undefined
    return this.#spills
  }
}

/** Rows and spans are in ascending order; spans may overlap. */
function unite(rows: readonly number[], spans: readonly RowSpan[]): number[] {
  const united: number[] = []
  let at = 0
  let next = 0
  for (const [first, last] of spans) {
    while (at < rows.length && rows[at]! < first) united.push(rows[at++]!)
    for (let row = Math.max(first, next); row <= last; row++) united.push(row)
    next = Math.max(next, last + 1)
    while (at < rows.length && rows[at]! < next) at++
  }
  for (; at < rows.length; at++) united.push(rows[at]!)
  return united
}
