/*
 * Holds the settings of a chart's plot area with its axes, series, margins and table of values,
 * and brings older JSON into the present form. Single parts go through the accessors of the base
 * class, while the series are a list under one part name and need overrides for reading and
 * computing. That list is filled from the JSON or on demand, and may be shorter than the number of
 * series in the chart until it is computed.
 */
import type { ChartLayoutJson, ChartPlotAreaJson } from '../chart-json.ts'
import { isDefined, isNumber, type JsonRecord } from '../values.ts'
import type { AxisConfig } from './axis.ts'
import { ChartConfigItem } from './config-item.ts'
import { GroundConfig } from './ground.ts'
import type { SeriesConfig } from './series.ts'
import type { ValueTableConfig } from './value-table.ts'
import { BLANK_AS, type BlankAs, DEFAULT } from './vocabulary.ts'

/** May have gaps: only the series with settings of their own are made. */
export type SeriesList = (SeriesConfig | null | undefined)[]

export class PlotAreaConfig extends GroundConfig<ChartPlotAreaJson> {
  static override readonly configName = 'plotArea'
  static override readonly configList = [
    'blankAs',
    'useRowHeader',
    'useColumnHeader',
    'switchRowColumn',
    'spans',
    'place',
    ...GroundConfig.configList,
  ]
  static override readonly subConfigList = [
    'xAxis',
    'xAxis2',
    'yAxis',
    'yAxis2',
    'series',
    'layout',
    'valueTable',
  ]

  readonly getBlankAs = this.getter<BlankAs>('blankAs', DEFAULT.BLANK_AS)
  readonly setBlankAs = this.setter<BlankAs>('blankAs')
  readonly getUseRowHeader = this.getter('useRowHeader', true)
  readonly setUseRowHeader = this.flagSetter('useRowHeader')
  readonly getUseColumnHeader = this.getter('useColumnHeader', true)
  readonly setUseColumnHeader = this.flagSetter('useColumnHeader')
  readonly getSwitchRowColumn = this.getter('switchRowColumn', false)
  readonly setSwitchRowColumn = this.flagSetter('switchRowColumn')
  /** Lines and boxes between two values each. */
  readonly getSpans = this.getter<readonly unknown[] | null>('spans', null)

  /** Where the file has the plot area: `left`, `top`, `width` and `height` in shares of the chart. */
  readonly getPlace = this.getter<unknown>('place', null)

  readonly getXAxis = this.itemGetter<AxisConfig>('xAxis')
  /**
   * The second argument is given where the part's name differs from the class's: all four axes
   * share `axis`, while `layout` needs none.
   */
  readonly ensureXAxis = this.itemMaker<AxisConfig>('xAxis', 'axis')
  /** Faces the first one, at the other end of the values. */
  readonly getXAxis2 = this.itemGetter<AxisConfig>('xAxis2')
  readonly ensureXAxis2 = this.itemMaker<AxisConfig>('xAxis2', 'axis')
  readonly getYAxis = this.itemGetter<AxisConfig>('yAxis')
  readonly ensureYAxis = this.itemMaker<AxisConfig>('yAxis', 'axis')
  readonly getYAxis2 = this.itemGetter<AxisConfig>('yAxis2')
  readonly ensureYAxis2 = this.itemMaker<AxisConfig>('yAxis2', 'axis')
  readonly getLayout = this.itemGetter<LayoutConfig>('layout')
  readonly ensureLayout = this.itemMaker<LayoutConfig>('layout')

  /** The values, written below the plot area. */
  readonly getValueTable = this.itemGetter<ValueTableConfig>('valueTable')
  readonly ensureValueTable = this.itemMaker<ValueTableConfig>('valueTable')

  getSeries(index: number): SeriesConfig | null
  getSeries(): SeriesList | null
  /**
   * Makes nothing: a missing list, a gap and an index past the end all give null. Index 0 counts
   * as an index, since the test is for a number and not for truth.
   */
  getSeries(index?: number): SeriesConfig | SeriesList | null {
    const list = this.getSubConfig('series') as SeriesList | undefined
    return (isNumber(index) ? list?.[index] : list) ?? null
  }

  ensureSeries(index: number, raw?: unknown): SeriesConfig
  ensureSeries(): SeriesList
  /**
   * Makes the list first if there is none, then the series if its place is empty. `raw` counts
   * only for a series made here; one that exists is returned unchanged. Asking an empty list for
   * index 3 makes its length 4 and leaves places 0 to 2 as gaps.
   */
  ensureSeries(index?: number, raw?: unknown): SeriesConfig | SeriesList {
    const list = this.getSeries() ?? this.#makeSeries([])
    if (!isNumber(index)) return list
    list[index] ??= this.createSubConfig('series', [raw, index]) as SeriesConfig
    return list[index]
  }

