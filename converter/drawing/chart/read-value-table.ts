import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import type { ChartSeriesJson, ChartValueTableJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { isOn } from './child-values.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import { readTextStyle } from './read-chart-text.ts'
import type { ReadSeries } from './read-series.ts'

/** Reads `c:dTable`, the table of values below a chart, which lists the series of the file alone. */
export function readValueTable(
  plot: XmlElement,
  own: readonly ReadSeries[],
  source: ChartSource,
): ChartValueTableJson | undefined {
  const table = childElement(plot, 'c:dTable')
  if (!table) return undefined
  const fill = findFill(childElement(childElement(table, 'c:spPr'), 'a:ln'))
  const line = readPaint(fill, source)
  const hasLine = fill?.name !== 'a:noFill'
  const shows = (name: string) => (hasLine && isOn(table, name)) || undefined
  return {
    hasKeys: isOn(table, 'c:showKeys') || undefined,
    hasRowLines: shows('c:showHorzBorder'),
    hasColumnLines: shows('c:showVertBorder'),
    hasOutline: shows('c:showOutline'),
    lineColor: line ? cssColor(line) : source.look.gridColor,
    series: own.map((_, at) => at),
    textStyle: readTextStyle(childElement(table, 'c:txPr'), source),
  }
}

/** What the table has of a series, where it isn't what the chart draws. */
export type TableValues = Pick<ChartSeriesJson, 'tableNumbers' | 'tableValues'>

/** `isSpread` says that the chart also has places for the days between its dates, for which `values` has nothing. */
export function readTableValues(
  { group, format, values }: ReadSeries,
  isSpread: boolean,
): TableValues {
  return {
    tableNumbers: readNumberShape(format) ?? plainNumbers,
    tableValues: group.stacking === 'shares' && !isSpread ? values : undefined,
  }
}
