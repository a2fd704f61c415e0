import { isDefined, isNumber, type JsonRecord } from '../values.ts'
import type { AxisConfig } from './axis.ts'
import type { ChartConfigItem, ConfigItemList } from './config-item.ts'
import { flag, plain } from './config-keys.ts'
import { listPart, part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { SeriesConfig } from './series.ts'
import { BLANK_AS, type BlankAs, DEFAULT } from './vocabulary.ts'

/** May have gaps: only the series with settings of their own are made. */
export type SeriesList = (SeriesConfig | null | undefined)[]

export class PlotAreaConfig extends defineConfigItem('plotArea', {
  parts: {
    xAxis: part<AxisConfig>('axis'),
    yAxis: part<AxisConfig>('axis'),
    yAxis2: part<AxisConfig>('axis'),
    series: listPart('series'),
    layout: part<LayoutConfig>('layout'),
  },
  keys: {
    blankAs: plain<BlankAs>(DEFAULT.BLANK_AS),
    useRowHeader: flag(true),
    useColumnHeader: flag(true),
    switchRowColumn: flag(false),
  },
}) {
  getSeries(index: number): SeriesConfig | null
  getSeries(): SeriesList | null
  getSeries(index?: number): SeriesConfig | SeriesList | null {
    const list = this.getSubConfig('series') as SeriesList | undefined
    return (isNumber(index) ? list?.[index] : list) ?? null
  }

  ensureSeries(index: number, raw?: unknown): SeriesConfig
  ensureSeries(): SeriesList
  ensureSeries(index?: number, raw?: unknown): SeriesConfig | SeriesList {
    const list = this.getSeries() ?? this._ensureSeries([])
    if (!isNumber(index)) return list
    list[index] ??= this.createSubConfig('series', [raw, index]) as SeriesConfig
    return list[index]
  }

  getSeriesCount(): number {
    return this.getChartInfo().getSeriesCount()
  }

  override ensureSubConfig(name: string, raw?: unknown): ChartConfigItem | ConfigItemList {
    if (name !== 'series') return super.ensureSubConfig(name, raw)
    return this.getSeries() ?? this._ensureSeries(raw)
  }

  private _ensureSeries(raw: unknown): SeriesList {
    const entries: unknown[] = Array.isArray(raw) ? raw : []
    const list = entries.map((entry, index) => this.createSubConfig('series', [entry, index]))
    return this.setSubConfig('series', list as SeriesList, true)
  }

  protected override computeSubConfig(name: string, withData: boolean): unknown {
    if (name !== 'series') return super.computeSubConfig(name, withData)
    const series = Array.from({ length: this.getSeriesCount() }, (_, at) => this.ensureSeries(at))
    return series.map(item => item.compute(withData))
  }

  protected override readRaw(raw: unknown): JsonRecord | null {
    const json = super.readRaw(raw)
    return json && hasOldKeys(json) ? renewPlotArea(json) : json
  }
}

/** The margins around the plot area in centimetres, where a chart sets them itself. */
export class LayoutConfig extends defineConfigItem('layout', {
  keys: {
    enabled: plain(false),
    top: plain<number | null>(null),
    left: plain<number | null>(null),
    right: plain<number | null>(null),
    bottom: plain<number | null>(null),
  },
}) {}

function hasOldKeys(json: JsonRecord): boolean {
  const { nonNumericAsZero, zeroStart, xAxisTitle, yAxisTitle } = json
  return isDefined(nonNumericAsZero) || Boolean(zeroStart || xAxisTitle || yAxisTitle)
}

/** Older plot areas hold the axes' titles themselves, and one switch to start all axes at zero. */
function renewPlotArea(json: JsonRecord): JsonRecord {
  const { nonNumericAsZero, zeroStart, xAxisTitle, yAxisTitle, ...rest } = json
  const renewed: Record<string, unknown> = rest
  if (!isDefined(renewed.blankAs) && isDefined(nonNumericAsZero)) {
    renewed.blankAs = nonNumericAsZero === true ? BLANK_AS.ZERO : BLANK_AS.GAP
  }
  const setAxis = (name: string, title?: unknown) => {
    if (isDefined(renewed[name]) || !(title || zeroStart)) return
    renewed[name] = { ...(title ? { title } : {}), ...(zeroStart ? { scaling: { min: 0 } } : {}) }
  }
  setAxis('xAxis', xAxisTitle)
  setAxis('yAxis', yAxisTitle)
  setAxis('yAxis2')
  return renewed
}
