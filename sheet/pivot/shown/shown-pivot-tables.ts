import type { PivotEntry, PivotTables } from '../../model/workbook/features.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { PivotCacheJson, PivotTableJson, PivotTableJsons } from '../pivot-json.ts'
import { markPivotCells, type ShownTable } from './mark-pivot-cells.ts'
import { readStored } from './read-stored.ts'
import { ShownPivotTable } from './shown-pivot-table.ts'

/** Holds the pivot tables of a workbook. Their cells keep the values that were stored. */
export class ShownPivotTables implements PivotTables {
  readonly #workbook: Workbook
  readonly #markedAtOnce: number
  #caches: ReadonlyMap<string, PivotCacheJson> = new Map()
  readonly #tables = new Map<string, ShownTable>()

  /**
   * Where a table has no more than `markedAtOnce` cells, all are marked once one of them comes into view; of
   * others only those in view.
   */
  constructor(workbook: Workbook, markedAtOnce = 0) {
    this.#workbook = workbook
    this.#markedAtOnce = markedAtOnce
  }

  /** A table whose data is missing is left out. */
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void {
    this.#caches = readStored(json.caches)
    for (const table of readStored<PivotTableJson>(json.tables).values()) {
      const cache = this.#caches.get(table.cacheId)
      if (!cache) continue
      try {
        this.show(new ShownPivotTable(table, cache))
      } catch (error) {
        console.warn('A pivot table is left out.', error)
      }
    }
  }

  /** Takes the place of one with the same id. */
  show(table: ShownPivotTable): void {
    this.#tables.set(table.json.id, { table, describer: undefined })
  }

  hide(tableId: string): void {
    this.#tables.delete(tableId)
  }

  /** Tables whose cells are still to be worked out, with the fields of their data. */
  listUnfilled(): readonly PivotTableJsons[] {
    return [...this.#tables.values()].flatMap(({ table: { json, cache } }) =>
      json.isUnfilled ? { tableJson: json, cacheJson: cache } : [],
    )
  }

  serializeCaches(): readonly FeatureJson[] {
    return [...this.#caches.values()].map(cache => ({ ...cache }))
  }

  serializeTables(): readonly FeatureJson[] {
    return [...this.#tables.values()].map(({ table }) => ({ ...table.json }))
  }

  isIncompatibleTable(tableId: string): boolean {
    return this.#tables.get(tableId)?.table.json.incompatible ?? false
  }

  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): void {
    const sheet = this.#workbook.getSheetById(sheetId)
    if (!sheet) return
    for (const shown of this.#listTables(sheetId)) {
      try {
        markPivotCells(sheet, shown, ranges, this.#markedAtOnce)
      } catch (error) {
        console.warn('A pivot table is shown without its look.', error)
        shown.describer = null
      }
    }
  }

  listPivotTableLocations(sheetId: string): readonly PivotEntry[] {
    return this.#listTables(sheetId).map(({ table }) => {
      const { id, cacheId } = table.json
      const { range, pageRanges } = table
      return { id, cacheId, location: { range: range ?? null, pageRanges } }
    })
  }

  listEmptyPivotRanges(sheetId: string): readonly SheetRange[] {
    const empty = this.#listTables(sheetId).filter(({ table }) => !table.hasFields())
    return empty.flatMap(({ table }) => table.range ?? [])
  }

  #listTables(sheetId: string): ShownTable[] {
    return [...this.#tables.values()].filter(({ table }) => table.sheetId === sheetId)
  }
}
