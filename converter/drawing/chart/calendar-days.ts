import { firstOfficeDay, msPerDay, toCalendarDay } from '#common/days.ts'
import { lastSerial } from '#common/number-format/serial-date.ts'

export const isDay = (value: number): boolean => value >= 0 && value <= lastSerial

/** In universal time. */
export const toDate = (day: number): Date => new Date(firstOfficeDay + Math.round(day * msPerDay))

/** The day with which a month begins; January is 0. */
export const firstDayOf = (year: number, month: number): number =>
  Math.round(toCalendarDay(Date.UTC(year, month)))
