import type { Axis, Coord, Corners } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Bound, LayoutPx, ViewPx } from '../geometry.ts'
import type { ScrolledAxis, ScrollState } from './scroll-state.ts'
import {
  clipSpanToView,
  findScrollTarget,
  isInView,
  moveIntoView,
  moveSpanToView,
} from './scrolled-span.ts'
import { ViewCanvas } from './view-canvas.ts'
import { Viewport } from './viewport.ts'

/** The place of a mouse event or a touch in the window. */
interface PagePoint {
  readonly clientX: number
  readonly clientY: number
}

/** px of room after the last row and column */
const minPadding = 60

/** Where cells lie in the scrolled view and on the page, which of them show, and how others come into view. */
export class ViewPlaces {
  readonly rootElement: HTMLElement
  readonly viewport: Viewport
  protected readonly viewCanvas = new ViewCanvas()
  protected isMirrored = false

  constructor(rootElement: HTMLElement) {
    this.rootElement = rootElement
    this.viewport = new Viewport(rootElement, minPadding)
  }

  get scroller(): ScrollState {
    return this.viewport.scroller
  }

  isRtl(): boolean {
    return this.isMirrored
  }

  reverseIfRtl(distance: number): number {
    return this.isMirrored ? -distance : distance
  }

  /** From the side where the sheet's first column is. */
  setViewPosition(element: HTMLElement, top: number, left: number): void {
    element.style.top = `${top}px`
    element.style.left = this.isMirrored ? '' : `${left}px`
    element.style.right = this.isMirrored ? `${left}px` : ''
  }

  getCanvasBound(): Bound {
    return this.viewCanvas.bound
  }

  updateCanvasBound(): void {
    this.viewCanvas.measure()
  }

  /** Headers included; never larger than the view. */
  getFreezeSize(): { freezeWidth: LayoutPx; freezeHeight: LayoutPx } {
    const { scroller } = this
    return { freezeWidth: scroller.getFrozenWidth(), freezeHeight: scroller.getFrozenHeight() }
  }

  getFirstVisibleRow(): number {
    return this.viewport.getRowByOffset(
      this.scroller.getFrozenHeight() + this.scroller.getScrollTop(),
    )
  }

  getLastVisibleRow(): number {
    return this.viewport.getRowByOffset(
      this.scroller.getViewHeight() + this.scroller.getScrollTop(),
    )
  }

  getFirstVisibleCol(): number {
    return this.viewport.getColByOffset(
      this.scroller.getFrozenWidth() + this.scroller.getScrollLeft(),
    )
  }

  getLastVisibleCol(): number {
    return this.viewport.getColByOffset(
      this.scroller.getViewWidth() + this.scroller.getScrollLeft(),
    )
  }

  /** The cells' place in the unscrolled grid; whole lines reach over all of it. */
  getRangeViewOffset(
    { from, to }: Corners,
    { isWholeRows = false, isWholeCols = false } = {},
  ): Bound<LayoutPx> {
    const { viewport } = this
    const left = isWholeRows ? viewport.getLeftOffset() : viewport.getColOffset(from.col)!
    const right = isWholeRows ? viewport.getRightOffset() : viewport.getColOffset(to.col + 1)!
    const top = isWholeCols ? viewport.getTopOffset() : viewport.getRowOffset(from.row)!
    const bottom = isWholeCols ? viewport.getBottomOffset() : viewport.getRowOffset(to.row + 1)!
    return { x: left, y: top, width: right - left, height: bottom - top }
  }

  /** With `isClipped`, only the part that shows, which may have no size. */
  getRangeViewBound(range: Corners, isClipped = false): Bound<ViewPx> {
    const { x, y, width, height } = this.getRangeViewOffset(range)
    const place = isClipped ? clipSpanToView : moveSpanToView
    const across = place(x, width, this.scroller.x)
    const down = place(y, height, this.scroller.y)
    return { x: across.start, y: down.start, width: across.size, height: down.size }
  }

  /** On the page, as far as it shows. */
  getRangeBound(range: Corners): Bound {
    return this.toPageBound(this.getRangeViewBound(range, true))
  }

  toPageBound({ x, y, width, height }: Bound<ViewPx>): Bound {
    const { bound } = this.viewCanvas
    const left = this.isMirrored ? this.scroller.getViewWidth() - (x + width) : x
    return { x: bound.x + left, y: bound.y + y, width, height }
  }

  /** The part of a place in the unscrolled grid that shows. */
  getRectVisibleBound({ x, y, width, height }: Bound<LayoutPx>): Bound<ViewPx> {
    const { scroller } = this
    const [left, right] = [moveIntoView(x, scroller.x), moveIntoView(x + width, scroller.x)]
    const [top, bottom] = [moveIntoView(y, scroller.y), moveIntoView(y + height, scroller.y)]
    return { x: left, y: top, width: right - left, height: bottom - top }
  }

