/*
 * Keeps the merged ranges of a sheet in one range tree and answers questions about cells and
 * selections from it. The tree is filled from the stored list at start. After that, merging and
 * unmerging change it range by range, with hooks and a notice to the sheet, while created,
 * removed, moved or sorted lines shift what it holds and give the notice without the merge hooks.
 * Ranges leave as plain arrays, and such arrays can be merged again.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { keepApart } from '../../range/apart-ranges.ts'
import { type Axis, axes, type Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { RangeTree } from '../../range/range-tree.ts'
import { SheetRange } from '../../range/sheet-range.ts'

/** Cells that are shown and selected as one, with the content of the first. They never overlap. */
export class MergeCellPlugin extends SheetPlugin {
  static readonly pluginName = 'orliMergeCell'

  readonly #ranges = new RangeTree()

  constructor(sheet: Sheet) {
    super(sheet, MergeCellPlugin.pluginName)
  }

  override enablePlugin(): void {
    this.onStart(({ mergeCells }) => {
      // Anything but an array leaves the tree empty.
      if (Array.isArray(mergeCells))
        this.#ranges.init(keepApart(mergeCells.map(SheetRange.fromArray)))
    })
    for (const axis of axes) {
      this.addHook(getLineHook('afterCreate', axis), (_: Sheet, index: number, count: number) =>
        this.#change(() => this.#ranges.onCreateRowCol(axis, index, count)),
      )
      this.addHook(getLineHook('afterRemove', axis), (_: Sheet, index: number, count: number) =>
        this.#change(() => this.#ranges.onRemoveRowCol(axis, index, count)),
      )
      this.addHook(getLineHook('beforeMove', axis), (_: Sheet, move: MoveSections) =>
        this.#change(() => this.#ranges.onMoveRowCol(axis, move)),
      )
    }
    this.addHook('afterSort', (_: Sheet, order: readonly number[], range: SheetRange) =>
      this.#change(() => this.#followSort(order, range)),
    )
    saveRemovedLines(this, (axis, start, count) => {
      const merged = this.#ranges.getInLines(axis, { start, end: start + count - 1 })
      return merged.length ? merged.map(range => range.toArray()) : undefined
    })
  }

  canMergeRange(range: SheetRange): boolean {
    return !range.isSingle()
  }

  mergeRange(range: SheetRange, source?: string): void {
    if (!this.canMergeRange(range)) return
    // Whatever the new range touches must go first, or two merged ranges would share cells. Each
    // of these runs its own unmerge hook before the merge hook.
    for (const merged of this.getOverlap(range)) this.unmergeRange(merged, source)
    this.#ranges.insert(range)
    this.sheet.runHooks('afterMergeCells', range, source)
    this.sheet.notifyPluginChanges(['merge'])
  }

