import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { FieldItemJson, PivotValue } from '../pivot-json.ts'
import { comparePivotValues, foldedValueKey } from '../values/pivot-value.ts'

/** A value of a field, as one table shows it */
export interface PivotFieldItem extends PivotValue, Required<FieldItemJson> {}

export function makeItem({ type, value }: PivotValue, sharedIndex: number): PivotFieldItem {
  return { type, value, caption: null, sharedIndex, hidden: false, folded: false }
}

/** By their shared index */
export function indexItems(
  items: readonly PivotFieldItem[],
): readonly (PivotFieldItem | undefined)[] {
  const indexed: PivotFieldItem[] = []
  for (const item of items) indexed[item.sharedIndex] = item
  return indexed
}

/** In the stored order; values that nothing was stored of follow. */
export function readFieldItems(
  values: readonly PivotValue[],
  stored: readonly FieldItemJson[],
): PivotFieldItem[] {
  const items = stored.flatMap(item => {
    const value = values[item.sharedIndex]
    return value ? { ...makeItem(value, item.sharedIndex), ...pickAttrs(item) } : []
  })
  return addUnused(items, values)
}

/** Items keep their order and looks while their column changes; new values come last. */
export function mergePivotItems(
  values: readonly PivotValue[],
  fieldItems: readonly PivotFieldItem[] = [],
): PivotFieldItem[] {
  const places = new Map(values.map((value, place) => [foldedValueKey(value), place]))
  const items = fieldItems.flatMap(item => {
    const key = foldedValueKey(item)
    const sharedIndex = places.get(key)
    if (sharedIndex === undefined) return []
    // Items that differed only in case have become one value.
    places.delete(key)
    return { ...item, value: values[sharedIndex]!.value, sharedIndex }
  })
  return addUnused(items, values)
}

/** A caption counts as the text that it is. */
export function sortPivotItems(
  items: readonly PivotFieldItem[],
  direction: 'asc' | 'desc' = 'asc',
  locale?: LocaleHelper,
): PivotFieldItem[] {
  const sign = direction === 'desc' ? -1 : 1
  const keyOf = (item: PivotFieldItem): PivotValue =>
    item.caption === null ? item : { type: 'string', value: item.caption }
  return [...items].sort((a, b) => sign * comparePivotValues(keyOf(a), keyOf(b), locale))
}

/** Each item at the place that is given for it, the others in their order in the places between. */
export function placeItems(
  items: readonly PivotFieldItem[],
  places: ReadonlyMap<PivotFieldItem, number>,
): PivotFieldItem[] {
  const taken = new Set(places.values())
  let free = 0
  const placed = items.map(item => {
    const given = places.get(item)
    if (given !== undefined) return { item, place: given }
    while (taken.has(free)) free++
    return { item, place: free++ }
  })
  return placed.sort((a, b) => a.place - b.place).map(({ item }) => item)
}

function addUnused(items: PivotFieldItem[], values: readonly PivotValue[]): PivotFieldItem[] {
  const used = new Set(items.map(({ sharedIndex }) => sharedIndex))
  for (const [place, value] of values.entries()) {
    if (!used.has(place)) items.push(makeItem(value, place))
  }
  return items
}

/** Absent members keep their defaults. */
function pickAttrs({ caption = null, hidden = false, folded = false }: FieldItemJson) {
  return { caption, hidden, folded }
}
