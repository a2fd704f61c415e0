/*
 * Renders a calendar: lists and arrow buttons for year and month, the table of days, and a footer
 * with buttons and the time. Two things are kept apart. The value belongs to the owner and changes
 * only by the events that the methods of `chosenDates` emit; `activeDate` is local, decides which
 * month is shown, and is moved by keys, arrows and lists without touching the value. When a new
 * value comes back from the owner, the watcher sets `activeDate` from it, so both meet again.
 */
import { addDays, addMonths, addYears, set, setMonth, setYear, startOfDay } from 'date-fns'
import { defineComponent, nextTick, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { TrapFocus } from '#kit/core/focus/trap-focus.tsx'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronLeft, vIconChevronRight } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { chosenDates } from './chosen-dates.ts'
import { daysAround } from './day-grid.ts'
import { DayTable } from './day-table.tsx'
import { PeriodList } from './period-list.tsx'
import { TimeSelects } from './time-selects.tsx'
import { weekdayKeys } from './weekday-keys.ts'
import './date-picker-menu.css'

// Both names are used again in `renderMonthButton` and have to stay the same there.
registerIcon('date-picker-left', vIconChevronLeft)
registerIcon('date-picker-right', vIconChevronRight)

/**
 * The order matters: the index is the month as `getMonth` and `setMonth` count it, from 0 for
 * January.
 */
const monthKeys = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
/** How far the list of years reaches back and forth where its owner doesn't say */
const listedYears = 5

