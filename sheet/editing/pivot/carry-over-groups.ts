import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotCacheField } from '../../pivot/cache/pivot-cache-field.ts'
import type {
  GroupValues,
  ManualGroup,
  PivotGroup,
  RangeGroup,
} from '../../pivot/cache/pivot-group.ts'
import { buildDatetimeGroupItems } from '../../pivot/grouping/datetime-groups.ts'
import { buildNumberGroupItems } from '../../pivot/grouping/number-groups.ts'
import { type PivotValue, pivotValueKey } from '../../pivot/pivot-json.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import { foldedValueKey, pivotValuesEqual } from '../../pivot/values/pivot-value.ts'

/**
 * When a source is read again, its columns keep their groups (`readPivotSourceFields`). Sorts the new values of the
 * columns into these, and gives copies of the group fields above them. Groups that no longer gather any values are
 * dropped.
 */
export function carryOverGroups(
  columns: readonly PivotCacheField[],
  old: PivotCache,
): PivotCacheField[] {
  return columns.flatMap(column => {
    const { group } = column
    switch (group?.type) {
      case 'number':
        regroupNumbers(column, group, old.locale)
        return []
      case 'datetime':
        return regroupDates(column, listGroupFields(column, old), old.locale)
      case 'manual':
        return regroupByHand(column, listGroupFields(column, old))
      default:
        return []
    }
  })
}

/** Copies of the group fields above the column, the finest first */
function listGroupFields({ id, group }: PivotCacheField, old: PivotCache): PivotCacheField[] {
  return old
    .getGroupFields(id)
    .filter(field => field.group?.base === id && field.group.type === group?.type)
    .map(field => field.clone())
}

function regroupNumbers(column: PivotCacheField, group: RangeGroup, locale: PivotLocale): void {
  const built = group.grouping && buildNumberGroupItems(column, group.grouping, locale)
  if (built) column.regroup(built)
  else ungroup(column)
}

function regroupDates(
  column: PivotCacheField,
  coarser: readonly PivotCacheField[],
  locale: PivotLocale,
): PivotCacheField[] {
  const chain = [column, ...coarser].filter(field => {
    const { grouping } = field.group as RangeGroup
    const built = grouping && buildDatetimeGroupItems(column, grouping, locale)
    if (built) field.regroup(built)
    // Dates that are all the same have no groups of their own, yet may fall into those there were.
    return built || (field === column && coversValues(field.group, column))
  })
  if (chain[0] !== column) {
    ungroup(column)
    return []
  }
  link(chain)
  return chain.slice(1)
}

function coversValues(group: PivotGroup | null, { sharedItems }: PivotCacheField): boolean {
  return sharedItems.items.every(item => group?.map?.has(pivotValueKey(item)))
}

function regroupByHand(
  column: PivotCacheField,
  coarser: readonly PivotCacheField[],
): PivotCacheField[] {
  const { items } = column.sharedItems
  const keys = new Map(items.map(item => [foldedValueKey(item), pivotValueKey(item)]))
  let level: GroupValues = new Map(items.map(item => [pivotValueKey(item), item]))
  const chain = [column]
  for (const field of coarser) {
    const map = new Map<string, PivotValue>(level)
    for (const [key, value] of (field.group as ManualGroup).grouping ?? []) {
      const present = keys.get(key.toLowerCase())
      if (present !== undefined) map.set(present, value)
    }
    const changesNothing = [...map].every(([key, value]) =>
      pivotValuesEqual(value, level.get(key)!),
    )
    if (changesNothing) continue
    field.groupByHand(map)
    chain.push(field)
    level = map
  }
  if (chain.length > 1) link(chain)
  else ungroup(column)
  return chain.slice(1)
}

/** Each field names the next as its parent. */
function link(chain: readonly PivotCacheField[]): void {
  for (const [at, field] of chain.entries()) {
    field.setParent(chain[at + 1]?.id ?? null)
  }
}

/** The suffix goes, too: it says how a column is grouped. */
function ungroup(column: PivotCacheField): void {
  column.group = null
  column.suffix = ''
}
