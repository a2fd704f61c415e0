import type { Coord } from '../../model/range/coord.ts'
import type { PivotCache } from '../cache/pivot-cache.ts'
import {
  type PivotCaptionKind,
  type PivotCaptions,
  type PivotLineJson,
  type PivotStylesJson,
  type PivotTableJson,
  type PivotValue,
  pivotValueKey,
} from '../pivot-json.ts'
import { defaultPivotLocale, type PivotLocale } from '../values/pivot-locale.ts'
import { buildPivotFieldsFromCache } from './build-pivot-fields.ts'
import { type PivotFieldItem, placeItems } from './field-items.ts'
import { FieldLayout, type PlaceAxis } from './field-layout.ts'
import { PivotField } from './pivot-field.ts'
import { PivotTableLocation } from './table-location.ts'

const defaultStyles: PivotStylesJson = {
  name: null,
  showRowHeaders: true,
  showColHeaders: true,
  showRowStripes: false,
  showColStripes: false,
  showLastColumn: true,
  formats: [],
}

/** What was changed, its old and its new value */
export type Change<Key = string> = readonly [key: Key, old: unknown, now: unknown]

/** The attributes of fields that commands can change */
export const fieldAttrs = [
  'filter',
  'sorting',
  'subtotals',
  'name',
  'useSuffix',
  'subtotalCaption',
] as const
type FieldAttr = (typeof fieldAttrs)[number]

export type PivotItemAttr = 'order' | 'folded' | 'hidden' | 'caption'

/** A pivot table that can be changed and laid out. Who may refuse a change makes it on a copy. */
export class PivotTable extends FieldLayout {
  readonly id: string
  readonly location: PivotTableLocation
  /** What its rows and columns showed when it was laid out last */
  rowItems: readonly PivotLineJson[]
  colItems: readonly PivotLineJson[]
  readonly styles: PivotStylesJson
  captions: PivotCaptions
  /** It has settings that can't be changed here, and is only shown. */
  readonly incompatible: boolean

  constructor(cache: PivotCache, json: PivotTableJson, locale: PivotLocale = defaultPivotLocale) {
    const { pivotFields = [], fields = {}, captions = {}, styles = defaultStyles } = json
    super(cache, locale, {
      pivotFields,
      axes: fields,
      valuesName: captions.values ?? locale.getText('default_values_field_caption'),
      valuesAxis: styles.valuesAxis === 'row' ? 'row' : 'col',
    })
    this.id = json.id
    this.location = new PivotTableLocation(json.location)
    this.rowItems = json.rowItems ?? []
    this.colItems = json.colItems ?? []
    this.styles = styles
    this.captions = captions
    this.incompatible = json.incompatible ?? false
  }

  /** With a cache of its own, which shares the data */
  clone(): PivotTable {
    return new PivotTable(this.cache.clone(), this.toJSON(), this.locale)
  }

  /** The data fields always have a name together. Without a text, the others take their default. */
  setCaption(kind: PivotCaptionKind, text: string | null | undefined): boolean {
    if (kind === 'values') {
      if (text === null || text === undefined) return false
      this.valuesField.name = text
    }
    const { [kind]: _, ...others } = this.captions
    this.captions = text === null || text === undefined ? others : { ...others, [kind]: text }
    return true
  }

  /** Null when the field doesn't move; else how far the table goes to make room for page fields. */
  moveAxisField(
    fieldId: string,
    axis: PlaceAxis | null,
    position: number,
    wanted?: Readonly<Coord> | null,
  ): Readonly<Coord> | null {
    if (!this.placeField(fieldId, axis, position)) return null
    const pages = this.location.calcPageRanges(this.getAxisFields('page').length)
    const needed = -Math.min(0, ...pages.map(({ from }) => from.row))
    const { row, col } = wanted ?? { row: 0, col: 0 }
    const shift = { row: needed > 0 ? Math.max(row, needed) : row, col }
    this.location.shiftCoord(shift)
    return shift
  }

  /** The field's attributes that are known; others are passed over. */
  setFieldAttr(fieldId: string, changes: readonly (readonly [unknown, unknown])[]): Change[] {
    const field = this.getPivotFieldById(fieldId)
    if (!field) return []
    return changes.flatMap(([key, now]) => {
      if (!(fieldAttrs as readonly unknown[]).includes(key)) return []
      const name = key as FieldAttr
      const old = field[name]
      // Records that have travelled have null for what was absent.
      Object.assign(field, { [name]: name === 'subtotalCaption' ? (now ?? undefined) : now })
      return [[name, old, now] as const]
    })
  }

  setDataFieldAttr(id: string, changes: readonly (readonly [unknown, unknown])[]): Change[] {
    return changes.flatMap(([key, now]) => {
      const data = this.getDataField(id)
      if (!data) return []
      switch (key) {
        case 'aggregation': {
          this.changeDataField(id, { aggregation: String(now) })
          const field = this.getPivotFieldById(data.fieldId)
          if (field && data.autoName !== false) {
            // Its own old name is free for it.
            this.changeDataField(id, { name: '' })
            this.changeDataField(id, { name: this.generateDataFieldName(field, String(now)) })
          }
          break
        }
        case 'autoName':
          this.changeDataField(id, { autoName: now !== false })
          break
        case 'displayType':
        case 'name':
          this.changeDataField(id, { [key]: now })
          break
        default:
          return []
      }
      return [[key, data[key], now] as const]
    })
  }

  setFieldItemAttr(
    fieldId: string,
    attr: PivotItemAttr,
    changes: readonly (readonly [item: PivotValue, now: unknown])[],
  ): Change<PivotValue>[] {
    const field = this.getPivotFieldById(fieldId)
    if (!field) return []
    const items = field.mapItemsByKey()
    const found = changes.flatMap(([value, now]) => {
      const item = items.get(pivotValueKey(value))
      return item ? [{ item, value, now }] : []
    })
    if (attr === 'order') {
      const places = new Map(found.map(({ item, now }) => [item, Number(now)]))
      const old = new Map(field.items.map((item, place) => [item, place]))
      field.items = placeItems(field.items, places)
      return found.map(({ item, value, now }) => [value, old.get(item), now])
    }
    const changed = new Map<PivotFieldItem, PivotFieldItem>(
      found.map(({ item, now }) => [item, { ...item, [attr]: now }]),
    )
    field.items = field.items.map(item => changed.get(item) ?? item)
    return found.map(({ item, value, now }) => [value, item[attr], now])
  }

  /** After the cache has got other fields, groups or values */
  updatePivotFieldsByCache(): void {
    const { cache } = this
    const { from } = cache.source.range
    const content = buildPivotFieldsFromCache(cache.fields, from, this)
    this.pivotFields = cache.fields.map((field, at) => {
      return new PivotField(field.id, field, content.pivotFields[at])
    })
    const { row, col, page, data } = content.fields
    this.axes.data = this.axes.data.filter(({ id }) => data.some(field => field.id === id))
    this.valuesField.setDataFields(this.axes.data)
    this.setAxes({ row, col, page })
  }

  toJSON(): PivotTableJson {
    const { id, cache, location, pivotFields, axes, rowItems, colItems, captions } = this
    return {
      id,
      cacheId: cache.id,
      location: location.toJSON(),
      pivotFields: pivotFields.map(field => field.toJSON()),
      fields: { ...axes },
      ...{ rowItems, colItems },
      styles: { ...this.styles, valuesAxis: this.valuesField.defaultAxis },
      captions,
      ...(this.incompatible && { incompatible: true }),
    }
  }
}
