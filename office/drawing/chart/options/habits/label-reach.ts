import { isSetInside } from '../../config/label.ts'
import { GROUPING, LABEL_POSITION } from '../../config/vocabulary.ts'
import { isNumber } from '../../values.ts'
import { getValueEnds } from '../axis-place.ts'
import { getTextWidth } from '../measure-lines.ts'
import { toTextOptions } from '../text-options.ts'
import type { AxisPlot } from './axis-layout.ts'
import { mostNamesShare } from './name-lines.ts'

/** px between a point with its mark and its label */
const besidePoint = 12
/** How much of the chart's width the plot area has as a rule: lines are measured before that is known. */
const usualPlotShare = 0.8

/** Half of the name or number at an end of the horizontal axis stands beyond the plot area, where that ends there. */
export function measureAxisReach(plot: AxisPlot, end: 'first' | 'last'): number {
  const { model, categories, isUpright, isPlotted, writeStep } = plot
  const axis = isUpright ? model.ensureXAxis() : model.ensureYAxis()
  const label = axis.ensureLabel()
  if (label.getHidden()) return 0
  const style = toTextOptions(label.ensureTextStyle())
  if (isUpright && !isPlotted) {
    if (!axis.getReachesEnds() || label.getRotate()) return 0
    const name = categories.at(end === 'first' ? 0 : -1)
    return getTextWidth(String(name ?? '').split('\n')[0]!, style) / 2
  }
  const { min, max, isReversed } = getValueEnds(axis)
  const [first, last] = isReversed ? [max, min] : [min, max]
  const value = end === 'first' ? first : last
  return getTextWidth(writeStep(axis, value ?? 0, isUpright ? 'x' : 'y1'), style) / 2
}

/** px by which labels at the last points of lines and upright bars reach beyond the plot area */
export function measureLineReach(plot: AxisPlot, chartWidth: number): number {
  const { model, categories, isPlotted, isUpright, listLastLabels } = plot
  if (isPlotted || !isUpright) return 0
  const step = (chartWidth * usualPlotShare) / Math.max(1, categories.length)
  const free = model.ensureXAxis().getReachesEnds() ? 0 : step / 2
  return listLastLabels().reduce((most, { text, label }) => {
    const width = getTextWidth(text, toTextOptions(label.ensureTextStyle()))
    const isBeside = label.getPosition() === LABEL_POSITION.RIGHT
    const reach = isBeside ? besidePoint + width : width / 2
    return Math.max(most, reach - free)
  }, 0)
}

/** px by which labels at the ends of lying bars reach beyond the plot area, where a bar nearly fills it */
export function measureBarReach(plot: AxisPlot, chartWidth: number): number {
  const { model, isUpright, listHighestLabels } = plot
  const { min, max, isReversed } = getValueEnds(model.ensureYAxis())
  const isStacked = model.ensureChart().getGrouping() === GROUPING.STACKED
  if (isUpright || isStacked || isReversed) return 0
  if (!isNumber(min) || !isNumber(max) || min >= max) return 0
  // The least that the names may leave for the bars: how much they do is known only later.
  const width = chartWidth * (1 - mostNamesShare)
  return listHighestLabels().reduce((most, { text, label, value }) => {
    if (value <= 0 || isSetInside(label)) return most
    const free = ((max - value) / (max - min)) * width
    return Math.max(most, getTextWidth(text, toTextOptions(label.ensureTextStyle())) - free)
  }, 0)
}
