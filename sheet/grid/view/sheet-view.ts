import type { Sheet } from '../../model/cells/sheet.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import type { SelectedArea } from '../../paint/render-types.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { Bound, LayoutPx, ViewPx } from '../geometry.ts'
import type { HookRunner } from '../hooks/grid-hooks.ts'
import { PaneBlocks } from './pane-blocks.ts'
import type { ScrollState } from './scroll-state.ts'
import { ScrollbarView } from './scrollbar-view.ts'
import { ViewCanvas } from './view-canvas.ts'
import { Viewport } from './viewport.ts'
import {
  getFrozenCount,
  listPaneRanges,
  listVisibleLines,
  type VisibleLines,
} from './visible-lines.ts'

/** Where the view gets its cells. */
export interface ViewSource {
  getWorkbook(): Workbook
  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): void
  setRenderHeights(
    sheetId: string,
    heights: readonly { row: number; col: number; height: number }[],
  ): void
}

/** All that a render draws. */
export interface RenderRanges {
  readonly ranges: readonly SheetRange[]
  readonly rows: VisibleLines
  readonly cols: VisibleLines
}

/** The start of a drag, a click or a touch. */
export interface PagePoint {
  readonly clientX: number
  readonly clientY: number
}

/** px of room after the last row and column */
const minPadding = 60
/** px between the last row and the footer */
const footerGap = 8

/** The visible part of the grid: its canvas, its panes, and where everything lies in them. */
export class SheetView {
  readonly rootElement: HTMLElement
  readonly panes: PaneBlocks
  readonly footer: HTMLElement
  readonly viewport: Viewport
  readonly scrollerView: ScrollbarView

  readonly #owner: HookRunner
  readonly #canvas = new ViewCanvas()
  #renderer: SheetRenderer | undefined
  /** Headers included; never larger than the view. */
  #frozen = { width: 0, height: 0 }
  #isRtl = false
  /** Where the sheet was scrolled to when it was drawn last. */
  #drawnPlace = { top: 0, left: 0 }

  constructor(rootElement: HTMLElement, owner: HookRunner) {
    this.rootElement = rootElement
    this.#owner = owner
    rootElement.append(this.canvas)
    this.panes = new PaneBlocks(rootElement)
    this.footer = document.createElement('div')
    this.footer.className = 'orli-o-sh-view-footer'
    rootElement.append(this.footer)
    this.viewport = new Viewport(rootElement, minPadding)
    this.scrollerView = new ScrollbarView(rootElement, this)
    this.adjustCanvasSize()
  }

  get canvas(): HTMLCanvasElement {
    return this.#canvas.canvas
  }

  get scroller(): ScrollState {
    return this.viewport.scroller
  }

