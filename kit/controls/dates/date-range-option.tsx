/*
 * Draws a select's row that opens a calendar beside itself while it is active, and shows the
 * picked range under its text. The range is copied from the option into `datePickerValue`, which
 * the calendar then reads and updates. The owner is told through the option's callback only when
 * both dates are there. Pointer handlers hold back the first tap of a finger, so that it opens the
 * calendar without choosing the row.
 */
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
import { isDate, sortRange } from './day-grid.ts'
import './date-range-option.css'

registerIcon('date-range-option-arrow-right', vIconTreeArrowRight)

/** What a range option has besides the fields of every option. */
export interface DateRangeFields {
  /** Properties of the calendar; its `modelValue` is a list of two dates, each perhaps missing. */
  readonly datePicker?: { readonly modelValue?: unknown; readonly [name: string]: unknown }
  /** A pattern of the date library */
  readonly dateFormat?: string
  readonly placeholder?: string
  /**
   * Gets the option's own value and exactly two valid dates; a half-picked range isn't reported.
   */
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
    /** A finger doesn't hover: its first tap only brings the calendar. */
    isOpening: false,
    /** The calendar is placed by the row, which must be on the page first. */
    isMounted: false,
    /** Without it, the calendar stands under the row. */
    hasRoomBeside: true,
  }),
  computed: {
    fields(): DateRangeFields {
      return this.option as SelectOption & DateRangeFields
    },
    kindClass(): ClassValue {
      return ['date-option', { 'has-icon': Boolean(this.option.icon) }]
    },
    // While the second date is missing, the day under the pointer stands in for it. With 5 March
    // 2024 picked and 1 March hovered, sorting gives "2024-03-01 - 2024-03-05"; with nothing
    // hovered the text is "2024-03-05 - ".
    desc(): string {
      const { placeholder = '', dateFormat = 'yyyy-MM-dd' } = this.fields
      const [first, second] = this.datePickerValue
      if (!isDate(first)) return placeholder
      const last = second ?? this.datePickerHoverDate
      const [start, end] = sortRange([first, isDate(last) ? last : undefined])
      return [start, end].map(date => (date ? format(date, dateFormat) : '')).join(' - ')
    },
  },
  watch: {
    option: {
      immediate: true,
      // A new option object replaces the range here, so a half-picked one is lost. Anything but a
      // list counts as no range.
      handler() {
        const range = this.fields.datePicker?.modelValue
        this.datePickerValue = Array.isArray(range) ? range : noRange
      },
    },
  },
  mounted() {
    this.isMounted = true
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
    // Goes one way only: once the calendar has moved under the row, it stays there. Measured again
    // in the new place, it might fit, move back beside the row, overflow and so jump to and fro.
    checkRoom(): void {
      const calendar = this.$refs.calendar as InstanceType<typeof DatePickerMenu> | undefined
      if (!calendar || !this.hasRoomBeside) return
      const { left, right } = calendar.$el.getBoundingClientRect()
      this.hasRoomBeside = left >= 0 && right <= document.documentElement.clientWidth
    },
    // Must look at `activated` at the press, before the mouse events that follow a tap make the
    // row active. A mouse has already activated the row by hovering, so its first click isn't held
    // back.
    handlePointerdown(): void {
      this.isOpening = !this.activated && !this.disabled
    },
    // Runs in the capture phase, ahead of the row's ordinary click handlers, so stopping the event
    // here keeps the row from being chosen. The flag is cleared either way, and the next tap goes
    // through.
    holdFirstTap(event: MouseEvent): void {
      if (this.isOpening) event.stopPropagation()
      this.isOpening = false
    },
    renderCalendar(): VNodeChild {
      if (!this.isMounted || !this.activated || this.disabled) return undefined
      // The option's own properties come first, so they can't replace the range and the listeners
      // that this row depends on.
      const calendar = {
        ...this.fields.datePicker,
        modelValue: this.datePickerValue,
        'onUpdate:modelValue': this.onDatePickerValueChange,
        onHoverDate: this.onDatePickerHoverChange,
        // A click in the calendar would choose the row.
        onClick: (event: MouseEvent) => event.stopPropagation(),
      }
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.hasRoomBeside ? 'tl->tr' : 'tl->bl'}
          acquireZIndex
          onAligned={this.checkRoom}
        >
          {{ default: () => <DatePickerMenu ref="calendar" {...calendar} /> }}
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
  render() {
    return this.renderRow({
      onPointerdown: this.handlePointerdown,
      onClickCapture: this.holdFirstTap,
    })
  },
})