  unmergeRange(range: SheetRange, source?: string): void {
    // A range that the tree doesn't hold ends here, without hook or notice.
    if (!this.#ranges.delete(range)) return
    this.sheet.runHooks('afterUnmergeCells', range, source)
    this.sheet.notifyPluginChanges(['merge'])
  }

  getMergedRange(row: number, col: number): SheetRange | undefined {
    if (this.#ranges.getCount() === 0) return undefined
    // One cell lies in at most one merged range, so the first hit is the answer.
    return this.#ranges.getOverlap(new SheetRange(row, col, row, col))[0]
  }

  getOverlap(range: SheetRange): SheetRange[] {
    return this.#ranges.getOverlap(range)
  }

  /** The smallest range around all merged cells. */
  getCoverRange(): SheetRange | null {
    return this.#ranges.getCoverRange()
  }

  /** Another cell is shown in its place. */
  isMergeHidden(row: number, col: number): boolean {
    const corner = this.getMergedRange(row, col)?.from
    return corner !== undefined && (corner.row !== row || corner.col !== col)
  }

  /**
   * Hands out the tree itself, not a copy: a change made through it runs no hook and gives no
   * notice.
   */
  getMergedInfoCollection(): RangeTree {
    return this.#ranges
  }

  serialize(): RangeJson[] {
    return Array.from(this.#ranges.traverse(), range => range.toArray())
  }

  getDataView(): RangeJson[] {
    return this.serialize()
  }

  getStateJSON(): { mergeRanges: RangeJson[] } {
    return { mergeRanges: this.serialize() }
  }

  repairRow(ranges: readonly RangeJson[]): void {
    for (const range of ranges) this.mergeRange(SheetRange.fromArray(range), 'inserted_data')
  }

  repairCol(ranges: readonly RangeJson[]): void {
    this.repairRow(ranges)
  }

  /** Whether a block of lines can pass those that follow it without tearing merged cells apart. */
  checkMoveEnable(axis: Axis, index: number, amount: number, distance: number): boolean {
    const isWhole = (start: number, end: number) =>
      this.#ranges
        .getInLines(axis, { start, end })
        .every(({ from, to }) => start <= from[axis] && to[axis] <= end)
    const next = index + amount
    return isWhole(index, next - 1) && isWhole(next, next + distance - 1)
  }

  /** Whether exactly these cells are merged. */
  searchMerge(range: SheetRange): boolean {
    return this.#ranges.search(range)
  }

  traverseMergedRange(): Iterable<SheetRange> {
    return this.#ranges.traverse()
  }

  containsIncompleteMergedCells(range: SheetRange): boolean {
    return this.getOverlap(range).some(merged => !range.includesRange(merged))
  }

  /** Moves the place to the cell that is shown there. */
  beforeGetCell<Place extends Coord>(place: Place): Place {
    // Writes into the object it was given and returns that same object.
    const corner = this.getMergedRange(place.row, place.col)?.from
    return corner ? Object.assign(place, { row: corner.row, col: corner.col }) : place
  }

  /** More than what is shown as one cell. */
  isMultipleCells(range: SheetRange): boolean {
    return !range.isSingle() && !this.searchMerge(range)
  }

  /** As `searchMerge`. Apps know both. */
  isMerged(range: SheetRange): boolean {
    return this.getMergedRange(range.from.row, range.from.col)?.isEqual(range) ?? false
  }

  /** Grows the range until no merged cell reaches out of it. */
  expandSelection(range: SheetRange): SheetRange {
    let isGrowing = this.#ranges.getCount() > 0
    // Growing can reach ranges that weren't touched before, hence another pass. Rows 0-1, columns
    // 0-1 with a merge at rows 1-2, column 0 grow to row 2; there a merge over columns 1-2 now
    // overlaps and adds column 2. The caller's own range is changed.
    while (isGrowing) {
      isGrowing = false
      for (const merged of this.getOverlap(range)) {
        if (range.includesRange(merged)) continue
        range.expandByRange(merged)
        isGrowing = true
      }
    }
    return range
  }

  #change(change: () => void): void {
    // Tested before the change, so a change that removes the last range still gives notice.
    if (this.#ranges.getCount() === 0) return
    change()
    this.sheet.notifyPluginChanges(['merge'])
  }

  /** Merged cells of one row go with it; others come apart. */
  #followSort(order: readonly number[], range: SheetRange): void {
    const torn = this.getOverlap(range)
    // All are taken out before any goes back, so a moved range can't meet one that still stands in
    // its old place.
    for (const merged of torn) this.#ranges.delete(merged)
    for (const merged of torn) {
      const { from, to } = merged
      const isInside = range.from.col <= from.col && to.col <= range.to.col
      // Indexed by the old offset in the sorted range, it gives the new one. If the range starts
      // at row 5 and order[2] is 0, a merge in row 7 shifts by 5 + 0 - 7 = -2, to row 5. A row
      // outside the order gives undefined, and its merge stays out.
      const place = order[from.row - range.from.row]
      if (from.row !== to.row || !isInside || place === undefined) continue
      this.#ranges.insert(merged.shift('row', range.from.row + place - from.row))
    }
  }
}
