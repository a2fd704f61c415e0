import { type CSSProperties, markRaw, nextTick, type Raw } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { remind } from '#kit/core/console.ts'
import { raf } from '#kit/core/dom/frame.ts'
import {
  addIntersectionListener,
  addResizeListener,
  type VisibilityEntry,
} from '#kit/core/dom/observers.ts'
import {
  type ItemRange,
  isNearEnd,
  itemsInView,
  type PixelRange,
  withBuffer,
} from '#kit/core/scrollbar/window-range.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import { memberOf } from '../table-types.ts'
import { RowHeights } from './row-heights.ts'
import { RowOffsets } from './row-offsets.ts'

interface RenderOptions {
  /** Only draws other rows where the view comes near the end of those that are drawn. */
  readonly checkScrollSticky?: boolean
  /** Gives the active cell the focus back that it lost by being drawn anew. */
  readonly autoFocus?: boolean
}

/** Read and written at every scrolling, so it is no reactive state. */
interface ScrollState {
  lastTop: number | undefined
  /** px */
  viewportHeight: number
  stopWatchingTable: (() => void) | undefined
  stopWatchingView: (() => void) | undefined
}

export interface VirtualScrollMembers {
  /** Where rows of measured heights begin, by their place among the displayed ones */
  sizes: Raw<RowOffsets>
  /** px in the content: the view for which the drawn rows were chosen */
  bufferStart: number
  bufferEnd: number
  /** px */
  virtualTotalSize: number
  /** px: where the first drawn row begins */
  virtualTop: number
  /** The drawn rows, both included, by their place among the displayed ones */
  visibleStart: number
  visibleEnd: number
  scrollState: Raw<ScrollState>
  rowHeights: Raw<RowHeights>
  /** px: of every row, or of a card on small screens; where rows are measured, a first guess */
  readonly innerRowHeight: number
  /** Whether rows may be of different heights */
  readonly hasMeasuredRows: boolean
  /** How many places there are; titles of categories take one, too. */
  readonly size: number
  readonly tableOffsetStyle: CSSProperties
  readonly virtualBodyStyle: CSSProperties
  followViewport(): void
  stopFollowingViewport(): void
  watchView(): void
  onScrollViewportChanged(entry?: ResizeObserverEntry): void
  onVisibleChanged(entry: VisibilityEntry): void
  /** Lists anew where rows begin, from the heights that were measured so far. */
  updateSizes(): void
  /** The rows to draw for a view in px, and the height of all rows */
  findAnchor(start: number, end: number): ItemRange & { readonly total: number }
  /** As `findAnchor`; the view, in px, becomes the one for which rows are drawn. */
  getVisibleItems(start: number, end: number): ItemRange & { readonly total: number }
  /** The view at this scroll position, in px */
  getBuffer(scrollTop: number): { readonly bufferStart: number; readonly bufferEnd: number }
  /** Whether the view comes near the end of the drawn rows */
  isScrollSticky(scrollTop: number, bufferStart: number, bufferEnd: number): boolean
  renderVisibleItems(options?: RenderOptions): void
  renderRange(start: number, end: number, total: number, options?: RenderOptions): void
  /** Once they are drawn; what is in view stays in its place, and a view that isn't full gets more rows. */
  measureNewRows(): Promise<void>
  /** Takes over the heights of the rows that are drawn now. */
  measureRows(): void
  /** px */
  topOfRow(position: number): number
}