  /**
   * Comes from the chart's information, not from the length of the list, which may have gaps or
   * end earlier.
   */
  getSeriesCount(): number {
    return this.getChartInfo().getSeriesCount()
  }

  protected override readSubConfig(name: string, raw: unknown): void {
    if (name === 'series') this.#makeSeries(raw)
    else super.readSubConfig(name, raw)
  }

  /**
   * Anything but an array gives an empty list. Each entry is made with its index, because a series
   * finds its palette colour and its data by its place. `ensureSeries` writes into the list
   * returned here, so it has to be the stored one and not a copy.
   */
  #makeSeries(raw: unknown): SeriesList {
    const entries: unknown[] = Array.isArray(raw) ? raw : []
    const list = entries.map((entry, index) => this.createSubConfig('series', [entry, index]))
    return this.setSubConfig('series', list as SeriesList, true)
  }

  protected override computeSubConfig(name: string, withData: boolean): unknown {
    // Most charts have neither: what isn't there is not to be made, as it would be drawn.
    if (name === 'xAxis2') return this.getXAxis2()?.compute(withData)
    if (name === 'valueTable') return this.getValueTable()?.compute(withData)
    if (name !== 'series') return super.computeSubConfig(name, withData)
    // Computing fills the gaps for good, since `ensureSeries` stores what it makes. With one
    // series in the list and a count of 3, those at 1 and 2 are made here. Entries at or beyond
    // the count are left out of the result.
    const series = Array.from({ length: this.getSeriesCount() }, (_, at) => this.ensureSeries(at))
    return series.map(item => item.compute(withData))
  }

  /**
   * Older keys are replaced right after the base class has read the JSON; null passes through.
   */
  protected override readRaw(raw: unknown): JsonRecord | null {
    const json = super.readRaw(raw)
    return json && renewPlotArea(json)
  }
}

/** The margins around the plot area in centimetres, where a chart sets them itself. */
export class LayoutConfig extends ChartConfigItem<ChartLayoutJson> {
  static override readonly configName = 'layout'
  static override readonly configList = ['enabled', 'isInner', 'top', 'left', 'right', 'bottom']

  readonly getEnabled = this.getter('enabled', false)
  readonly setEnabled = this.setter<boolean>('enabled')
  /** They hold the labels and titles of the axes. */
  readonly getIsInner = this.getter('isInner', false)
  readonly getTop = this.getter<number | null>('top', null)
  readonly setTop = this.setter<number>('top')
  readonly getLeft = this.getter<number | null>('left', null)
  readonly setLeft = this.setter<number>('left')
  readonly getRight = this.getter<number | null>('right', null)
  readonly setRight = this.setter<number>('right')
  readonly getBottom = this.getter<number | null>('bottom', null)
  readonly setBottom = this.setter<number>('bottom')
}

/**
 * `nonNumericAsZero` counts even when false, because false still has to become a `blankAs` of its
 * own. A false `zeroStart` or an empty title carries nothing over, so for these only a truthy
 * value matters.
 */
function hasOldKeys(json: JsonRecord): boolean {
  const { nonNumericAsZero, zeroStart, xAxisTitle, yAxisTitle } = json
  return isDefined(nonNumericAsZero) || Boolean(zeroStart || xAxisTitle || yAxisTitle)
}

/** Older plot areas hold the axes' titles themselves, and one switch to start all axes at zero. */
export function renewPlotArea(json: JsonRecord): JsonRecord {
  // JSON without older keys comes back as the same object. Otherwise the result is a shallow copy
  // without the four old keys, and the input stays unchanged.
  if (!hasOldKeys(json)) return json
  const { nonNumericAsZero, zeroStart, xAxisTitle, yAxisTitle, ...rest } = json
  const renewed: Record<string, unknown> = rest
  // A stored `blankAs` wins over the old switch. Only exactly true becomes `ZERO`; other defined
  // values become `GAP`.
  if (!isDefined(renewed.blankAs) && isDefined(nonNumericAsZero)) {
    renewed.blankAs = nonNumericAsZero === true ? BLANK_AS.ZERO : BLANK_AS.GAP
  }
  // An axis that is already there stays as it is, and one with neither title nor zero start isn't
  // made. With `zeroStart` true and an `xAxisTitle`, `xAxis` gets that title and a `scaling` whose
  // `min` is 0, while `yAxis` gets the scaling alone.
  const setAxis = (name: string, title?: unknown) => {
    if (isDefined(renewed[name]) || !(title || zeroStart)) return
    renewed[name] = { ...(title ? { title } : {}), ...(zeroStart ? { scaling: { min: 0 } } : {}) }
  }
  setAxis('xAxis', xAxisTitle)
  setAxis('yAxis', yAxisTitle)
  // Has no old title, so it is made only for `zeroStart`.
  setAxis('yAxis2')
  return renewed
}
