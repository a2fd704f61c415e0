import type { RecordItemJson, SharedReference } from '../pivot-json.ts'
import { missingValue } from '../values/pivot-value.ts'
import type { SharedItems } from './shared-items.ts'

/** The rows of the data, column by column: each has the place of its value in the column's shared items. */
export interface PivotRecords {
  readonly count: number
  /** One for each field from the data, in the order of the fields. */
  readonly columns: readonly Uint32Array[]
}

/**
 * More than tables are made from. Missing values are filled in, so without a limit a small file could take up any
 * amount of memory.
 */
const mostValues = 20_000_000

/** Values that are stored plainly join the shared ones of their column, as do those that are missing. */
export function readRecords(
  rows: readonly (readonly RecordItemJson[])[],
  fields: readonly SharedItems[],
): PivotRecords {
  if (rows.length * fields.length > mostValues) {
    throw new Error('A pivot table has too much data.')
  }
  const columns = fields.map((shared, at) => {
    const column = new Uint32Array(rows.length)
    const stored = shared.items.length
    for (const [row, record] of rows.entries()) {
      const item = record[at] ?? missingValue
      if (item.type !== 'shared') column[row] = shared.add(item).value
      else if (item.value >= 0 && item.value < stored) column[row] = item.value
      else column[row] = shared.add(missingValue).value
    }
    return column
  })
  return { count: rows.length, columns }
}

/** The same reference serves all records that have it. */
export function writeRecords({ count, columns }: PivotRecords): SharedReference[][] {
  const references: SharedReference[] = []
  const refer = (value: number): SharedReference => {
    references[value] ??= { type: 'shared', value }
    return references[value]
  }
  return Array.from({ length: count }, (_, row) => columns.map(column => refer(column[row]!)))
}
