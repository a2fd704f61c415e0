import type { Size } from '#common/size.ts'
import type { EChartsType } from './chart-library.ts'
import type { ChartModel } from './model.ts'
import { hasCrossingAxes, hasFixedAxes, moveCrossingAxes } from './options/axis-place.ts'
import { toPlainTexts } from './plain-texts.ts'

type ChartLibrary = typeof import('./chart-library.ts')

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
  readonly #target: HTMLElement
  readonly #pixelRatio: number
  #chart: EChartsType

  constructor(target: HTMLElement, size?: Size, pixelRatio = window.devicePixelRatio) {
    this.#target = target
    this.#pixelRatio = pixelRatio
    this.#chart = this.#start(size)
  }

  /** Leaves the canvas empty until the next `draw`. */
  resize(size?: Size): void {
    // The library would paint the empty canvas at both sizes first: on phones, millions of pixels each.
    this.dispose()
    this.#chart = this.#start(size)
  }

  #start(size: Size | undefined): EChartsType {
    if (!library) throw new Error('A chart painter needs the chart library: call loadChartLibrary.')
    return library.init(this.#target, null, { ...size, devicePixelRatio: this.#pixelRatio })
  }

  /** A chart that can't be drawn leaves the picture empty, not showing the one before it. */
  draw(model: ChartModel): void {
    const options = model.getChartOptions(this.#chart.getWidth(), this.#chart.getHeight())
    if (!options) {
      this.#chart.clear()
      return
    }
    const { series, ...rest } = toPlainTexts(options)
    if (!hasCrossingAxes(options)) {
      this.#chart.setOption({ ...rest, series }, true)
      return
    }
    // How far an axis has to move is known only once it is drawn, so the chart is drawn twice. Hundreds of series take
    // long: they are left out the first time, unless the ends of the axes depend on them.
    const needsSeries = !hasFixedAxes(options)
    this.#chart.setOption({ ...rest, series: needsSeries ? series : [] }, true)
    const moved = moveCrossingAxes(options, (axis, value) =>
      this.#chart.convertToPixel(axis, value),
    )
    this.#chart.setOption({ ...moved, ...(!needsSeries && { series }) })
  }

  getCanvas(): HTMLCanvasElement | null {
    const element = this.#chart.getDom()
    return element instanceof HTMLCanvasElement ? element : element.querySelector('canvas')
  }

  getDataURL(options: { readonly pixelRatio: number }): string {
    // The library would copy a canvas that is the picture already.
    const isPicture = options.pixelRatio === this.#pixelRatio
    if (isPicture && this.#target instanceof HTMLCanvasElement) {
      return this.#target.toDataURL('image/png')
    }
    return this.#chart.getDataURL({ type: 'png', ...options })
  }

  dispose(): void {
    this.#chart.dispose()
  }
}
