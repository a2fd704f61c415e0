export const msPerDay = 86_400_000

/** Day 0 of office files, which count on from it; ms in universal time. */
export const firstOfficeDay = Date.UTC(1899, 11, 30)

/** The number of 1 January 1904, which some files count from: to be added to their days. */
export const days1904 = toOfficeDay(Date.UTC(1904, 0, 1))

/** The day's number in office files, with the time of day as its fraction. `time` is in ms, in universal time. */
export function toOfficeDay(time: number): number {
  return (time - firstOfficeDay) / msPerDay
}
