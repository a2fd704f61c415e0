import type { Axis } from './coord.ts'
import type { MoveSection, MoveSections } from './move-sections.ts'
import {
  type Branch,
  buildRoot,
  createInner,
  createLeaf,
  deleteEntry,
  insertEntry,
  toEntry,
  updateFrom,
} from './range-branch.ts'
import { compareByRow } from './range-order.ts'
import type { SheetRange } from './sheet-range.ts'

/** Finds ranges by their place, such as the merged cells of a sheet, and follows changes of the sheet. An R-tree. */
export class RangeTree {
  #root: Branch | null = null
  #count = 0

  /** Replaces the content. Sorts the given list. */
  init(ranges: SheetRange[]): void {
    ranges.sort(compareByRow)
    this.#count = ranges.length
    this.#root = ranges.length > 0 ? buildRoot(ranges) : null
  }

  /** Equal ranges may be stored more than once. */
  insert(range: SheetRange): void {
    this.#count++
    const entry = toEntry(range)
    if (!this.#root) {
      this.#root = createLeaf([entry])
      return
    }
    const sibling = insertEntry(this.#root, entry)
    if (sibling) this.#root = createInner([this.#root, sibling])
  }

  /** Removes one range that equals the given one, and answers whether there was any. */
  delete(range: SheetRange): boolean {
    if (!this.#root || !deleteEntry(this.#root, range)) return false
    this.#count--
    const [first] = this.#root.children
    if (!first) this.#root = null
    else if (!this.#root.isLeaf && this.#root.children.length === 1) this.#root = first as Branch
    return true
  }

  /** Whether a range is stored that equals this one. */
  search(range: SheetRange): boolean {
    const isThere = (branch: Branch): boolean => {
      if (!branch.range.includesRange(range)) return false
      return branch.isLeaf
        ? branch.children.some(entry => entry.range.isEqual(range))
        : branch.children.some(isThere)
    }
    return this.#root !== null && isThere(this.#root)
  }

  hasOverlap(range: SheetRange): boolean {
    const overlaps = (branch: Branch): boolean => {
      if (!branch.range.overlaps(range)) return false
      return branch.isLeaf
        ? branch.children.some(entry => entry.range.overlaps(range))
        : branch.children.some(overlaps)
    }
    return this.#root !== null && overlaps(this.#root)
  }

  /** Copies of the stored ranges that overlap the given one. */
  getOverlap(range: SheetRange): SheetRange[] {
    const found: SheetRange[] = []
    const collect = (branch: Branch): void => {
      if (!branch.range.overlaps(range)) return
      if (!branch.isLeaf) {
        branch.children.forEach(collect)
        return
      }
      for (const entry of branch.children) {
        if (entry.range.overlaps(range)) found.push(entry.range.clone())
      }
    }
    if (this.#root) collect(this.#root)
    return found
  }

  getCount(): number {
    return this.#count
  }

  /** The smallest range around all. */
  getCoverRange(): SheetRange | null {
    return this.#root?.range.clone() ?? null
  }

  /** Copies of all stored ranges, in an order that only changes with the content. */
  *traverse(): Generator<SheetRange> {
    const waiting = this.#root ? [this.#root] : []
    for (let branch = waiting.pop(); branch; branch = waiting.pop()) {
      if (branch.isLeaf) for (const entry of branch.children) yield entry.range.clone()
      else waiting.push(...[...branch.children].reverse())
    }
  }

  onCreateRowCol(axis: Axis, index: number, count: number): void {
    if (this.#root)
      updateFrom(this.#root, axis, index, range => range.createRowCol(axis, index, count))
  }

  /** Drops what is gone or has one cell left. */
  onRemoveRowCol(axis: Axis, index: number, count: number): void {
    const end = index + count - 1
    for (const range of this.getInLines(axis, { start: index, end })) {
      const rest = range.diff(axis, index, count)
      if (!rest || rest.isSingle()) this.delete(range)
    }
    // Something is left of every other range, and so of every branch: no answer of `removeRowCol` matters here.
    if (this.#root)
      updateFrom(this.#root, axis, index, range => range.removeRowCol(axis, index, count))
  }

  /** Drops what reaches out of a block. */
  onMoveRowCol(axis: Axis, { sec: [first, second] }: MoveSections): void {
    const fromFirst = this.#takeFromLines(axis, first)
    const fromSecond = this.#takeFromLines(axis, second)
    for (const range of fromFirst) this.insert(range.shift(axis, second.amount))
    for (const range of fromSecond) this.insert(range.shift(axis, -first.amount))
  }

  /** Those that have cells in the lines. */
  getInLines(axis: Axis, { start, end }: Pick<MoveSection, 'start' | 'end'>): SheetRange[] {
    const lines = this.getCoverRange()
    if (!lines) return []
    lines.from[axis] = start
    lines.to[axis] = end
    return this.getOverlap(lines)
  }

  /** Removes all that overlap the lines, and gives those that lie wholly in them. */
  #takeFromLines(axis: Axis, section: MoveSection): SheetRange[] {
    const ranges = this.getInLines(axis, section)
    for (const range of ranges) this.delete(range)
    return ranges.filter(({ from, to }) => section.start <= from[axis] && to[axis] <= section.end)
  }
}

/** Whether any two of the ranges share a cell. */
export function hasOverlappingRanges(ranges: readonly SheetRange[]): boolean {
  const tree = new RangeTree()
  for (const range of ranges) {
    if (tree.hasOverlap(range)) return true
    tree.insert(range)
  }
  return false
}
