import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { calculateLines, updateLocation } from '../../pivot/calc/lay-out-pivot-table.ts'
import { fillPageArea } from '../../pivot/calc/page-area.ts'
import { PivotCalculation } from '../../pivot/calc/pivot-calculation.ts'
import { fillResult } from '../../pivot/calc/pivot-result.ts'
import type { ResultCell } from '../../pivot/calc/result-cell.ts'
import { showPivotTable } from '../../pivot/calc/show-pivot-table.ts'
import {
  type PivotAxisName,
  type PivotCaptions,
  type PivotLocationJson,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '../../pivot/pivot-json.ts'
import { PivotCellDescriber } from '../../pivot/shown/describe-pivot-cells.ts'
import type { PivotLineAxis } from '../../pivot/shown/shown-axis.ts'
import type { PivotFieldItem } from '../../pivot/table/field-items.ts'
import type { PivotField } from '../../pivot/table/pivot-field.ts'
import { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { PivotValuesField } from '../../pivot/table/pivot-values-field.ts'
import {
  type FilterInfo,
  getFilterInfos,
  getItemsFilteredByConditionFilter,
  getItemsFilteredByPageFieldSelect,
} from '../../pivot/table/record-filters.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import type { Axis, Coord, Corners } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

/** What a cell of the table shows, and what can be done with it */
export interface PivotResultCell extends ResultCell {
  readonly meta: PivotCellMeta
}
type Cells = readonly (readonly PivotResultCell[])[]

/** The steps of `calc`, which are all done unless they are false */
interface CalcOptions {
  readonly rowColItems?: boolean
  readonly fillResult?: boolean
  readonly updateLocation?: boolean
}

/** A field of an axis, with the column that its items are made of */
interface AxisFieldInfo {
  readonly field: PivotField
  readonly usingGroupItems: boolean
  readonly baseField: PivotField
  /** See `PivotField.getBaseToGroupIndexMap`. */
  readonly baseToGroupIndex: Int32Array | null
  /** `valuesIndex` for the values field */
  readonly baseIndex: number
}

/** The place of the values field, which isn't among the others */
const valuesIndex = -2

/**
 * A pivot table as apps get it from the manager, with all that they can ask of it. What they change of it by
 * themselves shows in no cell: records do that.
 */
export class AppPivotTable extends PivotTable {
  #cells: readonly (readonly ResultCell[])[] | undefined

  /** Null where the cache isn't the one that the table names */
  static fromJSON(
    cache: PivotCache,
    json: PivotTableJson,
    locale?: PivotLocale,
  ): AppPivotTable | null {
    return json.cacheId === cache.id ? new AppPivotTable(cache, json, locale) : null
  }

  override clone(): AppPivotTable {
    return new AppPivotTable(this.cache.clone(), this.toJSON(), this.locale)
  }

  /** Works the table out as it is. Without `rowColItems` it keeps its lines, without `updateLocation` its size. */
  calc(options: CalcOptions = {}): void {
    const { rowColItems = true, fillResult: fills = true, updateLocation: moves = true } = options
    const calculation = rowColItems ? calculateLines(this) : new PivotCalculation(this)
    if (fills) this.#cells = fillResult(calculation).cells
    if (moves) updateLocation(calculation)
  }

  /** False for a table whose file has none of its data */
  hasResult(): boolean {
    return this.#cells !== undefined || this.cache.records.count > 0
  }

  /** The body, row by row. Worked out when it is first asked for; `calc` brings it up to date. */
  getResults(): Cells | null {
    if (!this.hasResult()) return null
    this.#cells ??= fillResult(new PivotCalculation(this)).cells
    const describer = new PivotCellDescriber(showPivotTable(this))
    return this.#cells.map((cells, row) =>
      cells.map((cell, col) => ({ ...cell, meta: describer.describeCell(row, col) })),
    )
  }

  hasPageArea(): boolean {
    return this.getAxisFields('page').length > 0
  }

  /** For each page field its name and what is let through */
  getPageArea(): Cells | null {
    if (!this.hasPageArea()) return null
    const describer = new PivotCellDescriber(showPivotTable(this))
    return fillPageArea(this).map((cells, at) =>
      cells.map((cell, col) => ({ ...cell, meta: describer.describePageCell(at, col > 0) })),
    )
  }

  getPageAreaSize(): { readonly height: number; readonly width: number } {
    const height = this.getAxisFields('page').length
    return { height, width: height > 0 ? 2 : 0 }
  }

  getLocale(): PivotLocale {
    return this.locale
  }

  getId(): string {
    return this.id
  }

  getCache(): PivotCache {
    return this.cache
  }

  getCaptions(): PivotCaptions {
    return { ...this.captions }
  }

  isIncompatible(): boolean {
    return this.incompatible
  }

  getPivotFields(): PivotField[] {
    return [...this.pivotFields]
  }

  getAxisFieldCount(): Readonly<Record<PivotAxisName, number>> {
    const { row, col, page, data } = this.listAxes()
    return { row: row.length, col: col.length, page: page.length, data: data.length }
  }

  isPivotFieldInAxis(axis: PivotAxisName, id: string): boolean {
    return this.getAxisFields(axis).some(({ fieldId }) => fieldId === id)
  }

  getAxisPivotField(axis: PivotAxisName, id: string): PivotField | null {
    return (this.isPivotFieldInAxis(axis, id) && this.getPivotFieldById(id)) || null
  }

  /** The field that a data field summarises */
  getDataPivotField(dataFieldId: string): PivotField | null {
    const data = this.getDataField(dataFieldId)
    return (data && this.getPivotFieldById(data.fieldId)) ?? null
  }

  getPivotFieldByIndex(index: number): PivotField {
    const field = index === valuesIndex ? this.valuesField : this.pivotFields[index]
    if (!field) throw new Error(`Invalid pivot field index: ${index}`)
    return field
  }

  /** Where the values field stands */
  getValuesVirtualFieldInfo(): { readonly axis: PivotLineAxis | null; readonly level: number } {
    const { axis, position } = this.getFieldAxisInfo(VALUES_FIELD_ID)
    return axis === 'row' || axis === 'col' ? { axis, level: position } : { axis: null, level: -1 }
  }

  getUpdatedValuesVirtualField(): PivotValuesField {
    return this.valuesField
  }

  /** Those that are columns of the data */
  getBasePivotFields(): PivotField[] {
    return this.pivotFields.filter(({ cacheField }) => cacheField?.fromData)
  }

  /** Those by which records are grouped or filtered */
  getSlicePivotFields(): PivotField[] {
    return this.pivotFields.filter(({ id }) => this.getFieldAxisInfo(id).axis !== null)
  }

  /** The columns from which `getSlicePivotFields` take their items */
  getSliceBasePivotFields(): PivotField[] {
    const columns = new Set(this.getSlicePivotFields().map(({ id }) => this.cache.getBaseField(id)))
    return this.pivotFields.filter(({ cacheField }) => cacheField && columns.has(cacheField))
  }

  getAxisFieldsInfo(axis: PivotAxisName): AxisFieldInfo[] {
    return this.getAxisPivotFields(axis, true).map(field => {
      const { cacheField } = field
      const base = cacheField && this.cache.fields.indexOf(this.cache.getBaseField(field.id))
      return {
        field,
        usingGroupItems: cacheField?.usingGroupItems() ?? false,
        baseField: base === null ? field : this.getPivotFieldByIndex(base),
        baseToGroupIndex: field.getBaseToGroupIndexMap(this.cache),
        baseIndex: base ?? valuesIndex,
      }
    })
  }

  /** How many fields other than that of the values each axis has */
  getUnitItemKeySize(): Readonly<Record<PivotLineAxis, number>> {
    const [row, col] = [this.getAxisPivotFields('row'), this.getAxisPivotFields('col')]
    return { row: row.length, col: col.length }
  }

  isUnitItemKeySize(row: number, col: number): boolean {
    const size = this.getUnitItemKeySize()
    return size.row === row && size.col === col
  }

  getItemsFilteredByPageFieldSelect(field: PivotField): readonly PivotFieldItem[] | null {
    return getItemsFilteredByPageFieldSelect(this, field)
  }

  getItemsFilteredByConditionFilter(field: PivotField): readonly PivotFieldItem[] | null {
    return getItemsFilteredByConditionFilter(field)
  }

  getFilterInfos(): FilterInfo[] {
    return getFilterInfos(this)
  }

  getLocation(): PivotLocationJson {
    return structuredClone(this.location.toJSON())
  }

  /** What is left out stays as it is. */
  setLocation({ sheetId, coord }: Partial<Pick<PivotLocationJson, 'sheetId' | 'coord'>>): void {
    this.location.setPlace(sheetId ?? this.location.sheetId, coord ?? this.location.coord)
  }

  /** Moves the corner alone; `updateLocationByResult` has the ranges follow. */
  shiftLocation(delta: Readonly<Coord>): Readonly<Coord> {
    this.location.shiftCoord(delta)
    return { ...this.location.coord }
  }

  moveTable(sheetId: string, coord: Readonly<Coord>): true {
    this.location.moveTo(sheetId, coord)
    return true
  }

  onSheetAlterGrid(sheetId: string, axis: Axis, index: number, delta: number): boolean {
    return this.location.onSheetAlterGrid(sheetId, axis, index, delta)
  }

  onSheetMoveRowCol(sheetId: string, axis: Axis, move: MoveSections): boolean {
    return this.location.onSheetMoveRowCol(sheetId, axis, move)
  }

  calcPageRanges(count: number = this.getAxisFields('page').length): Readonly<Corners>[] {
    return this.location.calcPageRanges(count)
  }

  updateLocationByResult(): PivotLocationJson {
    updateLocation(new PivotCalculation(this))
    return this.getLocation()
  }

  /** The body and each block of page fields, with their cells */
  getParts(): (readonly [range: Readonly<Corners>, cells: Cells | null])[] {
    const { range, pageRanges } = this.location
    const pageArea = this.getPageArea()
    let first = 0
    const pages = pageRanges.map(part => {
      const start = first
      first += part.to.row - part.from.row + 1
      return [part, pageArea?.slice(start, first) ?? null] as const
    })
    return range ? [[range, this.getResults()], ...pages] : pages
  }

  getPartRanges(): SheetRange[] {
    return this.location.getPartRanges()
  }

  getBoundRange(): SheetRange | null {
    return this.location.getBoundRange()
  }
}
