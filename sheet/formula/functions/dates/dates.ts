/*
 * Makes, reads and shifts dates and times that formulas hold as serial numbers, whole days with
 * the time of day as their fraction. Arguments are declared beside each `call`, which turns a
 * serial number into a civil date, reads its fields in UTC and, where a date is the result, turns
 * it back. Dates built from year, month and day go through `toSerial`, which answers #NUM! beyond
 * the range of serial numbers.
 */
import { secondsPerDay } from '#common/days.ts'
import { type CivilDate, createCivilDate, getCivilNow } from '#common/number-format/civil-date.ts'
import { deserialize, leapBug, serialize } from '#common/number-format/serial-date.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, integer, keepNull, number } from '../../evaluate/argument.ts'
import { toDateValue, toInteger } from '../../evaluate/converters.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { getLastDay, toSerial } from './calendar.ts'

export const dateFunctions: FunctionFamily = {
  DATE: defineFunction({ args: [integer, integer, integer], hint: FormatHint.DATE, call: getDate }),
  TIME: defineFunction({
    args: [integer, integer, integer],
    hint: FormatHint.TIME,
    // Only negative parts are refused. Hours beyond a day stay in the result, so 25 hours give
    // 25/24.
    call: (hours, minutes, seconds) =>
      hours < 0 || minutes < 0 || seconds < 0 ? errors.num : toDayFraction(hours, minutes, seconds),
  }),
  DATEVALUE: defineFunction({
    args: [anything],
    call(value) {
      const date = typeof value === 'string' ? toDateValue(value, this) : errors.value
      // Drops the time of day: noon on 1 March 2021 gives 44256.
      return isError(date) ? date : Math.floor(serialize(date))
    },
  }),
  TIMEVALUE: defineFunction({
    args: [anything],
    hint: 'none',
    call(value) {
      const date = toDateValue(value, this)
      if (isError(date)) return date
      return toDayFraction(date.getUTCHours(), date.getUTCMinutes(), date.getUTCSeconds())
    },
  }),

  NOW: defineFunction({
    args: [],
    hint: FormatHint.DATETIME,
    call: () => serialize(getCivilNow()),
  }),
  TODAY: defineFunction({
    args: [],
    hint: FormatHint.DATE,
    call: () => Math.floor(serialize(getCivilNow())),
  }),

  YEAR: defineDatePart(1900, date => {
    const year = date.getUTCFullYear()
    // Serial 0 falls in December 1899, so YEAR(0) is #NUM!.
    return year >= 1900 && year <= 9999 ? year : errors.num
  }),
  MONTH: defineDatePart(1, date => date.getUTCMonth() + 1),
  DAY: defineDatePart(0, date => date.getUTCDate()),
  HOUR: defineField(date => date.getUTCHours()),
  MINUTE: defineField(date => date.getUTCMinutes()),
  SECOND: defineField(date => date.getUTCSeconds()),

  EDATE: defineFunction({
    args: [number, integer],
    hint: FormatHint.DATE,
    call(start, months) {
      const date = deserialize(start)
      const year = date.getUTCFullYear()
      const month = date.getUTCMonth() + months
      // Keeps the date from running over into the next month: one month after 31 January 2021 is
      // 28 February. `month` counts from 0, but `getLastDay` from 1.
      const day = Math.min(date.getUTCDate(), getLastDay(year, month + 1))
      const moved = toSerial(createCivilDate(year, month, day))
      // The moved date is a midnight, so the time of day is added again.
      return isError(moved) ? moved : moved + (start - Math.floor(start))
    },
  }),
  EOMONTH: defineFunction({
    args: [number, integer],
    hint: FormatHint.DATE,
    call(start, months) {
      const date = deserialize(start)
      // Day 0 is the one before the 1st. From January 2020, one month on, this asks for day 0 of
      // March, 29 February.
      return toSerial(createCivilDate(date.getUTCFullYear(), date.getUTCMonth() + months + 1, 0))
    },
  }),
}

/** `ofNothing` is the part of an empty cell: 0 January 1900, from which DATE makes 0 again. */
function defineDatePart(
  ofNothing: number,
  read: (date: CivilDate) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [keepNull(anything)],
    hint: 'none',
    call(value) {
      // An empty cell has to be told from a 0 before conversion, since MONTH(0) is 12 and YEAR(0)
      // an error.
      if (value === null) return ofNothing
      const serial = toInteger(value, this)
      if (typeof serial !== 'number') return serial
      return serial < 0 ? errors.num : read(deserialize(serial))
    },
  })
}

/**
 * Unlike `defineDatePart`, this keeps the fraction, which holds the time: 0.75 is 18 hours.
 */
function defineField(read: (date: CivilDate) => number | ErrorValue): FormulaFunction {
  return defineFunction({
    args: [number],
    hint: 'none',
    call: value => (value < 0 ? errors.num : read(deserialize(value))),
  })
}

/** Small years count from 1900 on. */
function getDate(year: number, month: number, day: number): number | ErrorValue {
  // 99 becomes 1999. A year of -1 becomes 1899, whose January lies before serial 0 and so ends as
  // #NUM!.
  const fullYear = year <= 1899 ? year + 1900 : year
  // The real calendar lacks this day, so it can't come out of a civil date.
  if (fullYear === 1900 && month === 2 && day === 29) return leapBug
  return toSerial(createCivilDate(fullYear, month - 1, day))
}

function toDayFraction(hours: number, minutes: number, seconds: number): number {
  return (3600 * hours + 60 * minutes + seconds) / secondsPerDay
}
