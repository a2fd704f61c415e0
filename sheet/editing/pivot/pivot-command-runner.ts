import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { Action } from '../undo/action.ts'
import { PivotCompoundAction } from '../undo/action-list.ts'
import {
  CreatePivotTableAction,
  DeletePivotTableAction,
  UpdatePivotTableAction,
} from '../undo/pivot-actions.ts'
import { createTable } from './create-table.ts'
import type { PivotTableSet } from './pivot-table-set.ts'
import { changesGroups, changeTable } from './table-changes.ts'

/** Changes the pivot tables of a workbook as records say: each on a copy, which then takes the table's place. */
export class PivotCommandRunner {
  readonly #workbook: Workbook
  readonly #tables: PivotTableSet
  readonly #locale: PivotLocale

  constructor(workbook: Workbook, tables: PivotTableSet, locale: PivotLocale) {
    this.#workbook = workbook
    this.#tables = tables
    this.#locale = locale
  }

  /** Gives what has changed, so that it can be undone; null where nothing has. */
  run(record: CommandRecord): Action | null {
    return this.#tables.runWhole(() => this.#run(record))
  }

  #run(record: CommandRecord): Action | null {
    switch (record.cmd) {
      case 'pivot_compound': {
        const actions = record.actions.flatMap(one => this.#run(one) ?? [])
        return actions.length > 0 ? new PivotCompoundAction(actions) : null
      }
      case 'create_pivot_table':
        return this.#create(record.table, record.cache)
      case 'update_pivot_table':
        return this.#update(record.table, record.cache)
      case 'delete_pivot_table':
        return this.#delete(record.tableId)
      default:
        return 'tableId' in record ? this.#change(record) : null
    }
  }

  #create(json: PivotTableJson, cache: PivotCacheJson): Action | null {
    if (this.#tables.has(json.id) || this.#hasCache(cache.id)) return null
    const table = createTable(json, cache, this.#locale)
    if (!table) return null
    this.#tables.replace(table)
    this.#tables.noteCacheChange(cache.id)
    return new CreatePivotTableAction(json, cache)
  }

  #update(json: PivotTableJson, cache: PivotCacheJson): Action | null {
    const old = this.#tables.get(json.id)
    const table = createTable(json, cache, this.#locale)
    if (!old || !table) return null
    this.#tables.replace(table)
    // An update brings other data for the table, under the id that its cache had.
    this.#tables.noteCacheChange(old.cache.id)
    return new UpdatePivotTableAction(old.toJSON(), json, old.cache.toJSON(), cache)
  }

  #delete(tableId: string): Action | null {
    const table = this.#tables.get(tableId)
    if (!table) return null
    this.#tables.remove(tableId)
    this.#tables.noteCacheChange(table.cache.id)
    return new DeletePivotTableAction(table.toJSON(), table.cache.toJSON())
  }

  #change(record: Extract<CommandRecord, { readonly tableId: string }>): Action | null {
    const table = this.#tables.get(record.tableId)?.clone()
    if (!table || !hasRecords(table.cache)) return null
    if (record.cmd === 'move_pivot_table' && !this.#hasTarget(record)) return null
    const action = changeTable(table, record)
    if (!action) return null
    this.#tables.replace(table)
    if (changesGroups(record)) this.#tables.noteCacheChange(table.cache.id)
    return action
  }

  /** Whether the cell exists to which a table is to be moved */
  #hasTarget({ sheetId, coord }: CommandRecord<'move_pivot_table'>): boolean {
    const sheet = this.#workbook.getSheetById(sheetId)
    if (!sheet) return false
    return new SheetRange(0, 0, sheet.countRows() - 1, sheet.countCols() - 1).includes(coord, false)
  }

  #hasCache(id: string): boolean {
    return this.#tables.list().some(({ cache }) => cache.id === id)
  }
}

/** Files may keep only what a table shows. Worked out anew, such a table would be empty. */
export function hasRecords({ records }: PivotCache): boolean {
  return records.count > 0
}