  /** Draws the current sheet. */
  fullRender(source: ViewSource, selections: readonly SelectedArea[], uiBridge: UIBridge): void {
    const workbook = source.getWorkbook()
    const sheet = workbook.getCurrentSheet()
    if (!sheet) return
    const { ranges, rows, cols } = this.prepareRenderRanges(source)!
    this.#drawnPlace = { top: this.scroller.getScrollTop(), left: this.scroller.getScrollLeft() }
    this.updateRtl(sheet.isRtl())
    source.calcRenderRanges(sheet.sheetId, ranges)
    this.#canvas.resetTransform()
    const zoom = this.viewport.getZoomLevel()
    const scaleRatio = this.#canvas.scaleRatio * zoom
    const renderer = new SheetRenderer(
      new CanvasDrawer(this.canvas, { scale: scaleRatio, rtl: this.#isRtl }),
      sheet,
      rows.indices,
      cols.indices,
      {
        scaleRatio,
        includeHeader: true,
        mode: workbook.isHistoryMode() ? 'history' : 'normal',
        fixedRowIndex: rows.fixedIndex,
        fixedColIndex: cols.fixedIndex,
        isFilterView: sheet.getFilterPlugin()?.isInViewState() ?? false,
        bandWidth: this.viewport.getBandSize('col'),
        bandHeight: this.viewport.getBandSize('row'),
        bottomRightOffsetX: cols.firstOffset,
        bottomRightOffsetY: rows.firstOffset,
        measureLines: (axis, first, last) => this.viewport.measureLines(axis, first, last),
        ...(sheet.getDataModel().getGlobalInfo().hidesGrid && { gridColor: null }),
      },
      uiBridge,
    )
    this.#renderer = renderer
    this.#takeHeights(source, sheet, rows.indices, renderer)
    renderer.generateRenderInfo()
    renderer.drawAll(selections)
    this.adjustCornerContainerSize(sheet)
    this.#placeFooter(workbook.isReadonly())
    this.#owner.runHooks('afterRender')
    // The last rows may have grown with their texts. Whoever went to the end sees it in the next frame.
    this.scroller.resume()
  }

  /** Whether the last render shows the place that the sheet is scrolled to. */
  isPlaceDrawn(): boolean {
    const { top, left } = this.#drawnPlace
    return top === this.scroller.getScrollTop() && left === this.scroller.getScrollLeft()
  }

  /** Undefined without a sheet. */
  prepareRenderRanges(source: ViewSource): RenderRanges | undefined {
    const sheet = source.getWorkbook().getCurrentSheet()
    if (!sheet) return undefined
    this.viewport.updateSheet(sheet)
    const { scroller } = this
    const rows = listVisibleLines(this.viewport, sheet, 'row', {
      size: scroller.getViewHeight(),
      scroll: scroller.getScrollTop(),
    })
    const cols = listVisibleLines(this.viewport, sheet, 'col', {
      size: scroller.getViewWidth(),
      scroll: scroller.getScrollLeft(),
    })
    return { ranges: listPaneRanges(rows, cols), rows, cols }
  }

  /** Rows grow with their texts, and push those below them out of the view. */
  #takeHeights(source: ViewSource, sheet: Sheet, rows: number[], renderer: SheetRenderer): void {
    // The first row may have been scrolled out but for its last lines.
    const enough = this.scroller.getViewHeight() + SheetConstants.MAX_ROW_HEIGHT
    const heights = renderer.measureGrid(enough)
    this.viewport.changeHeights(sheet, rows, () => source.setRenderHeights(sheet.sheetId, heights))
    const last = this.viewport.getRowByOffset(
      this.scroller.getScrollTop() + this.scroller.getViewHeight(),
    )
    while (rows.length > 0 && rows.at(-1)! > last) rows.pop()
    renderer.trimRow(rows.length)
  }

  adjustCanvasSize(): void {
    this.viewport.updateViewSize(this.rootElement)
    this.#canvas.resize(this.scroller.getViewWidth(), this.scroller.getViewHeight())
    this.#freeze(this.#frozen)
  }

  /**
   * Where a turned phone has no room for the frozen lines, or has it again, those that scroll go on beginning with
   * the same one. Whoever is at the start of the sheet stays there.
   */
  followSize(sheet: Sheet): void {
    const { scroller, viewport } = this
    const frozenEdge = (axis: Axis) =>
      viewport.getLineOffset(axis, getFrozenCount(viewport, sheet, axis)) ?? 0
    const former = { row: frozenEdge('row'), col: frozenEdge('col') }
    const isScrolled = { row: scroller.getScrollTop() > 0, col: scroller.getScrollLeft() > 0 }
    this.adjustCanvasSize()
    scroller.shift(
      isScrolled.col ? former.col - frozenEdge('col') : 0,
      isScrolled.row ? former.row - frozenEdge('row') : 0,
    )
  }

  /** As much of it as fits into the view. */
  #freeze(size: { readonly width: LayoutPx; readonly height: LayoutPx }): void {
    const { scroller } = this
    const view = { width: scroller.getViewWidth(), height: scroller.getViewHeight() }
    this.#frozen = {
      width: Math.min(size.width, view.width),
      height: Math.min(size.height, view.height),
    }
    this.panes.resize(view, this.#frozen)
    scroller.setFrozenWidth(this.#frozen.width)
    scroller.setFrozenHeight(this.#frozen.height)
  }

  adjustCornerContainerSize(sheet: Sheet): void {
    const { viewport, scroller } = this
    const edgeOf = (axis: Axis) => {
      const count = getFrozenCount(viewport, sheet, axis)
      return {
        edge: viewport.getLineOffset(axis, count)!,
        isAll: count >= sheet.countLines(axis),
      }
    }
    const [rows, cols] = [edgeOf('row'), edgeOf('col')]
    const isFrozen =
      this.#frozen.width === Math.min(cols.edge, scroller.getViewWidth()) &&
      this.#frozen.height === Math.min(rows.edge, scroller.getViewHeight())
    if (!isFrozen) this.#freeze({ width: cols.edge, height: rows.edge })
    this.panes.scroll(
      rows.edge + (rows.isAll ? 0 : scroller.getScrollTop()),
      cols.edge + (cols.isAll ? 0 : scroller.getScrollLeft()),
      (element, top, left) => this.setViewPosition(element, top, left),
    )
  }

  updateRtl(isRtl: boolean): void {
    if (isRtl === this.#isRtl) return
    this.#isRtl = isRtl
    this.#canvas.setRtl(isRtl)
    this.panes.setRtl(isRtl)
    this.scrollerView.updateRtl(isRtl)
    this.#owner.runHooks('afterUpdateRtl')
  }

  isRtl(): boolean {
    return this.#isRtl
  }

  reverseIfRtl(distance: number): number {
    return this.#isRtl ? -distance : distance
  }

  /** From the side where the sheet's first column is. */
  setViewPosition(element: HTMLElement, top: number, left: number): void {
    element.style.top = `${top}px`
    element.style.left = this.#isRtl ? '' : `${left}px`
    element.style.right = this.#isRtl ? `${left}px` : ''
  }

  hasRoom(): boolean {
    return this.scroller.getViewWidth() > 0 && this.scroller.getViewHeight() > 0
  }

  hasRenderer(): boolean {
    return this.#renderer !== undefined
  }

  /** Of the last full render; only to be asked for when there was one. */
  get renderer(): SheetRenderer {
    if (!this.#renderer) throw new Error('Nothing has been drawn yet')
    return this.#renderer
  }

  /** The footer has fields and buttons of its own. */
  isEventInView({ target }: Event): boolean {
    return (
      target instanceof Node && this.rootElement.contains(target) && !this.footer.contains(target)
    )
  }

  getCanvasBound(): Bound {
    return this.#canvas.bound
  }

  updateCanvasBound(): void {
    this.#canvas.measure()
  }

  getFreezeSize(): { freezeWidth: LayoutPx; freezeHeight: LayoutPx } {
    return { freezeWidth: this.#frozen.width, freezeHeight: this.#frozen.height }
  }

  getScaleRatio(): number {
    return this.#canvas.scaleRatio
  }

  getFirstVisibleRow(): number {
    return this.viewport.getRowByOffset(this.#frozen.height + this.scroller.getScrollTop())
  }

  getLastVisibleRow(): number {
    return this.viewport.getRowByOffset(
      this.scroller.getViewHeight() + this.scroller.getScrollTop(),
    )
  }

  getFirstVisibleCol(): number {
    return this.viewport.getColByOffset(this.#frozen.width + this.scroller.getScrollLeft())
  }

  getLastVisibleCol(): number {
    return this.viewport.getColByOffset(
      this.scroller.getViewWidth() + this.scroller.getScrollLeft(),
    )
  }

  /** The cells' place in the unscrolled grid; whole lines reach over all of it. */
  getRangeViewOffset(
    { from, to }: Pick<SheetRange, 'from' | 'to'>,
    { isWholeRows = false, isWholeCols = false } = {},
  ): Bound<LayoutPx> {
    const { viewport } = this
    const left = isWholeRows ? viewport.getLeftOffset() : viewport.getColOffset(from.col)!
    const right = isWholeRows ? viewport.getRightOffset() : viewport.getColOffset(to.col + 1)!
    const top = isWholeCols ? viewport.getTopOffset() : viewport.getRowOffset(from.row)!
    const bottom = isWholeCols ? viewport.getBottomOffset() : viewport.getRowOffset(to.row + 1)!
    return { x: left, y: top, width: right - left, height: bottom - top }
  }

  getRangeViewBound(range: Pick<SheetRange, 'from' | 'to'>, isClipped = false): Bound<ViewPx> {
    const { x, y, width, height } = this.getRangeViewOffset(range)
    const { scroller } = this
    const across = toView(
      x,
      width,
      this.#frozen.width,
      scroller.getScrollLeft(),
      scroller.getViewWidth(),
      isClipped,
    )
    const down = toView(
      y,
      height,
      this.#frozen.height,
      scroller.getScrollTop(),
      scroller.getViewHeight(),
      isClipped,
    )
    return { x: across.start, y: down.start, width: across.size, height: down.size }
  }

  /** On the page, as far as it shows. */
  getRangeBound(range: Pick<SheetRange, 'from' | 'to'>): Bound {
    return this.toPageBound(this.getRangeViewBound(range, true))
  }

  toPageBound({ x, y, width, height }: Bound<ViewPx>): Bound {
    const { bound } = this.#canvas
    const left = this.#isRtl ? this.scroller.getViewWidth() - (x + width) : x
    return { x: bound.x + left, y: bound.y + y, width, height }
  }

  /** The part of a place in the unscrolled grid that shows. */
  getRectVisibleBound({ x, y, width, height }: Bound<LayoutPx>): Bound<ViewPx> {
    const { scroller } = this
    const edge = (value: number, frozen: number, scroll: number, size: number) =>
      value < frozen
        ? Math.min(Math.max(value, 0), size)
        : Math.min(Math.max(value - scroll, frozen), size)
    const edgeX = (value: number) =>
      edge(value, this.#frozen.width, scroller.getScrollLeft(), scroller.getViewWidth())
    const edgeY = (value: number) =>
      edge(value, this.#frozen.height, scroller.getScrollTop(), scroller.getViewHeight())
    const [left, top] = [edgeX(x), edgeY(y)]
    return { x: left, y: top, width: edgeX(x + width) - left, height: edgeY(y + height) - top }
  }

  isRangeVisible(range: Pick<SheetRange, 'from' | 'to'>): boolean {
    const { x, y, width, height } = this.getRangeViewOffset(range)
    const { scroller } = this
    return (
      isSpanVisible(
        y,
        y + height,
        this.#frozen.height,
        scroller.getScrollTop(),
        scroller.getViewHeight(),
      ) &&
      isSpanVisible(
        x,
        x + width,
        this.#frozen.width,
        scroller.getScrollLeft(),
        scroller.getViewWidth(),
      )
    )
  }

  scrollToRange(range: SheetRange, isCentred = false): void {
    const normal = range.clone().normalize()
    if (this.isRangeVisible(normal)) return
    this.scrollToRow(normal, isCentred)
    this.scrollToCol(normal, isCentred)
  }

  scrollToRow({ from, to }: Pick<SheetRange, 'from' | 'to'>, isCentred = false): void {
    this.#scrollToLines('row', from.row, to.row, isCentred)
  }

  scrollToCol({ from, to }: Pick<SheetRange, 'from' | 'to'>, isCentred = false): void {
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
    const { scroller } = this
    const isRow = axis === 'row'
    const frozen = isRow ? this.#frozen.height : this.#frozen.width
    const client = isRow ? scroller.getClientHeight() : scroller.getClientWidth()
    const current = isRow ? scroller.getScrollTop() : scroller.getScrollLeft()
    const length = end - start
    let offset = current
    if (isCentred && length < client) offset = start + length / 2 - client / 2 - frozen
    else if (start < frozen + current || length >= client) offset = start - frozen
    else if (end > frozen + current + client) offset = end - client - frozen
    if (isRow) scroller.setScrollTop(offset)
    else scroller.setScrollLeft(offset)
  }

  scrollOffset(dx: number, dy: number): void {
    const { scroller } = this
    if (dy !== 0) scroller.setScrollTop(scroller.getScrollTop() + dy)
    if (dx !== 0) scroller.setScrollLeft(scroller.getScrollLeft() + dx)
  }

  getViewPoint({ clientX, clientY }: PagePoint): { x: ViewPx; y: ViewPx } {
    const { x, y, width } = this.#canvas.bound
    const across = clientX - x
    return { x: this.#isRtl ? width - across : across, y: clientY - y }
  }

  /** The place in the unscrolled grid. With `respectFreeze` frozen cells lie where they are seen. */
  pageToOffset(point: PagePoint, respectFreeze = true): { x: LayoutPx; y: LayoutPx } {
    const { x, y } = this.getViewPoint(point)
    const isFrozenX = respectFreeze && x < this.#frozen.width
    const isFrozenY = respectFreeze && y < this.#frozen.height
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

  /** For whoever edits the cell; null where it isn't drawn. */
  getCellEditBound(row: number, col: number): Bound | null {
    const bound = this.#renderer?.getClipBound(row, col)
    if (!bound) return null
    const zoom = this.viewport.getZoomLevel()
    const { x, y, width, height } = bound
    return { x: x * zoom, y: y * zoom, width: width * zoom, height: height * zoom }
  }

  rerenderHeader(selections: readonly SelectedArea[]): void {
    this.#renderer?.drawHeader(selections)
  }

  destroy(): void {
    this.scrollerView.destroy()
    this.viewport.destroy()
  }

  #scrollToLines(axis: Axis, first: number, last: number, isCentred: boolean): void {
    const { viewport } = this
    const isRow = axis === 'row'
    const start = viewport.getLineOffset(axis, first)
    if (start === undefined) return
    const sheetEnd = isRow ? viewport.getBottomOffset() : viewport.getRightOffset()
    const end = viewport.getLineOffset(axis, last + 1) ?? sheetEnd
    // Frozen lines always show: a step to the right in a frozen row doesn't scroll to the top.
    if (!this.#isFrozen(axis, last)) this.scrollToOffset(axis, start, end, isCentred)
  }

  #isFrozen(axis: Axis, line: number): boolean {
    const { viewport } = this
    const isRow = axis === 'row'
    const sheetEnd = isRow ? viewport.getBottomOffset() : viewport.getRightOffset()
    const end = viewport.getLineOffset(axis, line + 1) ?? sheetEnd
    return end <= (isRow ? this.#frozen.height : this.#frozen.width)
  }

  /** Only where rows can be added is there something in it. */
  #placeFooter(isReadonly: boolean): void {
    const { renderer } = this
    if (renderer.isEmpty()) return
    const bottom = renderer.getBottomOffset() * this.viewport.getZoomLevel()
    const isShown = !isReadonly && bottom <= this.scroller.getViewHeight()
    this.footer.style.display = isShown ? '' : 'none'
    this.footer.style.top = `${bottom + footerGap}px`
  }
}

/** A span of the unscrolled grid as the view shows it. What begins in the frozen part doesn't move. */
function toView(
  offset: number,
  length: number,
  frozen: number,
  scroll: number,
  view: number,
  isClipped: boolean,
): { start: number; size: number } {
  let start = offset
  let size = length
  if (start >= frozen) {
    start -= scroll
    if (isClipped && start < frozen) {
      size -= frozen - start
      start = frozen
    }
  }
  if (isClipped && start + size >= view) {
    size = Math.max(view - start, 0)
    start = Math.min(start, view)
  }
  return { start, size: isClipped ? Math.max(size, 0) : size }
}

function isSpanVisible(
  start: number,
  end: number,
  frozen: number,
  scroll: number,
  view: number,
): boolean {
  return end <= frozen || (frozen + scroll <= start && end <= view + scroll)
}
