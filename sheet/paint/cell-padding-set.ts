import type { MergeCommands } from '../model/plugin/editing-plugins.ts'
import type { MergedCells } from '../model/plugin/sheet-plugins.ts'
import type { RangeJson } from '../model/workbook/snapshot.ts'
import { SheetRange } from '../range/sheet-range.ts'

/** Cells whose texts make room for the buttons of a filter, and the range of that filter. */
export class CellPaddingSet {
  readonly range: RangeJson
  readonly #cells = new Set<string>()

  constructor(range: RangeJson) {
    this.range = range
  }

  /** Of merged cells in the header row only the first counts, as it has the text. */
  static ofFilter(
    range: RangeJson,
    merges: (MergedCells & MergeCommands) | undefined,
  ): CellPaddingSet {
    const [top, left, , right] = range
    const cells = new CellPaddingSet(range)
    for (let col = left; col <= right; col++) cells.add(top, col)
    for (const merged of merges?.getOverlap(new SheetRange(top, left, top, right)) ?? []) {
      const [mergedTop, first, , last] = merged.toArray()
      for (let col = Math.max(first, left); col <= Math.min(last, right); col++) {
        cells.remove(top, col)
      }
      cells.add(mergedTop, first)
    }
    return cells
  }

  add(row: number, col: number): void {
    this.#cells.add(`${row}-${col}`)
  }

  remove(row: number, col: number): void {
    this.#cells.delete(`${row}-${col}`)
  }

  has(row: number, col: number): boolean {
    return this.#cells.has(`${row}-${col}`)
  }
}
