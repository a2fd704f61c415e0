import type { Size } from '#common/size.ts'
import { ChartPainter } from '#office/drawing/chart/chart-painter.ts'

/** Paints one chart after another into an element. The chart library has to be loaded. */
export class SheetChartPainter extends ChartPainter {
  /** Without a size the chart is as large as the element. */
  constructor(element: HTMLElement, pixelRatio = window.devicePixelRatio, size?: Size) {
    super(element, size, pixelRatio)
  }

  /** As `dispose`, by the name that it has throughout the grid */
  destroy(): void {
    this.dispose()
  }
}
