/*
 * Turns source rows into cache fields and records, column by column. A field takes its id from a
 * former one of the same name when it is made, but its looks only after its values are in.
 */
import { pushTo } from '#common/push-to.ts'
import { createId } from '../../shared/create-id.ts'
import { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { PivotRecords } from '../cache/pivot-records.ts'
import type { PivotValue } from '../pivot-json.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import { missingValue } from '../values/pivot-value.ts'

export interface SourceContent {
  /** one for each column */
  readonly fields: readonly PivotCacheField[]
  /**
   * For each column the numbers that `createSharedItem` gave for its cells, in the order of the
   * rows.
   */
  readonly records: PivotRecords
}

/** Columns that had a field before keep its id and, while they hold the same kind of values, its looks. */
export function readPivotSourceFields(
  rows: readonly (readonly PivotValue[])[],
  existingFields: readonly PivotCacheField[] = [],
): SourceContent {
  const [headers, ...data] = rows
  if (!headers || data.length === 0) throw new Error('Not enough rows in data')
  const known = new Map<string, PivotCacheField[]>()
  for (const field of existingFields) {
    if (field.fromData) pushTo(known, field.name.toLowerCase(), field)
  }
  const columns = headers.map((header, col) => {
    const name = header.value === null ? '' : String(header.value)
    if (name === '') throw new Error('Some column names are missing')
    // Case doesn't matter. Each former field is handed out once, in order, so two columns named
    // Sales never share an id.
    const former = known.get(name.toLowerCase())?.shift()
    const field = new PivotCacheField({ id: former?.id ?? createId(), name })
    const column = new Uint32Array(data.length)
    for (const [at, row] of data.entries()) {
      // Rows shorter than the header are filled up with missing values.
      column[at] = field.createSharedItem(row[col] ?? missingValue).value
    }
    // Has to follow the loop, as the date format is chosen from all values of the column.
    takeLooks(field, former)
    return { field, column }
  })
  return {
    fields: columns.map(({ field }) => field),
    records: { count: data.length, columns: columns.map(({ column }) => column) },
  }
}

function takeLooks(field: PivotCacheField, former: PivotCacheField | undefined): void {
  if (former && former.getType() === field.getType()) {
    field.numFmt = former.numFmt
    field.group = former.group
    field.suffix = former.suffix
  } else if (field.getType() === PivotFieldType.datetime) {
    field.numFmt = chooseDateFormat(field)
  }
}

function chooseDateFormat({ sharedItems }: PivotCacheField): string {
  const values = sharedItems.items.flatMap(({ value }) => (typeof value === 'number' ? value : []))
  // 45000 alone gives a date, 45000.5 a date with time, 0.25 alone only a time. One value from 1
  // up is enough to bring the date in.
  if (values.every(Number.isInteger)) return 'yyyy/mm/dd'
  return values.some(value => value >= 1) ? 'yyyy/mm/dd hh:mm:ss' : 'hh:mm:ss'
}
