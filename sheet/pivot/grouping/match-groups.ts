import { SheetConstants } from '../../shared/constants.ts'
import { type GroupValues, type PivotGroupValue, pivotStringValue } from '../cache/pivot-group.ts'
import type { SharedItems } from '../cache/shared-items.ts'
import { type PivotValue, pivotValueKey, type RangeGrouping } from '../pivot-json.ts'
import type { PivotLocale } from '../values/pivot-locale.ts'

/** Groups, with the one that each value of a column falls into */
export interface BuiltGroups {
  readonly items: readonly PivotGroupValue[]
  readonly map: GroupValues
}

/** As many as a table may have rows. Without a limit, a file could ask for any number of groups. */
export const maxGroupCount = SheetConstants.PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT

export interface Bounds {
  readonly start: number
  readonly end: number
}

/** Where groups begin and end; nothing for a column without numbers or with anything beside them. */
export function findBounds(shared: SharedItems, grouping: RangeGrouping): Bounds | null {
  const { containsString, containsMixedTypes, minValue, maxValue } = shared.flags
  if (containsString || containsMixedTypes) return null
  let [min, max] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const { value } of shared.items) {
    if (typeof value !== 'number') continue
    min = Math.min(min, value)
    max = Math.max(max, value)
  }
  const [least, greatest] = [minValue ?? min, maxValue ?? max]
  const start = grouping.autoStart ? least : (grouping.start ?? least)
  const end = grouping.autoEnd ? greatest : (grouping.end ?? greatest)
  return start < end && Number.isFinite(start) && Number.isFinite(end) ? { start, end } : null
}

/**
 * Sorts the values of a column into groups. The first group is for what lies below the others, and takes
 * what is missing.
 */
export function matchGroups(
  values: readonly PivotValue[],
  labels: readonly string[],
  findGroup: (value: number) => number,
  locale: PivotLocale,
): BuiltGroups {
  const contents: PivotValue[][] = labels.map(() => [])
  for (const item of values) {
    contents[typeof item.value === 'number' ? findGroup(item.value) : 0]?.push(item)
  }
  const items = labels.map((label, at) => {
    const contains = contents[at]!
    const name = at === 0 ? nameFirst(label, contains, locale) : label
    return { ...pivotStringValue(name), contains }
  })
  const map = new Map<string, PivotValue>()
  for (const { type, value, contains } of items) {
    for (const item of contains) map.set(pivotValueKey(item), { type, value })
  }
  return { items, map }
}

function nameFirst(label: string, contains: readonly PivotValue[], locale: PivotLocale): string {
  if (!contains.some(({ type }) => type === 'missing')) return label
  const missing = locale.getText('default_missing_item_label')
  return contains.length > 1 ? `${label} ${locale.getText('or')} ${missing}` : missing
}
