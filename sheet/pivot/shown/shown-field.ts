/*
 * Joins the values that a cache holds for a column with what one table says of the same column:
 * its layout and which items are hidden or folded. Both are looked up by shared index, the place
 * in the list that `listValues` gives.
 */
import {
  type CacheFieldJson,
  type FieldItemJson,
  hasGroupsForItems,
  type PivotFieldJson,
  type PivotValue,
} from '../pivot-json.ts'

/** A pivot table's view of one column of its data. */
export class ShownField {
  readonly id: string
  readonly isCompact: boolean
  readonly repeatsLabels: boolean
  readonly isFiltered: boolean
  readonly #values: readonly PivotValue[]
  readonly #items: ReadonlyMap<number, FieldItemJson>

  constructor(source: CacheFieldJson, json: PivotFieldJson = {}) {
    this.id = source.id
    this.isCompact = json.compact ?? true
    this.repeatsLabels = json.repeatLabel ?? false
    this.#values = listValues(source)
    this.#items = new Map((json.items ?? []).map(item => [item.sharedIndex, item]))
    const isHidden = (_: PivotValue, index: number) => this.#items.get(index)?.hidden ?? false
    // Only indexes that have a value are asked, so an entry for a hidden item beyond the list
    // doesn't make the field filtered.
    this.isFiltered = Boolean(json.filter) || this.#values.some(isHidden)
  }

  getValue(sharedIndex: number): PivotValue | undefined {
    return this.#values[sharedIndex]
  }

  isFolded(sharedIndex: number): boolean {
    return this.#items.get(sharedIndex)?.folded ?? false
  }

  /** Undefined where none or several are left. */
  getOnlyVisibleValue(): PivotValue | undefined {
    // An item without an entry counts as visible.
    const visible = this.#values.filter((_, index) => !this.#items.get(index)?.hidden)
    return visible.length === 1 ? visible[0] : undefined
  }
}

/** What the items of a field stand for, by their shared index */
export function listValues({ group, sharedItems }: CacheFieldJson): readonly PivotValue[] {
  return (group && hasGroupsForItems(group) ? group.items : sharedItems?.items) ?? []
}
