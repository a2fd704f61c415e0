import { partitionPoint } from '#common/partition-point.ts'

/** Where measured rows begin in the scroll content. Rows that weren't measured have the usual height. */
export class RowOffsets {
  /** px; the last entry is the height of all rows */
  readonly #tops: Float64Array
  readonly #heights: Float64Array

  constructor(count: number, heightOf: (position: number) => number) {
    this.#heights = Float64Array.from({ length: count }, (_, position) => heightOf(position))
    this.#tops = new Float64Array(count + 1)
    this.#addUp(0)
  }

  get count(): number {
    return this.#heights.length
  }

  get total(): number {
    return this.#tops[this.count] ?? 0
  }

  topOf(position: number): number {
    return this.#tops[position] ?? 0
  }

  /** Takes the heights of rows that follow each other. */
  measure(start: number, heights: readonly (number | undefined)[]): void {
    const changed = heights.findIndex(
      (height, i) => height !== undefined && height !== this.#heights[start + i],
    )
    if (changed < 0) return
    for (const [i, height] of heights.entries()) {
      if (height !== undefined) this.#heights[start + i] = height
    }
    this.#addUp(start + changed)
  }

  /** The first row whose top is this one or further down */
  firstFrom(top: number): number {
    // The last of the tops is no row's, but the end of all.
    return Math.min(
      partitionPoint(this.#tops, rowTop => rowTop < top),
      this.count,
    )
  }

  #addUp(from: number): void {
    for (let position = from; position < this.count; position += 1) {
      this.#tops[position + 1] = this.#tops[position]! + this.#heights[position]!
    }
  }
}
