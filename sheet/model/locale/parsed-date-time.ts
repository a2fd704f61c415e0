import type { CivilDate } from '#common/number-format/civil-date.ts'

/** A date, a time or both, read from a text. */
export interface ParsedDateTime {
  /** A time alone is of 31 December 1899, which is serial 0. */
  readonly v: CivilDate
  /** a date alone */
  readonly d?: true
  /** a time alone */
  readonly t?: true
  /** the format code that shows it as it was typed, when asked for */
  readonly fc?: string
}
