import type { XmlElement } from '../../xml/xml-element.ts'
import { childValue, readNumber } from './child-values.ts'
import { isDay, toDate, toDay } from './format-category.ts'

/** From a day on, by `c:majorTimeUnit`. */
const laterBy: ReadonlyMap<string | undefined, (day: number, count: number) => number> = new Map([
  ['months', addMonths],
  ['years', (day, count) => addMonths(day, 12 * count)],
])

/**
 * The places of the dates that an axis of time writes, where these are months or years apart. `days` has the date
 * at each place. Undefined where the axis says nothing of it, or counts places.
 */
export function nameDates(
  axis: XmlElement | undefined,
  days: readonly (number | null)[],
): number[] | undefined {
  const unit = childValue(axis, 'c:majorTimeUnit')
  const later = laterBy.get(unit)
  const count = Math.round(readNumber(childValue(axis, 'c:majorUnit')) ?? 0)
  if (!later || count < 1 || unit === childValue(axis, 'c:baseTimeUnit')) return undefined
  const named: number[] = []
  let next = Number.NEGATIVE_INFINITY
  days.forEach((day, place) => {
    if (day === null || !isDay(day) || day < next) return
    named.push(place)
    next = later(named.length === 1 ? day : next, count)
  })
  return named.length > 0 ? named : undefined
}

function addMonths(day: number, count: number): number {
  const date = toDate(day)
  const start = toDay(date.getUTCFullYear(), date.getUTCMonth() + count)
  return start + date.getUTCDate() - 1
}
