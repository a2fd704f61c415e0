import { createCivilDate } from '#common/number-format/civil-date.ts'
import { deserialize } from '#common/number-format/serial-date.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fromDayNumber, getDayNumber, getWeekday, thursday } from './calendar.ts'

/** On which day the week begins, from Sunday, 0, by the number that a formula gives for it. */
const firstDays: ReadonlyMap<number, number> = new Map([
  [1, 0],
  [2, 1],
  [11, 1],
  [12, 2],
  [13, 3],
  [14, 4],
  [15, 5],
  [16, 6],
  [17, 0],
])

export const weekFunctions: FunctionFamily = {
  WEEKDAY: defineFunction({
    args: [integer, optional(integer)],
    hint: 'none',
    call(serial, numbering = 1) {
      const weekday = getWeekday(getDayNumber(deserialize(serial)))
      // The only one that counts from 0, beginning with Monday.
      if (numbering === 3) return (weekday + 6) % 7
      const first = firstDays.get(numbering)
      return first === undefined ? errors.num : ((weekday - first + 7) % 7) + 1
    },
  }),
  WEEKNUM: defineFunction({
    args: [integer, optional(integer)],
    hint: 'none',
    call(serial, numbering = 1) {
      const day = getDayNumber(deserialize(serial))
      if (numbering === 21) return getIsoWeek(day)
      const first = firstDays.get(numbering)
      return first === undefined ? errors.num : getWeek(day, first)
    },
  }),
  ISOWEEKNUM: defineFunction({
    args: [integer],
    hint: 'none',
    call: serial => getIsoWeek(getDayNumber(deserialize(serial))),
  }),
}

/** Week 1 holds 1 January. */
function getWeek(day: number, firstDay: number): number {
  const newYear = getNewYear(day)
  const daysBefore = (getWeekday(newYear) - firstDay + 7) % 7
  return Math.floor((day - newYear + daysBefore) / 7) + 1
}

/** A week from Monday on belongs to the year of its Thursday. */
function getIsoWeek(day: number): number {
  const middle = day + thursday - (getWeekday(day) || 7)
  return Math.floor((middle - getNewYear(middle)) / 7) + 1
}

function getNewYear(day: number): number {
  return getDayNumber(createCivilDate(fromDayNumber(day).getUTCFullYear(), 0, 1))
}
