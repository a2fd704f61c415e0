/*
 * Lists points in time, those of the top group first and the others under headers that fold, and
 * lets one be chosen by click or arrow key. The points pass through the computed lists into
 * `renderPoint` and `renderGroup`, while two pieces of state decide what shows: `selected`, the
 * value of the chosen point, and `expanded`, the ids of the open groups. A new `modelValue` or an
 * arrow key also opens the group of its point, waits for the drawing and scrolls the point into
 * view. The wait matters, because the points of a folded group have no elements.
 */
import { format } from 'date-fns'
import { defineComponent, nextTick, type PropType, type VNode } from 'vue'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { isDownArrow, isUpArrow } from '#kit/core/dom/keys.ts'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronDown, vIconChevronUp } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { slugify } from '#kit/core/text/slugify.ts'
import { SlideUpDownTransition } from '../../expand/slide-up-down-transition.tsx'
import {
  groupIdOf,
  groupPoints,
  type PointValue,
  type TimeGroup,
  type TimePoint,
  topGroup,
} from './time-groups.ts'
import '#kit/core/theme.css'
import './timeline.css'

registerIcon('timeline-group-arrow-up', vIconChevronUp)
registerIcon('timeline-group-arrow-down', vIconChevronDown)

/**
 * Shared by the three formatter props, each of which gets ms since 1970.
 */
const formatter = { type: Function as PropType<(time: number) => string> }

