import type { FormulaItem } from './formula-item.ts'

/** A formula that found no room inside of those that read it, and must be evaluated before them */
export interface NeededFormula {
  readonly item: FormulaItem
  /** Those that waited for it when it was asked for, the first one first */
  readonly readers: readonly FormulaItem[]
}

/**
 * Formulas that are evaluated one after the other, as there is no room for them inside of each other. Each waits for the
 * next. The last one is tried; once it has a value, the one before is tried again.
 */
export class WaitingFormulas {
  readonly #order: FormulaItem[]
  /** The formulas of `#order` */
  readonly #waiting: Set<FormulaItem>
  /** By each formula of `#order`: those through which it waits for the next */
  readonly #readers = new Map<FormulaItem, readonly FormulaItem[]>()
  /** Formulas that wait for themselves, around circles too long to be seen at once */
  readonly #circular = new Set<FormulaItem>()

  constructor(first: FormulaItem) {
    this.#order = [first]
    this.#waiting = new Set(this.#order)
  }

  get last(): FormulaItem | undefined {
    return this.#order.at(-1)
  }

  isCircular(item: FormulaItem): boolean {
    return this.#circular.has(item)
  }

  /**
   * The last one was tried and needs another one first. Gives the circular formulas that lack their error: the one that
   * was tried has lost it, and others are found to be circular now.
   */
  addNeeded({ item: needed, readers }: NeededFormula): Iterable<FormulaItem> {
    const tried = this.last!
    this.#readers.set(tried, readers)
    const found = new Set(this.#circular.has(tried) ? [tried] : [])
    if (this.#waiting.has(needed)) {
      found.add(needed)
      for (const one of this.#order.slice(this.#order.indexOf(needed))) {
        for (const reader of this.#readers.get(one) ?? []) found.add(reader)
      }
    } else {
      this.#order.push(needed)
      this.#waiting.add(needed)
    }
    for (const one of found) this.#circular.add(one)
    return found
  }

  /** The last one has its value. */
  removeLast(): void {
    const item = this.#order.pop()
    if (item) this.#waiting.delete(item)
  }
}
