import { DelayTimer } from '#common/waiting/delay-timer.ts'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { GridInstance } from '../grid-instance.ts'
import type { ChartView } from './chart-view.ts'

/** ms of one frame that go to painting charts */
const paintTime = 12
/** ms without another size, after which charts are painted for the new one */
const settleTime = 150

/** The charts in or near the view that show something else than their cells. Each frame paints a few. */
export class ChartQueue {
  readonly #grid: GridInstance
  /** Undefined once the chart is gone. */
  readonly #findInfo: (id: string) => ChartInfo | undefined
  readonly #unpainted = new Set<ChartView>()
  /**
   * Charts that were painted for another size. A pinch asks for one with every frame, and painting
   * takes longer.
   */
  readonly #stretched = new Set<ChartView>()
  readonly #settled = new DelayTimer(() => {
    for (const chart of this.#stretched) this.#unpainted.add(chart)
    this.#stretched.clear()
    this.paint()
  })
  #frame: number | undefined
  #hasLibrary = false
  #isLoading = false

  constructor(grid: GridInstance, findInfo: (id: string) => ChartInfo | undefined) {
    this.#grid = grid
    this.#findInfo = findInfo
  }

  add(view: ChartView, info: ChartInfo): void {
    if (view.isPainted(info)) return
    if (!view.isPaintedAtAnySize(info)) {
      this.#unpainted.add(view)
      return
    }
    this.#stretched.add(view)
    this.#settled.delay(settleTime)
  }

  clear(): void {
    this.#unpainted.clear()
    this.#stretched.clear()
    this.#settled.cancel()
  }

  /** Charts that take too long wait for the next frame, also when the sheet is drawn again before it. */
  paint(): void {
    if (this.#frame !== undefined || this.#unpainted.size === 0) return
    if (!this.#hasLibrary) {
      void this.#loadLibrary()
      return
    }
    const end = performance.now() + paintTime
    for (const chart of this.#unpainted) {
      if (performance.now() > end) break
      this.#unpainted.delete(chart)
      const info = this.#findInfo(chart.id)
      if (info) chart.draw(info)
    }
    if (this.#unpainted.size === 0) return
    this.#frame = requestAnimationFrame(() => {
      this.#frame = undefined
      this.paint()
    })
  }

  async #loadLibrary(): Promise<void> {
    // Every drawing asks, until it is there.
    if (this.#isLoading) return
    this.#isLoading = true
    await this.#grid.getUIBridge().loadPart('charts', async () => {
      await loadChartLibrary()
      this.#hasLibrary = true
    })
    this.#isLoading = false
    if (this.#hasLibrary) this.paint()
  }
}
