import type { GridComponentOption } from 'echarts/components'
import type { AxisConfig, ScalingConfig } from '../config/axis.ts'
import type { SeriesConfig } from '../config/series.ts'
import { CHART_TYPE, GROUPING } from '../config/vocabulary.ts'
import type { FormatAxis } from '../model.ts'
import { ensureString, isNumber } from '../values.ts'
import { type AxisGaps, belowPlot, besidePlot, convertAxis } from './axis-look.ts'
import { type AcrossAxis, getValueEnds, placeAxis, resolveCrossing } from './axis-place.ts'
import { endsBetweenSteps, getOwnSteps, readStepCount } from './axis-steps.ts'
import { colorSteps } from './color-numbers.ts'
import { drawCurves } from './curves.ts'
import type { PreparedSeries } from './drawn-data.ts'
import { addFacingAxis } from './facing-axis.ts'
import { getPlotGround } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import type { AxisLayout, AxisPlot, PointLabel } from './habits/axis-layout.ts'
import { keepLabelsInside } from './labels-inside.ts'
import type { AxisLabels, AxisOptions, ChartOptions, SeriesOptions } from './library-options.ts'
import { cutIntoPieces } from './line-pieces.ts'
import { makeValueTable } from './make-value-table.ts'
import { lineIcons } from './marker.ts'
import { splitLevels, standNamesUpright } from './name-levels.ts'
import { PointStyleConverter } from './point-styles.ts'
import { convertSpans, countSpanPlaces } from './value-spans.ts'
import type { ValueTable } from './value-table.ts'

/** The library draws higher ones over lower ones; series are at 2 and 3. */
const aboveSeries = 4

/** Charts with an axis of categories and up to two axes of values. */
export abstract class AxisChartOptionConverter extends PointStyleConverter {
  /** made in `convertPlot`, before the first axis */
  #layout!: AxisLayout

