import {
  addDays,
  addMonths,
  addYears,
  endOfWeek,
  getWeek,
  isSameDay,
  isWithinInterval,
  set,
  setMonth,
  setYear,
  startOfDay,
  startOfWeek,
} from 'date-fns'
import { defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { isDownArrow, isEnter, isLeftArrow, isRightArrow, isUpArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { TrapFocus } from '#kit/core/focus/trap-focus.tsx'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconChevronLeft,
  vIconChevronRight,
  vIconTriangleDown,
} from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { calendarProps } from './date-picker-menu-props.ts'
import {
  type DateRange,
  daysAround,
  isDate,
  isInMonth,
  rangeClasses,
  sortRange,
} from './day-grid.ts'
import { PeriodList } from './period-list.tsx'
import { TimeSelects } from './time-selects.tsx'
import { weekdayKeys } from './weekday-keys.ts'
import './date-picker-menu.css'

registerIcon('date-picker-down', vIconTriangleDown)
registerIcon('date-picker-left', vIconChevronLeft)
registerIcon('date-picker-right', vIconChevronRight)

const monthKeys = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
/** How far the list of years reaches back and forth where its owner doesn't say */
const listedYears = 5

/** A list stands for a range, anything else for one date. */
export type CalendarValue = Date | DateRange | readonly unknown[] | null | undefined

/* The keyboard moves through the grid as a whole, so its parts take no focus. */
const row = { role: 'row' }
const columnHeader = { role: 'columnheader' }

function copyDate(value: unknown): Date | undefined {
  return value instanceof Date ? new Date(value) : undefined
}

/** A calendar for one date or a range. Its owner passes each new value back. */
export const DatePickerMenu = defineComponent({
  name: 'DatePickerMenu',
  mixins: [stringKey, iconify, hasPopupContainer, useConfigConsumer('datePickerMenu', 'Menu')],
  props: {
    ...calendarProps,
    modelValue: {
      type: [Date, Array] as unknown as PropType<CalendarValue>,
      default: undefined,
    },
    isOpen: Boolean,
    /** With `timeOptional`: whether the date has a time */
    timeChecked: Boolean,
  },
  emits: eventNames(
    'update:model-value',
    'change',
    'select-date',
    'update:is-open',
    'update:time-checked',
    'hover-date',
  ),
  data() {
    return {
      idPrefix: `date-${uuid()}-`,
      openList: undefined as 'year' | 'month' | undefined,
      /** The calendar shows its month, and the arrow keys move it. */
      activeDate: new Date(),
      hoveredDate: undefined as Date | undefined,
      /** Enter went down on the grid. Its release alone may belong to what opened the calendar. */
      isEnterPressed: false,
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
    years(): readonly number[] {
      const year = this.activeDate.getFullYear()
      const [first, last] = this.yearsRange ?? [year - listedYears, year + listedYears]
      return Array.from({ length: last - first + 1 }, (_, index) => first + index)
    },
    months(): readonly string[] {
      return monthKeys.map(key => this._i18n('extlang', key))
    },
    /** First letters of the weekdays */
    week(): readonly string[] {
      const { startWeekDay } = this
      const keys = [...weekdayKeys.slice(startWeekDay), ...weekdayKeys.slice(0, startWeekDay)]
      return keys.map(key => [...this._i18n('uicommon', `schedule_abbre_${key}`)][0] ?? '')
    },
    dates(): readonly Date[] {
      return daysAround(this.activeDate, this.startWeekDay)
    },
    dotsSet(): ReadonlySet<number> {
      return new Set(this.dateDots.map(date => startOfDay(date).getTime()))
    },
    isTodayDisabled(): boolean {
      return this.todayDisabled ?? this.isDisabled(this.withTime(startOfDay(new Date())))
    },
  },
  watch: {
    modelValue: {
      immediate: true,
      deep: true,
      handler() {
        const date = (this.isRangeMode ? this.range[0] : this.single) ?? new Date()
        this.activeDate = this.showTime ? date : startOfDay(date)
      },
    },
    isOpen(isOpen: boolean) {
      if (!isOpen) this.closeDropdowns()
    },
  },
  methods: {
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
    selectToday(): void {
      const today = new Date()
      this.activeDate = setYear(setMonth(this.activeDate, today.getMonth()), today.getFullYear())
      const date = this.withTime(startOfDay(today))
      if (!this.isDisabled(date)) this.emitValue(this.isRangeMode ? [date, undefined] : date)
    },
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
    closeDropdowns(): void {
      this.openList = undefined
    },

    changeDate(days: number): void {
      this.activeDate = addDays(this.activeDate, days)
    },
    changeMonth(months: number): void {
      this.activeDate = addMonths(this.activeDate, months)
    },
    changeYear(years: number): void {
      this.activeDate = addYears(this.activeDate, years)
    },
    focusDatePickerTable(): void {
      ;(this.$refs.table as HTMLElement | undefined)?.focus()
    },
    /** What may stand outside of the menu's own element */
    getExtraElements(): readonly unknown[] {
      const { time, year, month } = this.$refs
      const selects = (time as InstanceType<typeof TimeSelects> | undefined)?.getExtraElements()
      return [...(selects ?? []), year, month].filter(Boolean)
    },
    handleTableKeydown(event: KeyboardEvent): void {
      if (isEnter(event)) this.isEnterPressed = true
      const forward = getComputedStyle(this.$el).direction === 'rtl' ? -1 : 1
      if (isLeftArrow(event)) this.changeDate(-forward)
      else if (isRightArrow(event)) this.changeDate(forward)
      else if (isUpArrow(event)) this.changeDate(-7)
      else if (isDownArrow(event)) this.changeDate(7)
      else return
      event.preventDefault()
    },
    handleTableKeyup(event: KeyboardEvent): void {
      if (!isEnter(event) || !this.isEnterPressed) return
      this.isEnterPressed = false
      event.preventDefault()
      event.stopPropagation()
      this.selectDate(this.activeDate)
    },

    renderPeriodList(kind: 'year' | 'month') {
      const { activeDate, years } = this
      const isYear = kind === 'year'
      const current = isYear ? activeDate.getFullYear() : activeDate.getMonth()
      const entries = isYear
        ? years.map(year => ({ value: year, text: String(year), id: year }))
        : this.months.map((text, month) => ({ value: month, text, id: month + 1 }))
      return (
        <PeriodList
          ref={kind}
          kind={kind}
          entries={entries}
          current={current}
          isOpen={this.openList === kind}
          icon={this.getMenuConfigValue('dropdownIcon')}
          popupContainer={this.popupContainer}
          useAdaptiveContainer={this.useAdaptiveContainer}
          orliId={partId(this, `${kind}-menu`)}
          onToggle={(isOpen: boolean) => {
            this.openList = isOpen ? kind : undefined
          }}
          onChoose={(value: number) => {
            this.activeDate = (isYear ? setYear : setMonth)(activeDate, value)
          }}
        />
      )
    },
    renderMonthButton(step: -1 | 1) {
      const isBack = step === -1
      const month = addMonths(this.activeDate, step)
      const label = this._i18n('common', isBack ? 'last_month' : 'next_month')
      const move = async () => {
        this.changeMonth(step)
        await nextTick()
        ;(this.$refs[isBack ? 'back' : 'forward'] as InstanceType<typeof Icon>).focus()
      }
      const button = {
        name: isBack ? 'date-picker-left' : 'date-picker-right',
        class: isBack ? 'v-dt-prev-month-btn' : 'v-dt-next-month-btn',
        svgIconSet: 'set13',
        type: this.iconType,
        role: 'button',
        tabindex: 0,
        ariaLabel: `${label} ${month.getFullYear()} ${this.months[month.getMonth()]}`,
        onClick: move,
        onKeydown: (event: KeyboardEvent) => {
          if (!isEnter(event)) return
          event.preventDefault()
          void move()
        },
      }
      return <Icon ref={isBack ? 'back' : 'forward'} {...button} />
    },
    dateClasses(day: Date) {
      const { single, range, activeDate } = this
      const today = new Date()
      const isDisabled = this.isDisabled(day)
      const chosen = this.isRangeMode ? range : [single]
      return {
        active: isSameDay(day, activeDate),
        enabled: !isDisabled,
        disabled: isDisabled,
        selected: chosen.some(date => isDate(date) && isSameDay(day, date)),
        today: isSameDay(day, today),
        'other-month': !isInMonth(day, activeDate),
      }
    },
    cellClasses(day: Date) {
      if (this.isRangeMode) return rangeClasses(day, this.range, this.hoveredDate)
      const today = new Date()
      // As the numbers of weeks: those that begin on Sundays, whatever day the rows begin with.
      const week = { start: startOfWeek(today), end: endOfWeek(today) }
      return { 'this-week': isWithinInterval(day, week) }
    },
    renderDay(day: Date, index: number) {
      const time = day.getTime()
      const date = {
        id: this.idPrefix + time,
        class: ['v-dt-date', this.dateClasses(day)],
        'aria-label': `${day.getFullYear()} ${this.months[day.getMonth()]} ${day.getDate()}`,
      }
      const cell = {
        class: ['v-dt-cell', this.cellClasses(day)],
        role: 'gridcell',
        onClick: () => {
          this.closeDropdowns()
          this.selectDate(day)
        },
        onMousemove: () => {
          if (this.hoveredDate === day) return
          this.hoveredDate = day
          $emit(this, 'hover-date', day)
        },
      }
      const own = this.$slots[`date-${Math.floor(index / 7) + 1}-${(index % 7) + 1}`]
      const content = () =>
        withDirectives(
          <div {...date}>
            {this.dotsSet.has(time) && <i class="dot" />}
            {day.getDate()}
          </div>,
          [[orliId, partId(this, String(time))]],
        )
      return (
        <div key={time} {...cell}>
          {own?.({ date: day }) ?? content()}
        </div>
      )
    },
    renderTable() {
      const activeId = this.idPrefix + startOfDay(this.activeDate).getTime()
      const table = {
        class: 'v-dt-table',
        role: 'grid',
        tabindex: 0,
        'aria-labelledby': activeId,
        'aria-activedescendant': activeId,
        onKeydown: this.handleTableKeydown,
        onKeyup: this.handleTableKeyup,
      }
      const weeks = [0, 1, 2, 3, 4, 5].map(week => this.dates.slice(week * 7, week * 7 + 7))
      return (
        <div class="v-dt-body">
          {this.showWeekNumber && (
            <div class="v-dt-week-number">
              {weeks.map(([first], week) => (
                <div key={week} class="v-dt-week-number-cell" style={{ '--row-start': week + 2 }}>
                  {first && getWeek(first)}
                </div>
              ))}
            </div>
          )}
          <div ref="table" {...table}>
            <div class="v-dt-table-head" {...row}>
              {this.week.map((letter, index) =>
                withDirectives(
                  <div key={index} class="v-dt-table-head-cell" {...columnHeader}>
                    <span class="v-dt-weekday">{letter}</span>
                  </div>,
                  [[orliId, partId(this, letter)]],
                ),
              )}
            </div>
            <div class="v-dt-table-body">
              {weeks.map((days, week) => (
                <div key={week} class="v-dt-table-row" {...row}>
                  {days.map((day, column) => this.renderDay(day, week * 7 + column))}
                </div>
              ))}
            </div>
          </div>
        </div>
      )
    },
    renderButton(id: string, text: string, act: () => void, disabled = false) {
      return (
        <Button
          size="small"
          activeFormItem={false}
          disabled={disabled}
          orliId={partId(this, `${id}-btn`)}
          onClick={act}
        >
          {{ default: () => text }}
        </Button>
      )
    },
    renderFooter() {
      const { allowBlank } = this
      const { todayText, resetText, clearText } = this
      const today = todayText ?? this._i18n('extlang', 'todayText')
      const reset = resetText ?? this._i18n('common', 'reset')
      const clear = clearText ?? this._i18n('common', 'clean')
      return (
        <div class="v-dt-footer">
          <div class="button-wrapper">
            <div class="left">
              {this.showTodayButton
                ? this.renderButton('today', today, this.selectToday, this.isTodayDisabled)
                : undefined}
            </div>
            <div class="right">
              {!allowBlank &&
                this.showResetButton &&
                this.renderButton('reset', reset, this.resetValue)}
              {allowBlank &&
                this.showClearButton &&
                this.renderButton('clear', clear, this.clearValue)}
            </div>
          </div>
          {this.showTime && this.renderTime()}
        </div>
      )
    },
    renderTime() {
      const { single, activeDate, enableHour24, timeOptional, timeChecked, addTimeText } = this
      return (
        <TimeSelects
          ref="time"
          hours={single?.getHours() ?? 0}
          minutes={single?.getMinutes() ?? 0}
          {...{ enableHour24, timeOptional, timeChecked, addTimeText }}
          useAdaptiveContainer={this.useAdaptiveContainer}
          orliId={partId(this)}
          onCheck={(checked: boolean) => this.$.emit('update:time-checked', checked)}
          onChoose={(hours: number, minutes: number) =>
            this.emitValue(set(activeDate, { hours, minutes, seconds: 0, milliseconds: 0 }))
          }
        />
      )
    },
  },
  render() {
    const root = {
      class: ['v-dt-dropdown v-select2-dropdown', { 'with-week-number': this.showWeekNumber }],
      // The focus stays where it is, but for the fields that are typed into.
      onMousedown: (event: MouseEvent) => {
        if (!(event.target instanceof HTMLInputElement)) event.preventDefault()
      },
    }
    const content = () => [
      <div class="v-dt-date-panel">
        <div class="v-dt-header">
          {this.renderPeriodList('year')}
          {this.renderPeriodList('month')}
          {this.renderMonthButton(-1)}
          {this.renderMonthButton(1)}
        </div>
        {this.renderTable()}
      </div>,
      this.renderFooter(),
    ]
    return withDirectives(<TrapFocus {...root}>{{ default: content }}</TrapFocus>, [[orliId]])
  },
})
