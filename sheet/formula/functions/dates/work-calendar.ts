import { lastSerial } from '#common/number-format/serial-date.ts'
import { getWeekday } from './calendar.ts'

/** Tells working days from free ones. Days are numbers as `getDayNumber` gives them. */
export class WorkCalendar {
  /** from Sunday on, true for free days */
  readonly #weekend: readonly boolean[]
  readonly #workdaysPerWeek: number
  /** Sorted, none of them on a weekend. */
  readonly #holidays: readonly number[]

  constructor(weekend: readonly boolean[], holidays: readonly number[]) {
    this.#weekend = weekend
    this.#workdaysPerWeek = weekend.filter(isFree => !isFree).length
    this.#holidays = [...new Set(holidays)]
      .filter(day => !weekend[getWeekday(day)])
      .sort((one, other) => one - other)
  }

  /** How many of the days are working days, the first and the last one included */
  countWorkdays(from: number, to: number): number {
    const weeks = Math.floor((to - from + 1) / 7)
    let count = weeks * this.#workdaysPerWeek
    for (let day = from + weeks * 7; day <= to; day++) {
      if (!this.#weekend[getWeekday(day)]) count++
    }
    return count - this.#holidays.filter(day => day >= from && day <= to).length
  }

  /** So many working days later, or earlier where the count is below 0. Undefined if there are none, or too many for any date. */
  moveWorkdays(start: number, count: number): number | undefined {
    if (count === 0) return start
    if (this.#workdaysPerWeek === 0 || Math.abs(count) > lastSerial) return undefined
    const direction = Math.sign(count)
    let missing = Math.abs(count)
    let reached = this.#skipWeekends(start, missing, direction)
    const holidays = direction > 0 ? this.#holidays : [...this.#holidays].reverse()
    for (const holiday of holidays) {
      if ((holiday - start) * direction <= 0) continue
      if ((reached - holiday) * direction < 0) break
      missing++
      reached = this.#skipWeekends(start, missing, direction)
    }
    return reached
  }

  /** Takes whole weeks at once, for there may be thousands. */
  #skipWeekends(start: number, count: number, direction: number): number {
    const weeks = Math.floor((count - 1) / this.#workdaysPerWeek)
    let missing = count - weeks * this.#workdaysPerWeek
    let day = start + direction * weeks * 7
    while (missing > 0) {
      day += direction
      if (!this.#weekend[getWeekday(day)]) missing--
    }
    return day
  }
}
