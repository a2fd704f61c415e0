import {
  type Component,
  defineComponent,
  h,
  nextTick,
  type PropType,
  resolveDynamicComponent,
  type StyleValue,
  type VNode,
} from 'vue'
import type { Size } from '#common/size.ts'
import { getEventPageXY, on } from '../dom/events.ts'
import { raf } from '../dom/frame.ts'
import { addResizeListener } from '../dom/observers.ts'
import { scrollTo } from '../dom/scrolling.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { getAppProperties } from '../plugin.ts'
import type { AdaptiveContainer } from '../popup/popup-container.ts'
import type { ClassValue } from '../popup/target-content.tsx'
import { inject, type Provided, provide } from '../provide.ts'
import { noop } from '../values.ts'
import { type BarMeasures, measureBar } from './bar-measures.ts'
import { followDrag } from './pointer-drag.ts'
import './scrollbar.css'

type Axis = 'x' | 'y'
type Pointer = MouseEvent | TouchEvent

/** ms after the last scrolling until bars vanish on narrow screens */
const hideDelay = 500

/** px: above or below whatever opens it, a list shows at least some five rows. */
const heightForPopups = 360

const classProp = { type: [String, Array, Object] as PropType<ClassValue>, default: '' }
const styleProp = { type: [String, Array, Object] as PropType<StyleValue>, default: '' }

