import type { Coord, Corners } from '../model/range/coord.ts'

/** Stands for the data fields among the fields of an axis, where a table has several. */
export const VALUES_FIELD_ID = 'values_field'

export interface PivotValue {
  readonly type: 'number' | 'datetime' | 'boolean' | 'string' | 'error' | 'missing'
  /** Days from 1900 on for a date, null where the source was empty. */
  readonly value: number | boolean | string | null
}

/** A column of the data that a table summarises. */
export interface CacheFieldJson {
  readonly id: string
  readonly sharedItems?: { readonly items?: readonly PivotValue[] }
  /** How its values are gathered in groups. */
  readonly group?: {
    readonly base?: string | null
    readonly type?: 'manual' | 'number' | 'datetime'
    readonly items?: readonly PivotValue[]
  } | null
}

export interface PivotCacheJson {
  readonly id: string
  readonly fields?: readonly CacheFieldJson[]
}

export interface FieldItemJson {
  /** Which value of the cache's field it is. */
  readonly sharedIndex: number
  readonly hidden?: boolean
  /** Its children aren't shown. */
  readonly folded?: boolean
}

export interface PivotFieldJson {
  /** Absent where all values are as they come. */
  readonly items?: readonly FieldItemJson[]
  readonly filter?: object | null
  /** The labels of the next field stand in the same column. */
  readonly compact?: boolean
  readonly repeatLabel?: boolean
}

/** What one row or column of a table shows. */
export interface PivotLineJson {
  /** "data", "grand" and "blank"; all others are subtotals. */
  readonly type: string
  /** For each field of the axis, outermost first, the value that it has here. */
  readonly items: readonly number[]
  /** The place of the data field, where the line belongs to one. */
  readonly dataField?: number
}

export interface AxisFieldJson {
  readonly fieldId: string
}

export interface DataFieldJson extends AxisFieldJson {
  readonly id: string
}

export interface PivotLocationJson {
  readonly sheetId: string
  readonly coord?: Readonly<Coord>
  readonly range?: Readonly<Corners> | null
  /** The cells above the table that say what it leaves out. */
  readonly pageRanges?: readonly Readonly<Corners>[]
}

export interface PivotTableJson {
  readonly id: string
  readonly cacheId: string
  readonly location: PivotLocationJson
  /** One for each field of the cache, in its order. */
  readonly pivotFields?: readonly PivotFieldJson[]
  readonly fields?: {
    readonly row?: readonly AxisFieldJson[]
    readonly col?: readonly AxisFieldJson[]
    readonly page?: readonly AxisFieldJson[]
    readonly data?: readonly DataFieldJson[]
  }
  readonly rowItems?: readonly PivotLineJson[]
  readonly colItems?: readonly PivotLineJson[]
  readonly styles?: { readonly showValuesRow?: boolean }
  readonly incompatible?: boolean
}
