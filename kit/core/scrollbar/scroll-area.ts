import { defineComponent, nextTick, type PropType } from 'vue'
import type { Size } from '#common/size.ts'
import { getAppProperties } from '../app-properties.ts'
import { raf } from '../dom/frame.ts'
import { addResizeListener } from '../dom/observers.ts'
import { hiddenAtLeft, scrollTo } from '../dom/scrolling.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { elementOf } from '../render/element-of.ts'
import { noop } from '../values.ts'
import { type Axis, type AxisMeasures, type BarMeasures, measureBar } from './bar-measures.ts'

/** ms after the last scrolling until bars vanish on narrow screens */
const hideDelay = 500

/** px of the view: a list that opens in its middle has room for some five rows above or below. */
const heightForPopups = 360

/**
 * What a scrolling area knows of its place in the content, and how long its bars are and where they
 * stand. The component made from it has the element that scrolls as `view`, and in it `inner`.
 */
export const scrollArea = defineComponent({
  props: {
    /** px, as the next three */
    minYRailHeight: { type: Number, default: 0 },
    minYBarHeight: { type: Number, default: 12 },
    minXRailWidth: { type: Number, default: 0 },
    minXBarWidth: { type: Number, default: 12 },
    showXRail: { type: Boolean, default: true },
    showYRail: { type: Boolean, default: true },
    /** Popups of what is inside are drawn inside as well, and scroll along. */
    activeAdaptiveScrollbar: { type: Boolean, default: true },
    disabled: Boolean,
    /** At this breakpoint and below, bars only show while the area scrolls. */
    barHiddenUnderBreakpoint: {
      type: [String, Boolean] as PropType<string | false>,
      default: 'xxs',
    },
  },
  emits: eventNames(
    'scroll',
    'reach-top',
    'not-reach-top',
    'reach-bottom',
    'not-reach-bottom',
    'reach-left',
    'not-reach-left',
    'reach-right',
    'not-reach-right',
    'is-active',
  ),
  data: () => ({
    yBarHeight: 0,
    yBarTop: 0,
    xBarWidth: 0,
    xBarLeft: 0,
    yRailHeight: undefined as number | undefined,
    xRailWidth: undefined as number | undefined,
    yRailExists: false,
    xRailExists: false,
    reachTop: true,
    reachLeft: true,
    reachBottom: false,
    reachRight: false,
    /** The scrolling element's size, so that scrolling doesn't have to ask for it. */
    viewCachedRect: undefined as Size | undefined,
    barHidden: false,
    isFramePending: false,
    hideTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    stopWatchingSizes: noop,
  }),
  computed: {
    hasYRail(): boolean {
      return this.yRailExists && this.showYRail
    },
    hasXRail(): boolean {
      return this.xRailExists && this.showXRail
    },
  },
  watch: {
    hasXRail: 'onRailChange',
    hasYRail: 'onRailChange',
  },
  mounted() {
    const view = this.getScrollEl()
    const inner = this.getInnerEl()
    const stops = [
      inner && addResizeListener(inner, this.updateScroll, this),
      view && addResizeListener(view, this.onViewResize, this),
    ]
    this.stopWatchingSizes = () => {
      for (const stop of stops) stop?.()
    }
    this.updateRail()
    this.hideBarWhenUnderBreakpoint()
  },
  beforeUnmount() {
    this.stopWatchingSizes()
    clearTimeout(this.hideTimer)
  },
  methods: {
    /** `updateScroll` by the name that other components call */
    update(): void {
      this.updateScroll()
    },
    /** Measures at the next frame, once for all that has asked until then. */
    updateScroll(): void {
      this.barHidden = false
      if (this.isFramePending) return
      this.isFramePending = true
      raf(() => {
        this.isFramePending = false
        this.showMeasures()
      })
    },
    axisMeasures(view: HTMLElement, axis: Axis): AxisMeasures {
      const { height, width } = this.viewCachedRect ?? sizeOf(view)
      return axis === 'y'
        ? {
            view: height,
            content: view.scrollHeight,
            scroll: view.scrollTop,
            rail: this.yRailHeight ?? height,
          }
        : {
            view: width,
            content: view.scrollWidth,
            scroll: view.scrollLeft + hiddenAtLeft(view, width),
            rail: this.xRailWidth ?? width,
          }
    },
    /** To a position as `axisMeasures` counts it */
    scrollAxisTo(view: HTMLElement, axis: Axis, position: number): void {
      if (axis === 'y') view.scrollTop = position
      else view.scrollLeft = position - hiddenAtLeft(view, sizeOf(view).width)
    },
    measure(): Record<Axis, BarMeasures> | undefined {
      const view = this.getScrollEl()
      if (!view) return undefined
      const { minLength } = getAppProperties(this).$scrollbar ?? {}
      return {
        x: measureBar(this.axisMeasures(view, 'x'), minLength || this.minXBarWidth),
        y: measureBar(this.axisMeasures(view, 'y'), minLength || this.minYBarHeight),
      }
    },
    /** Reads everything before it reports or writes anything. */
    showMeasures(): void {
      const measures = this.measure()
      if (!measures) return
      const { x, y } = measures
      // Sent each time, not only where something has changed
      $emit(this, x.atEnd ? 'reach-right' : 'not-reach-right')
      $emit(this, x.atBegin ? 'reach-left' : 'not-reach-left')
      $emit(this, y.atBegin ? 'reach-top' : 'not-reach-top')
      $emit(this, y.atEnd ? 'reach-bottom' : 'not-reach-bottom')
      this.yRailExists = y.overflows
      this.yBarHeight = y.length
      this.yBarTop = y.offset
      this.reachTop = y.atBegin
      this.reachBottom = y.atEnd
      this.xRailExists = x.overflows
      this.xBarWidth = x.length
      this.xBarLeft = x.offset
      this.reachLeft = x.atBegin
      this.reachRight = x.atEnd
      this.hideBarWhenUnderBreakpoint()
    },
    /** An embedding component may shorten the rails by margins. */
    updateRail(): void {
      const view = this.getScrollEl()
      if (!view) return
      const { height, width } = this.viewCachedRect ?? sizeOf(view)
      this.yRailHeight = height - marginsOf(this.$refs.yRail, 'marginTop', 'marginBottom')
      this.xRailWidth = width - marginsOf(this.$refs.xRail, 'marginLeft', 'marginRight')
    },
    async onRailChange(): Promise<void> {
      await nextTick()
      const { yRailHeight, xRailWidth } = this
      this.updateRail()
      if (yRailHeight !== this.yRailHeight || xRailWidth !== this.xRailWidth) this.updateScroll()
    },
    showBar(): void {
      this.barHidden = false
    },
    hideBarWhenUnderBreakpoint(): void {
      clearTimeout(this.hideTimer)
      this.hideTimer = setTimeout(() => {
        const breakpoint = this.barHiddenUnderBreakpoint
        const { $breakpointManager } = getAppProperties(this)
        if (breakpoint && $breakpointManager?.lessAndEqThan(breakpoint)) this.barHidden = true
      }, hideDelay)
    },
    getScrollEl(): HTMLElement | undefined {
      return elementOf(this.$refs.view)
    },
    getInnerEl(): HTMLElement | undefined {
      return elementOf(this.$refs.inner)
    },
    /** Asked by the popups of what is inside (`AdaptiveContainer`), as the next method */
    getAdaptiveContainer(): HTMLElement | undefined {
      return this.activeAdaptiveScrollbar ? this.getInnerEl() : undefined
    },
    hasRoomForPopups(): boolean {
      const height = this.getScrollEl()?.clientHeight ?? 0
      return !this.activeAdaptiveScrollbar || height >= heightForPopups
    },
    /** This and the next three measure anew; `reachTop` and its like are as of the last frame that did. */
    isReachTop(): boolean {
      return this.measure()?.y.atBegin ?? this.reachTop
    },
    isReachBottom(): boolean {
      return this.measure()?.y.atEnd ?? this.reachBottom
    },
    isReachLeft(): boolean {
      return this.measure()?.x.atBegin ?? this.reachLeft
    },
    isReachRight(): boolean {
      return this.measure()?.x.atEnd ?? this.reachRight
    },
    /** Never past the end, also while the view bounces there. */
    getScrollTop(): number {
      const view = this.getScrollEl()
      if (!view) return 0
      const { height } = this.viewCachedRect ?? sizeOf(view)
      return Math.min(view.scrollTop, Math.max(view.scrollHeight - height, 0))
    },
    getScrollLeft(): number {
      return this.getScrollEl()?.scrollLeft ?? 0
    },
    /** px as the browser counts them: from right to left, `left` is 0 or less, unlike in `scrollAxisTo`. */
    setScroll(left?: number | null, top?: number | null): void {
      const view = this.getScrollEl()
      if (view && typeof left === 'number') view.scrollLeft = left
      if (view && typeof top === 'number') view.scrollTop = top
    },
    resetScrollTop(): void {
      this.setScroll(undefined, 0)
    },
    resetScrollLeft(): void {
      this.setScroll(0)
    },
    /** Callers pass `smooth` third; what comes before it has no meaning. */
    ensureVisible(element: Element, _unused?: unknown, smooth = false): void {
      scrollTo(element, { scrollMode: 'if-needed', behavior: smooth ? 'smooth' : 'auto' })
    },
    /** The listener. A virtual scrollbar has one of its own, which also calls `reportScroll`. */
    handleScroll(event: Event): void {
      this.reportScroll(event)
    },
    reportScroll(event: Event): void {
      if (this.disabled) return
      this.updateScroll()
      $emit(this, 'scroll', event)
    },
    onViewResize(): void {
      const view = this.getScrollEl()
      if (!view) return
      this.viewCachedRect = sizeOf(view)
      this.updateRail()
      this.updateScroll()
      $emit(this, 'is-active', this.hasXRail || this.hasYRail)
    },
  },
})

function sizeOf(element: HTMLElement): Size {
  return { height: element.offsetHeight, width: element.offsetWidth }
}

function marginsOf(
  rail: unknown,
  begin: 'marginTop' | 'marginLeft',
  end: 'marginBottom' | 'marginRight',
): number {
  if (!(rail instanceof HTMLElement)) return 0
  const style = getComputedStyle(rail)
  return Number.parseInt(style[begin], 10) + Number.parseInt(style[end], 10)
}
