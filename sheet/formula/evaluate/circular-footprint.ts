import type { EvalItem } from './workbook-access.ts'

/** The formulas under evaluation, each waiting for the next. */
export class CircularFootprint {
  #stack: EvalItem[] = []
  readonly #items = new Set<EvalItem>()

  get size(): number {
    return this.#stack.length
  }

  /** False when the formula is waiting already, and so would wait for itself. */
  push(item: EvalItem): boolean {
    if (this.#items.has(item)) return false
    this.#stack.push(item)
    this.#items.add(item)
    return true
  }

  pop(): EvalItem | undefined {
    const item = this.#stack.pop()
    if (item) this.#items.delete(item)
    return item
  }

  top(): EvalItem | undefined {
    return this.#stack.at(-1)
  }

  /** Marks all that wait for one another from the given formula on. */
  markCircularReferences(item: EvalItem): void {
    const at = this.#stack.indexOf(item)
    if (at !== -1) for (const one of this.#stack.slice(at)) one.markCircularReference()
  }

  clear(): void {
    this.#stack = []
    this.#items.clear()
  }
}
