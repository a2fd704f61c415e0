import { noop } from 'es-toolkit'
import { defineComponent, nextTick, type VNode } from 'vue'
import {
  addIntersectionListener,
  addResizeListener,
  type VisibilityEntry,
} from '../dom/observers.ts'
import { $emit } from '../events/registry.ts'
import type { MixinWith } from '../mixin.ts'
import type { Axis } from './bar-measures.ts'
import { Scrollbar } from './scrollbar.tsx'
import {
  type ItemRange,
  isNearEnd,
  itemsInView,
  type PixelRange,
  withBuffer,
} from './window-range.ts'

/** Read and written at every scrolling, so they are kept out of the reactive state. */
interface PassState {
  /** the scroll position of the last pass */
  $_scrollTop: number | undefined
  /** the view's height, once it is known */
  $_scrollViewportHeight: number | undefined
}

const passState = defineComponent({
  beforeCreate() {
    Object.assign(this, { $_scrollTop: undefined, $_scrollViewportHeight: undefined })
  },
}) as unknown as MixinWith<PassState>

/**
 * A scrolling area for long lists of items of one height. Its slot draws the items from `start` to
 * `end`: those in view and some on either side. Unlike its base it shows its bars wherever it scrolls,
 * whatever the properties for that say, and hands on the presses that its rails get.
 */
export const VirtualScrollbar = defineComponent({
  name: 'VirtualScrollbar',
  extends: Scrollbar,
  mixins: [passState],
  props: {
    /** px */
    itemSize: Number,
    total: { type: Number, default: 0 },
    /** The drawn items change when the view comes this near to their end. */
    updateBufferItemsNum: { type: Number, default: 5 },
    /** How many are drawn beyond the view, on either side. */
    bufferItemsNum: { type: Number, default: 10 },
    /** Accepted from callers; nothing depends on it. */
    bufferSize: { type: Number, default: 200 },
  },
  emits: ['visible'],
  data: () => ({
    /** px in the content: the bare view, as it was when the drawn items were chosen */
    bufferStart: 0,
    bufferEnd: 0,
    /** The first and the last drawn item, so with the buffer on either side of the view */
    visibleStart: 0,
    visibleEnd: 0,
    /** px: the height of all items */
    virtualTotalSize: 0,
    stopWatchingView: noop,
  }),
  computed: {
    hasYRail(): boolean {
      return this.yRailExists
    },
    hasXRail(): boolean {
      return this.xRailExists
    },
    isBarHidden: () => false,
  },
  watch: {
    total: 'onItemsChange',
    bufferItemsNum: 'onItemsChange',
    itemSize: 'onItemsChange',
  },
  async mounted() {
    await nextTick()
    const view = this.getScrollEl()
    if (!view) return
    const stops = [
      addIntersectionListener(this.$el, this.onVisibleChanged, this),
      addResizeListener(view, this.onScrollViewportChanged, this),
    ]
    this.stopWatchingView = () => {
      for (const stop of stops) stop?.()
    }
  },
  beforeUnmount() {
    this.stopWatchingView()
  },
  methods: {
    scrollToIndex(index: number): void {
      this.setScroll(undefined, (this.itemSize ?? 0) * index)
      this.handleVirtualScroll()
    },
    updateVisible(): void {
      this.handleVirtualScroll({ checkScrollSticky: false })
    },
    /** Draws other items where the view has come near the end of those that are drawn. */
    handleVirtualScroll({ checkScrollSticky = true } = {}): void {
      const view = this.getScrollEl()
      if (!view) return
      const { scrollTop } = view
      const range = this.getBuffer(scrollTop)
      if (!checkScrollSticky || this.isScrollSticky(range, scrollTop)) {
        this.bufferStart = range.start
        this.bufferEnd = range.end
        this.renderVisibleItems(this.getVisibleItems(this.findAnchor(range)))
      }
      this.$_scrollTop = scrollTop
    },
    /** The part of the content that is in view, without the items around it */
    getBuffer(scrollTop: number): PixelRange {
      const start = Math.max(scrollTop, 0)
      return { start, end: start + (this.$_scrollViewportHeight ?? 0) }
    },
    /** Whether the view has come so near the end of the drawn items that others have to be drawn */
    isScrollSticky(view: PixelRange, scrollTop: number): boolean {
      const last = this.$_scrollTop
      const { itemSize = 0, updateBufferItemsNum: buffer } = this
      if (last === undefined) return false
      return isNearEnd(view, scrollTop - last, {
        start: (this.visibleStart + buffer) * itemSize,
        end: (this.visibleEnd - buffer) * itemSize,
      })
    },
    findAnchor(view: PixelRange): ItemRange {
      return itemsInView(view, this.itemSize, this.total)
    },
    getVisibleItems(inView: ItemRange): ItemRange {
      return withBuffer(inView, this.bufferItemsNum, this.total)
    },
    renderVisibleItems({ start, end }: ItemRange): void {
      this.visibleStart = start
      this.visibleEnd = end
      this.virtualTotalSize = this.total * (this.itemSize ?? 0)
    },
    async onItemsChange(): Promise<void> {
      await nextTick()
      this.updateVisible()
      this.updateScroll()
    },
    onScrollViewportChanged({ contentRect }: ResizeObserverEntry): void {
      this.$_scrollViewportHeight = contentRect.height
      // A taller view would show the end of the drawn items.
      this.updateVisible()
    },
    async onVisibleChanged({ isVisible, boundingClientRect }: VisibilityEntry): Promise<void> {
      // Not displayed at all: there is nothing to measure.
      if (!isVisible && !boundingClientRect.width && !boundingClientRect.height) return
      this.updateVisible()
      $emit(this, 'visible')
      await nextTick()
      this.updateScroll()
    },
    handleScroll(event: Event): void {
      if (event.type === 'scroll') this.handleVirtualScroll()
      this.reportScroll(event)
    },
    onRailMouseDown(press: MouseEvent, axis: Axis): void {
      this.onRailPointerDown(press, axis)
    },
    renderInner(): VNode {
      const { visibleStart: start, visibleEnd: end, itemSize = 0 } = this
      return (
        <div ref="inner" class="v-scrollbar-inner">
          <div
            class="v-scrollbar-virtual-wrapper"
            style={{ transform: `translateY(${start * itemSize}px)` }}
          >
            {this.total > 0 && this.$slots.default?.({ start, end })}
          </div>
          <div class="v-scrollbar-virtual-ghost" style={{ height: `${this.virtualTotalSize}px` }} />
        </div>
      )
    },
  },
})
