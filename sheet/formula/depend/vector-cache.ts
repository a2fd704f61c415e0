import type { CellRangeRef } from '../../syntax/references.ts'
import type { FormulaRange } from './formula-range.ts'
import { VectorItem } from './vector-item.ts'

/** Each keeps the values of a whole range. */
const maxVectors = 10

/** The large ranges of a sheet that formulas searched in last. */
export class VectorCache {
  /** The one that was used last is at the end. */
  readonly #items = new Map<FormulaRange<CellRangeRef>, VectorItem>()

  getVectorItem(range: FormulaRange<CellRangeRef>): VectorItem {
    const known = this.#items.get(range)
    const item = known ?? new VectorItem(range, () => this.#items.delete(range))
    if (known) this.#items.delete(range)
    else if (this.#items.size >= maxVectors) this.#items.values().next().value!.release()
    this.#items.set(range, item)
    return item
  }

  has(range: FormulaRange<CellRangeRef>): boolean {
    return this.#items.has(range)
  }

  clear(): void {
    for (const item of [...this.#items.values()]) item.clear()
  }
}
