import { compareByOperator } from '../../features/rules/compare-by-operator.ts'
import type { PivotFilter } from '../pivot-json.ts'
import { type Bitmask, indicesToBitmask } from '../values/bitmask.ts'
import { pivotValueText } from '../values/pivot-value.ts'
import type { PivotFieldItem } from './field-items.ts'
import { placeAxes } from './field-layout.ts'
import type { PivotField } from './pivot-field.ts'
import type { PivotTable } from './pivot-table.ts'

/** The place of a column among the fields from the data, and those of its values that are let through */
export type FilterInfo = readonly [column: number, passing: Bitmask]

/** One for each column of which a field on some axis leaves out values. */
export function getFilterInfos(table: PivotTable): FilterInfo[] {
  const filters = new Map<number, Bitmask>()
  for (const field of placeAxes.flatMap(axis => table.getAxisPivotFields(axis))) {
    const visible = listVisibleItems(table, field)
    if (visible.length === field.items.length) continue
    const shared = new Set(visible.map(({ sharedIndex }) => sharedIndex))
    const base = table.cache.getBaseField(field.id)
    const groups = field.getBaseToGroupIndexMap(table.cache)
    const column = table.cache.getDataFields().indexOf(base)
    const places = base.sharedItems.items.flatMap((_, at) =>
      shared.has(groups ? groups[at]! : at) ? at : [],
    )
    const passing = indicesToBitmask(places)
    filters.set(column, filters.get(column)?.and(passing) ?? passing)
  }
  return [...filters]
}

/** The first filter that the field has decides: one chosen item, then a condition, then items hidden one by one. */
function listVisibleItems(table: PivotTable, field: PivotField): readonly PivotFieldItem[] {
  return (
    getItemsFilteredByPageFieldSelect(table, field) ??
    getItemsFilteredByConditionFilter(field) ??
    field.items.filter(({ hidden }) => !hidden)
  )
}

/** Null for a field that is no page field, or lets several items be chosen. */
export function getItemsFilteredByPageFieldSelect(
  table: PivotTable,
  field: PivotField,
): readonly PivotFieldItem[] | null {
  const entry = table.getAxisFields('page').find(({ fieldId }) => fieldId === field.id)
  if (!entry || entry.allowMultiple) return null
  const { selected = null } = entry
  return selected === null ? field.items : field.items.slice(selected, selected + 1)
}

/** What the condition lets through, also where it was hidden by itself. Null without a condition. */
export function getItemsFilteredByConditionFilter({
  filter,
  items,
}: PivotField): readonly PivotFieldItem[] | null {
  return filter && items.filter(createTest(filter))
}

function createTest({
  type,
  operator = [],
  value = [],
  and,
}: PivotFilter): (item: PivotFieldItem) => boolean {
  if (type === 'text') {
    const test = textTests.get(operator[0] ?? '')
    const wanted = String(value[0] ?? '').toLowerCase()
    return item => test?.(pivotValueText(item).toLowerCase(), wanted) ?? false
  }
  // The sheet's other filters, such as those by colour, ask for what items don't have.
  if (type !== 'custom') return () => true
  const comparisons = value.map((formula1, at) => {
    return { operator: operator[at] ?? 'equal', formula1, strictType: true }
  })
  return item => {
    const holds = (comparison: (typeof comparisons)[number]) =>
      compareByOperator(item.value, comparison)
    return and ? comparisons.every(holds) : comparisons.some(holds)
  }
}

const textTests: ReadonlyMap<string, (text: string, wanted: string) => boolean> = new Map([
  ['containsBlanks', text => text === ''],
  ['notContainsBlanks', text => text !== ''],
  ['containsText', (text, wanted) => text !== '' && text.includes(wanted)],
  ['notContainsText', (text, wanted) => text === '' || !text.includes(wanted)],
  ['beginsWith', (text, wanted) => text.startsWith(wanted)],
  ['endsWith', (text, wanted) => text.endsWith(wanted)],
  ['exactText', (text, wanted) => text === wanted],
])
