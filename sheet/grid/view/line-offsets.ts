import { findSegmentIndex, upperBound } from '../../shared/sorted-search.ts'
import type { LayoutPx, SheetPx } from '../geometry.ts'

/**
 * Where each row, or column, begins. A hidden one has no size and shares its place with the next. Entry
 * `count` is the end of the last.
 */
export class LineOffsets {
  /** At zoom 1, so that a pinch needn't ask each line for its size */
  #plain = new Float64Array(1)
  #offsets = new Float64Array(1)
  #zoom = 1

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

  /** From the first line to the last one, both included, as far as there are any. */
  measure(first: number, last: number): SheetPx {
    const { count } = this
    return this.#plain[Math.min(last + 1, count)]! - this.#plain[Math.min(first, count)]!
  }

  fill(count: number, start: SheetPx, sizeOf: (index: number) => SheetPx): void {
    if (count !== this.count) {
      this.#plain = new Float64Array(count + 1)
      this.#offsets = new Float64Array(count + 1)
    }
    const plain = this.#plain
    let offset = start
    plain[0] = offset
    for (let index = 0; index < count; index++) {
      offset += sizeOf(index)
      plain[index + 1] = offset
    }
    this.setZoom(this.#zoom)
  }

  setZoom(zoom: number): void {
    this.#zoom = zoom
    const [plain, offsets] = [this.#plain, this.#offsets]
    for (let index = 0; index < plain.length; index++) offsets[index] = plain[index]! * zoom
  }

  /** Only these lines, in ascending order, have other sizes. The others are moved, not asked. */
  refresh(lines: readonly number[], sizeOf: (index: number) => SheetPx): void {
    const plain = this.#plain
    let moved = 0
    let isChanged = false
    for (const [at, line] of lines.entries()) {
      const size = plain[line + 1]! - plain[line]!
      if (moved !== 0) plain[line]! += moved
      const grown = sizeOf(line) - size
      moved += grown
      isChanged ||= grown !== 0
      const next = lines[at + 1] ?? this.count + 1
      if (moved !== 0) for (let index = line + 1; index < next; index++) plain[index]! += moved
    }
    if (isChanged) this.setZoom(this.#zoom)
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
