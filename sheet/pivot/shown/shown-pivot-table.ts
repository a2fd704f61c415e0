import { SheetRange } from '../../range/sheet-range.ts'
import type { DataFieldJson, PivotCacheJson, PivotTableJson } from '../pivot-json.ts'
import { ShownAxis } from './shown-axis.ts'
import { ShownField } from './shown-field.ts'

/** A pivot table as its workbook stores it. The values are in the cells; the table knows what each means. */
export class ShownPivotTable {
  readonly json: PivotTableJson
  readonly cache: PivotCacheJson
  readonly row: ShownAxis
  readonly col: ShownAxis
  readonly pageFields: readonly ShownField[]
  readonly dataFields: readonly DataFieldJson[]
  readonly range: SheetRange | undefined
  /** Above the table, one row for each page field. */
  readonly pageRanges: readonly SheetRange[]

  constructor(json: PivotTableJson, cache: PivotCacheJson) {
    this.json = json
    this.cache = cache
    const { fields = {}, location, rowItems = [], colItems = [] } = json
    const places = new Map((cache.fields ?? []).map((field, at) => [field.id, at]))
    // A damaged file may name one field with many items thousands of times.
    const known = new Map<string, ShownField>()
    const findField = (id: string) => {
      const at = places.get(id)
      if (at === undefined) return undefined
      const field = known.get(id) ?? new ShownField(cache.fields![at]!, json.pivotFields?.[at])
      known.set(id, field)
      return field
    }
    this.row = new ShownAxis('row', fields.row ?? [], rowItems, findField)
    this.col = new ShownAxis('col', fields.col ?? [], colItems, findField)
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
