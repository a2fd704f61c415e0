import {
  type Component,
  defineComponent,
  h,
  type PropType,
  resolveDynamicComponent,
  type StyleValue,
  type VNode,
} from 'vue'
import { getEventPageXY, on } from '../dom/events.ts'
import { canDrag, followDrag, type Pointer } from '../dom/pointer-drag.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import type { AdaptiveContainer } from '../popup/popup-container.ts'
import type { ClassValue } from '../popup/target-content.tsx'
import { inject, type Provided, provide } from '../provide.ts'
import { type Axis, scrollPerPixel } from './bar-measures.ts'
import { scrollArea } from './scroll-area.ts'
import './scrollbar.css'

/** As CSS has it: whether scrolling goes on in the area around, once an end is reached */
type Overscroll = 'auto' | 'contain' | 'none'

/** px of the view: a list that opens in its middle has room for some five rows above or below. */
const heightForPopups = 360

const classProp = { type: [String, Array, Object] as PropType<ClassValue>, default: '' }
const styleProp = { type: [String, Array, Object] as PropType<StyleValue>, default: '' }

/** A scrolling area with the kit's own bars. */
export const Scrollbar = defineComponent({
  name: 'Scrollbar',
  mixins: [
    scrollArea,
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
    /** Popups of what is inside are drawn inside as well, and scroll along. */
    activeAdaptiveScrollbar: { type: Boolean, default: true },
    overscroll: { type: [String, Boolean] as PropType<Overscroll | false>, default: false },
  },
  emits: eventNames('bar-pointer-down', 'rail-pointer-down'),
  data: () => ({
    /** While a bar is dragged */
    keepBarShowing: false,
    /** Ends what `swallowClick` began. */
    disposedSwallowClick: undefined as (() => void) | undefined,
  }),
  computed: {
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
  methods: {
    /** Asked by the popups of what is inside (`AdaptiveContainer`), as the next method */
    getAdaptiveContainer(): HTMLElement | undefined {
      return this.activeAdaptiveScrollbar ? this.getInnerEl() : undefined
    },
    hasRoomForPopups(): boolean {
      const height = this.getScrollEl()?.clientHeight ?? 0
      return !this.activeAdaptiveScrollbar || height >= heightForPopups
    },
    barLength(axis: Axis): number {
      return axis === 'y' ? this.yBarHeight : this.xBarWidth
    },
    onBarPointerDown(press: Pointer, axis: Axis): void {
      const view = this.getScrollEl()
      if (this.disabled || !view || !canDrag(press)) return
      const start = this.axisMeasures(view, axis)
      const speed = scrollPerPixel(start, this.barLength(axis))
      this.swallowClick()
      this.keepBarShowing = true
      followDrag(press, {
        onMove: (dx, dy) => {
          const distance = axis === 'y' ? dy : dx
          this.scrollAxisTo(view, axis, start.scroll + distance * speed)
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
      if (this.disabled || !view || !canDrag(press) || !(rail instanceof Element)) return
      const [pageX, pageY] = getEventPageXY(press)
      const { top, left } = rail.getBoundingClientRect()
      const distance = axis === 'y' ? pageY - window.scrollY - top : pageX - window.scrollX - left
      const length = this.barLength(axis)
      const speed = scrollPerPixel(this.axisMeasures(view, axis), length)
      this.showBar()
      this.hideBarWhenUnderBreakpoint()
      this.scrollAxisTo(view, axis, (distance - length / 2) * speed)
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
    // May also be a component, but `h` has no signature that takes either.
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
