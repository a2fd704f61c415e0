import { ChartPainter } from '#office/drawing/chart/chart-painter.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { SheetView } from '../view/sheet-view.ts'
import { createOverlay, DrawingView } from './drawing-view.ts'
import type { Rect } from './place-drawing.ts'

/** A chart. It stays in the part that scrolls. */
export class ChartView extends DrawingView {
  readonly #overlay = createOverlay()
  readonly #wrapper = document.createElement('div')
  #painter: ChartPainter | undefined
  /** What was painted last. */
  #painted = ''
  #size = { width: 0, height: 0 }

  constructor(id: string, view: SheetView) {
    super(id, view)
    this.#overlay.classList.add('orli-o-sh-chart-overlay')
    this.#wrapper.className = 'orli-o-sh-drawing-wrapper'
    this.#overlay.append(this.#wrapper)
    view.panes.scrollableBottomRight.append(this.#overlay)
  }

  protected override resize(rect: Rect): void {
    const { freezeWidth, freezeHeight } = this.view.getFreezeSize()
    this.place(this.#overlay, {
      ...rect,
      top: Math.max(rect.top, freezeHeight),
      left: Math.max(rect.left, freezeWidth),
    })
    this.#size = { width: rect.width, height: rect.height }
  }

  /** Paints only what differs from the last time: the grid asks at every scroll. */
  draw(info: ChartInfo): void {
    const isDrawable = info.isDrawable()
    this.#wrapper.hidden = !isDrawable
    this.#overlay.classList.toggle('orli-o-sh-chart-empty-msg', !isDrawable)
    if (!isDrawable) return
    const state = JSON.stringify([this.#size, info.getChartCfg(), info.getDrawableData()])
    if (state === this.#painted) return
    this.#painted = state
    if (this.#painter) this.#painter.resize(this.#size)
    else this.#painter = new ChartPainter(this.#wrapper, this.#size, this.view.getScaleRatio())
    this.#painter.draw(info)
  }

  /** The next painting is made for another screen. */
  releasePainter(): void {
    this.#painter?.dispose()
    this.#painter = undefined
    this.#painted = ''
  }

  override destroy(): void {
    this.releasePainter()
    this.#overlay.remove()
  }
}
