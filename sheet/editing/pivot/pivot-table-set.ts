import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { layOutPivotTable } from '../../pivot/calc/lay-out-pivot-table.ts'
import type { PivotCalculation } from '../../pivot/calc/pivot-calculation.ts'
import { fillResult } from '../../pivot/calc/pivot-result.ts'
import { showPivotTable } from '../../pivot/calc/show-pivot-table.ts'
import { clearPivotCells, writePivotCells } from '../../pivot/calc/write-pivot-cells.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Action } from '../undo/action.ts'
import type { AppPivotTable } from './app-pivot-table.ts'
import { isRangesOverlapTables } from './check-placement.ts'

/** Cells of the largest table of which all are marked at once, when one of them comes into view */
const markedAtOnce = 10_000

const largestSheet = new SheetRange(0, 0, sheetLimits.rows - 1, sheetLimits.cols - 1)

/** The cells of a table that are still as they were before its change */
interface PendingCells {
  readonly sheetId: string
  readonly ranges: readonly SheetRange[]
}

/**
 * The pivot tables of a workbook. A command replaces and removes tables; their cells follow when it is done, so
 * one that fails leaves nothing.
 */
export class PivotTableSet {
  readonly shown: ShownPivotTables
  readonly #workbook: Workbook
  #tables = new Map<string, AppPivotTable>()
  /** The old cells of each table that the running command has changed, by its id; null for a new table */
  readonly #pending = new Map<string, PendingCells | null>()
  /** Ids of the caches whose data or groups the running command has changed */
  readonly #changedCaches = new Set<string>()
  readonly #laidOut = new Map<string, PivotCalculation>()

  constructor(workbook: Workbook) {
    this.#workbook = workbook
    this.shown = new ShownPivotTables(workbook, markedAtOnce)
  }

  get(id: string): AppPivotTable | undefined {
    return this.#tables.get(id)
  }

  has(id: string): boolean {
    return this.#tables.has(id)
  }

  get size(): number {
    return this.#tables.size
  }

  list(): AppPivotTable[] {
    return [...this.#tables.values()]
  }

  /** Adds or replaces a table, but doesn't write its cells. A table that can't be shown throws and isn't added. */
  put(table: AppPivotTable): void {
    this.shown.show(showPivotTable(table))
    this.#tables.set(table.id, table)
  }

  tell(tableIds: readonly string[], cacheIds: readonly string[] = []): void {
    const notifier = this.#workbook.getNotifier()
    if (cacheIds.length > 0) notifier?.onPivotCacheChange(cacheIds)
    if (tableIds.length > 0) notifier?.onPivotTableChange(tableIds)
  }

  /**
   * Runs a command, which calls the methods below. All of it is done, or nothing when it throws, or
   * when another table or the end of all sheets is in the way.
   */
  runWhole(run: () => Action | null): Action | null {
    const before = new Map(this.#tables)
    try {
      const action = run()
      if (!this.#haveRoom()) {
        this.#restore(before)
        return null
      }
      this.#writeCells()
      if (action) this.tell([...this.#pending.keys()], [...this.#changedCaches])
      return action
    } catch (error) {
      this.#restore(before)
      throw error
    } finally {
      this.#pending.clear()
      this.#changedCaches.clear()
      this.#laidOut.clear()
    }
  }

  /** Puts a changed or new table in its place, whose cells are written when the command is done. */
  replace(table: AppPivotTable): void {
    this.#notePending(table.id)
    this.#laidOut.set(table.id, layOutPivotTable(table))
    this.put(table)
  }

  remove(id: string): void {
    this.#notePending(id)
    this.#tables.delete(id)
    this.shown.hide(id)
    this.#laidOut.delete(id)
  }

  noteCacheChange(cacheId: string): void {
    this.#changedCaches.add(cacheId)
  }

  /** Only where tables end up counts: those that move together may pass over each other. */
  #haveRoom(): boolean {
    const tables = this.list()
    return [...this.#laidOut.values()].every(({ table: { id, location } }) => {
      const parts = location.getPartRanges()
      const fitsSheets = parts.every(part => largestSheet.includesRange(part))
      return fitsSheets && !isRangesOverlapTables(tables, location.sheetId, parts, [id])
    })
  }

  #restore(tables: Map<string, AppPivotTable>): void {
    for (const id of this.#pending.keys()) {
      const old = tables.get(id)
      if (old) this.shown.show(showPivotTable(old))
      else this.shown.hide(id)
    }
    this.#tables = tables
  }

  /** Only notes the first state: a command of several records may change a table again before its cells are written. */
  #notePending(tableId: string): void {
    if (this.#pending.has(tableId)) return
    const location = this.#tables.get(tableId)?.location
    const old = location && { sheetId: location.sheetId, ranges: location.getPartRanges() }
    this.#pending.set(tableId, old ?? null)
  }

  #writeCells(): void {
    // All at first: where one of them throws, no cell has changed yet.
    const results = [...this.#laidOut.values()].map(calculation => {
      return { location: calculation.table.location, result: fillResult(calculation) }
    })
    for (const old of this.#pending.values()) {
      const sheet = old && this.#workbook.getSheetById(old.sheetId)
      if (sheet) clearPivotCells(sheet, old.ranges)
    }
    for (const { location, result } of results) {
      const sheet = this.#workbook.getSheetById(location.sheetId)
      if (sheet) writePivotCells(sheet, location, result)
    }
  }
}
