import type { Sheet } from '../../model/cells/sheet.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { PivotCache } from '../cache/pivot-cache.ts'
import type { CacheFieldJson, PivotSource, PivotTableJson, PivotTableJsons } from '../pivot-json.ts'
import type { ShownPivotTables } from '../shown/shown-pivot-tables.ts'
import { findSourceCells } from '../source/read-source.ts'
import { placeAxes } from '../table/field-layout.ts'
import { PivotTable } from '../table/pivot-table.ts'
import type { PivotTableLocation } from '../table/table-location.ts'
import { PivotLocale } from '../values/pivot-locale.ts'
import { orderTableByCalendar } from './calendar-order.ts'
import { addNamesAndFormats } from './names-and-formats.ts'
import { PivotCalculation } from './pivot-calculation.ts'
import { fillResult } from './pivot-result.ts'
import { showPivotTable } from './show-pivot-table.ts'
import { layOutWithinLimits } from './table-limits.ts'
import { writePivotCells } from './write-pivot-cells.ts'

/**
 * Works out the pivot tables whose cells their file left empty, and fills these in. Gives the places of those
 * tables. One that can't be worked out stays empty.
 */
export function fillUnfilledTables(
  workbook: Workbook,
  tables: ShownPivotTables,
): PivotTableLocation[] {
  const filled: PivotTableLocation[] = []
  for (const jsons of tables.listUnfilled()) {
    try {
      const table = calculate(workbook, jsons)
      if (!table) continue
      tables.show(showPivotTable(table))
      filled.push(table.location)
    } catch (error) {
      console.warn('A pivot table stays empty.', error)
    }
  }
  return filled
}

function calculate(
  workbook: Workbook,
  { tableJson, cacheJson }: PivotTableJsons,
): PivotTable | null {
  const sheet = workbook.getSheetById(tableJson.location.sheetId)
  const { source, fields = [] } = cacheJson
  // Groups and formulas would have to be made first, of which the file says too little.
  if (!sheet || !source || fields.some(({ group, fromData }) => group || fromData === false)) {
    return null
  }
  if (repeatsFields(tableJson)) return null
  if (countSourceCells(workbook, source) > SheetConstants.PIVOT_TABLE_MAX_SOURCE_SIZE) return null
  const locale = new PivotLocale(workbook.localeHelper, textsOfFiles)
  const cache = new PivotCache(cacheJson, locale)
  const table = new PivotTable(cache, withBaseValues(tableJson, fields), locale)
  // Asked before the data is read: the file says nothing of the order of their items.
  const unsorted = table.listEmptyFields()
  if (!cache.update(workbook)) return null
  table.updatePivotFieldsByCache()
  for (const id of unsorted) table.getPivotFieldById(id)?.sortItems()
  orderTableByCalendar(table, unsorted, workbook.localeHelper)
  const calculation = layOutWithinLimits(table)
  const isWithinLimits = calculation instanceof PivotCalculation
  if (!isWithinLimits || coversValues(sheet, table.location)) return null
  const result = addNamesAndFormats(calculation, fillResult(calculation))
  writePivotCells(sheet, table.location, result, tableJson.font)
  return table
}

/** The words that office programs write into such tables when they fill them. */
const textsOfFiles = {
  page_filter_all: '(All)',
  page_filter_multi_item: '(Multiple Items)',
  default_missing_item_label: '(blank)',
}

/**
 * Names the items that values are compared with by their values instead of their places, which change when the
 * data is read anew.
 */
function withBaseValues(table: PivotTableJson, fields: readonly CacheFieldJson[]): PivotTableJson {
  const data = table.fields?.data?.map(field => {
    if (typeof field.baseItem !== 'number') return field
    const items = fields.find(({ id }) => id === field.baseField)?.sharedItems?.items
    return { ...field, baseItem: items?.[field.baseItem] ?? null }
  })
  return data ? { ...table, fields: { ...table.fields, data } } : table
}

/** Each mention of a field groups all records once more. Only damaged files have two along one axis. */
function repeatsFields({ fields = {} }: PivotTableJson): boolean {
  return placeAxes.some(axis => {
    const ids = (fields[axis] ?? []).map(({ fieldId }) => fieldId)
    return new Set(ids).size < ids.length
  })
}

function countSourceCells(workbook: Workbook, { sheetId, range }: PivotSource): number {
  const sheet = workbook.getSheetById(sheetId)
  if (!sheet) return 0
  const [top, left, bottom, right] = findSourceCells(sheet, range)
  return (bottom - top + 1) * (right - left + 1)
}

/** Whether the table needs more room than its file kept free, so that it would overwrite other cells. */
function coversValues(sheet: Sheet, { range }: PivotTableLocation): boolean {
  if (!range) return false
  const { from, to } = range
  for (let row = from.row; row <= Math.min(to.row, sheet.countRows() - 1); row++) {
    for (let col = from.col; col <= Math.min(to.col, sheet.countCols() - 1); col++) {
      if (!isEmptyValue(sheet.getDataAtCell(row, col))) return true
    }
  }
  return false
}
