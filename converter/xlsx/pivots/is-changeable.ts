/*
 * Decides whether a pivot table can be changed without losing anything it shows, from the settings
 * already read and the cache behind it. It changes nothing itself, and one failed condition is
 * enough for a no. Missing settings count as their defaults, so a table without fields passes the
 * checks on its fields.
 */
import {
  type CacheFieldJson,
  type PivotCacheJson,
  type PivotFieldJson,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '#sheet/pivot/pivot-json.ts'
import { placeOfField } from './pivot-cache.ts'
import { displayTypes } from './pivot-settings.ts'

/** Whether changes keep all that the table shows. What they can't keep is what converting drops. */
export function isChangeable(
  { fields = {}, pivotFields = [], location }: PivotTableJson,
  cache: PivotCacheJson,
): boolean {
  const { row = [], col = [], page = [], data = [] } = fields
  const cacheFields = cache.fields ?? []
  // A field that the cache doesn't list counts as not from the data; one that is listed does
  // unless marked otherwise.
  const isFromData = (id: string) => {
    const field = cacheFields[placeOfField(id)]
    return field !== undefined && (field.fromData ?? true)
  }
  const placed = [...row, ...col].map(one => one.fieldId).filter(id => id !== VALUES_FIELD_ID)
  const looksOf = (id: string) => pivotFields[placeOfField(id)] ?? {}
  // The entry for the values may be missing from an axis (-1) or come last, but no field may
  // follow it.
  const valuesLast = [row, col].every(axis => {
    const at = axis.findIndex(one => one.fieldId === VALUES_FIELD_ID)
    return at < 0 || at === axis.length - 1
  })
  // Page fields have to stand one below the other: four of them laid out over two rows give 2
  // against 4 and fail. Of subtotals, a list of functions fails, while a single string or none
  // passes.
  return (
    valuesLast &&
    (location.pageRowCount ?? page.length) === page.length &&
    cacheFields.every(one => one.formula === undefined && !isGroupedByDays(one)) &&
    data.every(one => isFromData(one.fieldId) && displayTypes.has(one.displayType ?? 'normal')) &&
    row.every(one => hasPlainLayout(looksOf(one.fieldId))) &&
    placed.every(id => typeof (looksOf(id).subtotals ?? '') === 'string')
  )
}

/**
 * The interval of dates is a number only for steps of several days, such as 7; levels like months
 * are given by name.
 */
function isGroupedByDays({ group }: CacheFieldJson): boolean {
  return group?.type === 'datetime' && typeof group.grouping?.interval === 'number'
}

function hasPlainLayout(field: PivotFieldJson): boolean {
  const { compact = true, outline = true, subtotalTop = true } = field
  const { repeatLabel, blankRow, pageBreak, showAll } = field
  return compact && outline && subtotalTop && !(repeatLabel || blankRow || pageBreak || showAll)
}
