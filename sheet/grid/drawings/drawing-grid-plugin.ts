import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { Bound } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { ChartView } from './chart-view.ts'
import type { DrawingView } from './drawing-view.ts'
import { ImageView } from './image-view.ts'
import { getRenderPosition, keepInSheet, type Rect } from './place-drawing.ts'
import './drawings.css'

/** Shows the pictures and charts of the sheet over its cells. */
export class DrawingGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliDrawingController'

  readonly #images = new Map<string, ImageView>()
  readonly #charts = new Map<string, ChartView>()
  #hasChartLibrary = false

  override initHook(): void {
    this.hot.addHook('afterRender', () => this.afterRender())
    this.hot.addHook('beforeHideSheet', () => {
      removeViews(this.#images)
      removeViews(this.#charts)
    })
    this.hot.addHook('afterPixelRatioChange', () => {
      for (const chart of this.#charts.values()) chart.releasePainter()
    })
  }

  /** Brings the drawings to where their cells are now. */
  afterRender(): void {
    const model = this.#model
    if (!model) return
    const view = this.getView()
    const images = model.getImages()
    removeViews(this.#images, new Set(images.map(({ id }) => id)))
    for (const image of images) {
      const url = () => this.hot.getUIBridge().getImageDisplayURL(image.path)
      ensureView(this.#images, image.id, id => new ImageView(id, view, url())).updateViewPosition(
        image.getPosition(),
      )
    }
    const charts = model.getCharts()
    removeViews(this.#charts, new Set(charts.map(({ id }) => id)))
    if (charts.length && !this.#hasChartLibrary) {
      void this.#loadCharts()
      return
    }
    for (const chart of charts) {
      const chartView = ensureView(this.#charts, chart.id, id => new ChartView(id, view))
      chartView.updateViewPosition(chart.getPosition())
      chartView.draw(chart.infoHandler.getInfo())
    }
  }

  /** Where the drawing lies in the unscrolled grid. */
  getDrawingViewPosition(id: string): Rect | null {
    const drawing = this.#model?.drawings().find(one => one.id === id)
    const view = this.getView()
    return drawing ? keepInSheet(view, getRenderPosition(view, drawing.getPosition())) : null
  }

  /** The part of it that shows; null for nothing. */
  getDrawingViewBound(id: string): Bound | null {
    const rect = this.getDrawingViewPosition(id)
    if (!rect) return null
    const { top: y, left: x, width, height } = rect
    const bound = this.getView().getRectVisibleBound({ x, y, width, height })
    return bound.width > 0 && bound.height > 0 ? bound : null
  }

  scrollToDrawing(id: string, isCentred = true): void {
    const rect = this.getDrawingViewPosition(id)
    if (rect) this.getView().scrollToRect(rect, isCentred)
  }

  get #model(): DrawingPlugin | undefined {
    return this.getSheet()?.getDrawingPlugin() as DrawingPlugin | undefined
  }

  async #loadCharts(): Promise<void> {
    await loadChartLibrary()
    this.#hasChartLibrary = true
    this.afterRender()
  }
}

function ensureView<View>(
  views: Map<string, View>,
  id: string,
  create: (id: string) => View,
): View {
  let view = views.get(id)
  if (!view) {
    view = create(id)
    views.set(id, view)
  }
  return view
}

/** All but those that are still there. */
function removeViews(views: Map<string, DrawingView>, kept?: ReadonlySet<string>): void {
  for (const [id, view] of views) {
    if (kept?.has(id)) continue
    view.destroy()
    views.delete(id)
  }
}
