import type { CrossOutput } from '../../formula/depend/rewrite-formulas.ts'
import type { CellRangeRef } from '../../formula/syntax/references.ts'
import type { Axis, Coord } from '../../model/range/coord.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import type { PivotTableLocation, PivotTables } from '../../model/workbook/features.ts'
import type { Message } from '../../model/workbook/message.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { layOutPivotTable } from '../../pivot/calc/calc-pivot-table.ts'
import type { PivotCalculation } from '../../pivot/calc/pivot-calculation.ts'
import { fillResult } from '../../pivot/calc/pivot-result.ts'
import { showPivotTable } from '../../pivot/calc/show-pivot-table.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import { PivotTable } from '../../pivot/table/pivot-table.ts'
import { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { type Action, PivotCompoundAction } from '../undo/action.ts'
import {
  CreatePivotTableAction,
  DeletePivotTableAction,
  UpdatePivotTableAction,
} from '../undo/pivot-actions.ts'
import { checkPlacement, overlapsTables } from './check-placement.ts'
import { PivotSources, type SourceRecord } from './pivot-sources.ts'
import { createTable, type PredictedResult, predictResult } from './predict-result.ts'
import { changeTable } from './table-changes.ts'
import { clearPivotCells, writePivotCells } from './write-pivot-cells.ts'

interface TableRecord {
  readonly table: PivotTableJson
  readonly cache: PivotCacheJson
  readonly tableId: string
}

/** The cells of a table that are still as they were before its change */
interface PendingCells {
  readonly sheetId: string
  readonly ranges: readonly SheetRange[]
}

/**
 * Owns the pivot tables of a workbook that can be changed. Each change is made on a copy, which then takes
 * the table's place; the cells follow when the whole command is done. So a command that fails leaves nothing.
 */
export class PivotTableManager implements PivotTables {
  readonly #workbook: Workbook
  readonly #locale: PivotLocale
  readonly #shown: ShownPivotTables
  readonly #sources: PivotSources
  #tables = new Map<string, PivotTable>()
  readonly #pending = new Map<string, PendingCells | null>()
  readonly #laidOut = new Map<string, PivotCalculation>()
  readonly #listeners: ((action: Action) => void)[] = []

  constructor(workbook: Workbook) {
    this.#workbook = workbook
    this.#locale = new PivotLocale(workbook.localeHelper)
    this.#shown = new ShownPivotTables(workbook)
    this.#sources = new PivotSources(workbook, () => this.#listCaches())
    this.#sources.registerHooks()
  }

  /** Of several with one id the first counts. A table whose data is missing is left out. */
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void {
    const caches = new Map<string, PivotCacheJson>()
    for (const cache of json.caches as readonly unknown[] as readonly PivotCacheJson[]) {
      if (!caches.has(cache.id)) caches.set(cache.id, cache)
    }
    for (const table of json.tables as readonly unknown[] as readonly PivotTableJson[]) {
      const cache = caches.get(table.cacheId)
      if (!cache || this.#tables.has(table.id)) continue
      try {
        this.#setTable(new PivotTable(new PivotCache(cache, this.#locale), table, this.#locale))
      } catch (error) {
        console.warn('A pivot table is left out.', error)
      }
    }
  }

  serializeCaches(): readonly FeatureJson[] {
    return this.#listCaches().map(cache => toFeature(cache.toJSON()))
  }

  serializeTables(): readonly FeatureJson[] {
    return this.listTables().map(table => toFeature(table.toJSON()))
  }

  getPivotLocale(): PivotLocale {
    return this.#locale
  }

  listTables(): PivotTable[] {
    return [...this.#tables.values()]
  }

  getTableById(tableId: string): PivotTable | undefined {
    return this.#tables.get(tableId)
  }

  getCacheById(cacheId: string): PivotCache | undefined {
    return this.#listCaches().find(({ id }) => id === cacheId)
  }

  isIncompatibleTable(tableId: string): boolean {
    return this.#tables.get(tableId)?.incompatible ?? false
  }

  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): void {
    this.#shown.calcRenderRanges(sheetId, ranges)
  }

  listPivotTableLocations(sheetId: string): readonly PivotTableLocation[] {
    return this.#listOnSheet(sheetId).map(({ id, cache, location }) => {
      const { coord, range, pageRanges } = location
      return { id, cacheId: cache.id, location: { coord, range, pageRanges } }
    })
  }

  listEmptyPivotRanges(sheetId: string): readonly SheetRange[] {
    return this.#shown.listEmptyPivotRanges(sheetId)
  }

  onPivotCommand(listener: (action: Action) => void): void {
    this.#listeners.push(listener)
  }

  /** Runs a record and tells of what it has changed. */
  execCommand(record: CommandRecord): void {
    const action = this.#runWhole(() => this.#run(record))
    if (action) for (const listener of this.#listeners) listener(action)
  }

  /** For a table that comes with a sheet of its own: nobody is told. */
  createPivotTable(table: FeatureJson, cache: FeatureJson): boolean {
    const record = { cmd: 'create_pivot_table', table, cache }
    return this.#runWhole(() => this.#run(record)) !== null
  }

  /** What the records would make of the table, or of a new one. Nothing changes. */
  calcPivotTableNewResult(
    tableId: string | null,
    records: readonly CommandRecord[],
  ): PredictedResult | null {
    const table = tableId === null ? null : this.#tables.get(tableId)
    return table === undefined ? null : predictResult(table, records, this.#locale)
  }

  checkPivotTableNewRanges(
    tableId: string,
    sheetId: string,
    ranges: readonly SheetRange[],
  ): Message[] {
    return checkPlacement(this.#workbook, this.listTables(), tableId, sheetId, ranges)
  }

  onAlterGrid(sheetId: string, axis: Axis, index: number, amount: number): void {
    for (const table of this.listTables()) {
      if (table.location.onSheetAlterGrid(sheetId, axis, index, amount)) this.#setTable(table)
    }
  }

  collectSourceInfo(sheetId: string, block: SheetRange): SourceRecord {
    return this.#sources.collect(sheetId, block)
  }

  repairSourceRange(sources: readonly (readonly [cacheId: string, source: unknown])[]): void {
    this.#sources.restore(sources as SourceRecord)
  }

  moveSourceRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    out: CrossOutput,
  ): void {
    this.#sources.moveCells(source, target, keepMovingPart, out)
  }

  removeSourceRange(range: CellRangeRef, out: CrossOutput): void {
    this.#sources.removeCells(range, out)
  }

  #listCaches(): PivotCache[] {
    return this.listTables().map(({ cache }) => cache)
  }

  #listOnSheet(sheetId: string): PivotTable[] {
    return this.listTables().filter(({ location }) => location.sheetId === sheetId)
  }

  #setTable(table: PivotTable): void {
    this.#tables.set(table.id, table)
    this.#shown.show(showPivotTable(table))
  }

  /** All of it, or when it throws nothing */
  #runWhole(run: () => Action | null): Action | null {
    const before = new Map(this.#tables)
    try {
      const action = run()
      this.#writeCells()
      return action
    } catch (error) {
      this.#restore(before)
      throw error
    } finally {
      this.#pending.clear()
      this.#laidOut.clear()
    }
  }

  #restore(tables: Map<string, PivotTable>): void {
    for (const id of this.#pending.keys()) {
      const old = tables.get(id)
      if (old) this.#shown.show(showPivotTable(old))
      else this.#shown.hide(id)
    }
    this.#tables = tables
  }

  #run(record: CommandRecord): Action | null {
    const { table, cache, tableId } = record as unknown as TableRecord
    switch (record.cmd) {
      case 'pivot_compound': {
        const actions = (record.actions as readonly CommandRecord[]).flatMap(one => {
          return this.#run(one) ?? []
        })
        return actions.length > 0 ? new PivotCompoundAction(actions) : null
      }
      case 'create_pivot_table':
        return this.#create(table, cache)
      case 'update_pivot_table':
        return this.#update(table, cache)
      case 'delete_pivot_table':
        return this.#delete(tableId)
      default:
        return this.#change(tableId, record)
    }
  }

  #create(json: PivotTableJson, cache: PivotCacheJson): Action | null {
    if (this.#tables.has(json.id) || this.getCacheById(cache.id)) return null
    const table = createTable({ table: json, cache }, this.#locale)
    if (!table || !this.#replace(table)) return null
    return new CreatePivotTableAction(toFeature(json), toFeature(cache))
  }

  #update(json: PivotTableJson, cache: PivotCacheJson): Action | null {
    const old = this.#tables.get(json.id)
    const table = createTable({ table: json, cache }, this.#locale)
    if (!old || !table) return null
    const [oldTable, oldCache] = [old.toJSON(), old.cache.toJSON()].map(toFeature)
    if (!this.#replace(table)) return null
    return new UpdatePivotTableAction(oldTable!, toFeature(json), oldCache!, toFeature(cache))
  }

  #delete(tableId: string): Action | null {
    const table = this.#tables.get(tableId)
    if (!table) return null
    this.#notePending(tableId)
    this.#tables.delete(tableId)
    this.#shown.hide(tableId)
    this.#laidOut.delete(tableId)
    return new DeletePivotTableAction(toFeature(table.toJSON()), toFeature(table.cache.toJSON()))
  }

  #change(tableId: string, record: CommandRecord): Action | null {
    const table = this.#tables.get(tableId)?.clone()
    if (!table || (record.cmd === 'move_pivot_table' && !this.#hasPlace(record))) return null
    const action = changeTable(table, record)
    return action && this.#replace(table) ? action : null
  }

  #hasPlace(record: CommandRecord): boolean {
    const { sheetId, coord } = record as unknown as { sheetId: string; coord: Readonly<Coord> }
    const sheet = this.#workbook.getSheetById(sheetId)
    return sheet !== undefined && coord.row < sheet.countRows() && coord.col < sheet.countCols()
  }

  /** False when another table is in the way. */
  #replace(table: PivotTable): boolean {
    const calculation = layOutPivotTable(table)
    const { sheetId } = table.location
    const parts = table.location.getPartRanges()
    if (overlapsTables(this.listTables(), sheetId, parts, [table.id])) return false
    this.#notePending(table.id)
    this.#laidOut.set(table.id, calculation)
    this.#setTable(table)
    return true
  }

  /** Only what the cells show counts, not what the tables were between two records. */
  #notePending(tableId: string): void {
    if (this.#pending.has(tableId)) return
    const location = this.#tables.get(tableId)?.location
    const old = location && { sheetId: location.sheetId, ranges: location.getPartRanges() }
    this.#pending.set(tableId, old ?? null)
  }

  #writeCells(): void {
    for (const old of this.#pending.values()) {
      const sheet = old && this.#workbook.getSheetById(old.sheetId)
      if (sheet) clearPivotCells(sheet, old.ranges)
    }
    for (const calculation of this.#laidOut.values()) {
      const { location } = calculation.table
      const sheet = this.#workbook.getSheetById(location.sheetId)
      if (sheet) writePivotCells(sheet, location, fillResult(calculation))
    }
  }
}

/** Features are stored as they are, whatever their members. */
const toFeature = (json: object) => json as FeatureJson
