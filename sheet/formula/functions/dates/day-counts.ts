import { createCivilDate } from '#common/number-format/civil-date.ts'
import { deserialize } from '#common/number-format/serial-date.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { boolean, integer, optional, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import {
  type CalendarDay,
  getCalendarDay,
  getDayNumber,
  getLastDay,
  isLeapYear,
} from './calendar.ts'

/** What lies between two days. */
export const dayCountFunctions: FunctionFamily = {
  DAYS: defineFunction({
    args: [integer, integer],
    hint: 'none',
    call: (end, start) => end - start,
  }),
  DAYS360: defineFunction({
    args: [integer, integer, optional(boolean)],
    call: countDays360,
  }),
  YEARFRAC: defineFunction({
    args: [integer, integer, optional(integer)],
    hint: 'none',
    call: getYearFraction,
  }),
  DATEDIF: defineFunction({
    args: [integer, integer, text],
    hint: 'none',
    call(start, end, unit) {
      const count = differences.get(unit.toUpperCase())
      return count && start <= end ? count(toDay(start), toDay(end), end - start) : errors.num
    },
  }),
}

/** Between serial numbers, in years of twelve months with 30 days each. */
export function countDays360(start: number, end: number, isEuropean = false): number {
  const [from, to] = [toDay(start), toDay(end)]
  return isEuropean
    ? count360(from, to, Math.min(from.day, 30), Math.min(to.day, 30))
    : countAmerican360(from, to, isLastDay(from) ? 30 : from.day)
}

/**
 * Between serial numbers. The basis says how days are counted: 0 in months of 30 days as in the United States, 1 by the
 * calendar, 2 in years of 360 days, 3 in years of 365 days, 4 in months of 30 days as in Europe.
 */
export function getYearFraction(start: number, end: number, basis = 0): number | ErrorValue {
  const [from, to] = [toDay(start), toDay(end)]
  switch (basis) {
    case 0:
      // Unlike in DAYS360, the end of February is no 30th.
      return countAmerican360(from, to, Math.min(from.day, 30)) / 360
    case 1:
      return start <= end
        ? (end - start) / getYearLength(from, to)
        : (end - start) / getYearLength(to, from)
    case 2:
      return (end - start) / 360
    case 3:
      return (end - start) / 365
    case 4:
      // Unlike in DAYS360, a 31st stays one.
      return count360(from, to, from.day, to.day) / 360
    default:
      return errors.num
  }
}

function count360(from: CalendarDay, to: CalendarDay, fromDay: number, lastDay: number): number {
  return 360 * (to.year - from.year) + 30 * (to.month - from.month) + lastDay - fromDay
}

/** At the end, a 31st counts as the 30th if the start is one. */
function countAmerican360(from: CalendarDay, to: CalendarDay, fromDay: number): number {
  return count360(from, to, fromDay, fromDay === 30 ? Math.min(to.day, 30) : to.day)
}

/** How many days a year has: the one between the dates, or an average one where they lie further apart. */
function getYearLength(from: CalendarDay, to: CalendarDay): number {
  const isWithinYear =
    from.year === to.year || (from.year + 1 === to.year && !isLaterInYear(to, from))
  if (isWithinYear) return holdsLeapDay(from, to) ? 366 : 365
  const days = dayNumberOf(to.year + 1, 1, 1) - dayNumberOf(from.year, 1, 1)
  return days / (to.year - from.year + 1)
}

/** Whether 29 February lies in the span. One within a leap year counts as if it did. */
function holdsLeapDay(from: CalendarDay, to: CalendarDay): boolean {
  if (from.year === to.year) return isLeapYear(from.year)
  if (isLeapYear(from.year)) return from.month < 3
  return isLeapYear(to.year) && (to.month > 2 || (to.month === 2 && to.day === 29))
}

type Difference = (from: CalendarDay, to: CalendarDay, days: number) => number

const differences: ReadonlyMap<string, Difference> = new Map<string, Difference>([
  ['Y', (from, to) => to.year - from.year - (isLaterInYear(from, to) ? 1 : 0)],
  ['M', countMonths],
  ['D', (_from, _to, days) => days],
  [
    'MD',
    (from, to) =>
      to.day >= from.day
        ? to.day - from.day
        : dayNumberOf(from.year, from.month + 1, to.day) -
          dayNumberOf(from.year, from.month, from.day),
  ],
  ['YM', (from, to) => countMonths(from, to) % 12],
  [
    'YD',
    (from, to) =>
      dayNumberOf(from.year + (isLaterInYear(from, to) ? 1 : 0), to.month, to.day) -
      dayNumberOf(from.year, from.month, from.day),
  ],
])

/** The whole months from one day to another */
function countMonths(from: CalendarDay, to: CalendarDay): number {
  const months = 12 * (to.year - from.year) + to.month - from.month
  return to.day < from.day ? months - 1 : months
}

function isLaterInYear(one: CalendarDay, other: CalendarDay): boolean {
  return one.month === other.month ? one.day > other.day : one.month > other.month
}

function isLastDay({ year, month, day }: CalendarDay): boolean {
  return day === getLastDay(year, month)
}

function toDay(serial: number): CalendarDay {
  return getCalendarDay(deserialize(serial))
}

/** As `getDayNumber` counts. Months and days may lie beyond the year or the month. */
function dayNumberOf(year: number, month: number, day: number): number {
  return getDayNumber(createCivilDate(year, month - 1, day))
}
