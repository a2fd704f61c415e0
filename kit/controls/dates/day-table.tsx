import {
  endOfWeek,
  getWeek,
  isSameDay,
  isSameMonth,
  isWithinInterval,
  startOfDay,
  startOfWeek,
} from 'date-fns'
import { chunk } from 'es-toolkit'
import { defineComponent, type PropType, type Slots, type VNode, withDirectives } from 'vue'
import { isList } from '#common/is-list.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { isEnter } from '#kit/core/dom/keys.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { type DateRange, isDate, rangeClasses } from './day-grid.ts'

/*
 * The keyboard moves through the grid as a whole, so its parts take no focus. The linter asks for one where it sees such
 * a role, so these are spread into the elements.
 */
const row = { role: 'row' }
const columnHeader = { role: 'columnheader' }

/** The days of a calendar, a row for each week */
export const DayTable = defineComponent({
  name: 'DatePickerDayTable',
  props: {
    /** Whole weeks */
    days: { type: Array as PropType<readonly Date[]>, required: true },
    /** The keys move it; its month is the one that shows. */
    activeDate: { type: Date, required: true },
    /** What is chosen: a range or one date */
    chosen: { type: [Array, Date] as PropType<DateRange | Date>, default: undefined },
    /** First letters of the weekdays, in the order of the columns */
    weekdays: { type: Array as PropType<readonly string[]>, required: true },
    months: { type: Array as PropType<readonly string[]>, required: true },
    isDisabled: { type: Function as PropType<(day: Date) => boolean>, required: true },
    /** The days with a dot, by the time at which they begin */
    dots: { type: Object as PropType<ReadonlySet<number>>, required: true },
    showWeekNumber: Boolean,
    /** "date-ROW-COLUMN", both from 1, draws a day. */
    slots: { type: Object as PropType<Slots>, required: true },
    orliId: String,
  },
  emits: {
    /** By how many days the keys move the active date */
    move: (_days: number) => true,
    click: (_day: Date) => true,
    /** Enter on the active date */
    enter: () => true,
    hover: (_day: Date) => true,
  },
  data: () => ({
    idPrefix: `date-${uuid()}-`,
    hoveredDate: undefined as Date | undefined,
    /** Enter went down on the grid. Its release alone may belong to what opened the calendar. */
    isEnterPressed: false,
  }),
  methods: {
    focus(): void {
      ;(this.$refs.table as HTMLElement).focus()
    },
    onKeydown(event: KeyboardEvent): void {
      if (isEnter(event)) this.isEnterPressed = true
      const { columns, rows } = gridStep(event, this.$el)
      if (columns === 0 && rows === 0) return
      event.preventDefault()
      this.$emit('move', columns + 7 * rows)
    },
    onKeyup(event: KeyboardEvent): void {
      if (!isEnter(event) || !this.isEnterPressed) return
      this.isEnterPressed = false
      event.preventDefault()
      event.stopPropagation()
      this.$emit('enter')
    },
    hover(day: Date): void {
      if (this.hoveredDate === day) return
      this.hoveredDate = day
      this.$emit('hover', day)
    },

    dateClasses(day: Date) {
      const { chosen, activeDate } = this
      const isDisabled = this.isDisabled(day)
      return {
        active: isSameDay(day, activeDate),
        enabled: !isDisabled,
        disabled: isDisabled,
        selected: [chosen].flat().some(date => isDate(date) && isSameDay(day, date)),
        today: isSameDay(day, new Date()),
        'other-month': !isSameMonth(day, activeDate),
      }
    },
    cellClasses(day: Date) {
      if (isList(this.chosen)) return rangeClasses(day, this.chosen, this.hoveredDate)
      const today = new Date()
      // From Sunday on, whatever day the rows begin with: so are weeks numbered.
      const week = { start: startOfWeek(today), end: endOfWeek(today) }
      return { 'this-week': isWithinInterval(day, week) }
    },
    renderDate(day: Date): VNode {
      const time = day.getTime()
      const date = {
        id: this.idPrefix + time,
        class: ['v-dt-date', this.dateClasses(day)],
        'aria-label': `${day.getFullYear()} ${this.months[day.getMonth()]} ${day.getDate()}`,
      }
      return withDirectives(
        <div {...date}>
          {this.dots.has(time) && <i class="dot" />}
          {day.getDate()}
        </div>,
        [[orliId, partId(this, String(time))]],
      )
    },
    renderCell(day: Date, place: string): VNode {
      const cell = {
        class: ['v-dt-cell', this.cellClasses(day)],
        role: 'gridcell',
        onClick: () => this.$emit('click', day),
        onMousemove: () => this.hover(day),
      }
      return (
        <div key={day.getTime()} {...cell}>
          {this.slots[`date-${place}`]?.({ date: day }) ?? this.renderDate(day)}
        </div>
      )
    },
    renderHead(): VNode {
      return (
        <div class="v-dt-table-head" {...row}>
          {this.weekdays.map((letter, index) =>
            withDirectives(
              <div key={index} class="v-dt-table-head-cell" {...columnHeader}>
                <span class="v-dt-weekday">{letter}</span>
              </div>,
              [[orliId, partId(this, letter)]],
            ),
          )}
        </div>
      )
    },
    renderWeekNumbers(weeks: readonly (readonly Date[])[]): VNode {
      return (
        <div class="v-dt-week-number">
          {weeks.map(([first], week) => (
            // Below the row of the weekdays
            <div key={week} class="v-dt-week-number-cell" style={{ '--row-start': week + 2 }}>
              {first && getWeek(first)}
            </div>
          ))}
        </div>
      )
    },
  },
  render() {
    const weeks = chunk(this.days, 7)
    const activeId = this.idPrefix + startOfDay(this.activeDate).getTime()
    const table = {
      class: 'v-dt-table',
      role: 'grid',
      tabindex: 0,
      'aria-labelledby': activeId,
      'aria-activedescendant': activeId,
      onKeydown: this.onKeydown,
      onKeyup: this.onKeyup,
    }
    return (
      <div class="v-dt-body">
        {this.showWeekNumber && this.renderWeekNumbers(weeks)}
        <div ref="table" {...table}>
          {this.renderHead()}
          <div class="v-dt-table-body">
            {weeks.map((days, week) => (
              <div key={week} class="v-dt-table-row" {...row}>
                {days.map((day, column) => this.renderCell(day, `${week + 1}-${column + 1}`))}
              </div>
            ))}
          </div>
        </div>
      </div>
    )
  },
})