/** A calendar for one date or a range. Its owner passes each new value back. */
export const DatePickerMenu = defineComponent({
  name: 'DatePickerMenu',
  mixins: [
    chosenDates,
    stringKey,
    iconify,
    hasPopupContainer,
    useConfigConsumer('datePickerMenu', 'Menu'),
  ],
  props: {
    isOpen: Boolean,
    /** With `timeOptional`: whether the date has a time */
    timeChecked: Boolean,
  },
  emits: eventNames('update:time-checked', 'hover-date'),
  // One field serves both lists, so at most one of them can be open.
  data() {
    return {
      openList: undefined as 'year' | 'month' | undefined,
      /** The calendar shows its month, and the arrow keys move it. */
      activeDate: new Date(),
    }
  },
  computed: {
    // Without `yearsRange` the list moves along with the active year: 2024 gives 2019 to 2029,
    // eleven entries. A given range is fixed, both ends included, and need not contain the active
    // year.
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
      // Moves the days before the first one to the end: with 1, the first key becomes the last.
      // `daysAround` gets the same number, which keeps the headings above their days. Spreading
      // the text takes a whole character even where it consists of two UTF-16 units; an empty text
      // gives an empty heading.
      const { startWeekDay } = this
      const keys = [...weekdayKeys.slice(startWeekDay), ...weekdayKeys.slice(0, startWeekDay)]
      return keys.map(key => [...this._i18n('uicommon', `schedule_abbre_${key}`)][0] ?? '')
    },
    dates(): readonly Date[] {
      return daysAround(this.activeDate, this.startWeekDay)
    },
    // Numbers, because a Set compares Date objects by identity. Cutting each to midnight lets a
    // dot given with any time of day count for its day.
    dotsSet(): ReadonlySet<number> {
      return new Set(this.dateDots.map(date => startOfDay(date).getTime()))
    },
  },
  watch: {
    modelValue: {
      immediate: true,
      deep: true,
      // Runs at creation too, so the first render already shows the month of the value. A range
      // shows its first date, and without a date it is the current month. The time of day is kept
      // only with `showTime`, since the time selects and the Enter key build on the active date.
      // Watching deeply also notices a range whose list is changed in place.
      handler() {
        const date = (this.isRangeMode ? this.range[0] : this.single) ?? new Date()
        this.activeDate = this.showTime ? date : startOfDay(date)
      },
    },
    // Otherwise a list left open would still be open when the menu is shown again.
    isOpen(isOpen: boolean) {
      if (!isOpen) this.closeDropdowns()
    },
  },
  methods: {
    selectToday(): void {
      const today = new Date()
      // Shows the month, also where today can't be picked. Today itself becomes active with the new value.
      this.activeDate = setYear(setMonth(this.activeDate, today.getMonth()), today.getFullYear())
      // With `showTime`, today takes over the time of the chosen date: after 14:30 on another day
      // it is today at 14:30. A range has no single date, so there it is 0:00.
      const date = this.withTime(startOfDay(today))
      // In a range, today always starts a new one with an open end, whatever was chosen before. As
      // this doesn't go through `selectDate`, no `select-date` is emitted and `closeOnSelect` has
      // no effect.
      if (!this.isDisabled(date)) this.emitValue(this.isRangeMode ? [date, undefined] : date)
    },
    closeDropdowns(): void {
      this.openList = undefined
    },

    /** This and the next two move the active date. The value stays. */
    changeDate(days: number): void {
      // Leaving the month turns the page by itself, as `dates` is computed from the active date:
      // one day after January 31 the table shows February.
      this.activeDate = addDays(this.activeDate, days)
    },
    changeMonth(months: number): void {
      // Where the target month is shorter, the day is cut to its last one: January 31 leads to
      // February 28 or 29, and a step back from there doesn't return to the 31st.
      this.activeDate = addMonths(this.activeDate, months)
    },
    changeYear(years: number): void {
      // A leap day becomes February 28 in a year that has none.
      this.activeDate = addYears(this.activeDate, years)
    },
    focusDatePickerTable(): void {
      ;(this.$refs.table as InstanceType<typeof DayTable> | undefined)?.focus()
    },
    /** What belongs to the menu, but may stand elsewhere on the page */
    getExtraElements(): readonly unknown[] {
      // A ref is empty while its part isn't rendered, as the time is without `showTime`; the
      // filter drops those. `year` and `month` are component instances, not DOM elements.
      const { time, year, month } = this.$refs
      const selects = (time as InstanceType<typeof TimeSelects> | undefined)?.getExtraElements()
      return [...(selects ?? []), year, month].filter(Boolean)
    },
    renderPeriodList(kind: 'year' | 'month') {
      const { activeDate, years } = this
      const isYear = kind === 'year'
      const current = isYear ? activeDate.getFullYear() : activeDate.getMonth()
      // The value of a month counts from 0, as `setMonth` needs it, but its id counts from 1:
      // January has value 0 and id 1.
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
            // Only turns the page; nothing is emitted. The day is kept where the month has it:
            // from March 31, choosing February gives its last day.
            this.activeDate = (isYear ? setYear : setMonth)(activeDate, value)
          }}
        />
      )
    },
    renderMonthButton(step: -1 | 1) {
      const isBack = step === -1
      // The label names the month that the button leads to, with that month's own year: in
      // December 2024 the forward button says January 2025.
      const month = addMonths(this.activeDate, step)
      const label = this._i18n('common', isBack ? 'last_month' : 'next_month')
      const move = async () => {
        this.changeMonth(step)
        // A click alone doesn't focus the button, because the root cancels mousedown. Once the new
        // month is rendered the button gets the focus, so that the next step can be made by key.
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
        onKeydown: clickByKey,
      }
      return <Icon ref={isBack ? 'back' : 'forward'} {...button} />
    },
    renderTable() {
      return (
        <DayTable
          ref="table"
          days={this.dates}
          activeDate={this.activeDate}
          chosen={this.isRangeMode ? this.range : this.single}
          weekdays={this.week}
          months={this.months}
          isDisabled={this.isDisabled}
          dots={this.dotsSet}
          showWeekNumber={this.showWeekNumber}
          slots={{ ...this.$slots }}
          orliId={partId(this)}
          onMove={this.changeDate}
          onClick={(day: Date) => {
            // Done apart from `selectDate`, which returns early for a disabled day or the one
            // already chosen: a click on those closes the lists too.
            this.closeDropdowns()
            this.selectDate(day)
          }}
          onEnter={() => this.selectDate(this.activeDate)}
          onHover={(day: Date) => $emit(this, 'hover-date', day)}
        />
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
      // Only a text that isn't given falls back to the translation; an empty one from the owner is
      // kept.
      const { allowBlank, todayText, resetText, clearText } = this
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
      // Without a single date the selects start from 0:00. A chosen time goes through `emitValue`
      // and so is held within the limits: if `maxTime` is 18:00 on the active day, choosing 20:00
      // emits 18:00.
      const { single, activeDate, enableHour24, timeOptional, timeChecked, addTimeText } = this
      return (
        <TimeSelects
          ref="time"
          hours={single?.getHours() ?? 0}
          minutes={single?.getMinutes() ?? 0}
          {...{ enableHour24, timeOptional, timeChecked, addTimeText }}
          useAdaptiveContainer={this.useAdaptiveContainer}
          orliId={partId(this)}
          // For the template's listeners alone, unlike the other events: handlers subscribed by `$on` don't get it.
          onCheck={(checked: boolean) => this.$.emit('update:time-checked', checked)}
          // On the active day, not that of the value: with the time, the person also chooses the day at hand.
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
    // A function, because TrapFocus takes its content as a slot and calls it when it renders. Keep
    // the reading of changing state such as `activeDate` inside it, not in variables outside.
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
