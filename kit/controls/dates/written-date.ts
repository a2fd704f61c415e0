import { endOfDay, endOfYear, startOfDay, startOfYear } from 'date-fns'
import { defineComponent, type PropType } from 'vue'
import { isDefined } from '#common/is-defined.ts'
import { formatString } from '#kit/core/text/format-string.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { calendarProps } from './date-picker-menu-props.ts'
import {
  dateFormats,
  parseStringToDate,
  timeFormats,
  toDateString,
  toDateTimeString,
} from './formats.ts'

/** A date as a field writes it, and reads and checks what is typed. */
export const writtenDate = defineComponent({
  mixins: [stringKey],
  props: {
    ...calendarProps,
    modelValue: { type: Date as PropType<Date | null>, default: undefined },
    dateFormat: { type: String, default: dateFormats[0] },
    timeFormat: { type: String, default: timeFormats[0] },
    /** Whether the date has a time at first, where that is optional */
    defaultTimeChecked: Boolean,
    // Without the menu's defaults: only limits that the owner has set are checked and named in messages.
    maxTime: { type: Date, default: undefined },
    minTime: { type: Date, default: undefined },
  },
  data() {
    return {
      timeChecked: this.defaultTimeChecked,
    }
  },
  computed: {
    isTimeVisible(): boolean {
      return this.showTime && (!this.timeOptional || this.timeChecked)
    },
    innerMinTime(): Date | undefined {
      const [firstYear] = this.yearsRange ?? []
      const bounds = [
        firstYear === undefined ? undefined : startOfYear(new Date(firstYear, 0)),
        this.minTime && startOfDay(this.minTime),
      ].filter(isDefined)
      return bounds.sort((a, b) => b.getTime() - a.getTime())[0]
    },
    innerMaxTime(): Date | undefined {
      const lastYear = this.yearsRange?.[1]
      const bounds = [
        lastYear === undefined ? undefined : endOfYear(new Date(lastYear, 0)),
        this.maxTime && endOfDay(this.maxTime),
      ].filter(isDefined)
      return bounds.sort((a, b) => a.getTime() - b.getTime())[0]
    },
    /** The value as the field writes it */
    valueText(): string {
      const { modelValue, dateFormat, timeFormat } = this
      if (!modelValue) return ''
      return this.isTimeVisible
        ? toDateTimeString(modelValue, dateFormat, timeFormat)
        : toDateString(modelValue, dateFormat)
    },
  },
  methods: {
    parseString(text: string): Date | false {
      return parseStringToDate(text, this.dateFormat, this.isTimeVisible ? this.timeFormat : '')
    },
    /** What is wrong with a typed text, in a sentence for the person */
    findProblem(text: string): string | undefined {
      const { dateFormat, innerMinTime, innerMaxTime } = this
      if (text === '') return this.allowBlank ? undefined : this._i18n('extlang', 'fieldblank')
      const date = this.parseString(text)
      if (!date) return formatString(this._i18n('extlang', 'invaliddate'), text, dateFormat)
      if (innerMinTime && date < innerMinTime) {
        const limit = toDateString(innerMinTime, dateFormat)
        return formatString(this._i18n('error', 'error_invalid_min_date'), limit)
      }
      if (innerMaxTime && date > innerMaxTime) {
        const limit = toDateString(innerMaxTime, dateFormat)
        return formatString(this._i18n('error', 'error_invalid_max_date'), limit)
      }
      return undefined
    },
  },
})
