import { isDefined, isNumber, isRecord, type JsonRecord } from '../values.ts'
import { plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { LegendConfig } from './legend.ts'
import type { PlotAreaConfig } from './plot-area.ts'
import type { TextStyleConfig } from './text-style.ts'
import type { TitleConfig } from './title.ts'
import {
  type BarDirection,
  CHART_TYPE,
  type ChartType,
  DEFAULT,
  type Grouping,
} from './vocabulary.ts'

/** The root of a chart's configuration. */
export class ChartConfig extends defineConfigItem('chart', {
  parts: {
    plotArea: part<PlotAreaConfig>('plotArea'),
    title: part<TitleConfig>('title', 'title'),
    subtitle: part<TitleConfig>('title', 'subtitle'),
    legend: part<LegendConfig>('legend'),
    textStyle: part<TextStyleConfig>('textStyle', 'global'),
  },
  keys: {
    backgroundColor: plain<string>(DEFAULT.BACKGROUND),
    chartType: plain<ChartType>(DEFAULT.TYPE),
    barDir: plain<BarDirection>(DEFAULT.BAR_DIR),
    grouping: plain<Grouping>(DEFAULT.GROUPING),
  },
  aliases: { type: 'chartType' },
}) {
  protected override readRaw(raw: unknown): JsonRecord | null {
    const json = super.readRaw(raw)
    const plotArea = json?.plotArea
    if (!json || !isRecord(plotArea) || plotArea.series) return json
    const { subCharts } = plotArea
    return Array.isArray(subCharts) && subCharts.length
      ? joinSubCharts(json, plotArea, subCharts.filter(isRecord))
      : json
  }
}

/** Older charts keep their series apart by type, each with its place among all of them. */
function joinSubCharts(
  chart: JsonRecord,
  plotArea: JsonRecord,
  subCharts: readonly JsonRecord[],
): JsonRecord {
  const joined: Record<string, unknown> = { ...chart }
  const series: JsonRecord[] = []
  for (const { type, series: own, barDir, grouping } of subCharts) {
    if (Array.isArray(own)) series.push(...own.filter(isRecord).map(one => ({ ...one, type })))
    if (isDefined(barDir)) joined.barDir = barDir
    if (isDefined(grouping)) joined.grouping = grouping
  }
  series.sort((a, b) => placeOf(a) - placeOf(b))
  const { subCharts: _replaced, ...rest } = plotArea
  joined.plotArea = { ...rest, series }
  joined.chartType = subCharts.length > 1 ? CHART_TYPE.HYBRID : subCharts[0]?.type
  return joined
}

function placeOf(series: JsonRecord): number {
  return isNumber(series.index) ? series.index : 0
}
