export const secondsPerDay = 86_400
export const msPerDay = 1000 * secondsPerDay

/**
 * Day 0 of office files, 30 December 1899, as ms in universal time. Only days from March 1900 on can be counted from it:
 * `toOfficeDay` knows why.
 */
export const firstOfficeDay = Date.UTC(1899, 11, 30)

/** The number of 1 January 1904, which some files count from: to be added to their days. */
export const days1904 = toOfficeDay(Date.UTC(1904, 0, 1))

/** The day's number in the cells of office files, with the time of day as its fraction. `time` is in ms, in universal time. */
export function toOfficeDay(time: number): number {
  const days = toCalendarDay(time)
  // Files also count a 29 February 1900, which no calendar has: the days before it have lower numbers.
  // 30 December 1899 stays day 0 all the same: files write a time alone as a time of that day.
  return days >= 1 && days < 61 ? days - 1 : days
}

/** The same where files count all days as a calendar does: 1 January 1900 is day 2 there, as in pivot tables. */
export function toCalendarDay(time: number): number {
  return (time - firstOfficeDay) / msPerDay
}
