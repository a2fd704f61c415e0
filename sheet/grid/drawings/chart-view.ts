import { mostPixels } from '#common/painting/costs.ts'
import type { Size } from '#common/size.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { Rect } from './drawing-rect.ts'
import { createOverlay, DrawingView } from './drawing-view.ts'
import { nameChart } from './name-chart.ts'
import { SheetChartPainter } from './sheet-chart-painter.ts'

/** px: a chart over thousands of rows is laid out in this size, or its axes would have as many labels. */
const longestSide = 10_000

interface Picture extends Size {
  readonly info: ChartInfo
  readonly version: number
  readonly pixelRatio: number
}

/**
 * A chart. It stays in the part that scrolls. It is laid out as at zoom 1 and then scaled: its texts grow
 * with those of the cells, and a pinch needs no painting.
 */
export class ChartView extends DrawingView {
  readonly overlays: readonly [HTMLElement]
  readonly #wrapper = document.createElement('div')
  #painter: SheetChartPainter | undefined
  #painted: Picture | undefined

  constructor(id: string, view: SheetView) {
    super(id, view)
    const overlay = createOverlay()
    overlay.classList.add('orli-o-sh-chart-overlay')
    overlay.role = 'img'
    this.#wrapper.className = 'orli-o-sh-drawing-wrapper'
    overlay.append(this.#wrapper)
    view.panes.scrollableBottomRight.append(overlay)
    this.overlays = [overlay]
  }

  getDrawableDom(): HTMLCanvasElement | null {
    return this.#painter?.getCanvas() ?? null
  }

  override limit(wanted: Rect): Rect {
    const { freezeWidth, freezeHeight } = this.view.getFreezeSize()
    const rect = super.limit(wanted)
    return {
      ...rect,
      top: Math.max(rect.top, freezeHeight),
      left: Math.max(rect.left, freezeWidth),
    }
  }

  protected override placeOverlays(): void {
    super.placeOverlays()
    this.#fit()
  }

  /** Whether `draw` would change nothing: the grid asks at every scroll. */
  isPainted(info: ChartInfo): boolean {
    if (!this.isPaintedAtAnySize(info)) return false
    const { width, height, pixelRatio } = this.#plan(info)
    const painted = this.#painted!
    return width === painted.width && height === painted.height && pixelRatio === painted.pixelRatio
  }

  isPaintedAtAnySize(info: ChartInfo): boolean {
    return this.#painted?.info === info && this.#painted.version === info.version
  }

  draw(info: ChartInfo): void {
    if (!this.isPainted(info)) this.#paint(this.#plan(info))
  }

  /** The next painting starts anew, as it must on a screen with another pixel ratio. */
  releasePainter(): void {
    this.#painter?.destroy()
    this.#painter = undefined
    this.#painted = undefined
  }

  override destroy(): void {
    this.releasePainter()
    super.destroy()
  }

  #plan(info: ChartInfo): Picture {
    const { rect } = this
    const zoom = Math.max(
      this.view.viewport.getZoomLevel(),
      Math.max(rect.width, rect.height) / longestSide,
    )
    const width = Math.max(1, Math.round(rect.width / zoom))
    const height = Math.max(1, Math.round(rect.height / zoom))
    const pixelRatio = Math.min(
      this.view.getScaleRatio() * zoom,
      Math.sqrt(mostPixels.chart / (width * height)),
    )
    return { info, version: info.version, width, height, pixelRatio }
  }

  #paint(picture: Picture): void {
    const { info, pixelRatio } = picture
    if (pixelRatio !== this.#painted?.pixelRatio) this.releasePainter()
    this.#painted = picture
    const isDrawn = info.isDrawable() && this.#tryToDraw(picture)
    // Painting has brought its title up to date.
    this.overlays[0].ariaLabel = nameChart(info) || null
    this.#wrapper.hidden = !isDrawn
    this.overlays[0].classList.toggle('orli-o-sh-chart-empty-msg', !isDrawn)
  }

  #tryToDraw(picture: Picture): boolean {
    const { info, width, height, pixelRatio } = picture
    this.#wrapper.style.width = `${width}px`
    this.#wrapper.style.height = `${height}px`
    this.#fit()
    try {
      if (this.#painter) this.#painter.resize({ width, height })
      else this.#painter = new SheetChartPainter(this.#wrapper, pixelRatio, { width, height })
      this.#painter.draw(info)
      return true
    } catch (error) {
      console.warn("A chart can't be drawn.", error)
      this.releasePainter()
      // It isn't tried again until its cells change.
      this.#painted = picture
      return false
    }
  }

  /** Scales what was painted to the place that the chart has now. */
  #fit(): void {
    if (!this.#painted) return
    const { width, height } = this.#painted
    const [across, down] = [this.rect.width / width, this.rect.height / height]
    this.#wrapper.style.transform = across === 1 && down === 1 ? '' : `scale(${across}, ${down})`
  }
}
