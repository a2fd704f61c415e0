import type { WholeLines } from '../text/whole-lines.ts'

/** Rows are whole px high, which adds up over a table: what they are too high altogether, the next ones make up for. */
export class RowExcess {
  /** px of all rows that have ended */
  #excess = 0
  #highest: WholeLines | undefined

  get excess(): number {
    return this.#excess
  }

  /** The lines of a cell in this row have been read. */
  add(lines: WholeLines): void {
    if (!this.#highest || lines.height > this.#highest.height) this.#highest = lines
  }

  /** `least` is how many px high the row is in any case. */
  endRow(least: number): void {
    if (this.#highest && this.#highest.height > least) this.#excess = this.#highest.excess
    this.#highest = undefined
  }
}
