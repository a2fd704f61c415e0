import type { Size } from '#common/size.ts'
import { CHART_TYPE } from '#office/drawing/chart/config/vocabulary.ts'
import type { ChartNodeModel } from '#office/drawing/chart/node-model.ts'

/**
 * Phones refuse canvases of more than 16 million pixels, and need a third of a second for one of those. A
 * chart as wide as a slide is sharp with these up to one and a half times its size on a fine screen.
 */
const mostPixels = 5e6
const longestSide = 16000

/** The scale at which a picture of a size in px still fits a canvas. */
export function fitPixelRatio({ width, height }: Size, wanted: number): number {
  return Math.min(
    wanted,
    Math.sqrt(mostPixels / (width * height)),
    longestSide / Math.max(width, height),
  )
}

/** Each fills a part of the canvas again. */
const mostFineAreas = 50
const mostFinePoints = 100_000

/**
 * Twice as fine as the screen, for readers who zoom in. Where so much is drawn that nobody can tell it
 * apart, painting it takes longer than all the rest, and a coarser picture shows as much.
 */
export function wantedPixelRatio(chart: ChartNodeModel): number {
  const seriesCount = chart.getSeriesCount()
  const isArea = chart.ensureChart().getType() === CHART_TYPE.AREA
  const isCrowded =
    (isArea && seriesCount > mostFineAreas) ||
    seriesCount * chart.getDataColNumber() > mostFinePoints
  return isCrowded ? 1 : 2 * window.devicePixelRatio
}
