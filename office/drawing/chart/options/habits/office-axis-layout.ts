import { range } from 'es-toolkit'
import type { Size } from '#common/size.ts'
import { toRadians } from '../../../math/angles.ts'
import type { AxisConfig } from '../../config/axis.ts'
import { showsTitle } from '../../config/title.ts'
import type { FormatAxis } from '../../model.ts'
import { getLegendSide } from '../../plot-bound.ts'
import { isNumber } from '../../values.ts'
import { type AxisGaps, belowPlot, besidePlot, getTitleStyle } from '../axis-look.ts'
import { getValueEnds, type Side } from '../axis-place.ts'
import { joinSteps, thinSteps } from '../axis-steps.ts'
import { cutName } from '../cut-name.ts'
import { scalePadding } from '../frame.ts'
import type { AxisLabels, AxisOptions } from '../library-options.ts'
import { getTextWidth, getWidest } from '../measure-lines.ts'
import { toTextOptions } from '../text-options.ts'
import type { ValueTable } from '../value-table.ts'
import { AxisLayout, type NamesBeside, type PlotGrid, titleGap } from './axis-layout.ts'
import { countToNextName, fitNamesBelow, fitNamesBeside, getNamesHeight } from './fit-names.ts'
import { measureAxisReach, measureBarReach, measureLineReach } from './label-reach.ts'
import { mostMeasuredNames, mostNamesShare } from './name-lines.ts'
import { plotEdge } from './office-frame.ts'

/** px between the edge of the chart and the last number below the plot area, or the end of a title beside it */
const leastEdge = 3
/** px between names of several lines and the title below them */
const belowNames = 4

/** Charts of office files: the plot area has all room that the labels leave, which are measured. */
export class OfficeAxisLayout extends AxisLayout {
  /** px of the names below the plot area */
  #namesHeight = 0

  override fitNames(axis: AxisConfig, gaps: AxisGaps): AxisLabels | undefined {
    if (this.plot.table) return { show: false }
    if (gaps !== belowPlot) return this.names.axisLabel
    const { categories } = this.plot
    const fitted = fitNamesBelow(axis, categories, this.categoryRoom)
    const every = countToNextName(fitted)
    // Where the first or last two overlap, the library leaves out one of them, unless their places are listed.
    return every > 1
      ? { ...fitted, customValues: range(0, categories.length, every) }
      : { showMinLabel: true, ...fitted }
  }

  override useNames(names: AxisOptions): void {
    if (names.crossing) return
    const { model, categories } = this.plot
    this.#namesHeight = getNamesHeight(model.ensureXAxis(), categories, names.axisLabel)
  }

  override getNamesGap(axis: AxisConfig, gaps: AxisGaps, names: AxisLabels): number {
    if (this.plot.table) return this.tableHeight + titleGap
    if (axis.ensureLabel().getHidden()) return titleGap
    if (gaps === belowPlot) {
      const usual = this.getGapBelow()
      const height = this.frame.isInner ? 0 : getNamesHeight(axis, this.plot.categories, names)
      return Math.max(usual, height + belowNames)
    }
    const usual = gaps.margin + this.names.width + titleGap
    if (!this.frame.isInner) return usual
    const height = this.getTitleHeight(axis.ensureTitle())
    return Math.min(usual, Math.max(titleGap, this.frame.bound.left - height))
  }

  override thinNumbers(axis: AxisConfig, gaps: AxisGaps, key: FormatAxis) {
    const label = axis.ensureLabel()
    if (label.getHidden() || label.getRotate()) return undefined
    const style = toTextOptions(label.ensureTextStyle())
    if (gaps === besidePlot) {
      return axis.getStep() ? thinSteps(axis, this.height, style.fontSize) : undefined
    }
    const { min, max } = getValueEnds(axis)
    const texts = [min, max, axis.getStep()].map(value =>
      this.plot.writeStep(axis, value ?? 0, key),
    )
    const longest = getWidest(texts, style)
    return thinSteps(axis, this.width, longest + titleGap)
  }

