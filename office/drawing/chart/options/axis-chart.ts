import { colorOr } from '../colors.ts'
import type { AxisConfig } from '../config/axis.ts'
import type { LabelConfig } from '../config/label.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { TitleConfig } from '../config/title.ts'
import { GROUPING } from '../config/vocabulary.ts'
import type { FormatAxis } from '../model.ts'
import { getFontHeight, PLOT_STYLE } from '../plot-style.ts'
import { isEmpty, isNumber } from '../values.ts'
import { type AcrossAxis, placeAxis } from './axis-place.ts'
import {
  ChartOptionConverter,
  type ChartOptions,
  getValueAxis,
  type Options,
  type PreparedSeries,
} from './converter.ts'
import type { ChartFrame } from './frame.ts'
import { breakLines, getTextWidth } from './measure-lines.ts'
import { toTextOptions } from './text-style.ts'
import { getShownRange } from './value-range.ts'

/** How far an axis' title and labels stand off: beside the plot area they need more room than below. */
export const BESIDE = { nameGap: 56, margin: 12, sides: ['left', 'right'] } as const
export const BELOW = { nameGap: 28, margin: 4, sides: ['bottom', 'top'] } as const
type AxisGaps = typeof BESIDE | typeof BELOW

/** px that the labels of the values take up beside the plot area, as a rule */
const VALUE_LABEL_WIDTH = 36
/** px between the names of two categories */
const LABEL_GAP = 6
/** px; less has room for a letter or two */
const LEAST_LABEL_WIDTH = 16
const ABOVE_SERIES = 4

/** Charts with an axis of categories and up to two axes of values. */
export abstract class AxisChartOptionConverter extends ChartOptionConverter {
  /** px that each category has below the plot area, roughly */
  #categoryWidth = 0
  /** px of the plot area with its labels */
  #height = 0

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const grid = this.#convertGrid(frame)
    const room = frame.width - grid.left - grid.right - VALUE_LABEL_WIDTH
    this.#categoryWidth = room / Math.max(1, this.categories.length)
    this.#height = frame.height - grid.top - grid.bottom
    return { ...super.convertPlot(frame), grid, ...this.convertAxes() }
  }

  protected convertAxes(): { xAxis: unknown; yAxis: unknown } {
    return { xAxis: this.convertCategoryAxis(BELOW), yAxis: this.convertValueAxes(BESIDE) }
  }

  protected convertCategoryAxis(gaps: AxisGaps): Options {
    const axis = this.model.ensureXAxis()
    const common = convertAxis(axis, gaps)
    const isOnSecond = this.model.calcAxisBias() > 0
    const valueAxis = isOnSecond ? this.model.ensureYAxis2() : this.model.ensureYAxis()
    const place = placeAxis(axis, getValueEnds(valueAxis), gaps.sides)
    const isShown = gaps === BELOW && common.axisLabel.show
    const fitting = isShown && this.#fitLabels(axis.ensureLabel())
    return {
      type: 'category',
      data: this.categories,
      inverse: axis.ensureScaling().getRevert(),
      ...common,
      ...(fitting && { axisLabel: { ...common.axisLabel, ...fitting } }),
      ...place,
      // Bars would hide names that stand among them.
      ...(place.crossing && { z: ABOVE_SERIES }),
    }
  }

  /**
   * Names whose words all have room go on in a second line, others lean: else some of them would be left
   * out.
   */
  #fitLabels(label: LabelConfig): Options | undefined {
    const width = this.#categoryWidth - LABEL_GAP
    if (label.getRotate() || width < LEAST_LABEL_WIDTH) return undefined
    const style = toTextOptions(label.ensureTextStyle())
    const names = this.categories.map(String)
    const isWide = (word: string) => getTextWidth(word, style) > width
    if (names.some(name => name.split(/\s/).some(isWide))) {
      const longest = Math.max(...names.map(name => getTextWidth(name, style)))
      return longest < this.#height / 2 ? { rotate: 45 } : undefined
    }
    const formatter = (name: unknown) => breakLines(String(name), style, width).join('\n')
    return { formatter, interval: 0, hideOverlap: false }
  }

  /** Both, so that a series names the second one by its place; one without series is not shown. */
  protected convertValueAxes(gaps: AxisGaps): Options[] {
    const bias = this.model.calcAxisBias()
    const first = bias <= 0 && this.convertValueAxis(this.model.ensureYAxis(), gaps, 'y1')
    const second = bias >= 0 && this.convertValueAxis(this.model.ensureYAxis2(), gaps, 'y2')
    // Grid lines of two axes would else run side by side.
    const aligned = first && second ? { alignTicks: true } : {}
    return [first || { show: false }, second ? { ...second, ...aligned } : { show: false }]
  }

  protected convertValueAxis(axis: AxisConfig, gaps: AxisGaps, key: FormatAxis): Options {
    const scaling = axis.ensureScaling()
    const isLog = scaling.getLog() && this.model.ensureChart().getGrouping() === GROUPING.STANDARD
    const common = convertAxis(axis, gaps)
    const formatter = (value: unknown) => this.format(value, key)
    // A file may hold a text here, with which the library draws nothing at all.
    const steps = Number(axis.getTickNumber()) || undefined
    return {
      splitNumber: steps && gaps === BESIDE ? Math.min(steps, this.#countRows(axis)) : steps,
      scale: true,
      ...common,
      axisLabel: common.axisLabel.show ? { ...common.axisLabel, formatter } : common.axisLabel,
      type: isLog ? 'log' : 'value',
      min: scaling.getMin(),
      max: scaling.getMax(),
      ...(!isLog && getShownRange(this.getAxisValues(key))),
      ...placeAxis(axis, this.getAxisAcross(key), gaps.sides),
    }
  }

  /** How many labels have room above each other. */
  #countRows(axis: AxisConfig): number {
    const { fontSize } = toTextOptions(axis.ensureLabel().ensureTextStyle())
    return Math.max(1, Math.floor(this.#height / getFontHeight(fontSize)) - 1)
  }

  /** What an axis of values crosses. */
  protected getAxisAcross(_key: FormatAxis): AcrossAxis {
    return { isReversed: this.model.ensureXAxis().ensureScaling().getRevert() }
  }

  /** The numbers that are measured on an axis. */
  protected getAxisValues(key: FormatAxis): number[] {
    return this.series.flatMap(({ data }, position) => {
      return getValueAxis(this.getSeriesConfig(position)) === key ? data.filter(isNumber) : []
    })
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    const options = super.convertSeries(series, config)
    return config.getRightAxis() ? { ...options, [this.valueAxisIndex]: 1 } : options
  }

  /** The option by which a series names its value axis. */
  protected get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return 'yAxisIndex'
  }

  #convertGrid({ bound }: ChartFrame) {
    const { model } = this
    const bias = model.calcAxisBias()
    const left = bias <= 0 ? this.#getTitleRoom(model.ensureYAxis().ensureTitle()) : 0
    const right = bias >= 0 ? this.#getTitleRoom(model.ensureYAxis2().ensureTitle()) : 0
    return {
      containLabel: true,
      top: bound.top,
      left: bound.left + left,
      right: bound.right + right,
      bottom: bound.bottom + this.#getTitleRoom(model.ensureXAxis().ensureTitle()),
    }
  }

  /** A hidden title keeps its room. */
  #getTitleRoom(title: TitleConfig): number {
    if (isEmpty(title.getText())) return 0
    const ownSize = title.ensureTextStyle().getFontSize()
    const fontSize = ownSize || this.model.ensureGlobalTextStyle().getFontSize()
    return getFontHeight(fontSize) + PLOT_STYLE.plotGap
  }
}

