import type { SheetRange } from '../../model/range/sheet-range.ts'
import { Message } from '../../model/workbook/message.ts'
import { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { layOutPivotTable } from '../../pivot/calc/lay-out-pivot-table.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { createPivotTableCommand } from '../commands/pivot-commands.ts'
import { changeTable } from './table-changes.ts'

/** What a table would come to: the cells that it would fill, or why it would be too large */
export interface PredictedResult {
  readonly message?: Message
  /** Absent without table */
  readonly sheetId?: string
  readonly ranges: readonly SheetRange[]
}

/** Null where the two don't belong together */
export function createTable(
  table: PivotTableJson,
  cache: PivotCacheJson,
  locale: PivotLocale,
): PivotTable | null {
  if (!table.id || !cache.id || table.cacheId !== cache.id) return null
  return new PivotTable(new PivotCache(cache, locale), table, locale)
}

/** Runs the records on a copy of the table, or on none. Null where one of them couldn't do what it says. */
export function predictResult(
  table: PivotTable | null,
  records: readonly CommandRecord[],
  locale: PivotLocale,
): PredictedResult | null {
  const outcome = runOnCopy(table?.clone() ?? null, records, locale)
  if (outcome === 'refused') return null
  if (!outcome) return { ranges: [] }
  const message = layOutWithinLimits(outcome)
  if (message !== undefined) return { message, ranges: [] }
  const { location } = outcome
  return { sheetId: location.sheetId, ranges: location.getPartRanges() }
}

type Outcome = PivotTable | null | 'refused'

function runOnCopy(
  table: PivotTable | null,
  records: readonly CommandRecord[],
  locale: PivotLocale,
): Outcome {
  let current = table
  for (const record of records) {
    const next = runRecord(current, record, locale)
    if (next === 'refused') return next
    current = next
  }
  return current
}

function runRecord(table: PivotTable | null, record: CommandRecord, locale: PivotLocale): Outcome {
  const { table: json, cache } = record as ReturnType<typeof createPivotTableCommand>
  switch (record.cmd) {
    case 'pivot_compound':
      return runOnCopy(table, record.actions as readonly CommandRecord[], locale)
    case 'create_pivot_table':
      return (table ? null : createTable(json, cache, locale)) ?? 'refused'
    case 'delete_pivot_table':
      return table ? null : 'refused'
    case 'update_pivot_table':
      return (json.id === table?.id ? createTable(json, cache, locale) : null) ?? 'refused'
    default:
      return table && changeTable(table, record) ? table : 'refused'
  }
}

/** The limits don't hold for tables that can only be shown. */
function layOutWithinLimits(table: PivotTable): Message | undefined {
  const { cache, incompatible } = table
  // First, as to cross many fields over much data takes long.
  if (!incompatible && table.countRowColFields() > getFieldLimit(cache.records.count)) {
    return Message.PIVOT_TABLE_TOO_MANY_FIELD
  }
  layOutPivotTable(table)
  if (incompatible) return undefined
  const { PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT, PIVOT_TABLE_MAX_CELL_COUNT } = SheetConstants
  if (Math.max(table.rowItems.length, table.colItems.length) > PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT) {
    return Message.PIVOT_TABLE_TOO_MANY_ITEM
  }
  const [body] = table.location.range ? table.location.getPartRanges() : []
  const cellCount = body ? body.getHeight() * body.getWidth() : 0
  return cellCount > PIVOT_TABLE_MAX_CELL_COUNT ? Message.PIVOT_TABLE_TOO_MANY_CELL : undefined
}

/** Over much data, few fields can be crossed. */
export function getFieldLimit(recordCount: number): number {
  return recordCount > SheetConstants.PIVOT_TABLE_SIZE_WITH_ROW_COL_FIELD_COUNT_LIMIT
    ? SheetConstants.PIVOT_TABLE_MAX_ROW_COL_FIELD_COUNT
    : Number.POSITIVE_INFINITY
}
