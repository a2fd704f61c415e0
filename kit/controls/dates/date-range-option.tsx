import { format } from 'date-fns'
import { defineComponent, type VNodeChild } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTreeArrowRight } from '#kit/core/icon/icon-registry.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { SelectBaseOption } from '../select/options/base-option.tsx'
import type { SelectOption } from '../select/select-option.ts'
import { DatePickerMenu } from './date-picker-menu.tsx'
import { isDate } from './day-grid.ts'

registerIcon('date-range-option-arrow-right', vIconTreeArrowRight)

/** What a range option has besides the fields of every option. */
export interface DateRangeFields {
  /** Properties of the calendar; its `modelValue` is a list of two dates, each perhaps missing. */
  readonly datePicker?: { readonly modelValue?: unknown; readonly [name: string]: unknown }
  /** A pattern of the date library */
  readonly dateFormat?: string
  readonly placeholder?: string
  readonly onDatePickerValueChange?: (value: unknown, range: readonly Date[]) => void
}

const noRange: readonly unknown[] = [undefined, undefined]

/** A row of a select that opens a calendar beside it, for a range of dates. */
export const DateRangeOption = defineComponent({
  name: 'DateRangeOption',
  extends: SelectBaseOption,
  mixins: [hasPopupContainer],
  data: () => ({
    datePickerValue: noRange,
    datePickerHoverDate: undefined as Date | undefined,
  }),
  computed: {
    fields(): DateRangeFields {
      return this.option as SelectOption & DateRangeFields
    },
    kindClass(): ClassValue {
      return ['date-option', { 'has-icon': Boolean(this.option.icon) }]
    },
    desc(): string {
      const [start, end = this.datePickerHoverDate] = this.datePickerValue
      const { placeholder = '', dateFormat = 'yyyy-MM-dd' } = this.fields
      if (!isDate(start)) return placeholder
      return `${format(start, dateFormat)} - ${isDate(end) ? format(end, dateFormat) : ''}`
    },
  },
  watch: {
    option: {
      immediate: true,
      handler() {
        const range = this.fields.datePicker?.modelValue
        this.datePickerValue = Array.isArray(range) ? range : noRange
      },
    },
  },
  methods: {
    onDatePickerValueChange(range: readonly unknown[]): void {
      this.datePickerValue = range
      const dates = range.filter(isDate)
      if (dates.length === 2) this.fields.onDatePickerValueChange?.(this.value, dates)
    },
    onDatePickerHoverChange(date: Date): void {
      this.datePickerHoverDate = date
    },
    renderCalendar(): VNodeChild {
      if (!this.activated || this.disabled) return undefined
      const calendar = {
        ...this.fields.datePicker,
        modelValue: this.datePickerValue,
        'onUpdate:modelValue': this.onDatePickerValueChange,
        onHoverDate: this.onDatePickerHoverChange,
        // A click there is none on the row.
        onClick: (event: MouseEvent) => event.stopPropagation(),
      }
      return (
        <Portal mountTo={this.getContainerEl()} anchor={this.$el} alignment="tl->tr" acquireZIndex>
          {{ default: () => <DatePickerMenu {...calendar} /> }}
        </Portal>
      )
    },
    renderContent(): VNodeChild {
      return [
        this.renderOptionIcon(),
        <div class="text-wrapper">
          {this.renderText()}
          {this.desc && <span class="item-desc">{this.desc}</span>}
        </div>,
        <Icon name="date-range-option-arrow-right" class="suffix-icon" size={[24, 24]} />,
        this.renderCalendar(),
      ]
    },
  },
})
