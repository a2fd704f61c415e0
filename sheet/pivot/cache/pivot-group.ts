import {
  type GroupMap,
  type PivotGroupJson,
  type PivotValue,
  pivotValueKey,
  type RangeGrouping,
} from '../pivot-json.ts'
import { parsePivotValueKey } from '../values/pivot-value.ts'

/** A group, with the values that fall into it */
export interface PivotGroupValue extends PivotValue {
  readonly contains: readonly PivotValue[]
}

/** A new group, still without values */
export function pivotStringValue(value: string): PivotGroupValue {
  return { type: 'string', value, contains: [] }
}

/** From the key of a value to its group. A Map, as files may name any key. */
export type GroupValues = ReadonlyMap<string, PivotValue>

interface GroupBase {
  /** The field whose values are grouped. Null where that is the field itself; only groups of numbers name it all the same. */
  readonly base: string | null
  /** The next coarser field over the same values. */
  readonly parent: string | null
  /** in the order in which they are shown */
  readonly items: readonly PivotGroupValue[]
  /** Which group each value is in: tables go by this alone. Null where the groups can't be worked out. */
  readonly map: GroupValues | null
}

export interface ManualGroup extends GroupBase {
  readonly type: 'manual'
  /** What was chosen by hand, from which `map` is. Null for a field whose values are grouped by other fields only. */
  readonly grouping: GroupValues | null
}

export interface RangeGroup extends GroupBase {
  readonly type: 'number' | 'datetime'
  readonly grouping: RangeGrouping | null
}

export type PivotGroup = ManualGroup | RangeGroup

export const noGroups: ManualGroup = {
  base: null,
  parent: null,
  type: 'manual',
  grouping: null,
  items: [],
  map: null,
}

/** Null where the values of the field aren't grouped by hand. */
export function getManualGrouping(
  field: { readonly group: PivotGroup | null } | undefined,
): GroupValues | null {
  return field?.group?.type === 'manual' ? field.group.grouping : null
}

export function readGroup(json: PivotGroupJson): PivotGroup {
  const { base = null, parent = null, type = 'manual', grouping = null, items = [] } = json
  const stored = json.map && readGroupMap(json.map)
  const common = { base, parent }
  if (type !== 'manual') {
    const map = stored ?? null
    const rule = grouping as RangeGrouping | null
    return { ...common, type, grouping: rule, items: fillGroups(items, map), map }
  }
  const choice = grouping && readGroupMap(grouping as GroupMap)
  const map = stored ?? choice
  // Only a stored map is sure to be of the stored groups: the choice may name others.
  return { ...common, type, grouping: choice, items: fillGroups(items, stored ?? null), map }
}

export function writeGroup({
  base,
  parent,
  type,
  grouping,
  items,
  map,
}: PivotGroup): PivotGroupJson {
  return {
    base,
    parent,
    type,
    grouping:
      grouping instanceof Map ? writeGroupMap(grouping) : (grouping as RangeGrouping | null),
    map: map && writeGroupMap(map),
    items: items.map(toValue),
  }
}

/** The distinct groups of a map in the order in which they come, each with what falls into it */
export function listGroups(map: GroupValues): PivotGroupValue[] {
  const groups = new Map<string, PivotValue>()
  for (const value of map.values()) groups.set(pivotValueKey(value), value)
  return fillGroups([...groups.values()], map)
}

function fillGroups(items: readonly PivotValue[], map: GroupValues | null): PivotGroupValue[] {
  const contents = new Map<string, PivotValue[]>(items.map(item => [pivotValueKey(item), []]))
  for (const [key, group] of map ?? []) {
    contents.get(pivotValueKey(group))?.push(parsePivotValueKey(key))
  }
  return items.map(item => ({ ...toValue(item), contains: contents.get(pivotValueKey(item))! }))
}

const toValue = ({ type, value }: PivotValue): PivotValue => ({ type, value })
const readGroupMap = (map: GroupMap): GroupValues => new Map(Object.entries(map))
const writeGroupMap = (map: GroupValues): GroupMap => Object.fromEntries(map)
