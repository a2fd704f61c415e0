import { clamp } from 'es-toolkit'
import type { Size } from '#common/size.ts'
import type { LegendConfig } from '../config/legend.ts'
import type { ChartModel } from '../model.ts'
import { getLegendSide } from '../plot-bound.ts'
import { PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { getBorder } from './filling.ts'
import { countLines, getTextWidth, getWidest } from './measure-lines.ts'
import { type TextOptions, toTextOptions } from './text-options.ts'

export interface LegendSize {
  /** how many entries have room; like an office program, a chart leaves out the others */
  readonly count: number
  /** px that it needs beyond the room for one row, or for the usual column */
  readonly growth: number
  /** px from the chart's upper edge to a row above the plot area, where it doesn't follow that */
  readonly top?: number
  /** px between the entries of a column that has no room for the usual distance */
  readonly entryGap?: number
  /** px of a column's entries */
  readonly height?: number
  /** how many lines each entry may have, where whole names would leave no room for further entries */
  readonly mostLines?: number
  /** px of each name in several rows, so that they stand below each other */
  readonly nameWidth?: number
}

/** px; the same for all series */
export interface IconSize extends Size {
  /** the side of the squares that stand for filled series among lines */
  readonly square?: number
}

/** What a legend lists. */
export interface LegendContent {
  readonly names: readonly string[]
  readonly icons: IconSize
}

/** The chart library's own distances, and what a legend keeps from the edge of the chart. */
export const legendStyle = { iconSize: 12, textGap: 5, entryGap: 8, edgeGap: 8 } as const

/** px between the entries of a crowded column */
const leastEntryGap = 2

/** px between the names and a frame around them */
const frameGap = 4

export const getLegendPadding = (legend: LegendConfig): number =>
  getBorder(legend).borderWidth ? frameGap : 0

/** Of the chart's width. */
export const largestColumnShare = 1 / 3
/** Of the chart's width, where less would tear words, or part those that hyphens join. */
export const largestWordShare = 0.4
/** Of the chart's height, for the rows after the first. */
const largestRowsShare = 0.4

/** No chart has room for more: further names need not be measured. */
const mostEntries = 200

/** The container of the chart, with what it keeps free above and beside a column. */
interface LegendSpace {
  readonly width: number
  readonly height: number
  readonly top: number
  readonly padding: PlotBound
  readonly leastColumn: number
  readonly mostColumn: number
  /** for a column whose words wouldn't stay whole in less */
  readonly mostForWords?: number
}

export function measureLegend(
  model: ChartModel,
  { names, icons }: LegendContent,
  space: LegendSpace,
): LegendSize {
  const legend = model.ensureChartLegend()
  if (legend.getHidden()) return { count: 0, growth: 0 }
  const style = toTextOptions(legend.ensureTextStyle())
  const measured = { names: names.slice(0, mostEntries), icons }
  const side = getLegendSide(model)
  return side === 'top' || side === 'bottom'
    ? measureRows(measured, style, space)
    : measureColumn(measured, style, space)
}

/** px that a chart has for the rows of its legend */
export const getRowWidth = (width: number): number => width - 2 * legendStyle.edgeGap

function measureRows(
  { names, icons }: LegendContent,
  style: TextOptions,
  { width, height }: LegendSpace,
): LegendSize {
  const room = getRowWidth(width)
  const rowHeight = Math.max(style.fontSize, icons.height) + legendStyle.entryGap
  const widths = names.map(name => getTextWidth(name, style))
  const columns = alignRows(widths, icons.width, room)
  const mostGrowth = height * largestRowsShare
  const growth = columns ? (columns.rows - 1) * rowHeight : 0
  return columns && growth <= mostGrowth
    ? { count: names.length, growth, nameWidth: columns.nameWidth }
    : fillRows(widths, icons.width, room, { rowHeight, mostGrowth })
}

/** Several rows of names in columns that are as wide as the longest; undefined where one row or column takes all. */
export function alignRows(
  widths: readonly number[],
  iconWidth: number,
  room: number,
): { readonly rows: number; readonly nameWidth: number } | undefined {
  const { textGap, entryGap } = legendStyle
  const beside = iconWidth + textGap + entryGap
  const nameWidth = widths.reduce((most, width) => Math.max(most, width), 0)
  const columns = Math.floor((room + entryGap) / (beside + nameWidth))
  const whole = widths.reduce((sum, width) => sum + beside + width, -entryGap)
  return whole <= room || columns < 2
    ? undefined
    : { rows: Math.ceil(widths.length / columns), nameWidth }
}

/** Names follow each other, each row as full as can be. */
function fillRows(
  widths: readonly number[],
  iconWidth: number,
  room: number,
  { rowHeight, mostGrowth }: { readonly rowHeight: number; readonly mostGrowth: number },
): LegendSize {
  const { textGap, entryGap } = legendStyle
  let growth = 0
  let end = 0
  for (const [count, width] of widths.entries()) {
    // Wider ones are cut.
    const entryWidth = Math.min(room, iconWidth + textGap + width)
    if (end > 0 && end + entryWidth > room) {
      if (growth + rowHeight > mostGrowth) return { count, growth }
      growth += rowHeight
      end = 0
    }
    end += entryWidth + entryGap
  }
  return { count: widths.length, growth }
}

/** The names may reach over the padding to the edge of the chart. */
function measureColumn(
  { names, icons }: LegendContent,
  style: TextOptions,
  { height, top, padding, leastColumn, mostColumn, mostForWords = mostColumn }: LegendSpace,
): LegendSize {
  const { textGap, entryGap, edgeGap } = legendStyle
  const besideText = icons.width + textGap + edgeGap - padding.right
  const columnOf = (texts: readonly string[]) => Math.ceil(getWidest(texts, style)) + besideText
  const forWords = Math.min(columnOf(names.flatMap(name => name.split(' '))), mostForWords)
  const columnWidth = clamp(columnOf(names), leastColumn, Math.max(mostColumn, forWords))
  const lines = names.map(name => countLines(name, style, columnWidth - besideText))
  // The last name doesn't touch the edge of the chart.
  const room = height - Math.min(entryGap, padding.bottom) - top
  return {
    growth: columnWidth - PLOT_STYLE.legendWidth,
    ...stackEntries(lines, { lineHeight: style.fontSize, iconHeight: icons.height, room }),
  }
}

/** How many entries have room above each other. They move closer together first, then lose the end of their names. */
function stackEntries(
  lines: readonly number[],
  { lineHeight, iconHeight, room }: { lineHeight: number; iconHeight: number; room: number },
): Omit<LegendSize, 'growth'> {
  const { entryGap } = legendStyle
  const pxOf = (count: number) => Math.max(count * lineHeight, iconHeight)
  const usualHeight = lines.reduce((sum, count) => sum + pxOf(count) + entryGap, -entryGap)
  const distances = Math.max(1, lines.length - 1)
  const gap = clamp(entryGap - Math.ceil((usualHeight - room) / distances), leastEntryGap, entryGap)
  const closeHeight = usualHeight - (entryGap - gap) * distances
  const heightEach = (room + gap) / Math.max(1, lines.length) - gap
  const linesEach = Math.floor(heightEach / lineHeight)
  // Of too many names some are left out anyway.
  const mostLines = closeHeight > room && linesEach > 0 ? linesEach : undefined
  let count = 0
  let height = 0
  for (const own of lines) {
    const nextHeight = height + (count && gap) + pxOf(Math.min(own, mostLines ?? own))
    if (nextHeight > room) break
    height = nextHeight
    count++
  }
  return {
    count,
    height,
    ...(gap < entryGap && { entryGap: gap }),
    ...(mostLines && { mostLines }),
  }
}
