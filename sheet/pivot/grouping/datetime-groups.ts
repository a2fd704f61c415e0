import { msPerDay } from '#common/days.ts'
import { type CivilDate, createCivilDate } from '#common/number-format/civil-date.ts'
import { deserialize, roundTime } from '#common/number-format/serial-date.ts'
import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { RangeGrouping } from '../pivot-json.ts'
import { type DatetimeGroupLevel, isDatetimeGroupLevel } from '../values/pivot-kinds.ts'
import { defaultPivotLocale, type PivotLocale } from '../values/pivot-locale.ts'
import { type BuiltGroups, findBounds, matchGroups, maxGroupCount } from './match-groups.ts'
import { buildNumberGroupItems } from './number-groups.ts'

interface Level {
  readonly first: number
  readonly last: number
  /** which of the level's numbers a date has */
  read(date: CivilDate): number
}

/** Years have as many numbers as the values span. */
const levels: Readonly<Record<Exclude<DatetimeGroupLevel, 'years'>, Level>> = {
  seconds: { first: 0, last: 59, read: date => date.getUTCSeconds() },
  minutes: { first: 0, last: 59, read: date => date.getUTCMinutes() },
  hours: { first: 0, last: 23, read: date => date.getUTCHours() },
  // Counted as in the leap year 1904, so that a day has one number in all years. `PivotLocale` writes its date.
  days: {
    first: 1,
    last: 366,
    read: date => {
      const day = createCivilDate(1904, date.getUTCMonth(), date.getUTCDate())
      return (day.getTime() - createCivilDate(1904, 0, 1).getTime()) / msPerDay + 1
    },
  },
  months: { first: 1, last: 12, read: date => date.getUTCMonth() + 1 },
  quarters: { first: 1, last: 4, read: date => Math.floor(date.getUTCMonth() / 3) + 1 },
}

/** To the second, as clocks show it. */
export function toDate(serial: number): CivilDate {
  const date = roundTime(deserialize(serial))
  date.setUTCMilliseconds(0)
  return date
}

function formatDay(serial: number): string {
  const date = toDate(serial)
  return [date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate()].join('/')
}

/** Groups by a level of the calendar or by a number of days; nothing where there can't be any. */
export function buildDatetimeGroupItems(
  field: PivotCacheField,
  grouping: RangeGrouping,
  locale: PivotLocale = defaultPivotLocale,
): BuiltGroups | null {
  const { sharedItems } = field
  const { interval } = grouping
  if (typeof interval === 'number') return buildNumberGroupItems(field, grouping, locale, formatDay)
  if (!isDatetimeGroupLevel(interval)) {
    throw new Error(`Unsupported datetime group level: ${interval}`)
  }
  const bounds = findBounds(sharedItems, grouping)
  if (!bounds) return null
  const { start, end } = bounds
  const [from, to] = [toDate(start), toDate(end)]
  const level =
    interval === 'years'
      ? {
          first: from.getUTCFullYear(),
          last: to.getUTCFullYear(),
          read: (date: CivilDate) => date.getUTCFullYear(),
        }
      : levels[interval]
  const count = level.last - level.first + 1
  if (!(from < to) || !(count <= maxGroupCount)) return null

  const numbers = Array.from({ length: count }, (_, at) => level.first + at)
  const labels = [
    `<${formatDay(start)}`,
    ...numbers.map(number => locale.getDatetimeLevelItem(interval, number)),
    `>${formatDay(end)}`,
  ]
  const findGroup = (value: number) => {
    if (value > end) return count + 1
    return value < start ? 0 : level.read(toDate(value)) - level.first + 1
  }
  return matchGroups(sharedItems.items, labels, findGroup, locale)
}
