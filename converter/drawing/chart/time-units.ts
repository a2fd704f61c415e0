import { firstDayOf, toDate } from './calendar-days.ts'

/** The smallest step of an axis of time. */
export interface TimeUnit {
  /** The number of the day, month or year that a day lies in. The next one has the next number. */
  readonly numberOf: (day: number) => number
  /** The first day of the unit with that number. */
  readonly dayOf: (number: number) => number
}

const days: TimeUnit = { numberOf: Math.floor, dayOf: number => number }
const months: TimeUnit = {
  numberOf: day => 12 * toDate(day).getUTCFullYear() + toDate(day).getUTCMonth(),
  dayOf: number => firstDayOf(Math.floor(number / 12), number % 12),
}
const years: TimeUnit = {
  numberOf: day => toDate(day).getUTCFullYear(),
  dayOf: number => firstDayOf(number, 0),
}

/** By `c:baseTimeUnit`. */
const unitsByName: ReadonlyMap<string | undefined, TimeUnit> = new Map([
  ['days', days],
  ['months', months],
  ['years', years],
])

/** The unit that an axis names (`c:baseTimeUnit`), or else one that keeps its dates apart. */
export const timeUnitOf = (name: string | undefined, dates: readonly number[]): TimeUnit =>
  unitsByName.get(name) ?? findUnit(dates)

/** The largest unit that is no longer than the shortest time between two different dates. */
function findUnit(dates: readonly number[]): TimeUnit {
  const sorted = dates.toSorted((a, b) => a - b)
  const least = sorted.reduce((shortest, date, at) => {
    const distance = date - (sorted[at - 1] ?? date)
    return distance > 0 ? Math.min(shortest, distance) : shortest
  }, Number.POSITIVE_INFINITY)
  return least >= 365 ? years : least >= 28 ? months : days
}
