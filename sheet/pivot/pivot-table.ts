import { SheetRange } from '../model/range/sheet-range.ts'
import { PivotAxis } from './pivot-axis.ts'
import { PivotField } from './pivot-field.ts'
import type { DataFieldJson, PivotCacheJson, PivotTableJson } from './pivot-json.ts'

/** A pivot table as its workbook stores it. The values are in the cells; the table knows what each means. */
export class PivotTable {
  readonly json: PivotTableJson
  readonly cache: PivotCacheJson
  readonly row: PivotAxis
  readonly col: PivotAxis
  readonly pageFields: readonly PivotField[]
  readonly dataFields: readonly DataFieldJson[]
  readonly range: SheetRange | undefined
  /** Above the table, one row for each page field. */
  readonly pageRanges: readonly SheetRange[]

  constructor(json: PivotTableJson, cache: PivotCacheJson) {
    this.json = json
    this.cache = cache
    const { fields = {}, location, rowItems = [], colItems = [] } = json
    const known = new Map(
      (cache.fields ?? []).map((field, at) => [
        field.id,
        new PivotField(field, json.pivotFields?.[at]),
      ]),
    )
    const findField = (id: string) => known.get(id)
    this.row = new PivotAxis('row', fields.row ?? [], rowItems, findField)
    this.col = new PivotAxis('col', fields.col ?? [], colItems, findField)
    this.pageFields = (fields.page ?? []).flatMap(({ fieldId }) => findField(fieldId) ?? [])
    this.dataFields = fields.data ?? []
    this.range = location.range ? SheetRange.fromRange(location.range) : undefined
    this.pageRanges = (location.pageRanges ?? []).map(range => SheetRange.fromRange(range))
  }

  get sheetId(): string {
    return this.json.location.sheetId
  }

  /** Without fields there is only the place for a table. */
  hasFields(): boolean {
    const { row, col, pageFields, dataFields } = this
    return row.levelCount + col.levelCount + pageFields.length + dataFields.length > 0
  }
}
