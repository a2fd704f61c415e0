import type { EvalItem } from './workbook-access.ts'

/** The formulas under evaluation, each waiting for the next. */
export class CircularFootprint {
  #stack: EvalItem[] = []
  readonly #items = new Set<EvalItem>()
  /**
   * By each formula of a circle: of the formulas that it was seen to wait for, the one lowest in the stack. Kept until the
   * stack is empty.
   */
  readonly #circles = new Map<EvalItem, EvalItem>()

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
    if (this.#stack.length === 0) this.#circles.clear()
    return item
  }

  top(): EvalItem | undefined {
    return this.#stack.at(-1)
  }

  /** Marks all that wait for one another from the given formula on. */
  markCircularReferences(item: EvalItem): void {
    const at = this.#stack.indexOf(item)
    if (at === -1) return
    for (const one of this.#stack.slice(at)) {
      one.markCircularReference()
      const lowest = this.#circles.get(one)
      if (!lowest || !this.#items.has(lowest) || this.#stack.indexOf(lowest) > at) {
        this.#circles.set(one, item)
      }
    }
  }

  /**
   * The value of a circular formula is read. Where its circle still waits, the reader is a part of that,
   * though it never comes to evaluate a waiting formula itself.
   */
  joinCircle(item: EvalItem): void {
    // Formulas that were evaluated several times, in another order each time, may lead to one another in a ring.
    const passed = new Set<EvalItem>()
    let lowest = this.#circles.get(item)
    while (lowest && !this.#items.has(lowest) && !passed.has(lowest)) {
      passed.add(lowest)
      lowest = this.#circles.get(lowest)
    }
    // Does nothing for one that waits no longer.
    if (lowest) this.markCircularReferences(lowest)
  }

  /** The first waits for the second, and so on. */
  list(): readonly EvalItem[] {
    return [...this.#stack]
  }

  clear(): void {
    this.#stack = []
    this.#items.clear()
    this.#circles.clear()
  }
}