/** A scrolling area with the kit's own bars. */
export const Scrollbar = defineComponent({
  name: 'Scrollbar',
  mixins: [
    provide('adaptive-container'),
    inject<'adaptive-container', Provided<AdaptiveContainer>>('adaptive-container'),
  ],
  props: {
    /** The scrolling element's tag, or a component. */
    viewTag: { type: [String, Object] as PropType<string | Component>, default: 'div' },
    /** Keeps the content clear of the vertical rail. */
    hasPadding: Boolean,
    viewStyle: styleProp,
    viewClass: classProp,
    innerStyle: styleProp,
    innerClass: classProp,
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
    overscroll: { type: [String, Boolean] as PropType<string | false>, default: false },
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
    'bar-pointer-down',
    'rail-pointer-down',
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
    keepBarShowing: false,
    disposedSwallowClick: undefined as (() => void) | undefined,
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
    isBarHidden(): boolean {
      return this.barHidden && !this.keepBarShowing
    },
    rootClass(): ClassValue {
      return [
        'v-scrollbar',
        {
          disabled: this.disabled,
          'with-padding': this.hasPadding,
          'is-active': this.yRailExists || this.xRailExists,
          'x-active': this.xRailExists,
          'y-active': this.yRailExists,
          'reach-top': this.reachTop,
          'reach-bottom': this.reachBottom,
          'reach-left': this.reachLeft,
          'reach-right': this.reachRight,
          [`overscroll-${this.overscroll}`]: Boolean(this.overscroll),
        },
      ]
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
    measure(): Record<Axis, BarMeasures> | undefined {
      const view = this.getScrollEl()
      if (!view) return undefined
      const { height, width } = this.viewCachedRect ?? sizeOf(view)
      const { minLength } = getAppProperties(this).$scrollbar ?? {}
      const y = measureBar(
        {
          view: height,
          content: view.scrollHeight,
          scroll: view.scrollTop,
          rail: this.yRailHeight ?? height,
        },
        minLength || this.minYBarHeight,
      )
      const x = measureBar(
        {
          view: width,
          content: view.scrollWidth,
          scroll: view.scrollLeft + hiddenAtLeft(view, width),
          rail: this.xRailWidth ?? width,
        },
        minLength || this.minXBarWidth,
      )
      return { x, y }
    },
    /** Everything has been read before anything is reported or written. */
    showMeasures(): void {
      const measures = this.measure()
      if (!measures) return
      const { x, y } = measures
      $emit(this, x.atEnd ? 'reach-right' : 'not-reach-right')
      $emit(this, x.atBegin ? 'reach-left' : 'not-reach-left')
      $emit(this, y.atBegin ? 'reach-top' : 'not-reach-top')
      $emit(this, y.atEnd ? 'reach-bottom' : 'not-reach-bottom')
      Object.assign(this, {
        yRailExists: y.overflows,
        yBarHeight: y.length,
        yBarTop: y.offset,
        reachTop: y.atBegin,
        reachBottom: y.atEnd,
        xRailExists: x.overflows,
        xBarWidth: x.length,
        xBarLeft: x.offset,
        reachLeft: x.atBegin,
        reachRight: x.atEnd,
      })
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
    getAdaptiveContainer(): HTMLElement | undefined {
      return this.activeAdaptiveScrollbar ? this.getInnerEl() : undefined
    },
    hasRoomForPopups(): boolean {
      const height = this.getScrollEl()?.clientHeight ?? 0
      return !this.activeAdaptiveScrollbar || height >= heightForPopups
    },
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
    ensureVisible(element: Element, _unused?: unknown, smooth = false): void {
      scrollTo(element, { scrollMode: 'if-needed', behavior: smooth ? 'smooth' : 'auto' })
    },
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
    onBarPointerDown(press: Pointer, axis: Axis): void {
      const view = this.getScrollEl()
      if (this.disabled || !view) return
      const { scrollTop, scrollLeft, scrollHeight, scrollWidth } = view
      const { height, width } = sizeOf(view)
      this.swallowClick()
      this.keepBarShowing = true
      followDrag(press, {
        onMove: (dx, dy) => {
          if (!this.getScrollEl()) return
          if (axis === 'y') {
            const speed = (scrollHeight - height) / (height - this.yBarHeight)
            view.scrollTop = scrollTop + dy * speed
          } else {
            const speed = (scrollWidth - width) / (width - this.xBarWidth)
            view.scrollLeft = scrollLeft + dx * speed
          }
        },
        onEnd: () => {
          // The click that the release brings comes first.
          setTimeout(() => {
            this.disposedSwallowClick?.()
            this.disposedSwallowClick = undefined
          }, 0)
          this.keepBarShowing = false
          this.hideBarWhenUnderBreakpoint()
        },
      })
      $emit(this, 'bar-pointer-down', press, axis)
    },
    /** Brings the middle of the bar under the pointer. */
    onRailPointerDown(press: Pointer, axis: Axis): void {
      const view = this.getScrollEl()
      const rail = press.currentTarget
      if (this.disabled || !view || !(rail instanceof Element)) return
      const [pageX, pageY] = getEventPageXY(press)
      const { top, left } = rail.getBoundingClientRect()
      const { height, width } = sizeOf(view)
      this.showBar()
      this.hideBarWhenUnderBreakpoint()
      if (axis === 'y') {
        view.scrollTop = ((pageY - top - this.yBarHeight / 2) * view.scrollHeight) / height
      } else {
        const fromLeft = ((pageX - left - this.xBarWidth / 2) * view.scrollWidth) / width
        view.scrollLeft = fromLeft - hiddenAtLeft(view, width)
      }
      $emit(this, 'rail-pointer-down', press, axis)
    },
    onRailMouseDown(press: MouseEvent, axis: Axis): void {
      press.stopPropagation()
      this.onRailPointerDown(press, axis)
    },
    /** No click reaches anything until the drag is over. */
    swallowClick(): void {
      this.disposedSwallowClick ??= on(
        document.documentElement,
        'click',
        event => event.stopPropagation(),
        { capture: true },
      )
    },
    renderInner(): VNode {
      return (
        <div ref="inner" class={['v-scrollbar-inner', this.innerClass]} style={this.innerStyle}>
          {this.$slots.default?.()}
        </div>
      )
    },
    renderRail(axis: Axis, railStyle: StyleValue, barStyle: StyleValue): VNode {
      const onBar = (press: Pointer) => {
        press.stopPropagation()
        this.onBarPointerDown(press, axis)
      }
      return (
        // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard scrolls the area itself
        <div
          ref={`${axis}Rail`}
          class={[`${axis}-rail`, 'rail']}
          style={railStyle}
          onTouchstart={press => this.onRailPointerDown(press, axis)}
          onMousedown={press => this.onRailMouseDown(press, axis)}
        >
          {/* biome-ignore lint/a11y/noStaticElementInteractions: as above */}
          <div
            class={[`${axis}-bar`, 'bar', { hidden: this.isBarHidden }]}
            style={barStyle}
            onTouchstart={onBar}
            onMousedown={onBar}
          />
        </div>
      )
    },
  },
  render() {
    const view = resolveDynamicComponent(this.viewTag) as string
    return (
      <div class={this.rootClass}>
        {h(
          view,
          {
            ref: 'view',
            class: ['v-scrollbar-view', this.viewClass],
            style: this.viewStyle,
            onScrollPassive: this.handleScroll,
          },
          typeof view === 'string' ? [this.renderInner()] : { default: () => this.renderInner() },
        )}
        {this.hasYRail &&
          this.renderRail(
            'y',
            { height: `${this.yRailHeight}px`, minHeight: `${this.minYRailHeight}px` },
            {
              height: `${this.yBarHeight}px`,
              transform: `translate3d(0, ${this.yBarTop}px, 0)`,
            },
          )}
        {this.hasXRail &&
          this.renderRail(
            'x',
            { width: `${this.xRailWidth}px`, minWidth: `${this.minXRailWidth}px` },
            {
              width: `${this.xBarWidth}px`,
              transform: `translate3d(${this.xBarLeft}px, 0, 0)`,
            },
          )}
      </div>
    )
  },
})

function sizeOf(element: HTMLElement): Size {
  return { height: element.offsetHeight, width: element.offsetWidth }
}

/** On a right-to-left page, scroll positions count from the right end and are negative. */
function hiddenAtLeft(view: HTMLElement, width: number): number {
  const hidden = view.scrollWidth - width
  return hidden > 0 && getComputedStyle(view).direction === 'rtl' ? hidden : 0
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

/** Of a template reference to an element or to a component. */
function elementOf(reference: unknown): HTMLElement | undefined {
  if (reference instanceof HTMLElement) return reference
  const root = typeof reference === 'object' && reference && Reflect.get(reference, '$el')
  return root instanceof HTMLElement ? root : undefined
}
