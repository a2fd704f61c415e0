import type { Coord, Corners } from '../range/coord.ts'

/** Stands for the data fields among the fields of an axis, where a table has several. */
export const VALUES_FIELD_ID = 'values_field'

export interface PivotValue {
  readonly type: 'number' | 'datetime' | 'boolean' | 'string' | 'error' | 'missing'
  /** Days from 1900 on for a date, null where the source was empty. */
  readonly value: number | boolean | string | null
}

/** Names a value in maps, stored ones too: "n:12", "s:apple", "m:null". */
export function pivotValueKey({ type, value }: PivotValue): string {
  // `String`, as the values of a damaged file may have no type.
  return `${String(type)[0]}:${value}`
}

/** What the distinct values of a column have in common. Flags are absent until a value has set them. */
export interface SharedItemFlags {
  readonly containsInteger?: boolean
  readonly containsDate?: boolean
  readonly containsNumber?: boolean
  readonly containsNonDate?: boolean
  readonly containsBlank?: boolean
  /** Also for booleans and errors. */
  readonly containsString?: boolean
  /** Some value is neither a number nor a date. Missing ones count. */
  readonly containsSemiMixedTypes?: boolean
  /** Two kinds at least of numbers, dates and texts. */
  readonly containsMixedTypes?: boolean
  readonly longText?: boolean
  readonly minValue?: number
  readonly maxValue?: number
  readonly minDate?: number
  readonly maxDate?: number
}

export interface SharedItemsJson extends SharedItemFlags {
  readonly items?: readonly PivotValue[]
}

export type PivotGroupType = 'manual' | 'number' | 'datetime'

/** From the key of a value that is grouped to the group that it falls into */
export type GroupMap = Readonly<Record<string, PivotValue>>

export interface RangeGrouping {
  /** Whether the least value takes the place of `start`, and the greatest that of `end`. */
  readonly autoStart?: boolean
  readonly autoEnd?: boolean
  readonly start?: number
  readonly end?: number
  /** How wide a group is, in days for dates; or the level of a calendar. */
  readonly interval?: number | string | null
}

/** How the values of a field are gathered in groups. */
export interface PivotGroupJson {
  /** The field whose values are grouped. Null where that is the field itself; only groups of numbers name it all the same. */
  readonly base?: string | null
  /** The next coarser field over the same values. */
  readonly parent?: string | null
  /** "manual" by default */
  readonly type?: PivotGroupType
  /** What was asked for: bounds and a width, or by hand the group of each value. */
  readonly grouping?: RangeGrouping | GroupMap | null
  /** What came of it, and counts. Where it is missing it is made from `grouping`. */
  readonly map?: GroupMap | null
  readonly items?: readonly PivotValue[]
}

/**
 * Whether the items of a field are groups, and not the values of its column. Values that are grouped by hand stay
 * the items of their field: the groups are those of another one.
 */
export function hasGroupsForItems({
  type = 'manual',
  base = null,
}: Pick<PivotGroupJson, 'type' | 'base'>): boolean {
  return type !== 'manual' || base !== null
}

/** A column of the data that a table summarises. */
export interface CacheFieldJson {
  readonly id: string
  readonly name?: string
  /** Follows the name of a column that shows groups, and says of what kind they are. */
  readonly suffix?: string
  /** Not so for groups over other fields, and for what a formula gives. */
  readonly fromData?: boolean
  readonly sharedItems?: SharedItemsJson
  readonly numFmt?: string
  readonly group?: PivotGroupJson | null
  readonly formula?: string
}

export interface PivotSource {
  readonly sheetId: string
  /** A last row or column below 0 is that of the sheet. */
  readonly range: Readonly<Corners>
}

/** The place of a value among those of its column. */
export interface SharedReference {
  readonly type: 'shared'
  readonly value: number
}

export type RecordItemJson = SharedReference | PivotValue

export interface PivotCacheJson {
  readonly id: string
  readonly source?: PivotSource
  readonly fields?: readonly CacheFieldJson[]
  /** A row of the data each, with an item for each field that is from the data. */
  readonly records?: readonly (readonly RecordItemJson[])[]
}

export interface FieldItemJson {
  /** Which value of the cache's field it is. */
  readonly sharedIndex: number
  /** Shown in place of the value. */
  readonly caption?: string | null
  readonly hidden?: boolean
  /** Its children aren't shown. */
  readonly folded?: boolean
}

export type PivotAxisName = 'row' | 'col' | 'page' | 'data'

export interface PivotSorting {
  readonly type: 'manual' | 'asc' | 'desc'
  /** The data field whose values are compared, null for the field's own. */
  readonly fieldId: string | null
}

/** As filters of sheets have it. */
export interface PivotFilter {
  readonly type: string
  readonly operator?: readonly string[]
  readonly value?: readonly unknown[]
  /** All comparisons must hold, not just one. */
  readonly and?: boolean
}

