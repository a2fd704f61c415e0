export const msPerDay = 86_400_000

/** Day 0 of office files, which count on from it; ms in universal time. */
export const firstOfficeDay = Date.UTC(1899, 11, 30)

/** What makes days of files that count them from 1904 those of all others. */
export const days1904 = 1462

/** The day's number in office files, with the time of day as its fraction. `time` is in ms, in universal time. */
export function toOfficeDay(time: number): number {
  return (time - firstOfficeDay) / msPerDay
}
