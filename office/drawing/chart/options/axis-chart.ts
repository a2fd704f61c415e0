import type { Size } from '#common/size.ts'
import { isPaintColor } from '../../paint-color.ts'
import type { AxisConfig } from '../config/axis.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { TitleConfig } from '../config/title.ts'
import { GROUPING } from '../config/vocabulary.ts'
import { toLinearGradient } from '../gradient.ts'
import type { FormatAxis } from '../model.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { isEmpty, isNumber } from '../values.ts'
import { type AxisGaps, belowPlot, besidePlot, convertAxis, getTitleStyle } from './axis-look.ts'
import { type AcrossAxis, placeAxis, type Side } from './axis-place.ts'
import { getOwnSteps, getStepText, joinSteps, thinSteps } from './axis-steps.ts'
import { ChartOptionConverter, type PreparedSeries, type ShownValue } from './converter.ts'
import { cutName } from './cut-name.ts'
import { addFacingAxis } from './facing-axis.ts'
import { getBorder, getPlotGround, getPointGradient } from './filling.ts'
import { fitNames, fitNamesBeside, getNamesHeight, type NamesBeside } from './fit-names.ts'
import type { ChartFrame } from './frame.ts'
import { getLevelTitle } from './level-title.ts'
import type { AxisOptions, ChartOptions, ItemStyle, SeriesOptions } from './library-options.ts'
import { getTextWidth } from './measure-lines.ts'
import { splitLevels, standNamesUpright } from './name-levels.ts'
import { toTextOptions } from './text-style.ts'
import { convertSpans, countSpanPlaces } from './value-spans.ts'

/** px that the labels of the values take up beside the plot area, as a rule */
const valueLabelWidth = 36
const aboveSeries = 4
/** px between an axis, or its labels, and its title */
const titleGap = 8
/** A title of more lines comes from a damaged file, and would leave the plot area no room. */
const mostTitleLines = 8

/** Charts with an axis of categories and up to two axes of values. */
export abstract class AxisChartOptionConverter extends ChartOptionConverter {
  /** px of the whole chart */
  #chart: Size = { width: 0, height: 0 }
  /** px of the plot area, roughly */
  #width = 0
  /** px from the chart's left to the middle of the plot area, roughly */
  #middle = 0
  /** px of the plot area with its labels */
  #height = 0
  /** px of the names below the plot area, roughly */
  #namesHeight = 0
  /** of lying bars */
  #names: NamesBeside = { axisLabel: undefined, width: 0 }
  /** px between the plot area with its labels and titles and the chart's edges */
  #bound: PlotBound = { top: 0, left: 0, right: 0, bottom: 0 }

