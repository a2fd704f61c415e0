import type { Size } from '#common/size.ts'
import type { AxisConfig } from '../../config/axis.ts'
import type { LabelConfig } from '../../config/label.ts'
import type { TitleConfig } from '../../config/title.ts'
import type { ChartModel, FormatAxis } from '../../model.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../../plot-style.ts'
import { isEmpty, isNumber } from '../../values.ts'
import { type AxisGaps, belowPlot, besidePlot, getTitleStyle } from '../axis-look.ts'
import { type AcrossAxis, getValueEnds, placeAxis, type Side } from '../axis-place.ts'
import { cutName } from '../cut-name.ts'
import type { ChartFrame } from '../frame.ts'
import { getLevelTitle } from '../level-title.ts'
import type { AxisLabels, AxisOptions } from '../library-options.ts'
import { getTextWidth, getWidest } from '../measure-lines.ts'
import { toTextOptions } from '../text-options.ts'
import type { ValueTable } from '../value-table.ts'

/** What a layout asks of the chart whose axes it places. */
export interface AxisPlot {
  readonly model: ChartModel
  readonly categories: readonly unknown[]
  /** The categories stand side by side. */
  readonly isUpright: boolean
  /** Numbers stand along the horizontal axis instead of categories. */
  readonly isPlotted: boolean
  /** What an axis of values crosses. */
  readonly getAxisAcross: (key: FormatAxis) => AcrossAxis
  /** Stands below the plot area, in the place of the categories' names. */
  readonly table: ValueTable | undefined
  /** The number of a step, as its axis writes it. */
  readonly writeStep: (axis: AxisConfig, value: unknown, key: FormatAxis) => string
  /** What stands at the last points of the series. */
  readonly listLastLabels: () => readonly PointLabel[]
  /** What stands at the largest values of the series. */
  readonly listHighestLabels: () => readonly PointLabel[]
}

export interface PointLabel {
  readonly text: string
  readonly label: LabelConfig
  readonly value: number
}

/** Where the chart library has the plot area, in px from the edges of the chart. */
export interface PlotGrid extends PlotBound {
  /** The labels stand within these distances. */
  readonly containLabel: boolean
}

/** Names beside lying bars. */
export interface NamesBeside {
  readonly axisLabel: AxisLabels | undefined
  /** px of the longest line */
  readonly width: number
}

type JoinedSteps = Pick<AxisOptions, 'interval' | 'max'>

/** px between an axis, or its labels, and its title */
export const titleGap = 8
/** A title of more lines comes from a damaged file, and would leave the plot area no room. */
const mostTitleLines = 8

/** The room that axes take with their labels and titles, and where these stand. */
export abstract class AxisLayout {
  protected readonly plot: AxisPlot
  protected readonly frame: ChartFrame
  #grid: PlotGrid | undefined
  #names: NamesBeside | undefined
  #width: number | undefined

  constructor(plot: AxisPlot, frame: ChartFrame) {
    this.plot = plot
    this.frame = frame
  }

  get grid(): PlotGrid {
    this.#grid ??= this.makeGrid()
    return this.#grid
  }

