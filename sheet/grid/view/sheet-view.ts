import type { Sheet } from '../../model/cells/sheet.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import type { SelectedArea } from '../../paint/render-types.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { createDiv } from '../../shared/create-div.ts'
import type { Bound, LayoutPx } from '../geometry.ts'
import type { HookRunner } from '../hooks/grid-hooks.ts'
import { PaneBlocks } from './pane-blocks.ts'
import { ScrollbarView } from './scrollbar-view.ts'
import { ViewPlaces } from './view-places.ts'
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

/** px between the last row and the footer */
const footerGap = 8

/** The visible part of the grid: draws the cells on its canvas, and keeps the panes over them in place. */
export class SheetView extends ViewPlaces {
  readonly panes: PaneBlocks
  readonly footer: HTMLElement
  readonly scrollerView: ScrollbarView

  readonly #owner: HookRunner
  #renderer: SheetRenderer | undefined
  /** Where the sheet was scrolled to when it was drawn last. */
  #drawnPlace = { top: 0, left: 0 }

  constructor(rootElement: HTMLElement, owner: HookRunner) {
    super(rootElement)
    this.#owner = owner
    rootElement.append(this.canvas)
    this.panes = new PaneBlocks(rootElement)
    this.footer = createDiv('orli-o-sh-view-footer')
    rootElement.append(this.footer)
    this.scrollerView = new ScrollbarView(rootElement, this)
    this.adjustCanvasSize()
  }

  get canvas(): HTMLCanvasElement {
    return this.viewCanvas.canvas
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
    this.viewCanvas.resetTransform()
    const renderer = this.#createRenderer(sheet, rows, cols, uiBridge)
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

  #createRenderer(
    sheet: Sheet,
    rows: VisibleLines,
    cols: VisibleLines,
    uiBridge: UIBridge,
  ): SheetRenderer {
    const scale = this.viewCanvas.scaleRatio * this.viewport.getZoomLevel()
    return new SheetRenderer(
      new CanvasDrawer(this.canvas, { scale, rtl: this.isMirrored }),
      sheet,
      rows.indices,
      cols.indices,
      {
        includeHeader: true,
        mode: sheet.getWorkbook().isHistoryMode() ? 'history' : 'normal',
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

  /** Rows grow with their texts, and push those below them out of the view: these are taken from the end of `rows`. */
  #takeHeights(source: ViewSource, sheet: Sheet, rows: number[], renderer: SheetRenderer): void {
    // One row more than the view holds: of the first one perhaps only the end is in view.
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
    this.viewCanvas.resize(this.scroller.getViewWidth(), this.scroller.getViewHeight())
    const { freezeWidth, freezeHeight } = this.getFreezeSize()
    this.#freeze({ width: freezeWidth, height: freezeHeight })
  }

  /**
   * Where a turned phone has no room for the frozen lines, or has it again, those that scroll go on
   * beginning with the same one. Whoever is at the start of the sheet stays there.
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
    const frozen = {
      width: Math.min(size.width, view.width),
      height: Math.min(size.height, view.height),
    }
    this.panes.resize(view, frozen)
    scroller.setFrozenWidth(frozen.width)
    scroller.setFrozenHeight(frozen.height)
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
      scroller.getFrozenWidth() === Math.min(cols.edge, scroller.getViewWidth()) &&
      scroller.getFrozenHeight() === Math.min(rows.edge, scroller.getViewHeight())
    if (!isFrozen) this.#freeze({ width: cols.edge, height: rows.edge })
    this.panes.scroll(
      rows.edge + (rows.isAll ? 0 : scroller.getScrollTop()),
      cols.edge + (cols.isAll ? 0 : scroller.getScrollLeft()),
      (element, top, left) => this.setViewPosition(element, top, left),
    )
  }

  updateRtl(isRtl: boolean): void {
    if (isRtl === this.isMirrored) return
    this.isMirrored = isRtl
    this.viewCanvas.setRtl(isRtl)
    this.panes.setRtl(isRtl)
    this.scrollerView.updateRtl(isRtl)
    this.#owner.runHooks('afterUpdateRtl')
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

  getScaleRatio(): number {
    return this.viewCanvas.scaleRatio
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
