import { getCellNumber } from '../../model/cells/cell-number.ts'

// Many screens of cells. Who goes through more, such as a whole column, has all forgotten now and then.
const maxCount = 100_000

/** What rules found for the cells that were looked at, whether these are stored or not. */
export class CellResults<Result> {
  readonly #results = new Map<number, Result>()

  /** Time to forget them all, and what was kept to follow them. */
  get isFull(): boolean {
    return this.#results.size >= maxCount
  }

  /** Undefined for a cell that wasn't looked at since it last changed. */
  get(row: number, col: number): Result | undefined {
    return this.#results.get(getCellNumber(row, col))
  }

  set(row: number, col: number, result: Result): void {
    this.#results.set(getCellNumber(row, col), result)
  }

  /** Answers whether there was one. */
  delete(row: number, col: number): boolean {
    return this.#results.delete(getCellNumber(row, col))
  }

  clear(): void {
    this.#results.clear()
  }
}