  protected override get mostPoints(): number {
    const mostPlaces = countSpanPlaces(this.model.ensurePlotArea().getSpans())
    return Math.min(super.mostPoints, mostPlaces * this.seriesIndexes.length)
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    this.#chart = frame
    const grid = this.#convertGrid(frame)
    const room = frame.width - grid.left - grid.right
    this.#bound = frame.bound
    this.#height = frame.height - grid.top - (grid.containLabel ? grid.bottom : 0)
    if (this.isImported && !this.#isUpright) {
      this.#names = fitNamesBeside(this.model.ensureXAxis(), this.categories, {
        width: grid.containLabel ? room : grid.left,
        height: this.#height / Math.max(1, this.categories.length),
      })
    }
    this.#width = grid.containLabel ? room - this.#getLabelsWidth() : room
    const atLeft = grid.containLabel ? this.#getLabelsWidth(['left']) : 0
    this.#middle = grid.left + atLeft + this.#width / 2
    const axes = this.convertAxes()
    const left = grid.left + (grid.containLabel ? this.#getLean(axes.xAxis) : 0)
    const plotArea = this.model.ensurePlotArea()
    const { series } = super.convertPlot(frame)
    const spans = convertSpans(plotArea.getSpans(), {
      placeOf: this.getPlaces(),
      positionOf: index => this.seriesIndexes.indexOf(Number(index)),
      isLying: !this.#isUpright,
    })
    return {
      series: [...series, ...spans],
      grid: { ...grid, left, ...getPlotGround(plotArea) },
      ...this.#addFacing(axes),
    }
  }

  /** Where each category stands among those that are drawn. */
  protected getPlaces(): (index: number) => number | undefined {
    const places = new Map(this.categoryIndexes.map((index, at) => [index, at]))
    return index => places.get(index)
  }

  /** How far the leftmost of leaning names reaches beyond the labels of the values. */
  #getLean(across: unknown): number {
    const { axisLabel } = across as {
      axisLabel?: { show: boolean; rotate?: number; width?: number }
    }
    if (!this.isImported || !axisLabel?.show || !axisLabel.rotate || axisLabel.rotate < 0) return 0
    const [names, values] = [this.model.ensureXAxis(), this.model.ensureYAxis()]
    const style = toTextOptions(names.ensureLabel().ensureTextStyle())
    const first = this.categories.at(names.ensureScaling().getRevert() ? -1 : 0)
    const whole = getTextWidth(String(first ?? ''), style)
    const width = Math.min(whole, axisLabel.width ?? whole)
    const reach = width * Math.cos((axisLabel.rotate * Math.PI) / 180)
    const toFirst = names.getReachesEnds() ? 0 : this.#categoryWidth / 2
    const beside = this.#getSide('y1') === 'left' ? this.#getLabelWidth(values, 'y1') : 0
    return Math.max(0, reach - toFirst - beside)
  }

  protected convertAxes(): Pick<ChartOptions, 'xAxis' | 'yAxis'> {
    const axis = this.convertCategoryAxis(belowPlot)
    if (this.isImported && !axis.crossing) {
      this.#namesHeight = getNamesHeight(axis.axisLabel, this.categories)
    }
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
      ? { ...axes, xAxis: addFacingAxis(axes.xAxis as AxisOptions, facing, belowPlot) }
      : { ...axes, yAxis: addFacingAxis(axes.yAxis as AxisOptions, facing, besidePlot) }
  }

  protected convertCategoryAxis(gaps: AxisGaps): AxisOptions {
    const axis = this.model.ensureXAxis()
    const common = convertAxis(axis, gaps)
    const isOnSecond = this.model.calcAxisBias() > 0
    const valueAxis = isOnSecond ? this.model.ensureYAxis2() : this.model.ensureYAxis()
    const place = placeAxis(axis, getValueEnds(valueAxis), gaps.sides)
    const isShown = gaps === belowPlot && common.axisLabel.show
    const room = { width: this.#categoryWidth, height: this.#height }
    const fitting = isShown
      ? fitNames(axis, this.categories, room, this.isImported)
      : this.#names.axisLabel
    return {
      type: 'category',
      data: this.categories,
      inverse: axis.ensureScaling().getRevert(),
      ...common,
      ...(fitting && { axisLabel: { ...common.axisLabel, ...fitting } }),
      ...(axis.getReachesEnds() && { boundaryGap: false }),
      ...(this.isImported && common.name && { nameGap: this.#fitNamesTitle(axis, gaps) }),
      ...(gaps === belowPlot && this.#moveTitle(axis)),
      ...(gaps === besidePlot && this.#layLevel(axis, this.#getLabelsWidth())),
      ...place,
      // Bars would hide names that stand among them.
      ...(place.crossing && { z: aboveSeries }),
    }
  }

  /** px between the axis of the categories and its title. */
  #fitNamesTitle(axis: AxisConfig, gaps: AxisGaps): number {
    const label = axis.ensureLabel()
    if (label.getHidden()) return titleGap
    if (gaps === belowPlot) return gaps.nameGap
    const usual = gaps.margin + this.#names.width + titleGap
    if (!this.#hasInnerPlace) return usual
    const height = this.#getTitleHeight(axis.ensureTitle())
    return Math.min(usual, Math.max(titleGap, this.#bound.left - height))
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
    const hasLabel = this.isImported ? this.#thinLabels(axis, gaps, key) : undefined
    const formatter = (value: unknown) =>
      hasLabel?.(value) === false ? '' : this.#writeStep(axis, value, key)
    // A file may hold a text here, with which the library draws nothing at all.
    const steps = Number(axis.getTickNumber()) || undefined
    const hasFewRows = this.isImported && gaps === besidePlot
    const joined = hasFewRows ? joinSteps(axis, this.#countMostSteps(axis)) : undefined
    return {
      splitNumber: steps && gaps === besidePlot ? Math.min(steps, this.#countRows(axis)) : steps,
      // Bars are as long as their values; points and lines are seen best from close by.
      scale: isLog || !this.hasBars(key),
      ...common,
      ...(common.name && gaps === besidePlot && { nameGap: this.#fitTitle(axis, key) }),
      ...(gaps === belowPlot && this.#moveTitle(axis)),
      ...(gaps === besidePlot && this.#layLevel(axis, this.#getLabelWidth(axis, key))),
      axisLabel: common.axisLabel.show
        ? { ...common.axisLabel, formatter, ...(hasLabel && { hideOverlap: false }) }
        : common.axisLabel,
      type: isLog ? 'log' : 'value',
      min: scaling.getMin(),
      max: scaling.getMax(),
      ...(joined && { interval: joined.interval, max: joined.max }),
      ...getOwnSteps(axis),
      ...(this.isImported && scaling.getRevert() && { inverse: true }),
      ...this.#getBarStart(key),
      ...placeAxis(axis, this.getAxisAcross(key), gaps.sides),
    }
  }

  #writeStep(axis: AxisConfig, value: unknown, key: FormatAxis): string {
    return getStepText(axis, value) ?? this.format(value, key)
  }

  /** Tells which numbers are written, where they haven't all room. */
  #thinLabels(axis: AxisConfig, gaps: AxisGaps, key: FormatAxis) {
    const label = axis.ensureLabel()
    if (label.getHidden() || label.getRotate()) return undefined
    const style = toTextOptions(label.ensureTextStyle())
    if (gaps === besidePlot) {
      return axis.getStep() ? thinSteps(axis, this.#height, style.fontSize) : undefined
    }
    const { min, max } = getValueEnds(axis)
    const texts = [min, max, axis.getStep()].map(value => this.#writeStep(axis, value ?? 0, key))
    const longest = Math.max(...texts.map(text => getTextWidth(text, style)))
    return thinSteps(axis, this.#width, longest + titleGap)
  }

  /** A title stands at its usual distance, or closer where the chart's edge would cut it off. */
  #fitTitle(axis: AxisConfig, key: FormatAxis): number {
    const title = axis.ensureTitle()
    const side = this.#getSide(key)
    const beside = this.#bound[side] - this.#getTitleHeight(title)
    const room = this.#hasInnerPlace
      ? beside
      : beside + this.#getTitleRoom(title, side) + this.#getLabelWidth(axis, key)
    // Further out the title would stand on a legend.
    const isClose = this.isImported && (side === 'right' || axis.ensureLabel().getHidden())
    const usual = isClose ? this.#getLabelWidth(axis, key) + titleGap : besidePlot.nameGap
    return Math.min(besidePlot.nameGap, usual, room)
  }

  /** Titles below the plot area stand in its middle, unless the file has them elsewhere. */
  #moveTitle(axis: AxisConfig): Pick<AxisOptions, 'nameTextStyle'> | undefined {
    const title = axis.ensureTitle()
    const left = title.getLeft()
    if (!isNumber(left)) return undefined
    const name = cutName(title.getText())
    const style = getTitleStyle(title, name)
    const width = Math.max(...name.split('\n').map(line => getTextWidth(line, style)))
    const start = Math.max(0, Math.min(left * this.#chart.width, this.#chart.width - width))
    // The library has the text with its padding in the middle.
    const padding = 2 * (start + width / 2 - this.#middle)
    return {
      nameTextStyle: { ...style, padding: [0, Math.max(0, -padding), 0, Math.max(0, padding)] },
    }
  }

  /** Titles beside the plot area are turned, unless the file has them level. */
  #layLevel(axis: AxisConfig, labelsWidth: number): AxisOptions | undefined {
    const title = getLevelTitle(axis.ensureTitle(), this.#chart.width)
    if (!title) return undefined
    const nameTextStyle = getTitleStyle(axis.ensureTitle(), title.name)
    const options = {
      name: title.name,
      nameTextStyle,
      nameRotate: 0,
      nameGap: labelsWidth + titleGap,
    }
    const top = axis.ensureTitle().getTop()
    if (!isNumber(top)) return options
    // The library begins in the middle of the axis, and goes on from there by the padding.
    const padding = [top * this.#chart.height - this.#bound.top - this.#height / 2, 0, 0, 0]
    return { ...options, nameTextStyle: { ...nameTextStyle, verticalAlign: 'top', padding } }
  }

  /** Of an axis of values, with the distance of its labels. */
  #getLabelWidth(axis: AxisConfig, key: FormatAxis): number {
    const label = axis.ensureLabel()
    if (label.getHidden()) return 0
    const largest = this.#writeStep(axis, axis.ensureScaling().getMax() ?? 0, key)
    return besidePlot.margin + getTextWidth(largest, toTextOptions(label.ensureTextStyle()))
  }

  /** Of all that stands beside the plot area, at these sides of it. */
  #getLabelsWidth(sides: readonly Side[] = besidePlot.sides): number {
    const bias = this.model.calcAxisBias()
    if (!this.isImported) return valueLabelWidth
    if (!this.#isUpright) return besidePlot.margin + this.#names.width
    const widthOf = (axis: AxisConfig, key: FormatAxis) =>
      sides.includes(this.#getSide(key)) ? this.#getLabelWidth(axis, key) : 0
    const first = bias <= 0 ? widthOf(this.model.ensureYAxis(), 'y1') : 0
    return first + (bias >= 0 ? widthOf(this.model.ensureYAxis2(), 'y2') : 0)
  }

  /** Bars grow from where the categories' axis crosses that of their values. */
  #getBarStart(key: FormatAxis): AxisOptions {
    const crosses = key === 'y1' && this.model.ensureXAxis().getCrosses()
    const { min, max } = getValueEnds(this.model.ensureYAxis())
    const start = crosses === 'max' ? max : crosses === 'min' ? min : crosses
    return isNumber(start) && start !== 0 ? { startValue: start } : {}
  }

  /** How many labels have room above each other. */
  #countRows(axis: AxisConfig): number {
    const { fontSize } = toTextOptions(axis.ensureLabel().ensureTextStyle())
    return Math.max(1, Math.floor(this.#height / getFontHeight(fontSize)) - 1)
  }

  /** The library would leave out numbers that overlap, even zero and the last one. */
  #countMostSteps(axis: AxisConfig): number {
    const usual = this.#countRows(axis) + 1
    const label = axis.ensureLabel()
    if (label.getHidden()) return usual
    const { fontSize } = toTextOptions(label.ensureTextStyle())
    const below = this.#hasInnerPlace ? this.#bound.bottom : this.#namesHeight
    return Math.max(1, Math.min(usual, Math.floor((this.#height - below) / fontSize)))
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

  protected getBarStyle(config: SeriesConfig): ItemStyle {
    const border = getBorder(config)
    const colors = config.getPointColors()
    if (!Array.isArray(colors)) return border
    const usual = toLinearGradient(config.getGradient()) ?? this.getColor(config.index)
    const colorAt = ({ dataIndex }: ShownValue) => {
      const index = this.categoryIndexes[dataIndex]!
      const color = colors[index]
      return getPointGradient(config, index) ?? (isPaintColor(color) ? color : usual)
    }
    return { ...border, color: colorAt }
  }

  /** Single marks on a line may stand out. */
  protected colorMarks(line: SeriesOptions, config: SeriesConfig): SeriesOptions {
    const colors = config.getPointColors()
    if (!Array.isArray(colors)) return line
    const usual = this.getColor(config.index)
    const usualMark = line.itemStyle?.color ?? usual
    const color = ({ dataIndex }: ShownValue) => {
      const own = colors[this.categoryIndexes[dataIndex]!]
      return isPaintColor(own) ? own : (usualMark as string)
    }
    return {
      ...line,
      itemStyle: { ...line.itemStyle, color },
      lineStyle: { color: usual, ...line.lineStyle },
    }
  }

  /** px that each category has below the plot area, roughly */
  get #categoryWidth(): number {
    return this.#width / Math.max(1, this.categories.length)
  }

  /** The option by which a series names its value axis. */
  protected get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return 'yAxisIndex'
  }

  /** The categories stand side by side. */
  get #isUpright(): boolean {
    return this.valueAxisIndex === 'yAxisIndex'
  }

  get #hasInnerPlace(): boolean {
    const layout = this.model.ensurePlotArea().ensureLayout()
    return layout.getEnabled() && layout.getIsInner()
  }

  #convertGrid({ bound }: ChartFrame) {
    if (this.#hasInnerPlace) return { containLabel: false, ...bound }
    const { model } = this
    const facing = model.ensurePlotArea().getXAxis2()
    const bias = model.calcAxisBias()
    const titles = { ...bound }
    const add = (axis: AxisConfig, side: Side) => {
      titles[side] += this.#getTitleRoom(axis.ensureTitle(), side)
    }
    if (bias <= 0) add(model.ensureYAxis(), this.#getSide('y1'))
    if (bias >= 0) add(model.ensureYAxis2(), this.#getSide('y2'))
    add(model.ensureXAxis(), this.#getSide('x'))
    if (facing && this.#isUpright) add(facing, 'top')
    return { containLabel: true, ...titles }
  }

  /** Where an axis stands, with its labels and title. */
  #getSide(key: FormatAxis): Side {
    const { model } = this
    // Charts of our own keep the room as if they stood upright.
    const isUpright = this.#isUpright || !this.isImported
    if (key === 'x') {
      const { sides } = isUpright ? belowPlot : besidePlot
      const across = model.calcAxisBias() > 0 ? model.ensureYAxis2() : model.ensureYAxis()
      return placeAxis(model.ensureXAxis(), getValueEnds(across), sides).position ?? sides[0]
    }
    const { sides } = isUpright ? besidePlot : belowPlot
    const axis = key === 'y1' ? model.ensureYAxis() : model.ensureYAxis2()
    const { position } = placeAxis(axis, this.getAxisAcross(key), sides)
    return position ?? sides[key === 'y1' ? 0 : 1]
  }

  /** A hidden title keeps its room. */
  #getTitleRoom(title: TitleConfig, side: Side): number {
    if (isEmpty(title.getText())) return 0
    const isBeside = side === 'left' || side === 'right'
    const level = isBeside ? getLevelTitle(title, this.#chart.width) : undefined
    if (level) return level.width + PLOT_STYLE.plotGap
    return this.#getTitleHeight(title) + PLOT_STYLE.plotGap
  }

  #getTitleHeight(title: TitleConfig): number {
    const ownSize = title.ensureTextStyle().getFontSize()
    const fontSize = ownSize || this.model.ensureGlobalTextStyle().getFontSize()
    const lines = cutName(title.getText()).split('\n').length
    return Math.min(lines, mostTitleLines) * getFontHeight(fontSize)
  }
}

export function getValueEnds(axis: AxisConfig): AcrossAxis {
  const scaling = axis.ensureScaling()
  return { isReversed: scaling.getRevert(), min: scaling.getMin(), max: scaling.getMax() }
}
