import type { XmlElement } from '../../xml/xml-element.ts'
import type { ChartPlotPlaceJson } from './chart-json.ts'
import { readManualPlace } from './manual-place.ts'

/** The place that a file gives the plot area; undefined where the chart finds it by itself. */
export function readPlotPlace(plot: XmlElement): ChartPlotPlaceJson | undefined {
  const place = readManualPlace(plot)
  if (!place) return undefined
  const { left, top, width = 0, height = 0 } = place
  if (width <= 0 || height <= 0) return undefined
  return { left, top, width, height, isInner: place.isInner || undefined }
}
