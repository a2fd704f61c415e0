import { CHART_TYPE } from '#office/drawing/chart/config/vocabulary.ts'
import type { ChartNodeModel } from '#office/drawing/chart/node-model.ts'

/** series of an area chart: each fills a large part of the canvas once more */
const mostFineAreas = 50
/** values of all series together: 100 for each px of a chart that is 1000 px wide */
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