  /** The library would leave out numbers that overlap, even zero and the last one. */
  override joinSteps(axis: AxisConfig) {
    const label = axis.ensureLabel()
    const mostNumbers = this.countSteps(axis) + 1
    if (label.getHidden()) return this.#join(axis, mostNumbers)
    const { fontSize } = toTextOptions(label.ensureTextStyle())
    const below = this.frame.isInner ? this.frame.bound.bottom : this.#namesHeight
    const rows = Math.min(mostNumbers, Math.floor((this.height - below) / fontSize))
    return this.#join(axis, Math.max(1, rows))
  }

  #join(axis: AxisConfig, rows: number) {
    const joined = joinSteps(axis, rows)
    return joined && { interval: joined.interval, max: joined.max }
  }

  override keepInside(axis: AxisConfig): Pick<AxisOptions, 'nameTextStyle'> | undefined {
    const title = axis.ensureTitle()
    if (!showsTitle(title)) return undefined
    const name = cutName(title.getText())
    const style = getTitleStyle(title, name)
    const half = getWidest(name.split('\n'), style) / 2 + leastEdge
    const below = this.frame.isInner ? this.frame.bound.bottom : this.#namesHeight
    const middle = this.grid.top + (this.height - below) / 2
    // Of one that is longer than the chart, the beginning is seen, which is below.
    const down = Math.min(Math.max(middle, half), this.frame.height - half) - middle
    if (Math.abs(down) < 1) return undefined
    // The library has the text with its padding in the middle, and its end above.
    const padding = [0, Math.max(0, 2 * down), 0, Math.max(0, -2 * down)]
    return { nameTextStyle: { ...style, padding } }
  }

  /** A legend keeps the distance itself. */
  protected override getGapBeyond(side: Side): number {
    const { model } = this.plot
    const legend = model.ensureChartLegend()
    const hasGap = !legend.getHidden() && !legend.getIsOver() && getLegendSide(model) === side
    return side === 'bottom' && hasGap ? 0 : super.getGapBeyond(side)
  }

  override getReach(names?: AxisLabels): readonly [left: number, right: number] {
    return [this.#measureLean(names), this.#measureLastName(names)]
  }

  /** px by which the last name that is written reaches beyond the chart, where only some are */
  #measureLastName({ show, rotate, interval }: AxisLabels = {}): number {
    if (!show || rotate || !isNumber(interval) || interval < 1) return 0
    const { model, categories } = this.plot
    const axis = model.ensureXAxis()
    if (axis.ensureScaling().getRevert()) return 0
    const last = categories.length - 1 - ((categories.length - 1) % (interval + 1))
    const after = categories.length - 1 - last + (axis.getReachesEnds() ? 0 : 0.5)
    const style = toTextOptions(axis.ensureLabel().ensureTextStyle())
    const half = getTextWidth(String(categories[last] ?? ''), style) / 2
    const free = after * this.categoryRoom.width + this.grid.right + this.getLabelsWidth(['right'])
    return Math.max(0, half + leastEdge - free)
  }

  /** px that leaning names reach beyond the labels of the values */
  #measureLean(labels: AxisLabels = {}): number {
    const { show, rotate = 0, width: mostWidth } = labels
    if (!show || rotate <= 0) return 0
    const { model, categories } = this.plot
    const names = model.ensureXAxis()
    const style = toTextOptions(names.ensureLabel().ensureTextStyle())
    const across = names.ensureScaling().getRevert() ? categories.toReversed() : categories
    const room = this.categoryRoom.width
    const isBeside = this.getSide('y1') === 'left'
    const beside = isBeside ? this.getLabelWidth(model.ensureYAxis(), 'y1') : 0
    const every = countToNextName(labels)
    const start = names.getReachesEnds() ? 0 : room / 2
    return across.slice(0, mostMeasuredNames).reduce<number>((most, name, at) => {
      // Of these, the library writes only the first, and each `every`th after it.
      if (at % every) return most
      const whole = getTextWidth(String(name ?? ''), style)
      const reach = Math.min(whole, mostWidth ?? whole) * Math.cos(toRadians(rotate))
      return Math.max(most, reach - start - at * room - beside)
    }, 0)
  }

  protected override makeGrid(): PlotGrid {
    const grid = super.makeGrid()
    if (!grid.containLabel) return grid
    const placed = {
      ...grid,
      left: Math.max(grid.left, this.#measureStart()),
      right: Math.max(grid.right, this.#measureReach()),
    }
    return this.plot.table ? this.#leaveTableRoom(placed, this.plot.table) : placed
  }

  #leaveTableRoom(grid: PlotGrid, table: ValueTable): PlotGrid {
    const { width } = this.frame
    const edge = scalePadding(plotEdge, this.frame)
    const names = edge.left + table.getNamesWidth(width) - this.getLabelsWidth(['left'])
    const left = Math.max(grid.left, names)
    const across = width - left - grid.right - this.getLabelsWidth()
    const column = across / Math.max(1, this.plot.categories.length)
    return { ...grid, left, bottom: grid.bottom + table.getHeight(column) }
  }

  protected override fitNamesBeside(room: Size): NamesBeside {
    if (this.plot.isUpright) return super.fitNamesBeside(room)
    const axis = this.plot.model.ensureXAxis()
    const title = axis.ensureTitle()
    const width = this.frame.isInner
      ? this.frame.bound[this.getSide('x')] - (showsTitle(title) ? this.getTitleHeight(title) : 0)
      : room.width * mostNamesShare + besidePlot.margin
    return fitNamesBeside(axis, this.plot.categories, { ...room, width })
  }

  protected override getLabelsWidth(sides: readonly Side[] = besidePlot.sides): number {
    const { model, isUpright } = this.plot
    const bias = model.calcAxisBias()
    if (!isUpright) return besidePlot.margin + this.names.width
    const widthOf = (axis: AxisConfig, key: FormatAxis) =>
      sides.includes(this.getSide(key)) ? this.getLabelWidth(axis, key) : 0
    const first = bias <= 0 ? widthOf(model.ensureYAxis(), 'y1') : 0
    return first + (bias >= 0 ? widthOf(model.ensureYAxis2(), 'y2') : 0)
  }

  /**
   * At the right side, and beside an axis without labels, the title stands close to these. At the usual distance it could
   * cover a legend.
   */
  protected override getUsualGap(axis: AxisConfig, key: FormatAxis): number {
    const isClose = this.getSide(key) === 'right' || axis.ensureLabel().getHidden()
    return isClose ? this.getLabelWidth(axis, key) + titleGap : besidePlot.nameGap
  }

  protected override get hasUprightRoom(): boolean {
    return this.plot.isUpright
  }

  /** px from the chart's right edge that the last label of the horizontal axis, of a line or of a bar needs */
  #measureReach(): number {
    const { right } = scalePadding(plotEdge, this.frame)
    const reaches = [
      measureAxisReach(this.plot, 'last'),
      measureLineReach(this.plot, this.frame.width),
      measureBarReach(this.plot, this.frame.width),
    ]
    return right + Math.max(...reaches)
  }

  /** px from the chart's left edge that the first label of the horizontal axis needs, where none stand beside it */
  #measureStart(): number {
    const { model, isUpright } = this.plot
    const hasNames = !model.ensureXAxis().ensureLabel().getHidden() && this.getSide('x') === 'left'
    if (!isUpright && hasNames) return 0
    const beside = isUpright ? this.getLabelsWidth(['left']) : 0
    const reach = measureAxisReach(this.plot, 'first') - beside
    return reach > 0 ? scalePadding(plotEdge, this.frame).left + reach : 0
  }
}
