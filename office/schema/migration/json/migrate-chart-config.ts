/*
 * Rewrites an old chart node without changing the one it is given. Titles and series are renewed
 * first, while each series still stands in the sub-chart whose type it depends on; then the
 * sub-charts are joined, the plot area is renewed, and the table is read from the result.
 */
import { joinSubCharts } from '#office/drawing/chart/config/chart.ts'
import { renewPlotArea } from '#office/drawing/chart/config/plot-area.ts'
import { extractData } from '#office/drawing/chart/older-chart-data.ts'
import type { JsonRecord } from '#office/drawing/chart/values.ts'
import { isRecord } from '#office/model/values/records.ts'
import type { JsonNode } from './walk-json-tree.ts'

/** Brings a chart's configuration into today's form, and copies its numbers into a table. */
export function migrateChartConfig(chart: JsonNode): JsonNode {
  const { attrs } = chart
  const config = attrs?.config
  // Without a usable configuration the node stays as it is.
  if (!isRecord(config)) return chart

  const joined = joinSubCharts(renewSubCharts(renewTitles(config)))
  const { plotArea } = joined
  const renewed = isRecord(plotArea) ? { ...joined, plotArea: renewPlotArea(plotArea) } : joined
  // A table that the chart already has wins over the one read from its series.
  const data = attrs?.data ?? extractData(renewed)
  return { ...chart, attrs: { ...attrs, config: renewed, ...(data != null && { data }) } }
}

function renewTitles(config: JsonRecord): JsonRecord {
  // "T" becomes `{ text: 'T' }`; titles of other kinds are kept.
  const titles = ['title', 'subtitle']
    .filter(name => typeof config[name] === 'string')
    .map(name => [name, { text: config[name] }])
  return { ...config, ...Object.fromEntries(titles) }
}

function renewSubCharts(config: JsonRecord): JsonRecord {
  const { plotArea } = config
  if (!isRecord(plotArea) || !Array.isArray(plotArea.subCharts)) return config
  // Entries that aren't records are dropped, and a missing list of series counts as empty.
  const subCharts = plotArea.subCharts.filter(isRecord).map(subChart => {
    const series: readonly unknown[] = Array.isArray(subChart.series) ? subChart.series : []
    const isPie = subChart.type === 'pie'
    return { ...subChart, series: series.filter(isRecord).map(one => renewSeries(one, isPie)) }
  })
  return { ...config, plotArea: { ...plotArea, subCharts } }
}

/** `marker` was true for the usual markers and false for none. Pies get labels with percentages. */
function renewSeries({ marker, ...series }: JsonRecord, isPie: boolean): JsonRecord {
  // False becomes the symbol "none", true and null leave no `marker`, and a record stays. The
  // label comes last, so it replaces one that a pie's series had.
  return {
    ...series,
    ...(marker != null && marker !== true && { marker: marker || { symbol: 'none' } }),
    ...(isPie && { label: { showPercent: true } }),
  }
}
