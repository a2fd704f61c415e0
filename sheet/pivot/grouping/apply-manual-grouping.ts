import { pushTo } from '#common/push-to.ts'
import type { ManualGroupChanges } from '../cache/pivot-cache.ts'
import { type GroupValues, getManualGrouping } from '../cache/pivot-group.ts'
import { type PivotValue, pivotValueKey } from '../pivot-json.ts'
import type { PivotFieldItem } from '../table/field-items.ts'
import type { FieldPlace } from '../table/field-layout.ts'
import type { PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import { foldedValueKey } from '../values/pivot-value.ts'
import { type GroupItems, restoreItems } from './grouped-items.ts'

/** How the items of a field are grouped by hand */
export interface ManualGrouping {
  readonly fieldId: string
  /** For a group field that isn't there yet: the first that is there has the items that are grouped. */
  readonly childFieldIds?: readonly string[]
  readonly changes: ManualGroupChanges
  /** Where a new group field goes; without it to its child */
  readonly insertPosition?: FieldPlace | null
  /** The items that it shall have, as they were before */
  readonly itemsInfo?: readonly PivotFieldItem[] | null
}

/** What a grouping by hand has changed, with what it was before */
export interface ManualGroupChange {
  readonly fieldId: string
  /** nearest first */
  readonly childFieldIds: readonly string[]
  readonly changes: readonly (readonly [
    item: PivotValue,
    old: PivotValue | null,
    now: PivotValue | null,
  ])[]
  readonly insertPosition: FieldPlace | null
  readonly itemsInfo: readonly [old: GroupItems, now: GroupItems]
}

/**
 * Null when refused: then nothing has changed. Throws where a new grouping gathers nothing, so the table has to be a copy
 * (`clone`).
 */
export function applyManualPivotGrouping(
  mode: 'group' | 'ungroup',
  table: PivotTable,
  { fieldId, childFieldIds = [], changes, insertPosition = null, itemsInfo }: ManualGrouping,
): ManualGroupChange | null {
  const { cache } = table
  const childFieldId = childFieldIds.find(id => cache.getField(id)) ?? null
  const known = cache.getField(fieldId) ?? cache.getField(childFieldId)
  const base = known && cache.getBaseField(known.id)
  if (!base || base.getType() !== PivotFieldType.text) return null

  const isNew = !cache.getField(fieldId)
  const oldMap = getManualGrouping(cache.getField(fieldId))
  if (mode === 'ungroup' && !oldMap) return null
  const oldPlace = mode === 'ungroup' ? table.getFieldAxisInfo(fieldId) : insertPosition
  const oldChildren = isNew ? [] : listChildren(table, fieldId)
  const childId = childFieldId ?? oldChildren[0] ?? base.id
  const childMap = getManualGrouping(cache.getField(childId))
  const childField = table.getPivotFieldById(childId)
  const oldField = isNew ? undefined : table.getPivotFieldById(fieldId)

  const displayName = table.getPivotFieldById(base.id)?.getName() ?? null
  if (!cache.setManualGroup(fieldId, childId, changes, displayName)) return null

  const order = orderGroups(oldField ?? childField, childField, changes, oldMap, childMap)
  table.updatePivotFieldsByCache()
  const field = table.getPivotFieldById(fieldId)
  if (itemsInfo) restoreItems(field, itemsInfo)
  else field?.reorderItems(order)

  const newMap = getManualGrouping(cache.getField(fieldId))
  if (mode === 'group' && !newMap) throw new Error('Field group should exist after grouping')
  const children = mode === 'group' ? listChildren(table, fieldId) : oldChildren
  const place =
    mode === 'group' && isNew ? placeGroup(table, fieldId, children, oldPlace) : oldPlace
  return {
    fieldId,
    childFieldIds: children,
    changes: changes.map(([item]) => {
      const key = pivotValueKey(item)
      return [item, oldMap?.get(key) ?? null, newMap?.get(key) ?? null]
    }),
    insertPosition: place,
    itemsInfo: [oldField?.items ?? null, field?.items ?? null],
  }
}

/** The finer fields, from the nearest down to the column itself */
function listChildren({ cache }: PivotTable, fieldId: string): string[] {
  return cache
    .getChildrenFields(fieldId)
    .map(({ id }) => id)
    .reverse()
}

/** Where it is wanted, which may be nowhere; else beside the nearest of its children that stands on an axis */
function placeGroup(
  table: PivotTable,
  fieldId: string,
  children: readonly string[],
  wanted: FieldPlace | null,
): FieldPlace | null {
  const places = wanted ? [wanted] : children.map(id => table.getFieldAxisInfo(id))
  const place = places.find(({ axis }) => axis)
  if (!place?.axis) return wanted
  table.addAxisField(place.axis, fieldId, place.position)
  return place
}

/**
 * The keys of the groups in their new order: new ones take the places of those that their items leave. Where a group
 * keeps some of its items its own key is missing; `reorderItems` then refuses the list, and new groups stay last.
 */
function orderGroups(
  shown: PivotField | undefined,
  child: PivotField | undefined,
  changes: ManualGroupChanges,
  oldMap: GroupValues | null,
  childMap: GroupValues | null,
): readonly string[] {
  const positions = new Map((child?.items ?? []).map((item, at) => [foldedValueKey(item), at]))
  const moved = new Map<string, { readonly key: string; readonly at: number }[]>()
  for (const [item, group] of changes) {
    const key = pivotValueKey(item)
    const own = childMap?.get(key) ?? item
    const at = positions.get(foldedValueKey(own)) ?? positions.size
    pushTo(moved, foldedValueKey(oldMap?.get(key) ?? own), {
      key: foldedValueKey(group ?? own),
      at,
    })
  }
  const keys = (shown?.items ?? []).flatMap(item => {
    const groups = moved.get(foldedValueKey(item))
    if (!groups) return foldedValueKey(item)
    return [...groups].sort((a, b) => a.at - b.at).map(({ key }) => key)
  })
  return [...new Set(keys)]
}
