import type { XmlElement } from '../../xml/xml-element.ts'
import { firstDayOf, isDay, toDate } from './calendar-days.ts'
import { childValue, readNumber } from './child-values.ts'

/** The day that is `count` units after another one, by `c:majorTimeUnit`. */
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
  let start: number | undefined
  let steps = 0
  let next = Number.NEGATIVE_INFINITY
  days.forEach((day, place) => {
    // After a huge unit there is no next date: `next` is NaN, and no other day is named.
    if (day === null || !isDay(day) || !(day >= next)) return
    named.push(place)
    start ??= day
    while (next <= day) next = later(start, count * ++steps)
  })
  return named.length > 0 ? named : undefined
}

function addMonths(day: number, count: number): number {
  const date = toDate(day)
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + count]
  // Shorter months have their last day instead of the 31st.
  return Math.min(firstDayOf(year, month) + date.getUTCDate(), firstDayOf(year, month + 1)) - 1
}
