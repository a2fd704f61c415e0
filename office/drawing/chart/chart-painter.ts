import type { EChartsType } from './chart-library.ts'
import type { ChartModel } from './model.ts'
import { moveCrossingAxes } from './options/axis-place.ts'
import { toPlainTexts } from './plain-texts.ts'

type ChartLibrary = typeof import('./chart-library.ts')

export interface ChartSize {
  readonly width: number
  readonly height: number
}

let library: ChartLibrary | null = null
let loading: Promise<void> | null = null

/** Has to be done once before a painter is made: pages are drawn without waiting. */
export function loadChartLibrary(): Promise<void> {
  loading ??= import('./chart-library.ts').then(
    loaded => {
      library = loaded
    },
    error => {
      loading = null
      throw error
    },
  )
  return loading
}

/** Draws one chart after another, on a canvas of its own or inside an element of the page. */
export class ChartPainter {
  readonly #chart: EChartsType

  constructor(target: HTMLElement, size?: ChartSize, pixelRatio = window.devicePixelRatio) {
    if (!library) throw new Error('A chart painter needs the chart library: call loadChartLibrary.')
    this.#chart = library.init(target, null, { ...size, devicePixelRatio: pixelRatio })
  }

  /** To be followed by a drawing. The chart of before isn't drawn again for the new size. */
  resize(size?: ChartSize): void {
    this.#chart.clear()
    this.#chart.resize(size)
  }

  /** A chart that can't be drawn leaves the picture empty, not showing the one before it. */
  draw(model: ChartModel): void {
    const options = model.getChartOptions(this.#chart.getWidth(), this.#chart.getHeight())
    if (!options) {
      this.#chart.clear()
      return
    }
    this.#chart.setOption(toPlainTexts(options), true)
    const moved = moveCrossingAxes(options, (axis, value) =>
      this.#chart.convertToPixel(axis, value),
    )
    if (moved) this.#chart.setOption(moved)
  }

  getCanvas(): HTMLCanvasElement | null {
    const element = this.#chart.getDom()
    return element instanceof HTMLCanvasElement ? element : element.querySelector('canvas')
  }

  getDataURL(options: { readonly pixelRatio: number }): string {
    return this.#chart.getDataURL({ type: 'png', ...options })
  }

  dispose(): void {
    this.#chart.dispose()
  }
}
