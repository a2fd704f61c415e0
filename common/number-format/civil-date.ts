declare const civil: unique symbol

/**
 * A calendar date and time of no time zone, kept in the UTC fields of a Date: local ones would lose an
 * hour where clocks change. Only the functions below make one.
 */
export type CivilDate = Date & { readonly [civil]: true }

/** What overflows a field carries over: month 12 is the next January, minute 75 a quarter past. */
export function createCivilDate(
  year: number,
  /** 0 to 11 */
  month: number,
  day: number,
  hours = 0,
  minutes = 0,
  seconds = 0,
  milliseconds = 0,
): CivilDate {
  const date = new Date(0)
  // Date.UTC takes the years below 100 for those of the last century.
  date.setUTCFullYear(year, month, day)
  date.setUTCHours(hours, minutes, seconds, milliseconds)
  return date as CivilDate
}

/** What the clock on the wall shows. */
export function getCivilNow(now = new Date()): CivilDate {
  return createCivilDate(
    now.getFullYear(),
    now.getMonth(),
    now.getDate(),
    now.getHours(),
    now.getMinutes(),
    now.getSeconds(),
    now.getMilliseconds(),
  )
}
