import { clamp } from 'es-toolkit'
import type { Size } from '#common/size.ts'
import { isRecord } from '#office/model/values/records.ts'
import type { ChartPlotPlaceJson } from '../../chart-json.ts'
import { hasUprightBars } from '../../config/chart.ts'
import { isSetInside } from '../../config/label.ts'
import { showsTitle, type TitleConfig } from '../../config/title.ts'
import { CHART_TYPE, LABEL_POSITION } from '../../config/vocabulary.ts'
import type { ChartModel } from '../../model.ts'
import { getLegendSide } from '../../plot-bound.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../../plot-style.ts'
import { isNumber, type Unchecked } from '../../values.ts'
import {
  type ChartFrame,
  countTitleLines,
  getStoredBound,
  getTitleWidth,
  ofEachSide,
  scalePadding,
} from '../frame.ts'
import { getHeightAround } from '../labels-around.ts'
import {
  getLegendPadding,
  type LegendContent,
  type LegendSize,
  largestColumnShare,
  largestWordShare,
  measureLegend,
} from '../legend-size.ts'
import { toTextOptions } from '../text-options.ts'
import { fitBelow } from './fit-below.ts'

/** px between titles, legends and the edges of a chart of usual size */
const usualPadding = { top: 16, bottom: 16, left: 16, right: 16 }
/** px between the plot area and an edge of the chart at which neither a title nor a legend stands */
export const plotEdge = { top: 10, bottom: 10, left: 10, right: 10 }
/** The height of a title's line, in sizes of its text */
export const titleLine = 1.2
/** What the room below a title has beyond the usual gap, in sizes of its text */
const belowTitle = 0.2

/**
 * The plot area takes all room that titles and legend leave, as measured, or the place that the file gives it, as
 * far as that leaves room for both.
 */
export function createOfficeFrame(
  model: ChartModel,
  listed: LegendContent,
  size: Size,
): ChartFrame {
  const padding = scalePadding(usualPadding, size)
  const belowTitles = measureTitles(model, size.width, padding)
  const legend = measureLegend(model, listed, {
    ...size,
    padding,
    top: belowTitles,
    leastColumn: 0,
    mostColumn: size.width * largestColumnShare,
    mostForWords: size.width * largestWordShare,
  })
  const frame = { ...size, padding, legend: { ...legend, top: belowTitles || padding.top } }

  const plotArea = model.ensurePlotArea()
  const stored = getStoredBound(model)
  if (stored) return { ...frame, bound: stored, isInner: plotArea.ensureLayout().getIsInner() }
  const place = readPlace(plotArea.getPlace())
  // Where the file places both the plot area and the legend, they may overlap.
  const mayOverlap = place !== undefined && model.ensureChartLegend().getPlace() !== null
  const least = findLeastBound(model, frame, belowTitles, mayOverlap)
  if (!place) return { ...frame, bound: least, isInner: false }
  return { ...frame, ...usePlace(model, place, frame, least) }
}

/** What follows from the place that the file gives the plot area, where others need `least` px at each side. */
function usePlace(
  model: ChartModel,
  place: ChartPlotPlaceJson,
  frame: MeasuredChart,
  least: PlotBound,
): Pick<ChartFrame, 'bound' | 'isInner' | 'outside' | 'below'> {
  const placed = toBound(place, frame)
  if (!place.isInner) {
    return { bound: ofEachSide(side => Math.max(least[side], placed[side])), isInner: false }
  }
  const chart = model.ensureChart()
  const isRound = chart.getType() === CHART_TYPE.PIE || chart.getIsRound()
  if (isRound) return { bound: placed, isInner: true, outside: least }
  const { width, height, padding, legend } = frame
  const below = fitBelow(model, {
    width,
    height,
    room: placed.bottom,
    padding: padding.bottom,
    growth: legend.growth,
  })
  return { bound: placed, isInner: true, below }
}

