import { msPerDay } from '#common/days.ts'
import { type CivilDate, createCivilDate } from '#common/number-format/civil-date.ts'
import { serialize } from '#common/number-format/serial-date.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'

/** As `getWeekday` counts */
export const thursday = 4

/** The fields of a day, the month from 1 on. */
export interface CalendarDay {
  readonly year: number
  readonly month: number
  readonly day: number
}

export function getCalendarDay(date: CivilDate): CalendarDay {
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
  }
}

/** Serial numbers reach from the end of 1899 to that of 9999. */
export function toSerial(date: CivilDate): number | ErrorValue {
  const serial = serialize(date)
  return serial >= 0 && date.getUTCFullYear() <= 9999 ? serial : errors.num
}

/** Days since 1 January 1970: unlike serial numbers, these count no 29 February 1900, which never was. */
export function getDayNumber(date: CivilDate): number {
  return Math.floor(date.getTime() / msPerDay)
}

export function fromDayNumber(day: number): CivilDate {
  return createCivilDate(1970, 0, 1 + day)
}

/** Counted from Sunday, 0. Day 0 was a Thursday. */
export function getWeekday(day: number): number {
  return (((day + thursday) % 7) + 7) % 7
}

export function isLeapYear(year: number): boolean {
  return getLastDay(year, 2) === 29
}

/** How long a month is. */
export function getLastDay(year: number, month: number): number {
  return createCivilDate(year, month, 0).getUTCDate()
}
