import type { Axis } from '../range/coord.ts'
import type { SheetRange } from '../range/sheet-range.ts'
import { joinSpans, type Span } from '../range/span.ts'

/** Puts whole numbers that come in ascending order into runs without gaps. */
export class RunBuilder {
  readonly #runs: { from: number; to: number }[] = []

  constructor(numbers: Iterable<number> = []) {
    for (const number of numbers) this.push(number)
  }

  push(number: number): void {
    const last = this.#runs.at(-1)
    if (last && number === last.to + 1) last.to = number
    else this.#runs.push({ from: number, to: number })
  }

  getResult(): readonly Span[] {
    return this.#runs
  }
}

/** The rows, or columns, that the ranges cover, in ascending order. Those that touch are one. */
export function mergeAxisSpans(ranges: readonly SheetRange[], axis: Axis): Span[] {
  const spans = ranges.map(range => ({
    from: range.getTopLeftCorner()[axis],
    to: range.getBottomRightCorner()[axis],
  }))
  return joinSpans(spans)
}
