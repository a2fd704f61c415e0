import { firstOfficeDay, msPerDay, toCalendarDay } from '#common/days.ts'

/** 31 December 9999, the last day that office programs know */
const lastDay = 2_958_465

export const isDay = (value: number): boolean => value >= 0 && value <= lastDay

/** In universal time. */
export const toDate = (day: number): Date => new Date(firstOfficeDay + Math.round(day * msPerDay))

/** The first of a month, which is counted from 0. */
export const toDay = (year: number, month: number): number =>
  Math.round(toCalendarDay(Date.UTC(year, month)))
