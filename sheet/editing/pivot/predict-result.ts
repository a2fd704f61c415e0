import type { Message } from '../../model/workbook/message.ts'
import { PivotCalculation } from '../../pivot/calc/pivot-calculation.ts'
import { layOutWithinLimits } from '../../pivot/calc/table-limits.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createTable } from './create-table.ts'
import { changeTable } from './table-changes.ts'

/** What a table would come to: the cells that it would fill, or why it would be too large */
export interface PredictedResult {
  readonly message?: Message
  /** Absent where there is no table, or it would be too large */
  readonly sheetId?: string
  readonly ranges: readonly SheetRange[]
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
  const laidOut = layOutWithinLimits(outcome)
  if (!(laidOut instanceof PivotCalculation)) return { message: laidOut, ranges: [] }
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
  switch (record.cmd) {
    case 'pivot_compound':
      return runOnCopy(table, record.actions, locale)
    case 'create_pivot_table':
      if (table) return 'refused'
      return createTable(record.table, record.cache, locale) ?? 'refused'
    case 'delete_pivot_table':
      return table ? null : 'refused'
    case 'update_pivot_table':
      if (record.table.id !== table?.id) return 'refused'
      return createTable(record.table, record.cache, locale) ?? 'refused'
    default:
      return table && changeTable(table, record) ? table : 'refused'
  }
}
