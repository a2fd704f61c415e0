import { addDays, isSameDay, isValid, isWithinInterval, startOfDay, startOfMonth } from 'date-fns'

/** `undefined` is an end that isn't picked yet. */
export type DateRange = readonly [start: Date | undefined, end: Date | undefined]

const shownDays = 6 * 7

/** Puts the earlier date first, or the only valid one. */
export function sortRange([start, end]: DateRange): DateRange {
  if (!isDate(end)) return [start, end]
  return isDate(start) && start <= end ? [start, end] : [end, start]
}

export function isDate(value: unknown): value is Date {
  return value instanceof Date && isValid(value)
}

/** Six weeks around the month of `active`, from the weekday `startWeekDay` on. */
export function daysAround(active: Date, startWeekDay: number): readonly Date[] {
  const first = startOfMonth(active)
  const offset = (first.getDay() - startWeekDay + 7) % 7
  // By the calendar: where clocks change, a day has 23 or 25 hours.
  return Array.from({ length: shownDays }, (_, index) => addDays(first, index - offset))
}

/** Classes of a day's cell. While the second end is missing, the day under the pointer shows it. */
export function rangeClasses(day: Date, range: DateRange, hovered: Date | undefined) {
  const [start, end] = sortRange([range[0], range[1] ?? hovered])
  return {
    'range-start': isDate(start) && isSameDay(day, start),
    'range-end': isDate(end) && isSameDay(day, end),
    'in-range':
      isDate(start) &&
      isDate(end) &&
      isWithinInterval(startOfDay(day), { start: startOfDay(start), end }),
  }
}
