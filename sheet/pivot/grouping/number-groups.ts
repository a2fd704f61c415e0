import { toEffective } from '#common/number-format/effective-number.ts'
import { upperBound } from '../../shared/sorted-search.ts'
import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { RangeGrouping } from '../pivot-json.ts'
import { defaultPivotLocale, type PivotLocale } from '../values/pivot-locale.ts'
import { type BuiltGroups, findBounds, matchGroups, maxGroupCount } from './match-groups.ts'

/** Groups of one width between two bounds, and one on each side; nothing where there can't be any. */
export function buildNumberGroupItems(
  { sharedItems }: PivotCacheField,
  grouping: RangeGrouping,
  locale: PivotLocale = defaultPivotLocale,
  format: (bound: number) => string = String,
): BuiltGroups | null {
  const bounds = findBounds(sharedItems, grouping)
  const step = Number(grouping.interval)
  if (!bounds || !(step > 0)) return null
  const { start, end } = bounds
  if ((end - start) / step > maxGroupCount) return null
  const { containsDate, containsInteger } = sharedItems.flags
  const isWhole = containsDate || (containsInteger && [start, end, step].every(Number.isInteger))

  /** where each group begins, the one above them all included */
  const starts = [start]
  const labels = [`<${format(start)}`]
  let next = start
  while (next < end) {
    const following = toEffective(next + step)
    // The step may be lost in the last digits of the bound.
    if (following <= next) return null
    // Whole numbers name the last one that is inside.
    const last = isWhole && next + step !== end ? next + step - 1 : following
    labels.push(`${format(next)}-${format(toEffective(last))}`)
    starts.push(following)
    next = following
  }
  labels.push(`>${format(next)}`)

  const findGroup = (value: number) => {
    // The end belongs to the last group between the bounds, where that ends there.
    if (value === end && next === end) return starts.length - 1
    return upperBound(starts, value)
  }
  return matchGroups(sharedItems.items, labels, findGroup, locale)
}
