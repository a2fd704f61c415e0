import type { XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor } from '../color/paint-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill } from '../read-fill.ts'
import { readBorder, toBorder } from './border.ts'
import type { SeriesLook } from './chart-json.ts'
import { readChartPaint, toChartGradient, transparent } from './chart-paint.ts'
import type { ChartSource } from './chart-source.ts'
import type { PlotGroup } from './plot-group.ts'
import { shapeOf } from './point-looks.ts'

/** What the look of a series follows from. */
export interface StoredSeries {
  /** `c:ser` */
  readonly element: XmlElement
  readonly group: PlotGroup
  /** the number in the file that the automatic colour of a series goes by */
  readonly index: number
  readonly values: readonly (number | null)[]
}

/** How bars, areas and bubbles are filled and framed. */
export function readFilling(series: StoredSeries, source: ChartSource): SeriesLook {
  const paint = readSeriesFill(series, source)
  const gradient = toChartGradient(paint)
  const border = readBorder(shapeOf(series.element), source) ?? source.look.borderOf(series.index)
  return {
    color: paint ? cssColor(paint) : transparent,
    gradient,
    ...(border && toBorder(border)),
  }
}

/** Undefined where the series is left empty. */
export function readSeriesFill(
  { element, index }: StoredSeries,
  source: ChartSource,
): PaintColor | BlendedPaint | undefined {
  const fill = findFill(shapeOf(element))
  if (fill?.name === 'a:noFill') return undefined
  return readChartPaint(fill, source) ?? source.look.fillOf(index)
}
