import { noop } from 'es-toolkit'
import { defineComponent, nextTick } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { raf } from '../dom/frame.ts'
import { addResizeListener } from '../dom/observers.ts'
import { hiddenAtLeft } from '../dom/scrolling.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { type Axis, type AxisMeasures, type BarMeasures, measureBar } from './bar-measures.ts'
import { hiddenBars } from './hidden-bars.ts'
import { scrolledView, sizeOf } from './scrolled-view.ts'

/** The bars of a scrolling area: whether there are any, how long they are and where they stand. */
export const scrollArea = defineComponent({
  mixins: [scrolledView, hiddenBars],
  props: {
    /** px, as the next three */
    minYRailHeight: { type: Number, default: 0 },
    minYBarHeight: { type: Number, default: 12 },
    minXRailWidth: { type: Number, default: 0 },
    minXBarWidth: { type: Number, default: 12 },
    showXRail: { type: Boolean, default: true },
    showYRail: { type: Boolean, default: true },
    disabled: Boolean,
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
    isFramePending: false,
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
  },
  methods: {
    /** `updateScroll` by the name that other components call */
    update(): void {
      this.updateScroll()
    },
    /** Measures at the next frame, once for all that has asked until then. */
    updateScroll(): void {
      this.showBar()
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
      // By the rails that there were before: those of the new size are known at the next frame.
      $emit(this, 'is-active', this.hasXRail || this.hasYRail)
    },
  },
})

function marginsOf(
  rail: unknown,
  begin: 'marginTop' | 'marginLeft',
  end: 'marginBottom' | 'marginRight',
): number {
  if (!(rail instanceof HTMLElement)) return 0
  const style = getComputedStyle(rail)
  return Number.parseInt(style[begin], 10) + Number.parseInt(style[end], 10)
}
