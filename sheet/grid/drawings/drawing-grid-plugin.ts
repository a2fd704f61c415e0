import type { ChartExpiryDrawingPlugin } from '../../features/drawings/chart-expiry-drawing-plugin.ts'
import {
  DrawingAnchorType,
  type DrawingPosition,
  normalizeDrawingPosition,
} from '../../model/plugin/drawing-position.ts'
import type { DrawingRecord } from '../../model/plugin/drawing-record.ts'
import type { Axis } from '../../range/coord.ts'
import { isMobile } from '../../shared/platform.ts'
import { exportActiveDrawing } from '../clipboard/clipboard-drawing-export.ts'
import type { Bound, DrawingPx, ViewPx } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { containsBox } from '../view/drawing-positions.ts'
import { ChartQueue } from './chart-queue.ts'
import { ChartView } from './chart-view.ts'
import { isNearView, type Rect } from './drawing-rect.ts'
import type { DrawingView } from './drawing-view.ts'
import type { ChangeReason, DrawingEditor } from './editing/drawing-editor.ts'
import { ImageQueue } from './image-queue.ts'
import { ImageView } from './image-view.ts'
import { findInsertPlace } from './insert-place.ts'
import './drawings.css'

/** Rows or columns, both ends inside. */
interface Section {
  readonly first: number
  readonly last: number
}

