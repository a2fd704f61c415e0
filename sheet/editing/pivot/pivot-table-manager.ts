import mitt from 'mitt'
import type { PivotStyle } from '../../cell/pivot-cell-meta.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import type { PivotEntry, PivotTables } from '../../model/workbook/features.ts'
import type { Message } from '../../model/workbook/message.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { orderTableByCalendar } from '../../pivot/calc/calendar-order.ts'
import { type DetailContent, getTableDetailContent } from '../../pivot/calc/detail-sheet.ts'
import { getFieldLimit } from '../../pivot/calc/table-limits.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import { readStored } from '../../pivot/shown/read-stored.ts'
import { getPivotLocale, type PivotLocale } from '../../pivot/values/pivot-locale.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import * as commands from '../commands/pivot-commands.ts'
import type { Action } from '../undo/action.ts'
import { AppPivotTable } from './app-pivot-table.ts'
import { checkConversion } from './check-conversion.ts'
import { checkPlacement, isRangesOverlapTables } from './check-placement.ts'
import { type ConvertedTable, convertTable } from './convert-table.ts'
import { ensureData } from './ensure-data.ts'
import {
  type ItemName,
  type ItemSorting,
  listFieldNames,
  listItemNames,
  type PivotFieldNames,
} from './field-names.ts'
import { hasRecords, PivotCommandRunner } from './pivot-command-runner.ts'
import { PivotSources, type SourceRecord } from './pivot-sources.ts'
import { PivotTableSet } from './pivot-table-set.ts'
import { type PredictedResult, predictResult } from './predict-result.ts'

/** Answers whatever is asked about the pivot tables of a workbook that can be changed, and has records change them. */
export class PivotTableManager implements PivotTables {
  readonly events = mitt<{ afterPivotCommand: Action }>()
  readonly #workbook: Workbook
  readonly #locale: PivotLocale
  readonly #tables: PivotTableSet
  readonly #runner: PivotCommandRunner
  readonly #sources: PivotSources
  /** Ids of tables whose file left their cells empty. They are filled once all sheets are there. */
  #unfilled: readonly string[] = []

  /*
   * Each change by its own name, for those who have the manager at hand. The arguments are those of its
   * record. True when it was made. No event tells of it, so it can't be undone.
   */
  readonly createPivotTable = this.#direct(commands.createPivotTableCommand)
  readonly updatePivotTable = this.#direct(commands.updatePivotTableCommand)
  readonly deletePivotTable = this.#direct(commands.deletePivotTableCommand)
  readonly movePivotTable = this.#direct(commands.movePivotTableCommand)
  readonly setPivotTableCaption = this.#direct(commands.setPivotTableCaptionCommand)
  readonly movePivotAxisField = this.#direct(commands.movePivotAxisFieldCommand)
  readonly insertPivotDataField = this.#direct(commands.insertPivotDataFieldCommand)
  readonly movePivotDataField = this.#direct(commands.movePivotDataFieldCommand)
  readonly removePivotDataField = this.#direct(commands.removePivotDataFieldCommand)
  readonly setPivotFieldAttr = this.#direct(commands.setPivotFieldAttrCommand)
  readonly setPivotDataFieldAttr = this.#direct(commands.setPivotDataFieldAttrCommand)
  readonly setPivotFieldItemAttr = this.#direct(commands.setPivotFieldItemAttrCommand)
  readonly groupPivotFieldItem = this.#direct(commands.groupPivotFieldItemsCommand)
  readonly ungroupPivotFieldItem = this.#direct(commands.ungroupPivotFieldItemsCommand)
  readonly setPivotFieldNumberGroup = this.#direct(commands.setPivotFieldNumberGroupCommand)
  readonly setPivotFieldDatetimeGroup = this.#direct(commands.setPivotFieldDatetimeGroupCommand)

  constructor(workbook: Workbook) {
    this.#workbook = workbook
    this.#locale = getPivotLocale(workbook.localeHelper)
    this.#tables = new PivotTableSet(workbook)
    this.#runner = new PivotCommandRunner(workbook, this.#tables, this.#locale)
    this.#sources = new PivotSources(workbook, () => this.#listCaches())
    this.#sources.registerHooks()
    for (const axis of axes) {
      workbook.hooks.add(getLineHook('afterMove', axis), (sheet: Sheet, move: MoveSections) =>
        this.#followMove(sheet.sheetId, axis, move),
      )
    }
  }

