import type { Size } from '#common/size.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import { Message } from '../../model/workbook/message.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { getFieldLimit } from '../../pivot/calc/table-limits.ts'
import {
  type AxisFieldJson,
  type PivotAxesJson,
  type PivotCacheJson,
  type PivotFieldJson,
  type PivotSource,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '../../pivot/pivot-json.ts'
import { makeItem } from '../../pivot/table/field-items.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { isPivotShowAs } from '../../pivot/values/pivot-kinds.ts'
import { SheetConstants } from '../../shared/constants.ts'

const {
  PIVOT_TABLE_MAX_SOURCE_SIZE: maxSourceSize,
  PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT: maxItemCount,
  PIVOT_TABLE_MAX_CELL_COUNT: maxCellCount,
} = SheetConstants

function measure({ from, to }: PivotSource['range']): Size {
  return { height: to.row - from.row + 1, width: to.col - from.col + 1 }
}

const countCells = ({ height, width }: Size) => height * width

/** A source of whole columns, or without an end (-1), is as large as its header and its records. */
function measureSource({ source: { range }, records }: PivotCache): Size {
  const { row, col } = range.to
  const isOpen = row < 0 || col < 0 || row >= sheetLimits.rows - 1
  return isOpen ? { height: records.count + 1, width: records.columns.length } : measure(range)
}

/** The limits that the table exceeds. What is beyond them is lost when it is converted. */
export function checkConversion(table: PivotTableJson, cache: PivotCache): Message[] {
  const { row = [], col = [], data = [] } = table.fields ?? {}
  const { rowItems = [], colItems = [], location } = table
  const size = measureSource(cache)
  // With several values, the rows or columns have an entry for these, which is no field.
  const fieldCount = row.length + col.length - (data.length > 1 ? 1 : 0)
  const messages: Message[] = []
  if (countCells(size) > maxSourceSize) messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_RECORD)
  // The header is no record.
  if (fieldCount > getFieldLimit(size.height - 1)) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_FIELD)
  }
  if (Math.max(rowItems.length, colItems.length) > maxItemCount) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_ITEM)
  }
  if (location.range && countCells(measure(location.range)) > maxCellCount) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_CELL)
  }
  return messages
}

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
    if (!base) return []
    const isKnown = isPivotShowAs(entry.displayType ?? 'normal')
    const plain = { displayType: 'normal', baseField: null, baseItem: null }
    return { ...entry, fieldId: base.id, ...(!isKnown && plain) }
  })
  const isThere = ({ fieldId }: AxisFieldJson) => cache.getField(fieldId) !== undefined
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