function readPlace(place: unknown): ChartPlotPlaceJson | undefined {
  const { left, top, width, height, isInner }: Unchecked<ChartPlotPlaceJson> = isRecord(place)
    ? place
    : {}
  if (!isNumber(left) || !isNumber(top) || !isNumber(width) || !isNumber(height)) return undefined
  return { left, top, width, height, isInner: isInner === true }
}

const toBound = (place: ChartPlotPlaceJson, { width, height }: Size): PlotBound => ({
  top: clamp(place.top, 0, 1) * height,
  right: clamp(1 - place.left - place.width, 0, 1) * width,
  bottom: clamp(1 - place.top - place.height, 0, 1) * height,
  left: clamp(place.left, 0, 1) * width,
})

/** px from the chart's upper edge to what stands below its titles; 0 without any */
function measureTitles(model: ChartModel, width: number, padding: PlotBound): number {
  const room = getTitleWidth(width, padding)
  const heightOf = (title: TitleConfig) => {
    if (!showsTitle(title)) return 0
    const { fontSize } = toTextOptions(title.ensureTextStyle())
    return (countTitleLines(title, room) * titleLine + belowTitle) * fontSize
  }
  const [first, second] = [model.ensureChartTitle(), model.ensureChartSubtitle()].map(heightOf)
  if (!first && !second) return 0
  const between = first && second ? PLOT_STYLE.titleGap : 0
  return padding.top + first! + between + second! + PLOT_STYLE.plotGap
}

interface MeasuredChart extends Size {
  readonly padding: PlotBound
  readonly legend: LegendSize
}

/** What titles, legend and labels take at each side; the legend nothing where it may lie over the plot area. */
function findLeastBound(
  model: ChartModel,
  { padding, legend: { growth }, ...size }: MeasuredChart,
  belowTitles: number,
  mayOverlap: boolean,
): PlotBound {
  const edge = scalePadding(plotEdge, size)
  const isPie = model.ensureChart().getType() === CHART_TYPE.PIE
  const around = isPie ? findRoomAround(model) : 0
  const top = Math.max(edge.top, belowTitles, isPie ? 0 : reachAbove(model))
  const bound = { ...edge, top: top + around, bottom: edge.bottom + around }
  const legend = model.ensureChartLegend()
  if (legend.getHidden() || legend.getIsOver() || mayOverlap) return bound
  const { legendWidth } = PLOT_STYLE
  const plotGap = PLOT_STYLE.plotGap + 2 * getLegendPadding(legend)
  const side = getLegendSide(model)
  const row = getFontHeight(toTextOptions(legend.ensureTextStyle()).fontSize) + plotGap + growth
  if (side === 'top') return { ...bound, top: (belowTitles || padding.top) + row + around }
  if (side === 'bottom') return { ...bound, bottom: padding.bottom + row + around }
  const column = padding[side] + legendWidth + growth + plotGap
  return { ...bound, [side]: Math.min(column, size.width / 2) }
}

/** The highest number beside the plot area stands half above it. */
function reachAbove(model: ChartModel): number {
  const label = model.ensureYAxis().ensureLabel()
  if (!hasUprightBars(model.ensureChart())) return 0
  return toTextOptions(label.ensureTextStyle()).fontSize * (titleLine / 2)
}

/** A slice with this share of the pie or more has room for its label, as a rule. */
const wideShare = 0.07

/** px above and below a pie for labels that stand around it */
export function findRoomAround(model: ChartModel): number {
  const label = model.ensurePieLabel()
  if (label.getHidden() || isSetInside(label)) return 0
  if (label.getPosition() === LABEL_POSITION.BEST_FIT && areSlicesWide(model)) return 0
  return getHeightAround(label)
}

function areSlicesWide(model: ChartModel): boolean {
  const sizes = model.getSeriesVal(0).flatMap(value => (isNumber(value) ? Math.abs(value) : []))
  const whole = sizes.reduce((sum, size) => sum + size, 0)
  return sizes.every(size => !size || size >= whole * wideShare)
}
