import { pushTo } from '#common/push-to.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { type PivotValue, pivotValueKey } from '../../pivot/pivot-json.ts'
import { createId } from '../../shared/create-id.ts'
import type { GroupChanges, NewGroupChanges, SelectedItems } from './pivot-bridge.ts'

/** A column with its groups, the finest first */
interface ItemLevels {
  readonly baseId: string
  readonly fieldIds: readonly string[]
  readonly values: readonly PivotValue[]
  /**
   * For each level the key of the group that each value is in, or where it is in none, its key of the level below. With
   * two of three values grouped as "fruit": `[[apple, pear, carrot], [fruit, fruit, carrot]]`.
   */
  readonly keys: readonly (readonly string[])[]
  /** For each level the keys from `keys`, each with the indexes in `values` where it stands */
  readonly places: readonly ReadonlyMap<string, readonly number[]>[]
}

function listLevels(cache: PivotCache, [first]: SelectedItems): ItemLevels | null {
  const field = cache.getField(first?.[0])
  if (!field) return null
  const baseId = cache.getBaseField(field.id).id
  const { fields, levelMaps } = cache.getGroupMappings(baseId)
  const keys = levelMaps.map(level => level.map(pivotValueKey))
  const places = keys.map(level => {
    const found = new Map<string, number[]>()
    for (const [at, key] of level.entries()) pushTo(found, key, at)
    return found
  })
  return { baseId, fieldIds: fields, values: levelMaps[0]!, keys, places }
}

/**
 * Puts the selected items into a group, together with all that they were in a group with before. They may be
 * of several levels of one column; the highest counts.
 */
export function groupItems(cache: PivotCache, items: SelectedItems): NewGroupChanges | null {
  const levels = listLevels(cache, items)
  if (!levels) return null
  const { baseId, fieldIds, values, keys, places } = levels
  const marked: number[] = []
  let highest = 0
  for (const [fieldId, item] of items) {
    const level = fieldIds.indexOf(fieldId)
    const found = places[level]?.get(pivotValueKey(item))
    if (!found) return null
    for (const at of found) marked.push(at)
    highest = Math.max(highest, level)
  }
  const groupKeys = keys[highest]!
  const chosen = new Set(marked.map(at => groupKeys[at]))
  const toText = (value: string): PivotValue => ({ type: 'string', value })
  const group = toText(cache.getNewGroupName(baseId))
  const childFieldId = fieldIds[highest]!
  const isChosen = (_: PivotValue, at: number) => chosen.has(groupKeys[at])
  const above = fieldIds[highest + 1]
  if (above !== undefined) {
    const changes = values.filter(isChosen).map(value => [value, group] as const)
    return { fieldId: above, childFieldId, changes }
  }
  const rest = toText(cache.getUnnamedGroupName())
  return {
    fieldId: `${baseId}-group-${createId()}`,
    childFieldId,
    changes: values.map((value, at) => [value, isChosen(value, at) ? group : rest]),
  }
}

/**
 * Takes the selected groups apart. Where groups of several levels are selected, only those of the highest go; where
 * mere values are, all groups of their column go.
 */
export function ungroupItems(cache: PivotCache, items: SelectedItems): GroupChanges[] | null {
  const levels = listLevels(cache, items)
  if (!levels) return null
  const { fieldIds, values, keys, places } = levels
  const highest = items.reduce((most, [id]) => Math.max(most, fieldIds.indexOf(id)), 0)
  if (highest === 0) {
    const changes = values.map(value => [value, null] as const)
    return fieldIds
      .slice(1)
      .reverse()
      .map(fieldId => ({ fieldId, changes }))
  }
  const fieldId = fieldIds[highest]!
  const marked = new Set(
    items.flatMap(([id, item]) =>
      id === fieldId ? (places[highest]!.get(pivotValueKey(item)) ?? []) : [],
    ),
  )
  const isGrouped = [...marked].some(at => keys[highest]![at] !== keys[0]![at])
  return isGrouped ? [{ fieldId, changes: [...marked].map(at => [values[at]!, null]) }] : null
}
