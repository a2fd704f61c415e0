import {
  type CacheFieldJson,
  hasGroupsForItems,
  type PivotValue,
  type SharedReference,
} from '../pivot-json.ts'
import {
  type DatetimeGroupLevel,
  isDatetimeGroupLevel,
  type PivotFieldType,
} from '../values/pivot-kinds.ts'
import { ValueItemMap } from '../values/value-item-map.ts'
import {
  type GroupValues,
  listGroups,
  noGroups,
  type PivotGroup,
  type PivotGroupValue,
  readGroup,
  writeGroup,
} from './pivot-group.ts'
import { SharedItems } from './shared-items.ts'

/** A column of the data, a formula over columns, or groups over the values of another field. */
export class PivotCacheField {
  readonly id: string
  readonly name: string
  readonly fromData: boolean
  readonly formula: string | undefined
  readonly sharedItems: SharedItems
  /** Follows the name where a table shows that. */
  suffix: string
  /** A number format's code, empty for none */
  numFmt: string
  #group: PivotGroup | null
  /** Made when somebody first looks for a group. */
  #groupPlaces: ValueItemMap<number> | undefined

  constructor(json: CacheFieldJson, sharedItems = new SharedItems(json.sharedItems)) {
    this.id = json.id
    this.name = json.name ?? ''
    this.fromData = json.fromData ?? true
    this.formula = json.formula
    this.sharedItems = sharedItems
    this.suffix = json.suffix ?? ''
    this.numFmt = json.numFmt ?? ''
    this.#group = json.group ? readGroup(json.group) : null
  }

  /** Shares the values, which only the reading of data changes. */
  clone(): PivotCacheField {
    const { id, name, fromData, formula, suffix, numFmt } = this
    const json = { id, name, fromData, suffix, numFmt, ...(formula !== undefined && { formula }) }
    const copy = new PivotCacheField(json, this.sharedItems)
    copy.#group = this.#group
    copy.#groupPlaces = this.#groupPlaces
    return copy
  }

  get group(): PivotGroup | null {
    return this.#group
  }

  set group(group: PivotGroup | null) {
    this.#group = group
    this.#groupPlaces = undefined
  }

  /** Links the next coarser field, also to a column whose values are grouped by that field alone. */
  setParent(parent: string | null): void {
    this.group = { ...(this.#group ?? noGroups), parent }
  }

  /** Groups the values by hand; the field keeps its place in the chain. */
  groupByHand(grouping: GroupValues): void {
    const { base, parent } = this.#group ?? noGroups
    const items = listGroups(grouping)
    this.group = { base, parent, type: 'manual', grouping, items, map: grouping }
  }

  /** Puts the values into groups that were made anew by the same rule. */
  regroup({ items, map }: Pick<PivotGroup, 'items' | 'map'>): void {
    if (this.#group) this.group = { ...this.#group, items, map }
  }

  getType(): PivotFieldType {
    return this.sharedItems.fieldType
  }

  /** Null without groups by dates; groups of some days count as days. */
  getDatetimeGroupLevel(): DatetimeGroupLevel | null {
    const group = this.#group
    if (group?.type !== 'datetime') return null
    const interval = group.grouping?.interval
    return isDatetimeGroupLevel(interval) ? interval : 'days'
  }

  usingGroupItems(): boolean {
    return this.#group !== null && hasGroupsForItems(this.#group)
  }

  getGroupItems(): readonly PivotGroupValue[] | null {
    return this.usingGroupItems() ? this.#group!.items : null
  }

  getItemsForPivotField(): readonly PivotValue[] {
    return this.getGroupItems() ?? this.sharedItems.items
  }

  /** −1 for a value that is no group of the field */
  getGroupItemIndex(item: PivotValue): number {
    this.#groupPlaces ??= new ValueItemMap(
      (this.getGroupItems() ?? []).map((group, place) => [group, place]),
    )
    return this.#groupPlaces.get(item) ?? -1
  }

  createSharedItem(item: PivotValue): SharedReference {
    return this.sharedItems.add(item)
  }

  toJSON(): CacheFieldJson {
    const { id, name, suffix, fromData, sharedItems, numFmt, formula } = this
    return {
      id,
      name,
      suffix,
      fromData,
      sharedItems: sharedItems.toJSON(),
      ...(numFmt && { numFmt }),
      ...(this.#group && { group: writeGroup(this.#group) }),
      ...(formula !== undefined && { formula }),
    }
  }
}
