import type { Coord } from '../../range/coord.ts'
import type { PivotCache } from '../cache/pivot-cache.ts'
import type {
  PivotCaptionKind,
  PivotCaptions,
  PivotItemChanges,
  PivotLineJson,
  PivotStylesJson,
  PivotTableJson,
  PivotValue,
} from '../pivot-json.ts'
import { defaultPivotLocale, type PivotLocale } from '../values/pivot-locale.ts'
import type { PlaceAxis } from './field-layout.ts'
import type { Change, PivotItemAttr } from './pivot-field.ts'
import { TableFields } from './table-fields.ts'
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

/** A pivot table that can be changed and laid out. A change that may fail is made on a copy (`clone`). */
export class PivotTable extends TableFields {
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
    super(cache, json, locale)
    this.id = json.id
    this.location = new PivotTableLocation(json.location)
    this.rowItems = json.rowItems ?? []
    this.colItems = json.colItems ?? []
    this.styles = json.styles ?? defaultStyles
    this.captions = json.captions ?? {}
    this.incompatible = json.incompatible ?? false
  }

  /** With a cache of its own, which shares the data */
  clone(): PivotTable {
    return new PivotTable(this.cache.clone(), this.toJSON(), this.locale)
  }

  /** The ids of the fields that have no items yet, as before their data is read */
  listEmptyFields(): ReadonlySet<string> {
    return new Set(this.pivotFields.flatMap(({ id, items }) => (items.length === 0 ? [id] : [])))
  }

  /**
   * What a line of the table says at each of its levels, empty where it has no item. For apps that embed the engine:
   * `LabelTexts` makes the texts of the cells.
   */
  getRowColItemLabels(axis: 'row' | 'col', { items }: PivotLineJson): string[] {
    const fields = this.getAxisPivotFields(axis, true)
    const missing = this.locale.getText('default_missing_item_label')
    return items.map((sharedIndex, level) => {
      const item = fields[level]?.items.find(one => one.sharedIndex === sharedIndex)
      return item ? String((item.caption || item.value) ?? missing) : ''
    })
  }

  /** Shows all items, with what is in them. */
  resetFields(): void {
    for (const field of this.pivotFields) {
      field.items = field.items.map(item => ({ ...item, hidden: false, folded: false }))
    }
  }

  /** Without a text, a caption takes its default. Only that of the values field must have one: false, then. */
  setCaption(kind: PivotCaptionKind, text: string | null | undefined): boolean {
    if (kind === 'values') {
      if (text === null || text === undefined) return false
      this.valuesField.name = text
    }
    const { [kind]: _, ...others } = this.captions
    this.captions = text === null || text === undefined ? others : { ...others, [kind]: text }
    return true
  }

  /** False when the field doesn't move. The table goes as far as `shift` says, which grows where page fields need room. */
  moveAxisField(
    fieldId: string,
    axis: PlaceAxis | null,
    position: number,
    shift: Coord = { row: 0, col: 0 },
  ): boolean {
    if (!this.placeField(fieldId, axis, position)) return false
    const pages = this.location.calcPageRanges(this.getAxisFields('page').length)
    const needed = -Math.min(0, ...pages.map(({ from }) => from.row))
    if (needed > 0) shift.row = Math.max(shift.row, needed)
    this.location.shiftCoord(shift)
    return true
  }

  /** Attributes that are unknown are passed over. */
  setFieldAttr(fieldId: string, changes: readonly (readonly [unknown, unknown])[]): Change[] {
    return this.getPivotFieldById(fieldId)?.setAttrs(changes) ?? []
  }

  setFieldItemAttr(
    fieldId: string,
    attr: PivotItemAttr,
    changes: PivotItemChanges,
  ): Change<PivotValue>[] {
    return this.getPivotFieldById(fieldId)?.setItemAttr(attr, changes) ?? []
  }

  toJSON(): PivotTableJson {
    const { id, cache, location, pivotFields, rowItems, colItems, captions } = this
    return {
      id,
      cacheId: cache.id,
      location: location.toJSON(),
      pivotFields: pivotFields.map(field => field.toJSON()),
      fields: this.listAxes(),
      rowItems,
      colItems,
      styles: { ...this.styles, valuesAxis: this.valuesField.defaultAxis },
      captions,
      ...(this.incompatible && { incompatible: true }),
    }
  }
}
