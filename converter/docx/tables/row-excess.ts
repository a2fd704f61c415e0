import type { CellLines } from './cell-lines.ts'

/** How much too high the rows of a table are altogether, as borders are drawn whole px wide (see `CellLines`). */
export class RowExcess {
  /** px of all rows that have ended */
  #excess = 0
  #highest: CellLines | undefined

  get excess(): number {
    return this.#excess
  }

  /** The lines of a cell in this row have been read. */
  add(lines: CellLines): void {
    if (!this.#highest || lines.height > this.#highest.height) this.#highest = lines
  }

  /** `least` is how many px high the row is in any case. */
  endRow(least: number): void {
    if (this.#highest && this.#highest.height > least) this.#excess = this.#highest.excess
    this.#highest = undefined
  }
}
