import { msPerDay, secondsPerDay } from '#common/days.ts'
import { type CivilDate, createCivilDate } from './civil-date.ts'

/** 31 December 1899, which is serial 0. `firstOfficeDay` is a day earlier, so as to make up for `leapBug`. */
const epoch = Date.UTC(1899, 11, 31)
/** 29 February 1900, a day that only serial numbers know. */
export const leapBug = 60
/** 31 December 9999 */
export const lastSerial = 2_958_465

/**
 * Days since 31 December 1899, the time of day being the fraction. The day before is -1 here, and 0 for `toOfficeDay`: files
 * write a time alone as a time of that day.
 */
export function serialize(date: CivilDate): number {
  const days = (date.getTime() - epoch) / msPerDay
  return days >= leapBug ? days + 1 : days
}

/** Serials 60 and 61 both give 1 March 1900. */
export function deserialize(serial: number): CivilDate {
  const days = serial >= leapBug + 1 ? serial - 1 : serial
  const whole = Math.floor(days)
  return createCivilDate(1899, 11, 31 + whole, 0, 0, 0, Math.round((days - whole) * msPerDay))
}

/** The start of the next second from its half on; before that, nothing changes. */
export function roundTime(date: CivilDate): CivilDate {
  const milliseconds = date.getUTCMilliseconds()
  const missing = milliseconds >= 500 ? 1000 - milliseconds : 0
  return new Date(date.getTime() + missing) as CivilDate
}

/** What a serial number shows on the calendar and on the clock. */
export class SerialDateParts {
  /** False for what no calendar of office files has: negative numbers, and days after the year 9999. */
  readonly valid: boolean
  /** the whole days of the serial number */
  readonly days: number
  /** of the day */
  readonly seconds: number
  /** of a second, rounded as far as it is shown */
  readonly fraction: number

  // Serial 0 is day 0 of January 1900: a time alone, which no calendar has a day for.
  year = 1900
  /** 1 to 12 */
  month = 1
  day = 0
  /** from Sunday, 0 */
  weekday = 6

  /** `fractionDigits` is how far seconds are shown. */
  constructor(serial: number, fractionDigits = 0) {
    this.valid = serial >= 0 && serial <= lastSerial
    let days = Math.floor(serial)
    const time = secondsPerDay * (serial - days)
    let seconds = Math.floor(time)
    const scale = 10 ** fractionDigits
    let fraction = Math.round((time - seconds) * scale) / scale
    if (fraction >= 1) {
      fraction = 0
      seconds++
    }
    if (seconds >= secondsPerDay) {
      seconds = 0
      days++
    }
    this.days = days
    this.seconds = seconds
    this.fraction = fraction
    if (this.valid && days > 0) this.#readCalendar(days)
  }

  get hours(): number {
    return Math.floor(this.seconds / 3600)
  }

  get minutes(): number {
    return Math.floor(this.seconds / 60) % 60
  }

  #readCalendar(days: number): void {
    if (days === leapBug) {
      this.month = 2
      this.day = 29
      this.weekday = 3
      return
    }
    const date = new Date(epoch + (days > leapBug ? days - 1 : days) * msPerDay)
    this.year = date.getUTCFullYear()
    this.month = date.getUTCMonth() + 1
    this.day = date.getUTCDate()
    // The day too many shifts the weekdays before it.
    this.weekday = days > leapBug ? date.getUTCDay() : (date.getUTCDay() + 6) % 7
  }
}
