import { isGeneralFormat } from '../../shared/format-code.ts'
import type { PivotCache } from '../cache/pivot-cache.ts'
import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import {
  type AxisCapacity,
  type FieldItemJson,
  type PivotAxisName,
  type PivotFieldJson,
  type PivotFilter,
  type PivotItemChanges,
  type PivotSorting,
  type PivotValue,
  pivotValueKey,
} from '../pivot-json.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import { foldedValueKey, pivotItemFormatCode } from '../values/pivot-value.ts'
import {
  mergePivotItems,
  type PivotFieldItem,
  placeItems,
  readFieldItems,
  sortPivotItems,
} from './field-items.ts'

export const manualSorting: PivotSorting = { type: 'manual', fieldId: null }

const everywhere: AxisCapacity = { row: true, col: true, page: true, data: true, off: true }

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

/** One table's view of a field of its cache: where it stands, and how its items show. */
export class PivotField {
  readonly id: string
  /** Null for the values field. */
  readonly cacheField: PivotCacheField | null
  /** Null for the name of the cache's field. */
  name: string | null
  useSuffix: boolean
  /** "data" where it is summarised and stands nowhere else. */
  axis: PivotAxisName | null
  dataField: boolean
  numFmt: string | null
  sorting: PivotSorting
  filter: PivotFilter | null
  readonly axisCapacity: AxisCapacity
  subtotals: string | readonly string[]
  subtotalCaption: string | undefined
  outline: boolean
  compact: boolean
  subtotalTop: boolean
  repeatLabel: boolean
  blankRow: boolean
  readonly pageBreak: boolean
  showAll: boolean
  /** what the items stand for */
  #values: readonly PivotValue[]
  /** as they were read */
  #stored: readonly FieldItemJson[]
  #items: readonly PivotFieldItem[] | null = null

  constructor(id: string, cacheField: PivotCacheField | null, json: PivotFieldJson = {}) {
    this.id = id
    this.cacheField = cacheField
    this.name = json.name ?? null
    this.useSuffix = json.useSuffix ?? true
    this.axis = json.axis ?? null
    this.dataField = json.dataField ?? false
    this.numFmt = json.numFmt ?? null
    this.sorting = json.sorting ?? manualSorting
    this.filter = json.filter ?? null
    this.axisCapacity = { ...everywhere, ...json.axisCapacity }
    this.subtotals = json.subtotals ?? 'default'
    this.subtotalCaption = json.subtotalCaption
    this.outline = json.outline ?? true
    this.compact = json.compact ?? true
    this.subtotalTop = json.subtotalTop ?? true
    this.repeatLabel = json.repeatLabel ?? false
    this.blankRow = json.blankRow ?? false
    this.pageBreak = json.pageBreak ?? false
    this.showAll = json.showAll ?? false
    this.#values = this.listValues()
    this.#stored = json.items ?? []
  }

  /**
   * In the order in which they show. Items never change; the list is replaced. It is made when it is first
   * asked for: a column that is only summed up may have a value for each record.
   */
  get items(): readonly PivotFieldItem[] {
    this.#items ??= readFieldItems(this.#values, this.#stored)
    return this.#items
  }

  set items(items: readonly PivotFieldItem[]) {
    this.#items = items
  }

  /** What the items stand for, by their shared index */
  listValues(): readonly PivotValue[] {
    return this.cacheField?.getItemsForPivotField() ?? []
  }

  getName(withSuffix = true): string {
    const name = this.name ?? this.cacheField?.name ?? ''
    return withSuffix && this.useSuffix ? name + this.getSuffix() : name
  }

  getSuffix(): string {
    return this.cacheField?.suffix ?? ''
  }

  getNumFmt(): string {
    return this.numFmt || this.cacheField?.numFmt || 'General'
  }

  getItemNumFmt(item: PivotValue): string {
    const format = this.getNumFmt()
    return isGeneralFormat(format) ? pivotItemFormatCode(item) : format
  }

  getType(): PivotFieldType {
    return this.cacheField?.getType() ?? PivotFieldType.text
  }

  isFiltered(): boolean {
    return this.filter !== null || this.items.some(({ hidden }) => hidden)
  }

  isMultipleSubtotals(): boolean {
    return Array.isArray(this.subtotals) && this.subtotals.length > 1
  }

  /**
   * For each value of the column below the groups, the place of its group; −1 for one that is in none.
   * Null where the field has no groups.
   */
  getBaseToGroupIndexMap(cache: PivotCache): Int32Array | null {
    const { cacheField } = this
    if (!cacheField?.usingGroupItems()) return null
    const map = cacheField.group?.map
    const values = cache.getBaseField(this.id).sharedItems.items
    return Int32Array.from(values, value => {
      const group = map?.get(pivotValueKey(value))
      return group ? cacheField.getGroupItemIndex(group) : -1
    })
  }

