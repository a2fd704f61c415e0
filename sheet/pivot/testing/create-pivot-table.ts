/*
 * Builds a pivot table in memory from plain rows, so that a test needs no stored workbook. The
 * rows become typed values, then source fields with their records, then a cache, and the cache's
 * fields give the table its pivot fields. Axis and data fields are added last through the table's
 * own methods, each by its header.
 */
import { toOfficeDay } from '#common/days.ts'
import { PivotCache } from '../cache/pivot-cache.ts'
import type { DataFieldJson, PivotFieldJson, PivotValue } from '../pivot-json.ts'
import { readPivotSourceFields } from '../source/read-source-fields.ts'
import { buildPivotFieldsFromCache } from '../table/build-pivot-fields.ts'
import { PivotTable } from '../table/pivot-table.ts'

/** Dates are written as such; a text with "#" is an error. */
export type TestValue = number | string | boolean | Date | null

export interface TestTable {
  /** Fields are named by the headers of their columns. */
  readonly row?: readonly string[]
  readonly col?: readonly string[]
  readonly page?: readonly string[]
  readonly data?: readonly (string | (Partial<DataFieldJson> & { readonly of: string }))[]
  /** by header */
  readonly looks?: Readonly<Record<string, PivotFieldJson>>
}

function toValue(value: TestValue): PivotValue {
  // Null and dates must go first: past the number and boolean checks only a string may be left for
  // `startsWith`.
  if (value === null) return { type: 'missing', value }
  if (value instanceof Date) {
    return { type: 'datetime', value: toOfficeDay(value.getTime()) }
  }
  if (typeof value === 'number') return { type: 'number', value }
  if (typeof value === 'boolean') return { type: 'boolean', value }
  return { type: value.startsWith('#') ? 'error' : 'string', value }
}

/** Over rows of which the first has the headers. Its corner is A11, and the ids of fields are their headers. */
export function createPivotTable(
  rows: readonly (readonly TestValue[])[],
  { row = [], col = [], page = [], data = [], looks = {} }: TestTable = {},
): PivotTable {
  const { fields, records } = readPivotSourceFields(rows.map(values => values.map(toValue)))
  const width = fields.length
  // Counts the row of headers too: three rows of two columns give rows 0 to 2 and columns 0 to 1.
  const range = { from: { row: 0, col: 0 }, to: { row: rows.length - 1, col: width - 1 } }
  const cache = new PivotCache({
    id: 'cache',
    source: { sheetId: 'sh_1', range },
    fields: fields.map(field => ({ ...field.toJSON(), id: field.name })),
  })
  cache.records = records
  const content = buildPivotFieldsFromCache(cache.fields, range.from)
  // `looks` are spread last and so win over what the cache gave. They are matched by position,
  // which needs the pivot fields in the order of the source fields.
  const table = new PivotTable(cache, {
    id: 'table',
    cacheId: cache.id,
    location: { sheetId: 'sh_1', coord: { row: 10, col: 0 } },
    pivotFields: content.pivotFields.map((field, at) => ({ ...field, ...looks[fields[at]!.name] })),
  })
  for (const name of row) table.addAxisField('row', name)
  for (const name of col) table.addAxisField('col', name)
  for (const name of page) table.addAxisField('page', name)
  // A bare header is short for an object with `of` alone; anything beside `of` is handed on as the
  // data field's record.
  for (const one of data) {
    const { of, ...record } = typeof one === 'string' ? { of: one } : one
    table.addDataField(of, null, record)
  }
  return table
}