  /**
   * A table whose data is missing is left out. Tables of a file may share their data; here each gets its own,
   * as changes of one mustn't reach the other.
   */
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void {
    const caches = readStored<PivotCacheJson>(json.caches)
    const used = new Set<string>()
    for (const table of readStored<PivotTableJson>(json.tables).values()) {
      const stored = caches.get(table.cacheId)
      if (!stored || this.#tables.has(table.id)) continue
      // Everybody who opens the file must come to the same id.
      const id = used.has(stored.id) ? `${stored.id}-${table.id}` : stored.id
      used.add(id)
      try {
        const cache = new PivotCache({ ...stored, id }, this.#locale)
        this.#tables.put(new AppPivotTable(cache, table, this.#locale))
        if (table.isUnfilled) this.#unfilled = [...this.#unfilled, table.id]
        this.#tables.tell([table.id], [id])
      } catch (error) {
        console.warn('A pivot table is left out.', error)
      }
    }
  }

  /**
   * Writes the cells of tables whose file left them empty, once all sheets are there. One that would cover
   * values stays empty. Answers whether any was filled.
   */
  fillTables(): boolean {
    const filled = this.#unfilled.filter(id => {
      try {
        return this.#fillTable(id)
      } catch (error) {
        console.warn('A pivot table stays empty.', error)
        return false
      }
    })
    this.#unfilled = []
    return filled.length > 0
  }

  #fillTable(id: string): boolean {
    const table = this.#tables.get(id)?.clone()
    if (!table || table.incompatible) return false
    const unlisted = table.listEmptyFields()
    if (!ensureData(table, this.#workbook)) return false
    orderTableByCalendar(table, unlisted, this.#workbook.localeHelper)
    const record = commands.updatePivotTableCommand(table.toJSON(), table.cache.toJSON())
    const { sheetId, ranges = [], message } = this.calcPivotTableNewResult(id, [record]) ?? {}
    const isFree =
      sheetId !== undefined &&
      message === undefined &&
      this.checkPivotTableNewRanges(id, sheetId, ranges).length === 0
    return isFree && this.#runSilently(record)
  }

  getWorkbook(): Workbook {
    return this.#workbook
  }

  /** The texts that tables write into cells and names */
  getPivotLocale(): PivotLocale {
    return this.#locale
  }

  serialize(): { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] } {
    return { caches: this.serializeCaches(), tables: this.serializeTables() }
  }

  serializeCaches(): readonly FeatureJson[] {
    return this.#listCaches().map(cache => toFeature(cache.toJSON()))
  }

  serializeTables(): readonly FeatureJson[] {
    return this.listTables().map(table => toFeature(table.toJSON()))
  }

  listTables(): AppPivotTable[] {
    return this.#tables.list()
  }

  /** By id. Ids that no table has are left out. */
  pickTableJSON(ids: readonly string[]): Readonly<Record<string, PivotTableJson>> {
    return pickJson(ids, id => this.getTableById(id))
  }

  pickCacheJSON(ids: readonly string[]): Readonly<Record<string, PivotCacheJson>> {
    return pickJson(ids, id => this.getCacheById(id))
  }

  getTableById(tableId: string): AppPivotTable | undefined {
    return this.#tables.get(tableId)
  }

  getCacheById(cacheId: string): PivotCache | undefined {
    return this.#listCaches().find(({ id }) => id === cacheId)
  }

  /** Each table has a cache of its own (see `init`). */
  getCacheCount(): number {
    return this.#tables.size
  }

  /** A sheet with the records behind a value. Null where the cell shows none. */
  getTableDetailContent(tableId: string, row: number, col: number): DetailContent | null {
    const table = this.#tables.get(tableId)
    return table ? getTableDetailContent(table, row, col) : null
  }

  /** True also for a table whose file has none of its data, until it is refreshed */
  isIncompatibleTable(tableId: string): boolean {
    const table = this.#tables.get(tableId)
    return table !== undefined && (table.incompatible || !hasRecords(table.cache))
  }

  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): void {
    this.#tables.shown.calcRenderRanges(sheetId, ranges)
  }

  /**
   * For a sheet that has come with its content. One cell of each part is enough to have small ones marked as a whole.
   * The rest of large ones is marked when it comes into view.
   */
  fillSheetMeta(sheetId: string): void {
    const parts = this.#listOnSheet(sheetId).flatMap(({ location }) => location.getPartRanges())
    const corners = parts.map(({ from: { row, col } }) => new SheetRange(row, col, row, col))
    this.calcRenderRanges(sheetId, corners)
  }

  /** Row by row what tables add to the looks of the cells, null where they add nothing */
  collectRangeStyle(
    sheetId: string,
    range: SheetRange,
    isRowSkipped: (row: number) => boolean = () => false,
  ): (PivotStyle | null)[][] {
    const sheet = this.#workbook.getSheetById(sheetId)
    if (!sheet) return []
    this.calcRenderRanges(sheetId, [range])
    const cols = range.listCols()
    return range
      .listRows()
      .filter(row => !isRowSkipped(row))
      .map(row => cols.map(col => sheet.getCellProperty(row, col, 'pivot')?.style ?? null))
  }