/** Shows the pictures and charts of the sheet over its cells. */
export class DrawingGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliDrawingController'

  readonly #images = new Map<string, ImageView>()
  readonly #imageQueue = new ImageQueue(path =>
    this.hot.getUIBridge().getImageDisplayURL(path, this.getWorkbook()?.getVersion()),
  )
  readonly #charts = new Map<string, ChartView>()
  readonly #chartQueue = new ChartQueue(this.hot, id =>
    this.model?.getChartById(id)?.infoHandler.getInfo(),
  )
  /** Views cover each other as the sheet says. */
  #isStacked = true
  #editor: DrawingEditor | undefined

  override initHook(): void {
    const grid = this.hot
    grid.addHook('afterRender', () => this.afterRender())
    grid.addHook('beforeHideSheet', () => this.#removeAll())
    grid.addHook('afterUpdateRtl', () => this.#removeAll())
    grid.addHook('afterPixelRatioChange', () => {
      for (const chart of this.#charts.values()) chart.releasePainter()
    })
    grid.addHook('afterShowSheet', () => void this.#loadEditor())
    // The workbook may have been read-only until now. The mouse moves to a drawing before it presses on it.
    grid.addHook('onTargetMouseOver', () => void this.#loadEditor())
  }

  /** Brings the drawings to where their cells are now. */
  afterRender(): void {
    const model = this.model
    if (!model) return
    this.#placeImages(model)
    this.#placeCharts(model)
    if (!this.#isStacked) this.#stackViews(model)
    this.#editor?.afterRender()
  }

  /** What moves and removes drawings; only where the workbook can be changed. */
  get editor(): DrawingEditor | undefined {
    return this.#editor
  }

  get model(): ChartExpiryDrawingPlugin | undefined {
    return this.getSheet()?.getDrawingPlugin() as ChartExpiryDrawingPlugin | undefined
  }

  getActiveImage(): ImageView | null {
    const active = this.#editor?.active
    return active instanceof ImageView ? active : null
  }

  getActiveChart(): ChartView | null {
    const active = this.#editor?.active
    return active instanceof ChartView ? active : null
  }

  /** As markup, for the clipboard. Undefined where no drawing is selected that others can have. */
  exportActiveDrawing(): string | undefined {
    return exportActiveDrawing(this.hot)
  }

  /** Selects a drawing, or none. Where nothing can be changed, nothing is ever selected. */
  async changeActive(view: DrawingView | null, reason: ChangeReason): Promise<void> {
    if (!this.#editor) await this.#loadEditor()
    this.#editor?.changeActive(view, reason)
  }

  changeActiveById(id: string, reason: ChangeReason): void {
    const view = this.getViewById(id)
    if (view) void this.changeActive(view, reason)
  }

  /** Selects no drawing any more. */
  inactive(reason: ChangeReason): void {
    this.#editor?.inactive(reason)
  }

  /** Answers whether one was selected. */
  removeActiveDrawing(): boolean {
    return this.#editor?.removeActiveDrawing() ?? false
  }

  /** Answers whether the workbook has taken the new place. */
  async resizeDrawing(
    view: DrawingView,
    position: DrawingPosition,
    sheetId = this.hot.sheetId,
  ): Promise<boolean> {
    const action = this.getAction()
    if (!action || sheetId === undefined) return false
    if (view instanceof ImageView) return action.resizeImage(sheetId, view.id, position)
    if (view instanceof ChartView) return action.resizeChart(sheetId, view.id, position)
    throw new Error('Unexpected Drawing Type')
  }

  /** Lets a picture hold on to the cells in another way, where it is. */
  async setImagePositionType(id: string, type: DrawingPosition['type']): Promise<boolean> {
    const view = this.#images.get(id)
    return view ? this.#setPositionType(view, type) : false
  }

  async setChartPositionType(id: string, type: DrawingPosition['type']): Promise<boolean> {
    const view = this.#charts.get(id)
    return view ? this.#setPositionType(view, type) : false
  }

  #setPositionType(view: DrawingView, type: DrawingPosition['type']): Promise<boolean> {
    const { drawingPositions } = this.getView().viewport
    const position = drawingPositions.toPositionOfType(this.getDrawingPosition(view), type)
    return this.resizeDrawing(view, position)
  }

  getDrawingByEvent({ target }: Event): DrawingView | null {
    const overlay = target instanceof Element && target.closest('.orli-o-sh-drawing-overlay')
    return (overlay && this.#listViews().find(view => view.hasOverlay(overlay))) || null
  }

  getViewById(id: string): DrawingView | undefined {
    return this.#images.get(id) ?? this.#charts.get(id)
  }

  /** As the workbook knows it. */
  getDrawingPosition({ id }: DrawingView): DrawingPosition {
    const drawing = this.findDrawing(id)
    if (!drawing) throw new Error('Drawing not found')
    return drawing.getPosition()
  }

  /** Where a new drawing goes: to the selected cell or drawing, beside others that lie there. */
  getInsertPosition(): Pick<Rect<DrawingPx>, 'top' | 'left'> {
    const active = this.#editor?.active
    const selected = active && this.findDrawing(active.id)?.getPosition()
    return findInsertPlace(this.hot, this.model?.drawings() ?? [], selected)
  }

  /** Whether rows or columns hold all of a drawing. */
  sectionContainImage(axis: Axis, { first, last }: Section, position: DrawingPosition): boolean {
    const { viewport } = this.getView()
    const box = viewport.drawingPositions.drawingPositionToBBox(position)
    return containsBox(viewport.sectionToBBox(axis, first, last), box)
  }

  /** Whether a drawing reaches into rows or columns. */
  sectionIntersectImage(axis: Axis, { first, last }: Section, position: DrawingPosition): boolean {
    const { viewport } = this.getView()
    const box = viewport.drawingPositions.drawingPositionToBBox(position)
    const section = viewport.sectionToBBox(axis, first, last)
    const isDown = box.top < section.bottom && section.top < box.bottom
    return isDown && box.left < section.right && section.left < box.right
  }

  /** A place in the form in which the workbook stores it. Without a type, the drawing moves with its first cell. */
  createDrawingPosition(
    rect: Rect<DrawingPx>,
    type: DrawingPosition['type'] = DrawingAnchorType.OneAnchor,
  ): DrawingPosition {
    const { drawingPositions } = this.getView().viewport
    return normalizeDrawingPosition({ ...drawingPositions.toPositionOfType(rect, type) })
  }

  /** Where the drawing lies in the unscrolled grid. */
  getDrawingViewPosition(id: string): Rect | null {
    const drawing = this.findDrawing(id)
    return drawing
      ? (this.getViewById(id)?.getRenderPositionInView(drawing.getPosition()) ?? null)
      : null
  }

  /** The part of it that shows; null for nothing. */
  getDrawingViewBound(id: string): Rect<ViewPx> | null {
    const rect = this.getDrawingViewPosition(id)
    if (!rect) return null
    const { top: y, left: x, width, height } = rect
    const bound: Bound = this.getView().getRectVisibleBound({ x, y, width, height })
    if (bound.width <= 0 || bound.height <= 0) return null
    return { top: bound.y, left: bound.x, width: bound.width, height: bound.height }
  }

  scrollToDrawing(id: string, isCentred = true): void {
    const rect = this.getDrawingViewPosition(id)
    if (rect) this.getView().scrollToRect(rect, isCentred)
  }

  redrawChart(id: string): void {
    const chart = this.model?.getChartById(id)
    const view = this.#charts.get(id)
    if (!chart || !view) return
    this.#chartQueue.add(view, chart.infoHandler.getInfo())
    this.#chartQueue.paint()
  }

  findDrawing(id: string): DrawingRecord | null {
    return this.model?.getImageById(id) ?? this.model?.getChartById(id) ?? null
  }

  #listViews(): DrawingView[] {
    return [...this.#images.values(), ...this.#charts.values()]
  }

  #placeImages(model: ChartExpiryDrawingPlugin): void {
    const view = this.getView()
    const images = model.getImages()
    keepViews(this.#images, images)
    this.#imageQueue.clear()
    for (const image of images) {
      const imageView = this.#ensureView(this.#images, image.id, id => new ImageView(id, view))
      if (imageView.updatePanes()) this.#isStacked = false
      this.#place(imageView, image)
      if (!imageView.isAsked && isNearView(view, imageView.rect)) {
        this.#imageQueue.add(imageView, image.path)
      }
    }
    this.#imageQueue.read()
  }

  #placeCharts(model: ChartExpiryDrawingPlugin): void {
    const view = this.getView()
    const charts = model.getCharts()
    keepViews(this.#charts, charts)
    this.#chartQueue.clear()
    for (const chart of charts) {
      const chartView = this.#ensureView(this.#charts, chart.id, id => new ChartView(id, view))
      this.#place(chartView, chart)
      if (isNearView(view, chartView.rect)) {
        this.#chartQueue.add(chartView, chart.infoHandler.getInfo())
      }
    }
    this.#chartQueue.paint()
  }

  #ensureView<View>(views: Map<string, View>, id: string, create: (id: string) => View): View {
    let view = views.get(id)
    if (!view) {
      view = create(id)
      views.set(id, view)
      this.#isStacked = false
    }
    return view
  }

  /** Of elements, those that come later cover the others. */
  #stackViews(model: ChartExpiryDrawingPlugin): void {
    for (const { id } of model.listStacked()) {
      for (const overlay of this.getViewById(id)?.overlays ?? [])
        overlay.parentElement?.append(overlay)
    }
    this.#isStacked = true
  }

  #place(view: DrawingView, drawing: DrawingRecord): void {
    if (!this.#editor?.isAhead(view)) view.updateViewPosition(drawing.getPosition())
  }

  /** Phones only show drawings. */
  async #loadEditor(): Promise<void> {
    if (this.#editor || isMobile || this.hot.isReadonly()) return
    const { DrawingEditor } = await import('./editing/drawing-editor.ts')
    this.#editor ??= new DrawingEditor(this)
  }

  #removeAll(): void {
    this.#editor?.inactive('invisible')
    keepViews(this.#images, [])
    this.#imageQueue.clear()
    keepViews(this.#charts, [])
    this.#chartQueue.clear()
  }
}

/** Only of the drawings that are still there. */
function keepViews(views: Map<string, DrawingView>, drawings: readonly { id: string }[]): void {
  if (views.size === 0) return
  const ids = new Set(drawings.map(({ id }) => id))
  for (const [id, view] of views) {
    if (ids.has(id)) continue
    view.destroy()
    views.delete(id)
  }
}
