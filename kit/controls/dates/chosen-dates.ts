import { isSameDay, set, startOfDay } from 'date-fns'
import { defineComponent } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { definePropType } from '#kit/core/props.ts'
import { calendarProps } from './date-picker-menu-props.ts'
import { type DateRange, isDate, sortRange } from './day-grid.ts'

/** A list stands for a range, anything else for one date. */
export type CalendarValue = Date | readonly unknown[] | null | undefined

function copyDate(value: unknown): Date | undefined {
  return value instanceof Date ? new Date(value) : undefined
}

/** The value of a calendar: one date or a range, within the limits that its owner sets. */
export const chosenDates = defineComponent({
  props: {
    ...calendarProps,
    modelValue: {
      type: definePropType<CalendarValue>([Date, Array]),
      default: undefined,
    },
  },
  emits: eventNames('update:model-value', 'change', 'select-date', 'update:is-open'),
  data() {
    return {
      /** What the reset button goes back to */
      originalValue: this.modelValue,
    }
  },
  computed: {
    isRangeMode(): boolean {
      return Array.isArray(this.modelValue)
    },
    range(): DateRange {
      if (!Array.isArray(this.modelValue)) return [undefined, undefined]
      const [start, end] = this.modelValue
      return sortRange([copyDate(start), copyDate(end)])
    },
    single(): Date | undefined {
      return copyDate(this.modelValue)
    },
    rangeModeSelectCount(): number {
      return this.range.filter(isDate).length
    },
    isTodayDisabled(): boolean {
      return this.todayDisabled ?? this.isDisabled(this.withTime(startOfDay(new Date())))
    },
  },
  methods: {
    /** The table gives the time at which a day begins, so the day of `minTime` is disabled unless `minTime` is midnight. */
    isDisabled(day: Date): boolean {
      if (this.isDisableDate) return Boolean(this.isDisableDate(day))
      return day < this.minTime || day > this.maxTime
    },
    withTime(day: Date): Date {
      if (!this.showTime) return day
      const { single } = this
      const [hours, minutes] = [single?.getHours() ?? 0, single?.getMinutes() ?? 0]
      return set(day, { hours, minutes, seconds: 0, milliseconds: 0 })
    },

    bound(date: unknown): unknown {
      if (!(date instanceof Date)) return date
      if (date > this.maxTime) return new Date(this.maxTime)
      return date < this.minTime ? new Date(this.minTime) : date
    },
    emitValue(value: CalendarValue): void {
      const bounded = Array.isArray(value) ? value.map(this.bound) : this.bound(value)
      $emit(this, 'update:model-value', bounded)
      $emit(this, 'change', bounded)
    },
    selectDate(day: Date | number): void {
      if (this.isDisabled(new Date(day))) return
      const picked = this.withTime(new Date(day))
      if (!this.isRangeMode && this.single && isSameDay(picked, this.single)) return
      const [start] = this.range
      const startsRange = this.isRangeMode && this.rangeModeSelectCount !== 1
      const range: DateRange = startsRange ? [picked, undefined] : sortRange([start, picked])
      const value = this.isRangeMode ? range : picked
      this.emitValue(value)
      $emit(this, 'select-date', value)
      if (this.closeOnSelect && !startsRange) this.close()
    },
    /** Unlike `clearValue`, it leaves the calendar open, which shows the date that is back. */
    resetValue(): void {
      this.emitValue(this.originalValue)
    },
    clearValue(): void {
      this.emitValue(this.isRangeMode ? [undefined, undefined] : undefined)
      this.close()
    },
    close(): void {
      $emit(this, 'update:is-open', false)
    },
  },
})
