/*
 * Groups a number column into ranges, or removes them, and returns what was and what is. The cache
 * changes first, then the table's field renews its items, and given items come last, since they
 * restore looks and order over the renewed ones.
 */
import { pickBy } from 'es-toolkit'
import type { RangeGrouping } from '../pivot-json.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import { type GroupItems, restoreItems } from './grouped-items.ts'

/** Where both groupings are there, they have only what differs. */
export interface NumberGroupChange {
  readonly tableId: string
  readonly fieldId: string
  readonly oldGrouping: RangeGrouping | null
  readonly newGrouping: RangeGrouping | null
  readonly oldItems: GroupItems
  readonly newItems: GroupItems
}

/** Null for `changes` removes the groups. Null as the answer is a refusal. */
export function applyNumberPivotGrouping(
  table: PivotTable,
  fieldId: string,
  changes: RangeGrouping | null,
  items: GroupItems = null,
): NumberGroupChange | null {
  const { cache } = table
  const cacheField = cache.getField(fieldId)
  const field = table.getPivotFieldById(fieldId)
  if (!cacheField || !field || cacheField.getType() !== PivotFieldType.number) return null
  const { group } = cacheField
  if (group && group.type !== 'number') return null

  const old = group?.grouping ?? null
  const isDone = changes ? cache.setNumberGrouping(fieldId, changes) : cache.removeGrouping(fieldId)
  if (!isDone) return null
  const oldItems = field.items
  field.updateItems()
  if (!changes) field.sortItems()
  restoreItems(field, items)
  // Read from the field again, as `group` above still holds what was there before the change.
  const now = cacheField.group?.type === 'number' ? cacheField.group.grouping : null
  const [oldGrouping, newGrouping] = old && now ? dropEqual(old, now) : [old, now]
  return { tableId: table.id, fieldId, oldGrouping, newGrouping, oldItems, newItems: field.items }
}

/**
 * With 0 to 100 by 10 before and 0 to 100 by 20 now, the answer is an interval of 10 and an
 * interval of 20, without the bounds. A key that only one side has stays on that side.
 */
function dropEqual(old: RangeGrouping, now: RangeGrouping): [RangeGrouping, RangeGrouping] {
  return [
    pickBy(old, (value, key) => value !== now[key]),
    pickBy(now, (value, key) => value !== old[key]),
  ]
}
