import { fitPixelRatio } from '#common/pictures/fit-pixel-ratio.ts'
import type { Size } from '#common/size.ts'
import { loadLatePart, loadPatiently } from '#common/waiting/load-patiently.ts'
import type { ChartPainter } from '#office/drawing/chart/chart-painter.ts'
import type { ChartNodeModel } from '#office/drawing/chart/node-model.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import { logger } from '../core/logger.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { TaskQueue } from '../core/task-queue/task-queues.ts'
import type { EditorView } from '../core/view/editor-view.ts'
import { wantedPixelRatio } from './chart-pixels.ts'
import { EmptyChart } from './empty-chart.ts'
import type { ImageTask } from './image-loader.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly chart: ChartPlugin
  }
}

export interface ChartPluginOptions {
  /** the icon on charts that can't be drawn */
  readonly emptyImageUrl?: string
  readonly emptyImageSize?: Size
}

type NodeCharts = typeof import('#office/drawing/chart/node-charts.ts')

interface Painter {
  readonly painter: ChartPainter
  readonly pixelRatio: number
}

/**
 * Shows charts as pictures. One takes long enough to draw that it would hold up the text: each is drawn
 * after the text, on a turn of its own.
 */
export abstract class ChartPlugin extends EditorPlugin<ChartPluginOptions> {
  static override readonly pluginName: string = 'chart'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'image_loader']

  readonly draw = this.pm.getPlugin('draw')!
  readonly imageLoader = this.pm.getPlugin('image_loader')!
  readonly #models = new WeakMap<AttrValues, ChartNodeModel>()
  /** by size; empty for a chart that can't be drawn */
  readonly #urls = new WeakMap<AttrValues, Map<string, string>>()
  readonly #queue = new TaskQueue({ concurrency: 1 })
  readonly #empty: EmptyChart
  #painter: Painter | undefined
  /** absent until the first chart is to be drawn */
  #charts: NodeCharts | undefined
  #isDestroyed = false

  constructor(view: EditorView, options: ChartPluginOptions) {
    super(view, options)
    this.#empty = new EmptyChart(options.emptyImageUrl, options.emptyImageSize)
  }

  override bindEvents(): void {
    this.bindEvent(this.draw, 'render', this.onChartDrawRender, this, { checker: 'Chart' })
  }

  /** px */
  abstract getChartSize(chart: Node): Size

  /** Gives the element in the chart's own that is to show the picture. `isCopied`: it is for the clipboard, not for the page. */
  abstract placeImage(element: Element, chart: Node, size: Size, isCopied: boolean): Element

  onChartDrawRender(element: Element, chart: Node, pass: DomRenderPass): Element {
    const size = this.getChartSize(chart)
    if (!(size.width > 0 && size.height > 0)) return element
    if (!pass.isTarget('clipboard')) {
      this.showChart(this.placeImage(element, chart, size, false), chart.attrs, size)
      return element
    }
    const url = this.renderChartUrl(chart.attrs, size, 'clipboard')
    const image = url && this.placeImage(element, chart, size, true)
    if (image) this.imageLoader.setImageElementUrl(image, 'foreground', url)
    return element
  }

  override destroy(): void {
    super.destroy()
    this.#isDestroyed = true
    this.#queue.clear()
    this.#disposePainter()
  }

  // Drawing

  /** The canvas is as fine as the pictures, so a picture at another scale needs a new one. */
  ensureChartPainter(pixelRatio: number): ChartPainter {
    if (this.#painter?.pixelRatio !== pixelRatio) {
      this.#disposePainter()
      const canvas = this.pm.root.createElement('canvas')
      // Each chart gives it its own size.
      const painter = new this.#loadedCharts.ChartPainter(
        canvas,
        { width: 100, height: 100 },
        pixelRatio,
      )
      this.#painter = { painter, pixelRatio }
    }
    return this.#painter!.painter
  }

  #disposePainter(): void {
    try {
      this.#painter?.painter.dispose()
    } catch (error) {
      logger.warn('Failed to dispose chart painter.', error)
    }
    this.#painter = undefined
  }

  get #loadedCharts(): NodeCharts {
    if (this.#charts) return this.#charts
    throw new Error('What draws charts loads with the first one that is shown.')
  }

  getChartInfo(attrs: AttrValues): ChartNodeModel {
    let model = this.#models.get(attrs)
    if (!model) {
      model = this.#loadedCharts.ChartNodeModel.fromAttrs(attrs)
      this.#models.set(attrs, model)
    }
    return model
  }

  doGetChartUrl(attrs: AttrValues, size: Size): string | undefined {
    try {
      const model = this.getChartInfo(attrs)
      if (!model.isDrawable()) return undefined
      const pixelRatio = fitPixelRatio(size, wantedPixelRatio(model))
      const painter = this.ensureChartPainter(pixelRatio)
      painter.resize(size)
      painter.draw(model)
      return painter.getDataURL({ pixelRatio })
    } catch (error) {
      logger.error('Failed to draw chart.', error)
      // The library's charts draw nothing more after one that it couldn't.
      this.#disposePainter()
      return undefined
    }
  }

  /** Nothing for a chart that can't be drawn, which is tried once. */
  getChartUrl(attrs: AttrValues, size: Size): string | undefined {
    const known = this.#findUrl(attrs, size)
    if (known !== undefined) return known || undefined
    // Not remembered: what draws charts may still load.
    if (!this.#charts) return undefined

    const url = this.doGetChartUrl(attrs, size)
    const urls = this.#urls.get(attrs) ?? new Map<string, string>()
    this.#urls.set(attrs, urls.set(sizeKey(size), url ?? ''))
    return url
  }

  #findUrl(attrs: AttrValues, size: Size): string | undefined {
    return this.#urls.get(attrs)?.get(sizeKey(size))
  }

  /** A chart that can't be drawn has no picture in copies; on the page it gets the empty one. */
  renderChartUrl(attrs: AttrValues, size: Size, target: RenderTarget): string | undefined {
    const url = this.getChartUrl(attrs, size)
    if (target === 'clipboard') return url
    if (!url) return this.getEmptyUrl(size.width, size.height)
    const colors = this.pm.getPlugin('color')
    colors?.addColors(this.getChartInfo(attrs).getAllColors())
    return url
  }

  getEmptyUrl(width: number, height: number): string {
    return this.#empty.toUrl({ width, height }, this.pm.root)
  }

  /** Loads what draws charts, so that copies can have them at once. Null if it is there, or else what to wait for. */
  prepareCopies(): Promise<void> | null {
    return this.#charts ? null : this.#loadCharts(loadPatiently)
  }

  // Showing

  /** For the page: at once when the picture is known, else as soon as it is drawn. */
  protected showChart(image: Element, attrs: AttrValues, size: Size): void {
    const url = this.#findUrl(attrs, size)
    if (url) this.imageLoader.setImageElementUrl(image, 'foreground', url)
    else this.showDrawn(image, () => this.#drawLater(attrs, size))
  }

  protected showDrawn(image: Element, draw: () => Promise<ImageTask>): void {
    void this.imageLoader.loadImageDom(image, draw())
  }

  async #drawLater(attrs: AttrValues, size: Size): Promise<ImageTask> {
    await Promise.all([this.#loadCharts(loadLatePart), this.#empty.ready])
    const target = this.draw.getDrawTarget()
    const url = await this.#queue.enqueue(async () =>
      this.#isDestroyed ? '' : (this.renderChartUrl(attrs, size, target) ?? ''),
    )
    return { type: 'foreground', url }
  }

  /** `loadParts` says how long to go on trying: whoever copies doesn't wait for long, while a page can get its charts later. */
  async #loadCharts(loadParts: typeof loadPatiently): Promise<void> {
    try {
      const [charts] = await loadParts(() =>
        Promise.all([
          import('#office/drawing/chart/node-charts.ts'),
          // `loadChartLibrary` imports it, too, but only once the other file is there.
          import('#office/drawing/chart/chart-library.ts'),
        ]),
      )
      await charts.loadChartLibrary()
      this.#charts = charts
    } catch (error) {
      logger.error('Failed to load the chart library.', error)
    }
  }
}

/** Sizes that differ by a rounding error are the same. */
function sizeKey({ width, height }: Size): string {
  return `${width.toFixed(6)}x${height.toFixed(6)}`
}
