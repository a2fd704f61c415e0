import { secondsPerDay } from '#common/days.ts'
import { deserialize, leapBug } from '#common/number-format/serial-date.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, optional, text } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { getCalendarDay } from '../dates/calendar.ts'
import { dateFunctions } from '../dates/dates.ts'
import { countDays360, dayCountFunctions, getYearFraction } from '../dates/day-counts.ts'
import { weekFunctions } from '../dates/weeks.ts'

const { call: countBetween } = dayCountFunctions.DATEDIF!
const { call: addMonths } = dateFunctions.EDATE!
const { call: numberWeekday } = weekFunctions.WEEKDAY!
const tenWeeks = 70

export const fileDates: FunctionFamily = {
  YEAR: withDayZero(dateFunctions.YEAR!),
  MONTH: withDayZero(dateFunctions.MONTH!),
  DAY: withDayZero(dateFunctions.DAY!),

  /**
   * Serial numbers count a 29 February 1900, which never was. Up to that day, weekdays are those of a calendar that has it:
   * day 0, as which an empty cell counts, is a Saturday.
   */
  WEEKDAY: {
    ...weekFunctions.WEEKDAY!,
    call(serial, numbering) {
      const day = serial as number
      if (day < 0) return errors.num
      // Ten weeks later, behind that day, both calendars agree.
      return numberWeekday.apply(this, [day <= leapBug ? day + tenWeeks : day, numbering])
    },
  },

  /** A time of day, also where the hours are those of several days. */
  TIME: defineFunction({
    args: [integer, integer, integer],
    hint: FormatHint.TIME,
    call(hours, minutes, seconds) {
      const passed = 3600 * hours + 60 * minutes + seconds
      return passed < 0 ? errors.num : (passed % secondsPerDay) / secondsPerDay
    },
  }),
  DATEDIF: defineFunction({
    args: [integer, integer, text],
    hint: 'none',
    call(start, end, unit) {
      if (!/^md$/i.test(unit)) return countBetween.apply(this, [start, end, unit])
      // The days beyond whole months, which are counted from the start's day in the last month.
      const months = countBetween.apply(this, [start, end, 'm'])
      const last = typeof months === 'number' ? addMonths.apply(this, [start, months]) : months
      return typeof last === 'number' ? end - last : last
    },
  }),
  YEARFRAC: defineFunction({
    args: [integer, integer, optional(integer)],
    hint: 'none',
    call: countYears,
  }),
}

/** Between serial numbers in either order. The basis is that of `getYearFraction`. */
export function countYears(one: number, other: number, basis = 0): number | ErrorValue {
  const [start, end] = [Math.min(one, other), Math.max(one, other)]
  if (basis === 4) return countDays360(start, end, true) / 360
  const fraction = getYearFraction(start, end, basis)
  if (basis !== 0 || typeof fraction !== 'number' || !endsFebruary(start)) return fraction
  // The end of February counts as a 30th: always that of the start, and that of the end where the start is one.
  return fraction - (30 - dayOf(start) - (endsFebruary(end) ? 30 - dayOf(end) : 0)) / 360
}

/** 0 may be an empty cell that a formula handed on. It has the year, month and day of such a cell, not those of 1899. */
function withDayZero(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(value) {
      if (value === '') return errors.value
      return target.call.apply(this, [value === 0 ? null : value])
    },
  }
}

function endsFebruary(day: number): boolean {
  return getCalendarDay(deserialize(day + 1)).month === 3 && dayOf(day + 1) === 1
}

function dayOf(day: number): number {
  return getCalendarDay(deserialize(day)).day
}