  /** Fewer where the chart has spans, such as error bars: each point then has some to draw. */
  protected override get mostPoints(): number {
    const mostPlaces = countSpanPlaces(this.model.ensurePlotArea().getSpans())
    return Math.min(super.mostPoints, mostPlaces * Math.max(1, this.seriesIndexes.length))
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const table = this.#makeTable(frame)
    this.#layout = new this.habits.AxisLayout(this.#describePlot(table), frame)
    const axes = this.convertAxes()
    const plot = {
      series: this.#convertAllSeries(frame),
      grid: this.#convertGrid(axes),
      ...this.#addFacing(axes),
    }
    const { series, ...around } = drawCurves(plot, this.#listCurves(), {
      categories: this.categories.length,
      reachesEnds: this.model.ensureXAxis().getReachesEnds(),
      isLying: !this.#isUpright,
      hasPoints: at => this.getSeriesConfig(at).getType(true) === CHART_TYPE.SCATTER,
    })
    return { ...around, series: table ? [...series, table.toSeries(frame.width)] : series }
  }

  /** The series come first, each at its position, then what is drawn over them. */
  #convertAllSeries(frame: ChartFrame): readonly SeriesOptions[] {
    const { series } = super.convertPlot(frame)
    const cut = series.map((one, at) =>
      cutIntoPieces(one, this.getSeriesConfig(at), this.categoryIndexes),
    )
    const spans = convertSpans(this.model.ensurePlotArea().getSpans(), {
      placeOf: this.getPlaces(),
      positionOf: index => this.seriesIndexes.indexOf(Number(index)),
      isLying: !this.#isUpright,
    })
    const lines = cut.map(({ line }) => keepLabelsInside(line, frame))
    return [...lines, ...spans, ...cut.flatMap(({ pieces }) => pieces)]
  }

  #convertGrid({ xAxis }: Pick<ChartOptions, 'xAxis'>): GridComponentOption {
    const { grid } = this.#layout
    const [below] = [xAxis ?? []].flat()
    const ground = getPlotGround(this.model.ensurePlotArea())
    if (!grid.containLabel) return { ...grid, ...ground }
    const [left, right] = this.#layout.getReach(below?.axisLabel)
    return { ...grid, left: grid.left + left, right: grid.right + right, ...ground }
  }

  /** Curves are placed among all categories. Where some are left out, the series are drawn by their values instead. */
  #listCurves(): unknown[] {
    const isWhole = this.categories.length === this.model.getSeriesCat().length
    return this.series.map((_, at) => isWhole && this.getSeriesConfig(at).getCurve())
  }

  /** Where each category stands among those that are drawn. */
  protected getPlaces(): (index: number) => number | undefined {
    const places = new Map(this.categoryIndexes.map((index, at) => [index, at]))
    return index => places.get(index)
  }

  /** Where categories don't stand side by side, no column could stand below them. */
  #makeTable(frame: ChartFrame): ValueTable | undefined {
    const look = this.model.ensurePlotArea().getValueTable()
    if (!look || !this.#isUpright || this.isPlotted) return undefined
    const { model, categories, categoryIndexes, seriesIndexes } = this
    const columns = categories.map((name, at) => ({
      name: ensureString(name),
      index: categoryIndexes[at]!,
    }))
    const series = seriesIndexes.map((index, position) => ({
      index,
      color: this.getColor(index),
      isLine: lineIcons.has(this.getLegendIcon(position)),
    }))
    return makeValueTable(look, { model, columns, series }, frame)
  }

  #describePlot(table: ValueTable | undefined): AxisPlot {
    return {
      table,
      model: this.model,
      categories: this.categories,
      isUpright: this.#isUpright,
      isPlotted: this.isPlotted,
      getAxisAcross: key => this.getAxisAcross(key),
      writeStep: (axis, value, key) => this.writeStep(axis, value, key),
      listLastLabels: () => this.#listLabels(data => data.length - 1),
      listHighestLabels: () => this.#listLabels(findHighest),
    }
  }

  /** One of each series: `find` tells at which of its values. */
  #listLabels(find: (data: readonly unknown[]) => number): PointLabel[] {
    return this.series.flatMap(({ data }, position) => {
      const config = this.getSeriesConfig(position)
      const label = config.ensureLabel()
      if (label.getHidden()) return []
      const at = find(data)
      const value = data[at]
      return isNumber(value) ? [{ label, value, text: this.writeLabel(value, at, config) }] : []
    })
  }

  protected convertAxes(): Pick<ChartOptions, 'xAxis' | 'yAxis'> {
    if (!this.#isUpright) {
      const names = this.convertCategoryAxis(besidePlot)
      return { xAxis: this.convertValueAxes(belowPlot), yAxis: names }
    }
    const axis = this.convertCategoryAxis(belowPlot)
    this.#layout.useNames(axis)
    const leans = Boolean(axis.axisLabel?.rotate)
    const hasLevels = leans && this.categories.some(name => splitLevels(name).outer.length > 0)
    return {
      // Further lines of a name that leans would lie over the next one.
      xAxis: hasLevels ? standNamesUpright(axis, this.model.ensureXAxis()) : axis,
      yAxis: this.convertValueAxes(besidePlot),
    }
  }

  /** The axis that faces that of the categories is only there where the chart has one. */
  #addFacing(axes: Pick<ChartOptions, 'xAxis' | 'yAxis'>): Pick<ChartOptions, 'xAxis' | 'yAxis'> {
    const facing = this.model.ensurePlotArea().getXAxis2()
    if (!facing) return axes
    return this.#isUpright
      ? { ...axes, xAxis: addFacingAxis(axes.xAxis, facing, belowPlot) }
      : { ...axes, yAxis: addFacingAxis(axes.yAxis, facing, besidePlot) }
  }

  protected convertCategoryAxis(gaps: AxisGaps): AxisOptions {
    const axis = this.model.ensureXAxis()
    const common = convertAxis(axis, gaps)
    const place = placeAxis(axis, getValueEnds(this.model.getCrossedAxis()), gaps.sides)
    const layout = this.#layout
    const fitting = common.axisLabel.show ? layout.fitNames(axis, gaps) : undefined
    const axisLabel = { ...common.axisLabel, ...fitting }
    return {
      type: 'category',
      data: this.categories,
      inverse: axis.ensureScaling().getRevert(),
      ...common,
      axisLabel,
      // Where no names are written, the library would leave out lines as if these had to have room.
      ...(fitting?.show === false && { splitLine: { ...common.splitLine, interval: 0 } }),
      ...(axis.getReachesEnds() && { boundaryGap: false }),
      ...(common.name && { nameGap: layout.getNamesGap(axis, gaps, axisLabel) }),
      ...(gaps === belowPlot ? layout.moveTitle(axis) : layout.layLevel(axis)),
      ...place,
      // Bars would hide names that stand among them.
      ...(place.crossing && { z: aboveSeries }),
    }
  }

  /** Both, so that a series names the second one by its place; one without series is not shown. */
  protected convertValueAxes(gaps: AxisGaps): AxisOptions[] {
    const bias = this.model.calcAxisBias()
    return [
      bias <= 0 ? this.convertValueAxis(this.model.ensureYAxis(), gaps, 'y1') : { show: false },
      bias >= 0 ? this.convertValueAxis(this.model.ensureYAxis2(), gaps, 'y2') : { show: false },
    ]
  }

  protected convertValueAxis(axis: AxisConfig, gaps: AxisGaps, key: FormatAxis): AxisOptions {
    const scaling = axis.ensureScaling()
    const isLog = scaling.getLog() && this.model.ensureChart().getGrouping() === GROUPING.STANDARD
    const common = convertAxis(axis, gaps)
    const { habits } = this
    const layout = this.#layout
    const isBeside = gaps === besidePlot
    const steps = readStepCount(axis)
    const joined = isBeside ? layout.joinSteps(axis) : undefined
    return {
      splitNumber: steps && isBeside ? Math.min(steps, layout.countSteps(axis)) : steps,
      // Bars are as long as their values; points and lines are seen best from close by.
      scale: isLog || !this.hasBars(key),
      ...common,
      ...(common.name && {
        nameGap: isBeside ? layout.getValuesGap(axis, key) : layout.getGapBelow(),
      }),
      ...(isBeside
        ? (layout.layLevel(axis, key) ?? layout.keepInside(axis))
        : layout.moveTitle(axis)),
      axisLabel: common.axisLabel.show
        ? { ...common.axisLabel, ...this.#labelSteps(axis, gaps, key) }
        : common.axisLabel,
      ...(endsBetweenSteps(axis) && { splitLine: { ...common.splitLine, showMaxLine: false } }),
      type: isLog ? 'log' : 'value',
      ...(isLog && habits.keepsLogBase && getLogBase(scaling)),
      min: scaling.getMin(),
      max: scaling.getMax(),
      ...joined,
      ...getOwnSteps(axis),
      ...(habits.turnsValues && scaling.getRevert() && { inverse: true }),
      ...this.#getBarStart(key),
      ...placeAxis(axis, this.getAxisAcross(key), gaps.sides),
    }
  }

  /** The numbers of an axis: not of every step, where there isn't room for all, nor of an end between two steps. */
  #labelSteps(axis: AxisConfig, gaps: AxisGaps, key: FormatAxis): AxisLabels {
    const hasLabel = this.#layout.thinNumbers(axis, gaps, key)
    const openEnd = endsBetweenSteps(axis) ? axis.ensureScaling().getMax() : undefined
    return {
      ...colorSteps(axis.ensureLabel()),
      formatter: (value: unknown) =>
        hasLabel?.(value) === false || value === openEnd ? '' : this.writeStep(axis, value, key),
      ...(hasLabel && { hideOverlap: false }),
    }
  }

  /** Bars grow from where the categories' axis crosses the first axis of values; those on the second from zero. */
  #getBarStart(key: FormatAxis): AxisOptions {
    const crosses = this.model.ensureXAxis().getCrosses()
    if (key !== 'y1' || crosses === null) return {}
    const { min, max } = getValueEnds(this.model.ensureYAxis())
    const start = resolveCrossing(crosses, { min, max })
    return isNumber(start) && start !== 0 ? { startValue: start } : {}
  }

  /** Numbers stand along the horizontal axis instead of categories. */
  protected get isPlotted(): boolean {
    return false
  }

  /** What an axis of values crosses. */
  protected getAxisAcross(_key: FormatAxis): AcrossAxis {
    const axis = this.model.ensureXAxis()
    const last = this.categories.length - 1
    return {
      isReversed: axis.ensureScaling().getRevert(),
      min: 0,
      max: axis.getReachesEnds() ? last : last + 1,
    }
  }

  protected hasBars(_key: FormatAxis): boolean {
    return false
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const options = super.convertSeries(series, config)
    return config.getRightAxis() ? { ...options, [this.valueAxisIndex]: 1 } : options
  }

  /** The option by which a series names its value axis. */
  protected get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return 'yAxisIndex'
  }

  /** The categories stand side by side. */
  get #isUpright(): boolean {
    return this.valueAxisIndex === 'yAxisIndex'
  }
}

function getLogBase(scaling: ScalingConfig): AxisOptions {
  const base = Number(scaling.getLogBase())
  return base > 1 ? { logBase: base } : {}
}

function findHighest(data: readonly unknown[]): number {
  const heights = data.map(value => (isNumber(value) ? value : Number.NEGATIVE_INFINITY))
  return heights.indexOf(Math.max(...heights))
}