  hasPivotTable(sheetId: string, row: number, col: number): boolean {
    return this.#listOnSheet(sheetId).some(({ location }) =>
      location.getPartRanges().some(part => part.includes({ row, col })),
    )
  }

  listPivotTableLocations(sheetId: string): readonly PivotEntry[] {
    return this.#listOnSheet(sheetId).map(({ id, cache, location }) => {
      const { coord, range, pageRanges } = location
      return { id, cacheId: cache.id, location: { coord, range, pageRanges } }
    })
  }

  listEmptyPivotRanges(sheetId: string): readonly SheetRange[] {
    return this.#tables.shown.listEmptyPivotRanges(sheetId)
  }

  getPivotFieldItemNames(tableId: string, fieldId: string, sorting?: ItemSorting): ItemName[] {
    const table = this.#tables.get(tableId)
    return table ? listItemNames(table, fieldId, sorting) : []
  }

  getPivotFieldNames(tableId: string): PivotFieldNames {
    const table = this.#tables.get(tableId)
    return table ? listFieldNames(table) : { pivotFields: [], dataFields: [] }
  }

  /** How many fields may still join the rows and columns. There is no limit where the source has few records. */
  getPivotFieldRemainCount(tableId: string): number {
    const table = this.#tables.get(tableId)
    if (!table) return 0
    return Math.max(0, getFieldLimit(table.cache.records.count) - table.countRowColFields())
  }

  /** The limits that an incompatible table exceeds. What is beyond them is lost when it is converted. */
  checkConvertMessages(tableId: string): Message[] {
    const table = this.#tables.get(tableId)
    return table?.incompatible ? checkConversion(table.toJSON(), table.cache) : []
  }

  /** What to replace an incompatible table by, so that it can be changed. Here it stays as it is. */
  convertIncompatibleTable(tableId: string): ConvertedTable | null {
    const table = this.#tables.get(tableId)?.clone()
    return table?.incompatible && ensureData(table, this.#workbook) ? convertTable(table) : null
  }

  /** Runs a record and tells of what it has changed. */
  execCommand(record: CommandRecord): void {
    const action = this.#runner.run(record)
    if (action) this.events.emit('afterPivotCommand', action)
  }

  #runSilently(record: CommandRecord): boolean {
    return this.#runner.run(record) !== null
  }

  #direct<Args extends readonly unknown[]>(create: (...args: Args) => CommandRecord) {
    return (...args: Args): boolean => this.#runSilently(create(...args))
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
    tableId: string | null,
    sheetId: string,
    ranges: readonly SheetRange[],
  ): Message[] {
    return checkPlacement(this.#workbook, this.listTables(), tableId, sheetId, ranges)
  }

  /** Whether a table has cells in the ranges, other than those named */
  isRangesOverlapTables(
    sheetId: string,
    ranges: readonly SheetRange[],
    excludedTableIds: readonly string[] = [],
  ): boolean {
    return isRangesOverlapTables(this.listTables(), sheetId, ranges, excludedTableIds)
  }

  isRangesContainValues(sheetId: string, ranges: readonly SheetRange[]): boolean {
    const sheet = this.#workbook.getSheetById(sheetId)
    return sheet !== undefined && !ranges.every(range => sheet.isEmptyRange(range))
  }

  onAlterGrid(sheetId: string, axis: Axis, index: number, amount: number): void {
    // Lines at the end push nothing away, not even a table that they make room for.
    const isAtEnd = index + amount === this.#workbook.getSheetById(sheetId)?.countLines(axis)
    if (amount > 0 && isAtEnd) return
    this.#follow(({ location }) => location.onSheetAlterGrid(sheetId, axis, index, amount))
  }

  #followMove(sheetId: string, axis: Axis, move: MoveSections): void {
    this.#follow(({ location }) => location.onSheetMoveRowCol(sheetId, axis, move))
  }

  /** `move` changes the table's place, and answers whether it had to. */
  #follow(move: (table: AppPivotTable) => boolean): void {
    const moved = this.listTables().filter(move)
    for (const table of moved) this.#tables.put(table)
    this.#tables.tell(moved.map(({ id }) => id))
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

  #listOnSheet(sheetId: string): AppPivotTable[] {
    return this.listTables().filter(({ location }) => location.sheetId === sheetId)
  }
}

function pickJson<Json>(
  ids: readonly string[],
  find: (id: string) => { toJSON(): Json } | undefined,
): Readonly<Record<string, Json>> {
  return Object.fromEntries(
    ids.flatMap(id => {
      const found = find(id)
      return found ? [[id, found.toJSON()] as const] : []
    }),
  )
}

/** Features are stored as they are, whatever their members. */
const toFeature = (json: object) => json as FeatureJson