  /** px between the sides of the grid */
  get #gridWidth(): number {
    return this.frame.width - this.grid.left - this.grid.right
  }

  /** px of the plot area with its labels */
  protected get height(): number {
    const { containLabel, top, bottom } = this.grid
    return this.frame.height - top - (containLabel ? bottom : 0)
  }

  /** the names of the categories, where bars lie beside them */
  protected get names(): NamesBeside {
    this.#names ??= this.fitNamesBeside({
      width: this.grid.containLabel ? this.#gridWidth : this.grid.left,
      height: this.height / Math.max(1, this.plot.categories.length),
    })
    return this.#names
  }

  /** px of the plot area, roughly */
  protected get width(): number {
    this.#width ??= this.#gridWidth - (this.grid.containLabel ? this.getLabelsWidth() : 0)
    return this.#width
  }

  /** px from the chart's left to the middle of the plot area, roughly */
  get #middle(): number {
    const { containLabel, left } = this.grid
    return left + (containLabel ? this.getLabelsWidth(['left']) : 0) + this.width / 2
  }

  /** What fits the names of the categories into their room; undefined where all have it. */
  abstract fitNames(axis: AxisConfig, gaps: AxisGaps): AxisLabels | undefined

  /** px between the axis of the categories and its title */
  abstract getNamesGap(axis: AxisConfig, gaps: AxisGaps, names: AxisLabels): number

  /** Tells which numbers are written, where there isn't room for all. */
  abstract thinNumbers(
    axis: AxisConfig,
    gaps: AxisGaps,
    key: FormatAxis,
  ): ((value: unknown) => boolean) | undefined

  /** Fewer steps, for an axis beside the plot area that has no room for all. */
  abstract joinSteps(axis: AxisConfig): JoinedSteps | undefined

  /**
   * Hands over the names below the plot area as they are drawn. To be called before `joinSteps`: the numbers beside it
   * have the room that these leave.
   */
  useNames(_names: AxisOptions): void {}

  /** px that the names below the plot area, as they are drawn, reach beyond it and beyond the labels at its sides */
  abstract getReach(names: AxisLabels | undefined): readonly [left: number, right: number]

  /** `room` is that of each category, and of all names across. Nothing is fitted where there are none. */
  protected fitNamesBeside(_room: Size): NamesBeside {
    return { axisLabel: undefined, width: 0 }
  }

  /** px of the table of values */
  protected get tableHeight(): number {
    return this.plot.table?.getHeight(this.categoryRoom.width) ?? 0
  }

  /** px of all labels beside the plot area, at these sides of it */
  protected abstract getLabelsWidth(sides?: readonly Side[]): number

  /** px at which titles beside the plot area stand from an axis of values, where they have the room */
  protected abstract getUsualGap(axis: AxisConfig, key: FormatAxis): number

  /** Whether axes and titles have their room as in a chart whose categories stand side by side. */
  protected abstract get hasUprightRoom(): boolean

  /** An axis of values has its title at the usual distance, or closer where the chart's edge would cut it off. */
  getValuesGap(axis: AxisConfig, key: FormatAxis): number {
    const title = axis.ensureTitle()
    const side = this.getSide(key)
    const beside = this.frame.bound[side] - this.getTitleHeight(title)
    const room = this.frame.isInner
      ? beside
      : beside + this.#getTitleRoom(title, side) + this.getLabelWidth(axis, key)
    return Math.min(besidePlot.nameGap, this.getUsualGap(axis, key), room)
  }

  /** px between an axis below the plot area and its title, which long labels push further */
  getGapBelow(): number {
    return this.frame.below?.title ?? belowPlot.nameGap
  }

  /** Titles below the plot area stand in its middle, unless the file has them elsewhere. */
  moveTitle(axis: AxisConfig): Pick<AxisOptions, 'nameTextStyle'> | undefined {
    const title = axis.ensureTitle()
    const left = title.getLeft()
    if (!isNumber(left)) return undefined
    const name = cutName(title.getText())
    const style = getTitleStyle(title, name)
    const width = getWidest(name.split('\n'), style)
    const start = Math.max(0, Math.min(left * this.frame.width, this.frame.width - width))
    // The library has the text with its padding in the middle.
    const padding = 2 * (start + width / 2 - this.#middle)
    return {
      nameTextStyle: { ...style, padding: [0, Math.max(0, -padding), 0, Math.max(0, padding)] },
    }
  }

  /** Titles beside the plot area are turned, unless the file has them level. `key` names an axis of values. */
  layLevel(axis: AxisConfig, key?: FormatAxis): AxisOptions | undefined {
    const title = getLevelTitle(axis.ensureTitle(), this.frame.width)
    if (!title) return undefined
    const labelsWidth = key ? this.getLabelWidth(axis, key) : this.getLabelsWidth()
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
    const start = top * this.frame.height - this.frame.bound.top - this.height / 2
    const padding = [start, 0, 0, 0]
    return { ...options, nameTextStyle: { ...nameTextStyle, verticalAlign: 'top', padding } }
  }

  /** Moves a turned title beside an axis of values. It stands in the middle of that, and may be longer. */
  keepInside(_axis: AxisConfig): Pick<AxisOptions, 'nameTextStyle'> | undefined {
    return undefined
  }

  /** How many steps have room above each other: one less than the numbers, which stand at both ends of each. */
  countSteps(axis: AxisConfig): number {
    const { fontSize } = toTextOptions(axis.ensureLabel().ensureTextStyle())
    return Math.max(1, Math.floor(this.height / getFontHeight(fontSize)) - 1)
  }

  protected makeGrid(): PlotGrid {
    const { bound, isInner } = this.frame
    if (isInner) return { containLabel: false, ...bound }
    const { model, isUpright } = this.plot
    const facing = model.ensurePlotArea().getXAxis2()
    const bias = model.calcAxisBias()
    const titles = { ...bound }
    const add = (axis: AxisConfig, side: Side) => {
      titles[side] += this.#getTitleRoom(axis.ensureTitle(), side)
    }
    if (bias <= 0) add(model.ensureYAxis(), this.getSide('y1'))
    if (bias >= 0) add(model.ensureYAxis2(), this.getSide('y2'))
    add(model.ensureXAxis(), this.getSide('x'))
    if (facing && isUpright) add(facing, 'top')
    return { containLabel: true, ...titles }
  }

  /** Where an axis stands, with its labels and title. */
  protected getSide(key: FormatAxis): Side {
    const { model, getAxisAcross } = this.plot
    if (key === 'x') {
      const { sides } = this.hasUprightRoom ? belowPlot : besidePlot
      const across = getValueEnds(model.getCrossedAxis())
      return placeAxis(model.ensureXAxis(), across, sides).position ?? sides[0]
    }
    const { sides } = this.hasUprightRoom ? besidePlot : belowPlot
    const axis = key === 'y1' ? model.ensureYAxis() : model.ensureYAxis2()
    const { position } = placeAxis(axis, getAxisAcross(key), sides)
    return position ?? sides[key === 'y1' ? 0 : 1]
  }

  /** Of an axis of values, with the distance of its labels. */
  protected getLabelWidth(axis: AxisConfig, key: FormatAxis): number {
    const label = axis.ensureLabel()
    if (label.getHidden()) return 0
    const largest = this.plot.writeStep(axis, axis.ensureScaling().getMax() ?? 0, key)
    return besidePlot.margin + getTextWidth(largest, toTextOptions(label.ensureTextStyle()))
  }

  protected getTitleHeight(title: TitleConfig): number {
    const ownSize = title.ensureTextStyle().getFontSize()
    const fontSize = ownSize || this.plot.model.ensureGlobalTextStyle().getFontSize()
    const lines = cutName(title.getText()).split('\n').length
    return Math.min(lines, mostTitleLines) * getFontHeight(fontSize)
  }

  /** px that each category has below the plot area, roughly: some, even where the labels of a tiny chart leave none */
  protected get categoryRoom(): Size {
    const { categories } = this.plot
    const width = Math.max(1, this.width) / Math.max(1, categories.length)
    return { width, height: this.height }
  }

  /** A hidden title keeps its room. */
  #getTitleRoom(title: TitleConfig, side: Side): number {
    if (isEmpty(title.getText())) return 0
    const isBeside = side === 'left' || side === 'right'
    const level = isBeside ? getLevelTitle(title, this.frame.width) : undefined
    if (level) return level.width + PLOT_STYLE.plotGap
    return this.getTitleHeight(title) + this.getGapBeyond(side)
  }

  /** px between a title at this side of the plot area and what stands beyond it */
  protected getGapBeyond(_side: Side): number {
    return PLOT_STYLE.plotGap
  }
}
