import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBarSpacing } from './bar-spacing.ts'
import type { ChartConfigJson, ChartJson, ChartTextStyle } from './chart-json.ts'
import { transparent } from './chart-paint.ts'
import { type ChartPlot, readChartPlot } from './chart-plot.ts'
import type { ChartSource } from './chart-source.ts'
import { countCategories, findColumns, toTable } from './chart-table.ts'
import { childValue, isOn } from './child-values.ts'
import { isBubbles, isSideways } from './plot-group.ts'
import { readFontFamily, readTextStyle, readTitle, readTitlePlace } from './read-chart-text.ts'
import { readGround } from './read-ground.ts'
import { readLegend } from './read-legend.ts'
import { readPlotArea } from './read-plot-area.ts'
import type { ReadSeries } from './read-series.ts'
import { inOrder } from './series-order.ts'
import { sizeBubbles } from './size-bubbles.ts'
import type { SpreadSeries } from './spread-dates.ts'

/** Reads `c:chartSpace`; undefined for a chart without series. */
export function readChart(space: XmlElement, colors: ColorSource): ChartJson | undefined {
  const chart = childElement(space, 'c:chart')
  const area = childElement(chart, 'c:plotArea')
  const plot = area && readChartPlot(space, area, colors)
  if (!chart || !plot) return undefined
  const { source, kind, groups, shown, spread } = plot
  const blanks = childValue(chart, 'c:dispBlanksAs')
  const data = toTable(shown, kind === 'scatter')
  const ground = readGround(space, source)
  const textStyle = readTextStyle(childElement(space, 'c:txPr'), source)
  const config: ChartConfigJson = {
    chartType: kind,
    isImported: true,
    ...readForm(plot),
    ...readBarSpacing(groups),
    backgroundColor: readBackground(space, source),
    backgroundGradient: ground.backgroundGradient,
    title: readChartTitle(chart, plot.series, textStyle, source),
    legend: {
      ...readLegend(childElement(chart, 'c:legend'), source),
      ...(hasColoredBars(plot) && { listsBars: true }),
    },
    textStyle: {
      fontSize: usualFontSize,
      fontFamily: readFontFamily('+mn-lt', source),
      color: source.look.textColor,
      ...textStyle,
    },
    plotArea: readPlotArea(plot, data, blanks),
  }
  const frame = { backgroundColor: source.look.background ?? transparent, ...ground }
  const read = { data, config, frame, ...(spread && { columns: listColumns(plot, spread) }) }
  return isBubbles(groups[0]) ? sizeBubbles(shown, read, groups[0].element) : inOrder(read, shown)
}

function listColumns({ series, shown }: ChartPlot, { placeOf }: SpreadSeries): (number | null)[] {
  const columnOf = findColumns(shown, placeOf)
  return Array.from({ length: countCategories(series) }, (_, at) => columnOf(at) ?? null)
}

function readForm({
  groups,
  isUniform,
}: ChartPlot): Pick<ChartConfigJson, 'barDir' | 'grouping' | 'showsShares' | 'isRound'> {
  const stacking = isUniform ? groups[0].stacking : undefined
  return {
    barDir: groups.some(isSideways) ? 'bar' : undefined,
    grouping: stacking && 'stacked',
    showsShares: stacking === 'shares' || undefined,
    isRound: groups.every(({ element }) => element.name === 'c:radarChart') || undefined,
  }
}

/** Whether the bars of a lone series have colours of their own. */
const hasColoredBars = ({ series: [first, ...others], groups: [group] }: ChartPlot) =>
  group.kind === 'bar' &&
  isOn(group.element, 'c:varyColors') &&
  !others.length &&
  first?.config.pointColors?.every(Boolean)

/** A chart as it stands on a page or slide. */
export const withFrame = ({ config, frame, ...chart }: ChartJson): ChartJson => ({
  ...chart,
  config: { ...config, ...frame },
})

/** px of 10 points */
const usualFontSize = 13
/** px of 18 points */
const usualTitleSize = 24
/** of the size that the file gives all texts of the chart */
const sizeOfTitle = 1.2

function readBackground(space: XmlElement, source: ChartSource): string | undefined {
  const fill = findFill(childElement(space, 'c:spPr'))
  if (!fill) return source.look.background
  const paint = readPaint(fill, source)
  return paint ? cssColor(paint) : transparent
}

/** what office programs write where a title has no text of its own */
const unnamedTitle = 'Chart Title'

/**
 * Without a text of its own a chart of one series is titled like the series, unless people deleted that. `usual` is the
 * style of all its texts, which titles outgrow.
 */
function readChartTitle(
  chart: XmlElement,
  series: readonly ReadSeries[],
  usual: ChartTextStyle | undefined,
  source: ColorSource,
): ChartConfigJson['title'] {
  const element = childElement(chart, 'c:title')
  if (isOn(chart, 'c:autoTitleDeleted') && !childElement(element, 'c:tx')) return undefined
  const [only, ...others] = series
  // A pie draws only the first of its series.
  const isOnly = !others.length || only?.group.element.name === 'c:pieChart'
  const automatic = only?.hasOwnName && isOnly ? only.name : ''
  const title = element
    ? readTitle(element, source, automatic || unnamedTitle)
    : automatic && { text: automatic }
  if (!title) return undefined
  const fontSize = usual?.fontSize ? Math.round(usual.fontSize * sizeOfTitle) : usualTitleSize
  return {
    ...title,
    ...readTitlePlace(element),
    ...(element && readGround(element, source)),
    textStyle: { fontSize, ...title.textStyle },
  }
}
