import { partitionPoint } from '#common/partition-point.ts'
import type { TextRange } from './document-head.ts'

/** Ranges of characters or bytes, in order and without overlaps. */
export class OrderedRanges<Range extends TextRange> {
  readonly #ranges: readonly Range[]
  /** Index of the one found last. Texts are read from the front, so it is mostly this one or the next. */
  #last = 0

  constructor(ranges: readonly Range[]) {
    this.#ranges = ranges
  }

  /** The range that the place lies in, or else the next one behind it. */
  from(place: number): Range | undefined {
    const ranges = this.#ranges
    for (const index of [this.#last, this.#last + 1]) {
      const range = ranges[index]
      if (range && range.from <= place && place < range.to) {
        this.#last = index
        return range
      }
    }
    this.#last = partitionPoint(ranges, ({ to }) => to <= place)
    return ranges[this.#last]
  }
}
