/*
 * Shows a week as a table of slots and turns clicks and drags into a new value, a text with one
 * digit a slot, day after day. Pointer events are read into areas: slots give the corners of a
 * drag, header cells give a day, an hour or the whole week. Until the button is released a drag
 * only changes the marking; then paintArea emits the new text, which shows once the parent passes
 * it back. The option to paint with comes from the mixed-in buttons.
 */
import { defineComponent, h, nextTick, type Slots, withDirectives } from 'vue'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { on } from '#kit/core/dom/events.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { weekdayKeys } from '../weekday-keys.ts'
import { ScheduleDay } from './schedule-day.tsx'
import { scheduleOptions } from './schedule-options.tsx'
import {
  columnsOf,
  completeSchedule,
  paint,
  type SlotArea,
  type SlotPlace,
  splitsOf,
} from './schedule-text.ts'
import '#kit/core/theme.css'
import './schedule-table.css'

const hoursOfWeek = 7 * 24

const hours = Array.from({ length: 24 }, (_, hour) => hour)

/** A week in slots, which the person paints with one of several options. */
export const ScheduleTable = defineComponent({
  name: 'ScheduleTable',
  mixins: [scheduleOptions, stringKey, formComponentMixin],
  props: {
    modelValue: {
      type: String,
      required: true,
      // Whole multiples of the 168 hours pass, such as 168, 336 or 672 digits. The length isn't
      // compared with splitMinute here.
      validator: (text: unknown) =>
        typeof text === 'string' && text.length > 0 && text.length % hoursOfWeek === 0,
    },
    /** Minutes of a slot: 60, 30 or 15 */
    splitMinute: {
      type: Number,
      default: 60,
      validator: (minutes: unknown) => minutes === 60 || minutes === 30 || minutes === 15,
    },
  },
  emits: eventNames('update:model-value'),
  data: () => ({
    /** What a click on the header under the pointer would paint */
    hovered: undefined as SlotArea | undefined,
    dragRange: undefined as SlotArea | undefined,
    stops: [] as (() => void)[],
  }),
  computed: {
    columns(): number {
      return columnsOf(this.splitMinute)
    },
    /** Slots of an hour */
    splits(): number {
      return splitsOf(this.splitMinute)
    },
    // A drag under way hides the mark of a header that the pointer passes over.
    marked(): SlotArea | undefined {
      return this.dragRange ?? this.hovered
    },
    // Both ends of an area belong to it, hence the last column is one less than the count.
    everything(): SlotArea {
      return { from: { day: 0, column: 0 }, to: { day: 6, column: this.columns - 1 } }
    },
    /** For days to draw their cells by. Left out where no option needs them: with slots, a day is drawn at every change. */
    cellSlots(): Slots | undefined {
      return this.options.some(option => option.customCellSlot) ? this.$slots : undefined
    },
  },
  async mounted() {
    // On the document, as a drag may end outside of the table.
    this.stops = [on(document, 'mouseup', this.endDrag)]
    await nextTick()
    const table = this.$refs.table
    if (!(table instanceof HTMLElement)) return
    this.stops.push(
      addResizeListener(table, ({ contentRect: { width } }) => {
        // A table that isn't displayed measures 0; the buttons then keep their last width.
        if (width > 0) this.btnWrapperWidth = `${width}px`
      }),
    )
  },
  beforeUnmount() {
    // Takes the listener off the document, which outlives this component.
    for (const stop of this.stops) stop()
  },
  methods: {
    paintArea(area: SlotArea): void {
      // Works on the value as last passed in, and writes the index of the selected option as the
      // digit.
      const text = paint(this.modelValue, this.columns, area, this.selected)
      $emit(this, 'update:model-value', text)
    },
    dayArea(day: number): SlotArea {
      return { from: { day, column: 0 }, to: { day, column: this.columns - 1 } }
    },
    hourArea(hour: number): SlotArea {
      // With slots of 15 minutes, hour 3 starts at column 12 and ends at column 15.
      const first = hour * this.splits
      return { from: { day: 0, column: first }, to: { day: 6, column: first + this.splits - 1 } }
    },
    /** The slot under the pointer, told by the attributes that every slot carries */
    placeOf({ target }: Event): SlotPlace | undefined {
      // Only the target itself is looked at, not its ancestors, so a cell drawn by an option's own
      // slot has to carry these attributes on the element that gets the event.
      if (!(target instanceof Element) || !target.hasAttribute('hour-split-index')) return undefined
      const read = (name: string) => Number(target.getAttribute(name))
      // With two slots an hour, the second slot of hour 5 is column 5 * 2 + 1 = 11.
      return { day: read('day'), column: read('hour') * this.splits + read('hour-split-index') }
    },
    /** What a click on a header cell paints: a day, an hour of every day, or everything */
    headerArea({ target }: Event): SlotArea | undefined {
      const header = target instanceof Element && target.closest('th')
      if (!header) return undefined
      // Headers of days and hours each have one of the two attributes; the corner cell has neither
      // and falls through to everything.
      if (header.hasAttribute('day')) return this.dayArea(Number(header.getAttribute('day')))
      if (header.hasAttribute('hour')) return this.hourArea(Number(header.getAttribute('hour')))
      return this.everything
    },
    handleHover(event: PointerEvent): void {
      // Nothing tells that a finger has left the header: its mark would stay.
      if (event.pointerType !== 'touch') this.hovered = this.headerArea(event)
    },
    handleClick(event: MouseEvent): void {
      // Assistive technology clicks a slot without a press that would have painted it.
      const place = event.detail === 0 && this.placeOf(event)
      // After a real press, detail is at least 1 and the drag has painted the slot already. Place
      // is then false, and a slot isn't inside a header, so nothing is painted twice.
      const area = place ? { from: place, to: place } : this.headerArea(event)
      if (!area) return
      event.stopPropagation()
      this.paintArea(area)
    },
    startDrag(event: MouseEvent): void {
      // Only the main button starts a drag, and only on a slot; presses on headers are left to
      // handleClick.
      const place = event.button === 0 && this.placeOf(event)
      if (!place) return
      // Keeps the browser from selecting text while the pointer is dragged over the cells.
      event.preventDefault()
      this.dragRange = { from: place, to: place }
    },
    followDrag(event: MouseEvent): void {
      const to = this.dragRange && this.placeOf(event)
      if (!this.dragRange || !to) return
      const { from, to: last } = this.dragRange
      // The mouse moves many times within one slot. Replacing the range only for another slot
      // spares the marked days a redraw at each move.
      if (to.day !== last.day || to.column !== last.column) this.dragRange = { from, to }
    },
    endDrag(): void {
      // Every release in the document arrives here, including those that belong to no drag.
      if (!this.dragRange) return
      const area = this.dragRange
      // Cleared before painting, so the mark is gone and another release can't paint the same area
      // again.
      this.dragRange = undefined
      this.paintArea(area)
    },
    renderHour(hour: number) {
      const cell = {
        class: ['cell head-cell', `split-${this.splitMinute}`],
        colspan: this.splits,
        hour,
      }
      return withDirectives(
        <th key={hour} {...cell}>
          {hour}
        </th>,
        [[orliId, partId(this, `head-cell-${hour}`)]],
      )
    },
    renderHead() {
      return (
        <tr class="head-row">
          <th class="head-cell select-all-cell first-cell">
            <div class="select-all-triangle" />
          </th>
          {hours.map(this.renderHour)}
        </tr>
      )
    },
    renderDay(key: string, day: number) {
      const { columns, marked, options, splitMinute } = this
      const digits = completeSchedule(this.modelValue, columns)
      const isMarked =
        marked &&
        day >= Math.min(marked.from.day, marked.to.day) &&
        day <= Math.max(marked.from.day, marked.to.day)
      // Days outside the marked area get undefined and unchanged digits, so dragging doesn't draw
      // them again. The drag may run upwards, which is why the ends are ordered first: from day 4
      // to day 2 marks days 2, 3 and 4.
      const row = {
        key: day,
        day,
        label: this._i18n('uicommon', `schedule_abbre_${key}`),
        digits: digits.slice(day * columns, (day + 1) * columns),
        options,
        splitMinute,
        marked: isMarked ? marked : undefined,
        orliId: partId(this),
        // Comes from cells drawn by an option's own slot, when they call the click function they
        // are given.
        onPaint: (column: number) => this.paintArea({ from: { day, column }, to: { day, column } }),
      }
      return h(ScheduleDay, row, this.cellSlots)
    },
  },
  render() {
    // Content in the options slot takes the place of the built-in buttons, while the description
    // and detail slots add to them.
    const { $slots, prefix } = this
    const table = {
      class: prefix,
      onMousedown: this.startDrag,
      onMousemove: this.followDrag,
      onPointerover: this.handleHover,
      onPointerleave: () => {
        this.hovered = undefined
      },
      onClick: this.handleClick,
    }
    return withDirectives(
      <div class={`${prefix}-table`}>
        {$slots.description?.()}
        {$slots.options?.() ?? this.renderOptions()}
        {$slots.detail?.()}
        <table ref="table" {...table}>
          <thead>{this.renderHead()}</thead>
          <tbody>{weekdayKeys.map(this.renderDay)}</tbody>
        </table>
      </div>,
      [[orliId]],
    )
  },
})