/** Axes of values never run backwards. */
export function getValueEnds(axis: AxisConfig): AcrossAxis {
  const scaling = axis.ensureScaling()
  return { isReversed: false, min: scaling.getMin(), max: scaling.getMax() }
}

function convertAxis(axis: AxisConfig, { nameGap, margin }: AxisGaps) {
  const label = axis.ensureLabel()
  const gridLines = axis.ensureMajorGridLines()
  const title = axis.ensureTitle()
  const hasTitle = !title.getHidden() && !isEmpty(title.getText())
  const lineColor = axis.getLineColor()
  const tickMark = axis.getTickMark()
  return {
    axisLine: lineColor
      ? { show: true, onZero: false, lineStyle: { color: colorOr('#868686', lineColor), width: 1 } }
      : { show: false },
    axisTick: lineColor && tickMark ? { show: true, inside: tickMark === 'in' } : { show: false },
    axisLabel: label.getHidden()
      ? { show: false }
      : {
          show: true,
          rotate: label.getRotate(),
          margin,
          hideOverlap: true,
          ...toTextOptions(label.ensureTextStyle()),
        },
    splitLine: {
      lineStyle: {
        color: gridLines.getHidden() ? 'transparent' : colorOr('#CCCCCC', gridLines.getColor()),
      },
    },
    ...(hasTitle && {
      name: title.getText(),
      nameTextStyle: toTextOptions(title.ensureTextStyle()),
      nameLocation: 'center',
      nameGap,
      // Long labels push the title outwards.
      nameMoveOverlap: true,
    }),
  }
}