  isRangeVisible(range: Corners): boolean {
    const { x, y, width, height } = this.getRangeViewOffset(range)
    return isInView(x, x + width, this.scroller.x) && isInView(y, y + height, this.scroller.y)
  }

  scrollToRange(range: SheetRange, isCentred = false): void {
    const normal = range.clone().normalize()
    if (this.isRangeVisible(normal)) return
    this.scrollToRow(normal, isCentred)
    this.scrollToCol(normal, isCentred)
  }

  scrollToRow({ from, to }: Corners, isCentred = false): void {
    this.#scrollToLines('row', from.row, to.row, isCentred)
  }

  scrollToCol({ from, to }: Corners, isCentred = false): void {
    this.#scrollToLines('col', from.col, to.col, isCentred)
  }

  /** For a jump to the start: a frozen line is in view already, but not what follows it. */
  scrollBackToFrozen(axis: Axis, line: number): void {
    if (!this.#isFrozen(axis, line)) return
    if (axis === 'row') this.scroller.setScrollTop(0)
    else this.scroller.setScrollLeft(0)
  }

  /** A place in the unscrolled grid. */
  scrollToRect(
    { left, top, width, height }: { left: number; top: number; width: number; height: number },
    isCentred = false,
  ): void {
    this.scrollToOffset('col', left, left + width, isCentred)
    this.scrollToOffset('row', top, top + height, isCentred)
  }

  /** As little as brings the span into view, or its middle to the middle. */
  scrollToOffset(axis: Axis, start: LayoutPx, end: LayoutPx, isCentred = false): void {
    const offset = findScrollTarget(start, end, this.#getScrolledAxis(axis), isCentred)
    if (axis === 'row') this.scroller.setScrollTop(offset)
    else this.scroller.setScrollLeft(offset)
  }

  scrollOffset(dx: number, dy: number): void {
    const { scroller } = this
    if (dy !== 0) scroller.setScrollTop(scroller.getScrollTop() + dy)
    if (dx !== 0) scroller.setScrollLeft(scroller.getScrollLeft() + dx)
  }

  getViewPoint({ clientX, clientY }: PagePoint): { x: ViewPx; y: ViewPx } {
    const { x, y, width } = this.viewCanvas.bound
    const across = clientX - x
    return { x: this.isMirrored ? width - across : across, y: clientY - y }
  }

  /** The place in the unscrolled grid. With `respectFreeze` frozen cells lie where they are seen. */
  pageToOffset(point: PagePoint, respectFreeze = true): { x: LayoutPx; y: LayoutPx } {
    const { x, y } = this.getViewPoint(point)
    const isFrozenX = respectFreeze && x < this.scroller.getFrozenWidth()
    const isFrozenY = respectFreeze && y < this.scroller.getFrozenHeight()
    return {
      x: isFrozenX ? x : x + this.scroller.getScrollLeft(),
      y: isFrozenY ? y : y + this.scroller.getScrollTop(),
    }
  }

  /** Beyond the last cell it is the last; -1 is a header, -2 the band of the groups. */
  getCoordFromEvent(point: PagePoint, respectFreeze = true): Coord {
    const { x, y } = this.pageToOffset(point, respectFreeze)
    const { viewport } = this
    return {
      row: viewport.getRowByOffset(Math.min(y, viewport.getBottomOffset() - 1)),
      col: viewport.getColByOffset(Math.min(x, viewport.getRightOffset() - 1)),
    }
  }

  #scrollToLines(axis: Axis, first: number, last: number, isCentred: boolean): void {
    const start = this.viewport.getLineOffset(axis, first)
    // Frozen lines always show: a step to the right in a frozen row doesn't scroll to the top.
    if (start === undefined || this.#isFrozen(axis, last)) return
    this.scrollToOffset(axis, start, this.#getLineEnd(axis, last), isCentred)
  }

  #isFrozen(axis: Axis, line: number): boolean {
    return this.#getLineEnd(axis, line) <= this.#getScrolledAxis(axis).frozen
  }

  #getLineEnd(axis: Axis, line: number): LayoutPx {
    const { viewport } = this
    const sheetEnd = axis === 'row' ? viewport.getBottomOffset() : viewport.getRightOffset()
    return viewport.getLineOffset(axis, line + 1) ?? sheetEnd
  }

  #getScrolledAxis(axis: Axis): ScrolledAxis {
    return axis === 'row' ? this.scroller.y : this.scroller.x
  }
}
