/*
 * Turns a pivot table into JSON of a table and a cache that can be changed further. It works on a
 * clone of the cache, so the table itself stays as it is until the result is applied. The cache
 * comes first: day groups and formula fields go, then a source that is too large is cut. Axes and
 * fields are built from what is left there, so this order matters.
 */
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import {
  type AxisFieldJson,
  type PivotAxesJson,
  type PivotCacheJson,
  type PivotFieldJson,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '../../pivot/pivot-json.ts'
import { makeItem } from '../../pivot/table/field-items.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { isPivotShowAs } from '../../pivot/values/pivot-kinds.ts'
import { checkConversion, countCells, maxSourceSize, measureSource } from './check-conversion.ts'

export interface ConvertedTable {
  readonly table: PivotTableJson
  readonly cache: PivotCacheJson
}

/** The table without the settings that can be shown here, but not kept when it changes. */
export function convertTable(table: PivotTable): ConvertedTable {
  const cache = table.cache.clone()
  const looks = new Map(table.pivotFields.map(field => [field.id, field.toJSON()]))
  for (const field of cache.fields) {
    const { group, sharedItems } = field
    // Groups of so many days each can be shown, but not changed: only those by months and other levels can.
    if (group?.type !== 'datetime' || typeof group.grouping?.interval !== 'number') continue
    field.group = null
    // The old items went with the grouping, so new ones are made from the field's shared items.
    // Its other settings stay.
    looks.set(field.id, { ...looks.get(field.id), items: sharedItems.items.map(makeItem) })
  }
  cache.fields = cache.fields.filter(({ formula }) => formula === undefined)
  cutSource(cache)

  const { incompatible: _, location, styles, ...json } = table.toJSON()
  const { pageRowCount: _rows, ...place } = location
  const { pageWrap: _wrap, pageDirection: _direction, ...kept } = styles ?? {}
  const outline = { compact: true, outline: true, compactData: true, outlineData: true }
  const converted = {
    ...json,
    location: place,
    fields: convertAxes(json.fields ?? {}, cache),
    styles: { ...kept, ...outline, mergeItem: false },
  }
  // The source has been cut by now, but the row and column items and the range are still those of
  // the old layout. Too many of them cost the table its row and column fields.
  const isTooLarge = checkConversion(converted, cache).length > 0
  const fields = isTooLarge ? keepValues(converted.fields) : converted.fields
  const pivotFields = cache.fields.map(({ id }) => convertField(id, looks.get(id) ?? {}, fields))
  return { table: { ...converted, fields, pivotFields }, cache: cache.toJSON() }
}

/** Leaves the first rows of the data, as many as there may be. */
function cutSource(cache: PivotCache): void {
  const { sheetId, range } = cache.source
  const size = measureSource(cache)
  if (countCells(size) <= maxSourceSize) return
  // One row goes to the header. If 250,000 rows of 4 columns fit, `count` is 249,999 records, and
  // the range ends that many rows below its first.
  const count = Math.floor(maxSourceSize / size.width) - 1
  const to = { row: range.from.row + count, col: range.to.col }
  cache.source = { sheetId, range: { from: range.from, to } }
  cache.records = {
    count: Math.min(count, cache.records.count),
    columns: cache.records.columns.map(column => column.slice(0, count)),
  }
}

type Axes = Required<PivotAxesJson>

const isValues = ({ fieldId }: AxisFieldJson) => fieldId === VALUES_FIELD_ID

function convertAxes(axes: PivotAxesJson, cache: PivotCache): Axes {
  const data = (axes.data ?? []).flatMap(entry => {
    const field = cache.getField(entry.fieldId)
    // A data field over groups is replaced by one over the column that they group.
    const base = field?.fromData ? field : cache.getField(field?.group?.base)
    // Formula fields have left the cache, so data entries over them are dropped here.
    if (!base) return []
    // A way to show values that isn't known here falls back to plain values, and its base field
    // and item go too, as they belong to it.
    const isKnown = isPivotShowAs(entry.displayType ?? 'normal')
    const plain = { displayType: 'normal', baseField: null, baseItem: null }
    return { ...entry, fieldId: base.id, ...(!isKnown && plain) }
  })
  const isThere = ({ fieldId }: AxisFieldJson) => cache.getField(fieldId) !== undefined
  // The entry for the values is no field of the cache, so `isThere` drops it. It is put back at
  // the end, and only with several data fields: Region, values, Product becomes Region, Product,
  // values.
  const valuesLast = (entries: readonly AxisFieldJson[] = []) => [
    ...entries.filter(isThere),
    ...(data.length > 1 ? entries.filter(isValues) : []),
  ]
  return {
    row: valuesLast(axes.row),
    col: valuesLast(axes.col),
    page: (axes.page ?? []).filter(isThere),
    data,
  }
}

/** Beyond the limits no field stays in the rows and columns, only the entry for several values. */
function keepValues(axes: Axes): Axes {
  return { ...axes, row: axes.row.filter(isValues), col: axes.col.filter(isValues) }
}

function convertField(id: string, json: PivotFieldJson, axes: Axes): PivotFieldJson {
  const isOn = (axis: keyof Axes) => axes[axis].some(({ fieldId }) => fieldId === id)
  const { subtotals, filter } = json
  // The settings after `...json` override the stored ones. A field in both the rows and the data
  // has the axis "row" and still counts as a data field. A list of subtotals becomes the default
  // one.
  return {
    ...json,
    axis: (['row', 'col', 'page', 'data'] as const).find(isOn) ?? null,
    dataField: isOn('data'),
    compact: true,
    outline: true,
    subtotalTop: true,
    repeatLabel: false,
    blankRow: false,
    pageBreak: false,
    showAll: false,
    ...(Array.isArray(subtotals) && { subtotals: 'default' }),
    filter: typeof filter === 'object' ? filter : null,
  }
}
