/*
 * Builds the auto filter, if there is one, and the views from a sheet's snapshot, both through one
 * reader that also updates older operator names.
 */
import { isList } from '#common/is-list.ts'
import { isRecord } from '#common/is-record.ts'
import type { FilterCondition, FilterJson } from '../../model/plugin/filter-records.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { Filter } from './filter.ts'

/** Operators of text conditions by the names that older snapshots have for them */
const newerNames: ReadonlyMap<unknown, string> = new Map([
  ['containsTexts', 'containsText'],
  ['notContainsTexts', 'notContainsText'],
  ['exactTexts', 'exactText'],
])

export function readFilterSnapshot(json: FeatureJson): {
  filter: Filter | null
  views: Filter[]
} {
  const views = isList(json.filterView) ? (json.filterView as readonly FilterJson[]) : []
  // The auto filter's fields lie directly in `json`; without an id there is none, yet views are
  // still read.
  return {
    filter: json.id ? readFilter({ ...(json as unknown as FilterJson), name: '' }) : null,
    views: views.map(readFilter),
  }
}

function readFilter({ id, range, filters, enabled, name, isPrivate }: FilterJson): Filter {
  // Empty entries stay, since a condition's place in the list is its column's offset in the range.
  return new Filter(
    id,
    range ? SheetRange.fromArray([...range]) : null,
    (filters ?? []).map(condition => condition && renameOperators(condition)),
    Boolean(enabled),
    name,
    isPrivate,
  )
}

function renameOperators(condition: FilterCondition): FilterCondition {
  if (!isRecord(condition) || condition.type !== 'text' || !isList(condition.operator)) {
    return condition
  }
  // Unknown names pass through: ['containsTexts', 'exactText'] gives ['containsText',
  // 'exactText'], in a copy that leaves the snapshot unchanged.
  return { ...condition, operator: condition.operator.map(name => newerNames.get(name) ?? name) }
}