/** Points in time to choose from, under headers that fold them away. */
export const Timeline = defineComponent({
  name: 'Timeline',
  mixins: [iconify],
  props: {
    modelValue: { type: [String, Number] as PropType<PointValue | null>, default: null },
    timePoints: { type: Array as PropType<readonly TimePoint[]>, default: () => [] },
    order: {
      type: String as PropType<'ASC' | 'DESC'>,
      default: 'ASC',
      validator: (order: unknown) => order === 'ASC' || order === 'DESC',
    },
    groupDateFormatter: formatter,
    pointDateFormatter: formatter,
    pointTimeFormatter: formatter,
    /** Which groups are open at first, by id */
    defaultGroupExpanded: {
      type: Object as PropType<Readonly<Record<string, boolean>>>,
      default: () => ({}),
    },
  },
  emits: eventNames('update:model-value'),
  // The choice is kept here and not only in `modelValue`, so a click shows at once, even if the
  // owner doesn't hand the value back.
  data: () => ({
    selected: undefined as PointValue | undefined,
    expanded: new Set<string>(),
  }),
  computed: {
    topTimePoints(): readonly TimePoint[] {
      // These keep the owner's order: neither their dates nor `order` sort them.
      return this.timePoints.filter(point => point.group === topGroup)
    },
    timePointGroup(): readonly TimeGroup[] {
      return groupPoints(this.timePoints, this.order)
    },
    timePointsMap(): ReadonlyMap<PointValue, TimePoint> {
      // If two points have the same value, the later one wins.
      return new Map(this.timePoints.map(point => [point.value, point]))
    },
    /** The Tab key leads to the selected point, if that shows. */
    isSelectedShown(): boolean {
      const point = this.getSelectedTimePoint()
      // A selected value that no point has counts as not shown, so Tab then leads to the headers
      // and first points instead.
      if (!point) return false
      return point.group === topGroup || this.expanded.has(this.getGroupId(point))
    },
  },
  watch: {
    defaultGroupExpanded: {
      immediate: true,
      handler(expanded: Readonly<Record<string, boolean>>) {
        // Replaces the whole set, including what the person has folded or opened since. At the
        // start this must run before the watcher of `modelValue`, which adds the group of the
        // selected point to the set; the other way round, that group would be lost.
        this.expanded = new Set(Object.keys(expanded).filter(id => expanded[id]))
      },
    },
    modelValue: {
      immediate: true,
      handler(value: PointValue | null) {
        // Without a value, also with 0, the choice stays as it is.
        if (!value) return
        this.selected = value
        // The first run comes before the timeline is drawn. The group is added at once, so the
        // first drawing has it open, and the scrolling waits for the next tick.
        void this.ensureSelectedItemVisible()
      },
    },
  },
  methods: {
    getSelectedTimePoint(): TimePoint | undefined {
      return this.selected === undefined ? undefined : this.timePointsMap.get(this.selected)
    },
    getGroupId(point: TimePoint): string {
      return groupIdOf(point)
    },
    getTimelinePointItemId(value: PointValue): string {
      return slugify(`v-timeline-point-item-${value}`)
    },
    getTimePointEl(point: TimePoint): HTMLElement | null {
      // Searches below the own root, not the document: another timeline on the page may have
      // points with the same ids.
      const root: HTMLElement = this.$el
      const id = CSS.escape(this.getTimelinePointItemId(point.value))
      // The points of a group that is just closing are still there.
      const items = [...root.querySelectorAll<HTMLElement>(`#${id}`)]
      return items.find(item => !item.closest('.slide-up-down-leave-active')) ?? null
    },
    async ensureSelectedItemVisible(): Promise<void> {
      const point = this.getSelectedTimePoint()
      if (point) await this.ensureTimepointVisible(point)
    },
    async ensureTimepointVisible(point: TimePoint): Promise<void> {
      // For a point at the top this adds an id that no drawn group has, which changes nothing on
      // screen.
      this.expanded.add(this.getGroupId(point))
      await nextTick()
      const element = this.getTimePointEl(point)
      // Gone, if the timeline was taken away meanwhile
      const scrollbar = this.$refs.scrollbar as InstanceType<typeof Scrollbar> | null | undefined
      const boundary = scrollbar?.getScrollEl()
      // Nobody has asked for the timeline itself: the page around it stays where it is.
      if (element && boundary) scrollTo(element, { scrollMode: 'if-needed', boundary })
    },
    getGroupDateString(id: string): string {
      // An id is the start of a month in ms or the owner's own group. A name such as "Archive"
      // becomes NaN and is shown as it is, but a formatter is asked first and gets that NaN.
      const time = Number(id)
      if (this.groupDateFormatter) return this.groupDateFormatter(time)
      return Number.isNaN(time) ? id : format(time, 'MMM yyyy')
    },
    getPointDateString({ date }: TimePoint): string {
      // A formatter that returns null or undefined leaves the text to the default format.
      return this.pointDateFormatter?.(Number(date)) ?? format(date, 'd MMM')
    },
    getPointTimeString({ date }: TimePoint): string {
      // Midnight ends a day: it is 24:00:00.
      return this.pointTimeFormatter?.(Number(date)) ?? format(date, 'kk:mm:ss')
    },
    onClickGroupHeader(id: string): void {
      // `delete` tells whether the id was there, so an open group closes and a closed one is
      // added.
      if (!this.expanded.delete(id)) this.expanded.add(id)
    },
    onSelectItem({ value }: TimePoint): void {
      this.selected = value
      $emit(this, 'update:model-value', value)
    },
    onArrowKeydown(event: KeyboardEvent): void {
      if (!isUpArrow(event) && !isDownArrow(event)) return
      // Keeps the arrow key from scrolling as well. It has to happen here, before anything
      // asynchronous starts.
      event.preventDefault()
      void this.selectTimePointByOffset(isUpArrow(event) ? -1 : 1)
    },
    /** Also into a group that is folded away, which opens */
    async selectTimePointByOffset(offset = 1): Promise<void> {
      const point = this.getSelectedTimePoint()
      if (!point || !this.isSelectedShown) return
      const grouped = this.timePointGroup.flatMap(({ points }) => points)
      // The same order as on screen, so an offset of 1 is the next point below, even across the
      // border of two groups.
      const points = [...this.topTimePoints, ...grouped]
      const target = points[points.indexOf(point) + offset]
      // Before the first point and after the last one there is no target: the choice stays and
      // doesn't wrap around.
      if (!target) return
      this.onSelectItem(target)
      await this.ensureTimepointVisible(target)
      // Only now is the target sure to be drawn, if its group was folded. The scrolling is already
      // done within the scrollbar, and a plain focus could move the page, too.
      this.getTimePointEl(target)?.focus({ preventScroll: true })
    },

    renderPoint(point: TimePoint, index: number): VNode {
      const { $slots } = this
      const isSelected = point.value === this.selected
      // While the selected point shows, it is the only tab stop, and the headers drop out.
      // Otherwise the first point of each list shown is one, together with all headers.
      const isTabStop = this.isSelectedShown ? isSelected : index === 0
      const item = {
        id: this.getTimelinePointItemId(point.value),
        class: ['point-item', { selected: isSelected }],
        tabindex: isTabStop ? 0 : -1,
        'aria-current': isSelected,
        onClick: () => this.onSelectItem(point),
        onKeydown: clickByKey,
      }
      // Only a point at the top can have its own text, and only if the owner fills that slot. Else
      // the date and time are shown.
      const own = point.group === topGroup && point.slot && $slots[`${point.slot}-text`]
      const action = $slots['time-point-item-action']
      return (
        <li key={point.value} {...item}>
          <div class="line" />
          {own ? (
            own({ timePoint: point })
          ) : (
            <div class="text">
              <div class="date">{this.getPointDateString(point)}</div>
              <div class="time">{this.getPointTimeString(point)}</div>
            </div>
          )}
          {$slots['time-point-item-desc']?.({ timePoint: point })}
          {action && <div class="action-wrapper">{action({ timePoint: point })}</div>}
        </li>
      )
    },
    groupHeaderCls(id: string): readonly unknown[] {
      return ['group-header', { collapsed: !this.expanded.has(id) }]
    },
    renderGroup({ id, points }: TimeGroup): VNode {
      const isOpen = this.expanded.has(id)
      const header = {
        class: this.groupHeaderCls(id),
        'group-id': id,
        role: 'button',
        tabindex: this.isSelectedShown ? -1 : 0,
        'aria-expanded': isOpen,
        onClick: () => this.onClickGroupHeader(id),
        onKeydown: clickByKey,
      }
      // Returns false for a closed group, so its points leave through the transition and stay in
      // the document until that ends.
      const list = () => isOpen && <ul class="group-points">{points.map(this.renderPoint)}</ul>
      return (
        <li key={`group-${id}`} class="group">
          <div {...header}>
            <div class="text">{`${this.getGroupDateString(id)} (${points.length})`}</div>
            <Icon
              name={isOpen ? 'timeline-group-arrow-up' : 'timeline-group-arrow-down'}
              class="arrow"
              type={this.iconType}
            />
          </div>
          <SlideUpDownTransition>{{ default: list }}</SlideUpDownTransition>
        </li>
      )
    },
  },
  render() {
    const content = () => (
      <ul class="v-timeline-list">
        {this.topTimePoints.map(this.renderPoint)}
        {this.timePointGroup.map(this.renderGroup)}
      </ul>
    )
    // One listener serves all points and headers, as their key events bubble up to here.
    const root = { class: 'v-timeline', role: 'list', onKeydown: this.onArrowKeydown }
    return (
      <div {...root}>
        <Scrollbar ref="scrollbar">{{ default: content }}</Scrollbar>
      </div>
    )
  },
})
