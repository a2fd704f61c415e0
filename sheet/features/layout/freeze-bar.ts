/*
 * Keeps two counts, of frozen rows and of frozen columns, in step with edits of the sheet. They
 * are read from the snapshot at the start. After that, hooks for insertions, removals and moves
 * work out a new count from the current one, while `fixedRow` and `fixedCol` set it outright. Both
 * ways end in `#set`, which stores the count and notifies the sheet. A removal or move that
 * touches the frozen lines first saves the former count.
 */
import { own } from '#common/own.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import type { MoveRecord } from '../../model/plugin/sheet-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'

/** How many rows at the top and columns at the left stay where they are when the sheet scrolls. */
export class FreezeBarPlugin extends SheetPlugin {
  static readonly pluginName = 'orliFreezeBar'

  fixedRowsTop = 0
  fixedColumnsLeft = 0

  constructor(sheet: Sheet) {
    super(sheet, FreezeBarPlugin.pluginName)
  }

  override enablePlugin(): void {
    this.onStart(snapshot => {
      this.fixedRowsTop = snapshot.fixedRowTop || 0
      this.fixedColumnsLeft = snapshot.fixedColumnLeft || 0
    })
    for (const axis of axes) {
      // With 3 frozen, 2 lines inserted at 1 make 5. Inserted at 3, just past the frozen ones,
      // they change nothing.
      this.addHook(getLineHook('afterCreate', axis), (_: Sheet, index: number, count: number) =>
        this.#follow(axis, frozen => (index < frozen ? frozen + count : frozen)),
      )
      // Only removed lines that were frozen are taken off: with 3 frozen, removing 4 from index 1
      // takes min(3 - 1, 4) = 2 and leaves 1.
      this.addHook(getLineHook('afterRemove', axis), (_: Sheet, index: number, count: number) =>
        this.#follow(axis, frozen => frozen - Math.min(Math.max(frozen - index, 0), count)),
      )
      this.addHook(
        getLineHook('beforeMove', axis),
        (_: Sheet, move: MoveSections, replayed: MoveRecord, output: MoveRecord) =>
          this.#followMove(axis, move, replayed, output),
      )
    }
    // The whole count is saved, not the number of lines lost, as `repairRow` and `repairCol` put
    // it back as it is. A removal that starts past the frozen lines saves nothing.
    saveRemovedLines(this, (axis, start) => {
      const frozen = this.#count(axis)
      return start < frozen ? frozen : undefined
    })
  }

  fixedRow(count: number): void {
    this.#freeze('row', count)
  }

  fixedCol(count: number): void {
    this.#freeze('col', count)
  }

  /** The lines are back, and the count becomes what it was with them. */
  repairRow(frozen: number): void {
    this.#follow('row', () => frozen)
  }

  repairCol(frozen: number): void {
    this.#follow('col', () => frozen)
  }

  getDataView(): { fixedRowsTop: number; fixedColumnsLeft: number } {
    return { fixedRowsTop: this.fixedRowsTop, fixedColumnsLeft: this.fixedColumnsLeft }
  }

  getStateJSON(): { fixedRowsTop: number; fixedColumnsLeft: number } {
    return this.getDataView()
  }

  #count(axis: Axis): number {
    return axis === 'row' ? this.fixedRowsTop : this.fixedColumnsLeft
  }

  #set(axis: Axis, count: number): void {
    if (axis === 'row') this.fixedRowsTop = count
    else this.fixedColumnsLeft = count
    this.sheet.notifyPluginChanges(['freeze'])
  }

  /**
   * The hook runs after the count is stored and gets the new count, then the former. `#follow`
   * runs no such hook.
   */
  #freeze(axis: Axis, count: number): void {
    const former = this.#count(axis)
    if (count === former) return
    this.#set(axis, count)
    this.sheet.runHooks(axis === 'row' ? 'afterFixedRow' : 'afterFixedCol', count, former)
  }

  #follow(axis: Axis, change: (frozen: number) => number): void {
    const frozen = this.#count(axis)
    const changed = change(frozen)
    if (changed !== frozen) this.#set(axis, changed)
  }

  #followMove(axis: Axis, move: MoveSections, replayed: MoveRecord, output: MoveRecord): void {
    // A count recorded for this move wins over one worked out from its sections.
    const saved = replayed && own(replayed, this.pluginName)
    if (typeof saved === 'number') {
      this.#set(axis, saved)
      return
    }
    const frozen = this.#count(axis)
    const [first, second] = move.sec
    // The count stays if nothing is frozen, or if both sections lie past the frozen lines or both
    // among them.
    if (frozen === 0 || first.start >= frozen || second.end < frozen) return
    if (output) output[this.pluginName] = frozen
    // Lines that come to the frozen ones are frozen as well, and those that leave no longer are.
    const moved = move.isBackward
      ? Math.min(second.amount, second.end - frozen + 1)
      : -Math.min(first.amount, frozen - first.start)
    // With 3 frozen and row 4 moved back before rows 1 to 3, min(1, 4 - 3 + 1) = 1 is added, which
    // makes 4.
    this.#set(axis, frozen + moved)
  }
}