/** Where a field may be placed or, under `data`, summarised. `off` tells whether it may be taken off its axis again. */
export type AxisCapacity = Readonly<Record<PivotAxisName | 'off', boolean>>

export interface PivotFieldJson {
  readonly id?: string
  readonly name?: string | null
  readonly useSuffix?: boolean
  readonly axis?: PivotAxisName | null
  /** Some data field summarises it. */
  readonly dataField?: boolean
  readonly numFmt?: string | null
  readonly sorting?: PivotSorting
  readonly filter?: PivotFilter | null
  readonly axisCapacity?: AxisCapacity
  /** "default", "none", or the names of aggregations */
  readonly subtotals?: string | readonly string[]
  /** Absent where all values are as they come. */
  readonly items?: readonly FieldItemJson[]
  /** "{0}" stands for the item. */
  readonly subtotalCaption?: string
  /** Along the rows, each item has a line of its own above those of the next field. */
  readonly outline?: boolean
  /** The labels of the next field stand in the same column. */
  readonly compact?: boolean
  /** Totals may stand on the line of the label. */
  readonly subtotalTop?: boolean
  readonly repeatLabel?: boolean
  readonly blankRow?: boolean
  readonly pageBreak?: boolean
  /** Also items without data are shown. */
  readonly showAll?: boolean
}

/** Items of a field by their values, each with the new value of one of its attributes. */
export type PivotItemChanges = readonly (readonly [item: PivotValue, value: unknown])[]

/** Attributes of a field by their names, with their new values. */
export type PivotAttrChanges = readonly (readonly [name: string, value: unknown])[]

/** What one row or column of a table shows. */
export interface PivotLineJson {
  /** "data", "grand" and "blank"; all others are subtotals. */
  readonly type: string
  /**
   * For each field of the axis, outermost first, the value that it has here. Null for those between a folded
   * item and the data field of the line.
   */
  readonly items: readonly (number | null)[]
  /** The place of the data field, where the line belongs to one. */
  readonly dataField?: number
}

export interface AxisFieldJson {
  readonly fieldId: string
}

export interface PageFieldJson extends AxisFieldJson {
  /** The place of the one item that is let through, in the order of the field's items. */
  readonly selected?: number | null
  readonly allowMultiple?: boolean
}

export interface DataFieldJson extends AxisFieldJson {
  readonly id: string
  readonly name?: string
  readonly numFmt?: string | null
  readonly aggregation?: string
  /** How a value is shown: itself, or as a part of others. */
  readonly displayType?: string
  /** The id of a field, and its item that others are compared with: in files a shared index, then its value. */
  readonly baseField?: string | null
  readonly baseItem?: number | PivotValue | null
  /** The name follows the aggregation. True where it is absent. */
  readonly autoName?: boolean
}

export interface PivotAxesJson {
  readonly row?: readonly AxisFieldJson[]
  readonly col?: readonly AxisFieldJson[]
  readonly page?: readonly PageFieldJson[]
  readonly data?: readonly DataFieldJson[]
}

export interface PivotLocationJson {
  readonly sheetId: string
  /** The top left cell, below the page fields. */
  readonly coord?: Readonly<Coord>
  readonly range?: Readonly<Corners> | null
  /** The cells above the table that say what it leaves out. */
  readonly pageRanges?: readonly Readonly<Corners>[]
  /** How many page fields stand below each other; the next ones begin another column. */
  readonly pageRowCount?: number
}

export interface PivotStylesJson {
  /** A row of its own says "Values" where only the data fields stand along the columns. */
  readonly showValuesRow?: boolean
  /** The older layout: fields stand under their names, with a row above these even where no columns are. */
  readonly isClassic?: boolean
  /** Where the values field goes when it comes back. */
  readonly valuesAxis?: 'row' | 'col'
  readonly [name: string]: unknown
}

export type PivotCaptionKind = 'rowHeader' | 'colHeader' | 'grandTotal' | 'values'
export type PivotCaptions = Readonly<Partial<Record<PivotCaptionKind, string>>>

export interface PivotTableJson {
  readonly id: string
  readonly cacheId: string
  readonly location: PivotLocationJson
  /** One for each field of the cache, in its order. */
  readonly pivotFields?: readonly PivotFieldJson[]
  readonly fields?: PivotAxesJson
  readonly rowItems?: readonly PivotLineJson[]
  readonly colItems?: readonly PivotLineJson[]
  readonly styles?: PivotStylesJson
  readonly captions?: PivotCaptions
  readonly incompatible?: boolean
  /** Its file left the cells empty, for whoever opens it to fill. */
  readonly isUnfilled?: boolean
  /** What the cells of its workbook are usually written in, for those that are filled; the size in pt. */
  readonly font?: { readonly name?: string; readonly size?: number }
}

/** A pivot table with the data that it summarises */
export interface PivotTableJsons {
  readonly tableJson: PivotTableJson
  readonly cacheJson: PivotCacheJson
}
