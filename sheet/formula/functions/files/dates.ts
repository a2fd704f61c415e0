import { num } from '../../../syntax/error-values.ts'
import { integer, optional, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { dateFunctions } from '../dates/dates.ts'
import { dayCountFunctions, getYearFraction } from '../dates/day-counts.ts'

const secondsPerDay = 86_400
const { call: countBetween } = dayCountFunctions.DATEDIF!
const { call: addMonths } = dateFunctions.EDATE!

export const fileDates: FunctionFamily = {
  /** A time of day, also where the hours are those of several days. */
  TIME: defineFunction({
    args: [integer, integer, integer],
    hint: FormatHint.TIME,
    call(hours, minutes, seconds) {
      const passed = 3600 * hours + 60 * minutes + seconds
      return passed < 0 ? num : (passed % secondsPerDay) / secondsPerDay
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
  /** In either order. */
  YEARFRAC: defineFunction({
    args: [integer, integer, optional(integer)],
    hint: 'none',
    call: (one, other, basis) => getYearFraction(Math.min(one, other), Math.max(one, other), basis),
  }),
}
