import type { ChartSize } from '#office/drawing/chart/chart-painter.ts'

/** Phones refuse larger canvases and give an empty picture. */
const mostPixels = 16e6
const longestSide = 16000

/** The scale at which a picture of a size in px still fits a canvas. */
export function fitPixelRatio({ width, height }: ChartSize, wanted: number): number {
  return Math.min(
    wanted,
    Math.sqrt(mostPixels / (width * height)),
    longestSide / Math.max(width, height),
  )
}
