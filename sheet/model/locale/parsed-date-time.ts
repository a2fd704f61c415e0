import type { CivilDate } from '#common/number-format/civil-date.ts'

/** Year, month from 0 and day that a time alone belongs to: the day with the serial number 0. */
export const dayOfTimes = [1899, 11, 31] as const

/** A date, a time or both, read from a text. */
export interface ParsedDateTime {
  /** A time alone is of `dayOfTimes`. */
  readonly v: CivilDate
  /** a date alone */
  readonly d?: true
  /** a time alone */
  readonly t?: true
  /** the format code that shows it as it was typed, when asked for */
  readonly fc?: string
}
