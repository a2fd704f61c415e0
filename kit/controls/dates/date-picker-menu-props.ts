import type { PropType } from 'vue'
import { maxDate, minDate } from '#kit/core/date-limits.ts'
import { definePropType } from '#kit/core/props.ts'

const optionalFlag = { type: Boolean, default: undefined }

function isYearsRange(years: unknown): boolean {
  if (years === undefined || years === null) return true
  if (!Array.isArray(years) || years.length !== 2 || !years.every(Number.isInteger)) return false
  return years[0] <= years[1]
}

/** What a date picker also takes, and passes on to its menu. */
export const calendarProps = {
  showTime: Boolean,
  enableHour24: Boolean,
  /** With `showTime`: the person chooses whether the date has a time. */
  timeOptional: { type: Boolean, default: true },
  /** The value may be empty. */
  allowBlank: Boolean,
  /** A value that may not be empty can be reset, one that may be empty can be cleared: only one button is there. */
  showResetButton: { type: Boolean, default: true },
  showClearButton: { type: Boolean, default: true },
  showTodayButton: { type: Boolean, default: true },
  todayText: String,
  resetText: String,
  clearText: String,
  addTimeText: String,
  maxTime: { type: Date, default: () => maxDate },
  minTime: { type: Date, default: () => minDate },
  /** First and last year of the list of years */
  yearsRange: {
    type: definePropType<readonly [first: number, last: number]>(Array),
    default: undefined,
    validator: isYearsRange,
  },
  /** First day of each row: 0 for Sunday to 6 for Saturday */
  startWeekDay: { type: Number, default: 0 },
  /** Days with a dot */
  dateDots: { type: Array as PropType<readonly Date[]>, default: () => [] },
  /** Says in place of the limits which days can't be picked. */
  isDisableDate: Function as PropType<(date: Date) => unknown>,
  /** Of the button for today; by default while that day can't be picked */
  todayDisabled: optionalFlag,
  /** By default a date picker's menu closes unless it shows the time, and a menu by itself stays. */
  closeOnSelect: optionalFlag,
  showWeekNumber: Boolean,
  dropdownIcon: {
    type: Object,
    default: () => ({ name: 'date-picker-down', svgIconSet: 'set13' }),
  },
}
