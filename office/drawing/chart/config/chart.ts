import { isRecord } from '#office/model/values/records.ts'
import type { ChartConfigJson } from '../chart-json.ts'
import type { ChartGradient } from '../gradient.ts'
import { isDefined, isNumber, type JsonRecord } from '../values.ts'
import { FramedConfig } from './ground.ts'
import type { LegendConfig } from './legend.ts'
import type { PlotAreaConfig } from './plot-area.ts'
import type { TextStyleConfig } from './text-style.ts'
import type { TitleConfig } from './title.ts'
import {
  type BarDirection,
  CHART_TYPE,
  type ChartType,
  DEFAULT,
  DIRECTION,
  type Grouping,
} from './vocabulary.ts'

/** The root of a chart's configuration. */
export class ChartConfig extends FramedConfig<ChartConfigJson> {
  static override readonly configName = 'chart'
  static override readonly configList = [
    'backgroundColor',
    'backgroundGradient',
    'chartType',
    'barDir',
    'grouping',
    'isRound',
    'gapWidth',
    'overlap',
    'gapWidth2',
    'overlap2',
    'isImported',
    ...FramedConfig.configList,
  ]
  static override readonly subConfigList = ['plotArea', 'title', 'subtitle', 'legend', 'textStyle']

  readonly getBackgroundColor = this.getter<string>('backgroundColor', DEFAULT.BACKGROUND)
  readonly setBackgroundColor = this.setter<string>('backgroundColor')
  /** instead of the colour */
  readonly getBackgroundGradient = this.getter<ChartGradient | null>('backgroundGradient', null)
  readonly getChartType = this.getter<ChartType>('chartType', DEFAULT.TYPE)
  readonly setChartType = this.setter<ChartType>('chartType')
  // Short names for code; `getValue` and `setValue` look for the ones above, by the key.
  readonly getType = this.getChartType
  readonly setType = this.setChartType
  readonly getBarDir = this.getter<BarDirection>('barDir', DEFAULT.BAR_DIR)
  readonly setBarDir = this.setter<BarDirection>('barDir')
  readonly getGrouping = this.getter<Grouping>('grouping', DEFAULT.GROUPING)
  readonly setGrouping = this.setter<Grouping>('grouping')
  /** Lines or areas make a radar chart, with the categories around its middle. */
  readonly getIsRound = this.getter('isRound', false)

  /** Percent of a bar's width between two categories; none where the chart leaves it open. */
  readonly getGapWidth = this.getter<number | null>('gapWidth', null)
  /** Percent of a bar's width that it shares with the next one; a gap when negative. */
  readonly getOverlap = this.getter('overlap', 0)
  /** Gap and overlap of the bars on the second axis, where they differ. */
  readonly getGapWidth2 = this.getter<number | null>('gapWidth2', () => this.getGapWidth())
  readonly getOverlap2 = this.getter<number>('overlap2', () => this.getOverlap())

  /** It comes from an office file, and is drawn as office programs do where they have other habits. */
  readonly getIsImported = this.getter('isImported', false)

  readonly getPlotArea = this.itemGetter<PlotAreaConfig>('plotArea')
  readonly ensurePlotArea = this.itemMaker<PlotAreaConfig>('plotArea')
  readonly getTitle = this.itemGetter<TitleConfig>('title')
  readonly ensureTitle = this.itemMaker<TitleConfig>('title', 'title', 'title')
  readonly getSubtitle = this.itemGetter<TitleConfig>('subtitle')
  readonly ensureSubtitle = this.itemMaker<TitleConfig>('subtitle', 'title', 'subtitle')
  readonly getLegend = this.itemGetter<LegendConfig>('legend')
  readonly ensureLegend = this.itemMaker<LegendConfig>('legend')
  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle', 'textStyle', 'global')

  protected override readRaw(raw: unknown): JsonRecord | null {
    const json = super.readRaw(raw)
    return json && joinSubCharts(json)
  }
}

/** Whether bars stand side by side, and don't lie above each other. */
export const hasUprightBars = (chart: ChartConfig): boolean => chart.getBarDir() === DIRECTION.COL

/** Older charts keep their series apart by type, each with its place among all of them. */
export function joinSubCharts(chart: JsonRecord): JsonRecord {
  const { plotArea } = chart
  if (!isRecord(plotArea) || plotArea.series) return chart
  const listed = plotArea.subCharts
  if (!Array.isArray(listed) || listed.length === 0) return chart

  const subCharts: readonly JsonRecord[] = listed.filter(isRecord)
  const joined: Record<string, unknown> = { ...chart }
  const series = subCharts.flatMap(({ type, series: own }): JsonRecord[] =>
    Array.isArray(own) ? own.filter(isRecord).map(one => ({ ...one, type })) : [],
  )
  for (const { barDir, grouping } of subCharts) {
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
