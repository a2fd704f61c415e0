/*
 * Counts the workdays between two dates, or finds the date a number of workdays away. Each call
 * first builds a WorkCalendar from the weekend and the holidays, then hands it to countWorkdays or
 * moveWorkdays. An error met while building comes in the calendar's place, and both pass it on
 * before they read a date. Serial numbers become day numbers on the way in, and only a moved date
 * is turned back into a serial.
 */
import { deserialize } from '#common/number-format/serial-date.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  filled,
  integer,
  optional,
  type Plain,
  type Whole,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { flatten, toDateList } from '../../evaluate/value-lists.ts'
import { fromDayNumber, getDayNumber, toSerial } from './calendar.ts'
import { WorkCalendar } from './work-calendar.ts'

const holidays = optional(filled(anything))
/** The number for a weekend of Saturday and Sunday */
const usualWeekend = 1

export const workdayFunctions: FunctionFamily = {
  NETWORKDAYS: defineFunction({
    args: [integer, integer, holidays],
    hint: 'none',
    // Written as a method, not an arrow function, because createCalendar needs the evaluation
    // context that arrives as `this`.
    call(start, end, free) {
      return countWorkdays(createCalendar(this, usualWeekend, free), start, end)
    },
  }),
  'NETWORKDAYS.INTL': defineFunction({
    args: [integer, integer, optional(anything), holidays],
    hint: 'none',
    call(start, end, weekend, free) {
      return countWorkdays(createCalendar(this, weekend, free), start, end)
    },
  }),
  WORKDAY: defineFunction({
    args: [integer, integer, holidays],
    hint: FormatHint.DATE,
    call(start, count, free) {
      return moveWorkdays(createCalendar(this, usualWeekend, free), start, count)
    },
  }),
  /** Unlike that of WORKDAY, its result is shown as a plain number where the cell has no format. */
  'WORKDAY.INTL': defineFunction({
    args: [integer, integer, optional(anything), holidays],
    call(start, count, weekend, free) {
      return moveWorkdays(createCalendar(this, weekend, free), start, count)
    },
  }),
}

/** Below 0 when the end comes first. */
function countWorkdays(
  calendar: WorkCalendar | ErrorValue,
  start: number,
  end: number,
): number | ErrorValue {
  if (isError(calendar)) return calendar
  const from = getDayNumber(deserialize(start))
  const to = getDayNumber(deserialize(end))
  // The calendar is given the earlier day first in both cases; only the sign tells that the
  // arguments came in reverse.
  return from <= to ? calendar.countWorkdays(from, to) : -calendar.countWorkdays(to, from)
}

function moveWorkdays(
  calendar: WorkCalendar | ErrorValue,
  start: number,
  count: number,
): number | ErrorValue {
  if (isError(calendar)) return calendar
  const day = calendar.moveWorkdays(getDayNumber(deserialize(start)), count)
  // Undefined means that the calendar found no day to land on.
  return day === undefined ? errors.num : toSerial(fromDayNumber(day))
}

function createCalendar(
  context: EvalContext,
  weekend: Plain,
  free: Whole<Plain>,
): WorkCalendar | ErrorValue {
  const freeWeekdays = readWeekend(weekend)
  if (isError(freeWeekdays)) return freeWeekdays
  // Empty texts and undefined entries are dropped before the rest is read as dates.
  const listed = flatten([free]).filter(one => one !== '' && one !== undefined)
  const dates = toDateList(listed, context)
  return isError(dates) ? dates : new WorkCalendar(freeWeekdays, dates.map(getDayNumber))
}

/** For each day from Sunday on, whether it is free. */
function readWeekend(weekend: Plain = usualWeekend): boolean[] | ErrorValue {
  if (typeof weekend === 'string') {
    // A text needs exactly seven digits of 0 and 1, so "11" is refused here and not read as
    // weekend number 11. The test also ensures that there is a last character to move: "0000011"
    // becomes "1000001", with Sunday and Saturday free.
    if (!/^[01]{7}$/.test(weekend)) return errors.value
    // The text begins with Monday.
    return [...(weekend.at(-1)! + weekend.slice(0, -1))].map(day => day === '1')
  }
  if (typeof weekend !== 'number') return errors.value
  const free = getFreeWeekdays(weekend)
  // An unknown number gives #NUM!, while a value of another type has already given #VALUE!.
  return free ? Array.from({ length: 7 }, (_, day) => free.includes(day)) : errors.num
}

/** 1 is Saturday and Sunday, 2 the two days from Sunday on; 11 is Sunday alone, 12 Monday. */
function getFreeWeekdays(weekend: number): number[] | undefined {
  if (!Number.isInteger(weekend)) return undefined
  // Weekdays count from 0 for Sunday. For 1 this gives [6, 0], for 2 [0, 1] and for 7 [5, 6]; the
  // remainder wraps the first day around the week's end.
  if (weekend >= 1 && weekend <= 7) return [(weekend + 5) % 7, weekend - 1]
  return weekend >= 11 && weekend <= 17 ? [weekend - 11] : undefined
}