  /** Of several with one value, the first counts. */
  mapItemsByKey(): ReadonlyMap<string, PivotFieldItem> {
    return new Map(this.items.toReversed().map(item => [pivotValueKey(item), item]))
  }

  foldItems(): void {
    this.items = this.items.map(item => ({ ...item, folded: true }))
  }

  /** Those of the values field keep the order of the data fields. */
  sortItems(direction: 'asc' | 'desc' = 'asc'): void {
    if (this.cacheField) this.items = sortPivotItems(this.items, direction)
  }

  /** The keys must name each item once, in any case. Otherwise nothing changes. */
  reorderItems(keys: readonly string[]): boolean {
    const places = new Map(keys.map((key, place) => [key.toLowerCase(), place]))
    const placeOf = (item: PivotFieldItem) => places.get(foldedValueKey(item))
    if (keys.length !== this.items.length) return false
    if (this.items.some(item => placeOf(item) === undefined)) return false
    this.items = [...this.items].sort((a, b) => placeOf(a)! - placeOf(b)!)
    return true
  }

  /** Takes the looks of the items with the same values. */
  updateItemAttrs(records: readonly (PivotValue & Partial<FieldItemJson>)[]): void {
    const known = new Map(records.map(record => [foldedValueKey(record), record]))
    this.items = this.items.map(item => {
      const { caption, folded, hidden } = known.get(foldedValueKey(item)) ?? item
      return {
        ...item,
        ...(caption !== undefined && { caption }),
        ...(folded !== undefined && { folded }),
        ...(hidden !== undefined && { hidden }),
      }
    })
  }

  /** Brings the items up to date after the column has got other values or groups. */
  updateItems(): void {
    const items = this.items
    this.#values = this.listValues()
    this.items = mergePivotItems(this.#values, items)
  }

  /** Takes the items over from `old`, which was this field before its column got other values or groups. */
  takeItems(old: PivotField): void {
    if (old.#values === this.#values) {
      this.#stored = old.#stored
      this.#items = old.#items
    } else {
      this.items = mergePivotItems(this.#values, old.items)
    }
  }

  /** Attributes that are unknown are passed over. */
  setAttrs(changes: readonly (readonly [unknown, unknown])[]): Change[] {
    return changes.flatMap(([key, now]) => {
      if (!(fieldAttrs as readonly unknown[]).includes(key)) return []
      const name = key as FieldAttr
      const old = this[name]
      // An absent caption becomes null when a change is sent as JSON.
      Object.assign(this, { [name]: name === 'subtotalCaption' ? (now ?? undefined) : now })
      return [[name, old, now] as const]
    })
  }

  /** Values that no item has are passed over. */
  setItemAttr(attr: PivotItemAttr, changes: PivotItemChanges): Change<PivotValue>[] {
    const items = this.mapItemsByKey()
    const found = changes.flatMap(([value, now]) => {
      const item = items.get(pivotValueKey(value))
      return item ? [{ item, value, now }] : []
    })
    if (attr === 'order') {
      const places = new Map(found.map(({ item, now }) => [item, Number(now)]))
      const old = new Map(this.items.map((item, place) => [item, place]))
      this.items = placeItems(this.items, places)
      return found.map(({ item, value, now }) => [value, old.get(item), now])
    }
    const changed = new Map<PivotFieldItem, PivotFieldItem>(
      found.map(({ item, now }) => [item, { ...item, [attr]: now }]),
    )
    this.items = this.items.map(item => changed.get(item) ?? item)
    return found.map(({ item, value, now }) => [value, item[attr], now])
  }

  toJSON(): PivotFieldJson {
    const { id, name, useSuffix, axis, dataField, numFmt, sorting, filter, axisCapacity } = this
    const { subtotals, subtotalCaption, outline, compact, subtotalTop, repeatLabel } = this
    const { blankRow, pageBreak, showAll } = this
    return {
      id,
      name,
      useSuffix,
      axis,
      dataField,
      numFmt,
      sorting,
      filter,
      axisCapacity,
      subtotals,
      items: this.#writeItems(),
      ...(subtotalCaption !== undefined && { subtotalCaption }),
      outline,
      compact,
      subtotalTop,
      repeatLabel,
      blankRow,
      pageBreak,
      showAll,
    }
  }

  #writeItems(): readonly FieldItemJson[] {
    const isUntouched = !this.#items && this.#stored.length === this.#values.length
    if (isUntouched) return this.#stored
    return this.items.map(({ caption, sharedIndex, folded, hidden }) => {
      return { caption, sharedIndex, folded, hidden }
    })
  }
}
