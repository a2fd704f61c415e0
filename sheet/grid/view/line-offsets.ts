import { findSegmentIndex, upperBound } from '../../shared/sorted-search.ts'
import type { LayoutPx } from '../geometry.ts'

/**
 * Where each row, or column, begins. A hidden one has no size and shares its place with the next. Entry
 * `count` is the end of the last.
 */
export class LineOffsets {
  #offsets = new Float64Array(1)

  get count(): number {
    return this.#offsets.length - 1
  }

  /** Of the first line. */
  get start(): LayoutPx {
    return this.#offsets[0]!
  }

  get end(): LayoutPx {
    return this.#offsets[this.count]!
  }

  /** Undefined beyond the end of the last line. */
  at(index: number): LayoutPx | undefined {
    return this.#offsets[index]
  }

  fill(count: number, start: LayoutPx, sizeOf: (index: number) => LayoutPx): void {
    if (count !== this.count) this.#offsets = new Float64Array(count + 1)
    const offsets = this.#offsets
    let offset = start
    offsets[0] = offset
    for (let index = 0; index < count; index++) {
      offset += sizeOf(index)
      offsets[index + 1] = offset
    }
  }

  /** Only these lines, in ascending order, have other sizes. The others are moved, not asked. */
  refresh(lines: readonly number[], sizeOf: (index: number) => LayoutPx): void {
    const offsets = this.#offsets
    let moved = 0
    for (const [at, line] of lines.entries()) {
      const size = offsets[line + 1]! - offsets[line]!
      if (moved !== 0) offsets[line]! += moved
      const grown = sizeOf(line) - size
      moved += grown
      const next = lines[at + 1] ?? this.count + 1
      if (moved !== 0) for (let index = line + 1; index < next; index++) offsets[index]! += moved
    }
  }

  /** The line at the place; the outer lines also hold what lies outside. */
  find(offset: LayoutPx): number {
    return findSegmentIndex(this.#offsets, offset)
  }

  /** The visible lines between the two, both inside. Long hidden runs are jumped over. */
  listVisible(first: number, last: number): number[] {
    const offsets = this.#offsets
    const lines: number[] = []
    let index = first
    while (index <= last) {
      if (offsets[index + 1]! > offsets[index]!) lines.push(index++)
      else index = Math.max(index + 1, upperBound(offsets, offsets[index]!) - 1)
    }
    return lines
  }
}
