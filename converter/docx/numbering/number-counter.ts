import { levelCount } from '../text-limits.ts'
import type { NumberingDefinition } from './numbering-definitions.ts'

/** Counts the items of all lists in the order in which they stand in the document. */
export class NumberCounter {
  /** By family, the number given last on each level; undefined where the next one begins anew. */
  readonly #numbers = new Map<string, (number | undefined)[]>()
  readonly #begun = new Set<string>()

  /** The numbers of the next item on `level` and of those above it. */
  next(definition: NumberingDefinition, level: number): readonly number[] {
    let numbers = this.#numbers.get(definition.family)
    if (!numbers) {
      numbers = new Array<number | undefined>(levelCount).fill(undefined)
      this.#numbers.set(definition.family, numbers)
    }
    const { starts } = definition
    if (!this.#begun.has(definition.id)) {
      this.#begun.add(definition.id)
      for (const restarted of definition.restarts) numbers[restarted] = undefined
    }
    for (let above = 0; above < level; above++) numbers[above] ??= starts[above]
    const last = numbers[level]
    numbers[level] = last === undefined ? starts[level] : last + 1
    for (let below = level + 1; below < levelCount; below++) {
      const after = definition.levels[below]?.restartsAfter
      if (after === undefined || level < after) numbers[below] = undefined
    }
    // Down to this level, all numbers are set by now.
    return numbers.slice(0, level + 1) as number[]
  }
}