/** Draws a long table by the rows in view, whether all are of one height or each is measured. */
export const TableVirtualScroll = tableBehaviour<VirtualScrollMembers>({
  data: () => ({
    sizes: markRaw(new RowOffsets(0, () => 0)),
    bufferStart: 0,
    bufferEnd: 0,
    virtualTotalSize: 0,
    virtualTop: 0,
    visibleStart: 0,
    visibleEnd: 0,
    scrollState: markRaw({
      lastTop: undefined,
      viewportHeight: 0,
      stopWatchingTable: undefined,
      stopWatchingView: undefined,
    }),
    rowHeights: markRaw(new RowHeights()),
  }),
  computed: {
    innerRowHeight() {
      const isCard = this.isMobile && !this.groupTable
      return Number(isCard ? this.virtualMobileCardRowHeight : this.virtualRowHeight)
    },
    hasMeasuredRows() {
      if (this.groupTable) return false
      return this.autoRowHeight || this.isMobile || this.expandType !== undefined
    },
    size() {
      if (!this.groupTable) return this.currentPagingData.length
      let places = 0
      for (const rows of this.shownCategoryRows.values()) places += rows.length + 1
      return places
    },
    tableOffsetStyle() {
      return this.virtualScroll ? { transform: `translateY(${this.virtualTop}px)` } : {}
    },
    virtualBodyStyle() {
      return {
        position: 'absolute',
        top: 0,
        left: 0,
        width: '1px',
        height: `${this.virtualTotalSize}px`,
      }
    },
  },
  watch: {
    virtualScroll(isOn: boolean): void {
      if (isOn) void nextTick().then(this.followViewport)
      else this.stopFollowingViewport()
    },
    isEmpty(): void {
      void nextTick().then(this.watchView)
    },
    /** Whatever changes the rows that are displayed */
    currentPagingData: {
      flush: 'post',
      handler(): void {
        this.updateSizes()
        this.renderVisibleItems({ checkScrollSticky: false })
      },
    },
    innerRowHeight: {
      flush: 'post',
      handler(): void {
        this.rowHeights.forget()
        this.updateSizes()
        this.renderVisibleItems({ checkScrollSticky: false })
      },
    },
  },
  mounted() {
    if (!this.virtualScroll) return
    if (this.groupTable && this.autoRowHeight) {
      remind('group table only support virtual scroll with fixed size currently', this)
    }
    void nextTick().then(this.followViewport)
  },
  beforeUnmount() {
    this.stopFollowingViewport()
  },
  methods: {
    followViewport() {
      if (!this.virtualScroll || this.$.isUnmounted) return
      this.scrollState.stopWatchingTable = addIntersectionListener(
        this.$el,
        this.onVisibleChanged,
        this,
      )
      this.updateSizes()
      this.watchView()
    },
    stopFollowingViewport() {
      this.scrollState.stopWatchingTable?.()
      this.scrollState.stopWatchingView?.()
    },
    /** An empty table has no scroll area, so each one that comes is watched anew. */
    watchView() {
      this.scrollState.stopWatchingView?.()
      const view = this.scrollbar()?.getScrollEl()
      if (!view || !this.virtualScroll) return
      this.scrollState.stopWatchingView = addResizeListener(
        view,
        this.onScrollViewportChanged,
        this,
      )
      this.onScrollViewportChanged()
    },
    onScrollViewportChanged(entry) {
      const viewHeight =
        entry?.contentRect.height ?? this.scrollbar()?.getScrollEl()?.clientHeight ?? 0
      // An owner that gives the table no height would let it grow with every row that it draws.
      this.scrollState.viewportHeight = Math.min(viewHeight, window.innerHeight)
      const render = () => this.renderVisibleItems({ checkScrollSticky: false, autoFocus: false })
      // In the next frame: drawing rows may resize the area, which its observer must not cause itself.
      if (entry) raf(render)
      else render()
    },
    onVisibleChanged({ isVisible }) {
      if (isVisible) this.renderVisibleItems({ checkScrollSticky: false })
    },
    updateSizes() {
      if (!this.virtualScroll || !this.hasMeasuredRows) return
      const { currentPagingData: entries } = this
      const { rowKey } = this.fieldInfo
      const keyAt = (position: number) => memberOf(entries[position]!.item, rowKey)
      this.sizes = markRaw(this.rowHeights.offsetsOf(entries.length, keyAt, this.innerRowHeight))
    },
    findAnchor(start, end) {
      const { sizes, size, innerRowHeight } = this
      if (!this.hasMeasuredRows) {
        const inView = itemsInView({ start, end }, innerRowHeight, size)
        const total = size * innerRowHeight
        return { ...withBuffer(inView, this.bufferItemsNum, size), total }
      }
      const inView = { start: sizes.firstFrom(start), end: sizes.firstFrom(end) }
      return { ...withBuffer(inView, this.bufferItemsNum, sizes.count), total: sizes.total }
    },
    getVisibleItems(start, end) {
      this.bufferStart = start
      this.bufferEnd = end
      return this.findAnchor(start, end)
    },
    getBuffer(scrollTop) {
      const bufferStart = Math.max(scrollTop, 0)
      return { bufferStart, bufferEnd: bufferStart + this.scrollState.viewportHeight }
    },
    isScrollSticky(scrollTop, start, end) {
      const { lastTop = 0 } = this.scrollState
      const view: PixelRange = { start, end }
      return isNearEnd(view, scrollTop - lastTop, {
        start: this.topOfRow(this.visibleStart + this.updateBufferItemsNum),
        end: this.topOfRow(this.visibleEnd - this.updateBufferItemsNum),
      })
    },
    topOfRow(position) {
      if (!this.hasMeasuredRows) return position * this.innerRowHeight
      return this.sizes.topOf(clampValue(position, 0, this.sizes.count - 1))
    },
    renderVisibleItems({ checkScrollSticky = true, autoFocus = true } = {}) {
      const scrollbar = this.scrollbar()
      if (!this.virtualScroll || !scrollbar) return
      const scrollTop = scrollbar.getScrollTop()
      const { bufferStart, bufferEnd } = this.getBuffer(scrollTop)
      if (!checkScrollSticky || this.isScrollSticky(scrollTop, bufferStart, bufferEnd)) {
        // A row may have unfolded since it was drawn.
        if (this.hasMeasuredRows) this.measureRows()
        const { start, end, total } = this.getVisibleItems(bufferStart, bufferEnd)
        this.renderRange(start, end, total, { autoFocus })
      }
      this.scrollState.lastTop = scrollTop
    },
    renderRange(start, end, total, { autoFocus = true } = {}) {
      this.visibleStart = start
      this.visibleEnd = end
      this.virtualTotalSize = total
      this.virtualTop = this.topOfRow(start)
      if (this.hasMeasuredRows) void this.measureNewRows()
      if (autoFocus) this.refocusActiveCell()
    },
    async measureNewRows() {
      await new Promise<void>(resolve => raf(resolve))
      await nextTick()
      const scrollbar = this.scrollbar()
      if (!scrollbar) return
      const scrollTop = scrollbar.getScrollTop()
      const first = this.sizes.firstFrom(scrollTop)
      const before = this.topOfRow(first)
      this.measureRows()
      this.virtualTotalSize = this.sizes.total
      this.virtualTop = this.topOfRow(this.visibleStart)
      // What is in view stays there, whatever the rows above it turn out to need.
      const shift = this.topOfRow(first) - before
      if (shift !== 0 && first > this.visibleStart) {
        await nextTick()
        scrollbar.setScroll(undefined, scrollTop + shift)
      }
      const isViewFull =
        this.visibleEnd >= this.sizes.count - 1 ||
        this.topOfRow(this.visibleEnd + 1) >= scrollTop + this.scrollState.viewportHeight
      if (!isViewFull) this.renderVisibleItems({ checkScrollSticky: false })
    },
    measureRows() {
      const { rowKey } = this.fieldInfo
      const drawn = this.currentVisible.map(({ index, item }) => ({
        key: memberOf(item, rowKey),
        height: this.heightOfRow(index) || undefined,
      }))
      if (this.rowHeights.take(drawn)) this.updateSizes()
      this.sizes.measure(
        this.visibleStart,
        drawn.map(({ height }) => height),
      )
    },
  },
})
