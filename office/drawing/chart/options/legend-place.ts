import type { LegendComponentOption } from 'echarts/components'
import { isRecord } from '#office/model/values/records.ts'
import type { ChartPlaceJson } from '../chart-json.ts'
import type { LegendConfig } from '../config/legend.ts'
import type { ChartModel } from '../model.ts'
import { getLegendSide } from '../plot-bound.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { isNumber, type Unchecked } from '../values.ts'
import type { ChartFrame } from './frame.ts'
import {
  alignRows,
  getLegendPadding,
  getRowWidth,
  largestColumnShare,
  legendStyle,
} from './legend-size.ts'
import { breakLines, cutLines, getTextWidth, getWidest } from './measure-lines.ts'
import { removeNamePrefix } from './name-prefix.ts'
import type { TextOptions } from './text-options.ts'

/** A legend that is to find its place. Lengths are px. */
interface UnplacedLegend {
  readonly settings: LegendConfig
  /** of all entries, whether they have room or not */
  readonly names: readonly string[]
  readonly textStyle: TextOptions
  readonly iconWidth: number
  /** Short names stand at the edge of the chart, and long words reach over the plot area rather than be torn. */
  readonly keepsToEdge: boolean
}

/** Where the legend stands, and where its names are broken into lines. */
export function placeLegend(
  model: ChartModel,
  legend: UnplacedLegend,
  frame: ChartFrame,
): LegendComponentOption {
  const side = getLegendSide(model)
  const place = readLegendPlace(legend.settings)
  if (place) return placeFreely(place, legend, side, frame)
  if (side === 'left' || side === 'right') return placeColumn(legend, side, frame)
  const row = layRow(legend, frame)
  if (side === 'bottom') return { ...row, bottom: frame.below?.legend ?? frame.padding.bottom }
  const fontSize = legend.textStyle.fontSize || model.ensureGlobalTextStyle().getFontSize()
  const abovePlot =
    frame.bound.top - PLOT_STYLE.plotGap - getFontHeight(fontSize) - frame.legend.growth
  return { ...row, top: frame.legend.top ?? abovePlot }
}

/** Where the file has the legend itself. */
export function readLegendPlace(legend: LegendConfig): ChartPlaceJson | undefined {
  const place: unknown = legend.getPlace()
  const { left, top, width, height }: Unchecked<ChartPlaceJson> = isRecord(place) ? place : {}
  if (!isNumber(left) || !isNumber(top)) return undefined
  return { left, top, ...(isNumber(width) && { width }), ...(isNumber(height) && { height }) }
}

const listWords = (names: readonly string[]): string[] => names.flatMap(name => name.split(/[\s-]/))

/** How much wider a row may be than its place: the names may be somewhat wider here than where they were placed. */
const rowTolerance = 1.2

/**
 * Names stand side by side where the place is wide enough for all, or too low for a column, in as many rows as it takes.
 * Else they stand below each other.
 */
function placeFreely(
  place: ChartPlaceJson,
  legend: UnplacedLegend,
  side: keyof PlotBound,
  frame: ChartFrame,
): LegendComponentOption {
  const { names, textStyle, iconWidth } = legend
  const { width, height } = place
  const { textGap, entryGap } = legendStyle
  const widths = names.map(name => getTextWidth(name, textStyle))
  // Without the gaps between the entries: `rowTolerance` has to cover these, too.
  const wholeWidth = widths.reduce((sum, one) => sum + iconWidth + textGap + one, 0)
  const mostWidth = width && width * frame.width * rowTolerance
  const isLow = height !== undefined && names.length * textStyle.fontSize > height * frame.height
  const isRow = mostWidth ? isLow || wholeWidth <= mostWidth : side === 'top' || side === 'bottom'
  if (!isRow) return placeFreeColumn(place, legend, frame)

  const left = place.left * frame.width
  const row = { textStyle, left, top: place.top * frame.height, orient: 'horizontal' } as const
  if (!isLow || !mostWidth) return row
  const rowWidth = Math.min(mostWidth, frame.width - left)
  const columns = alignRows(widths, iconWidth, rowWidth)
  const mostRows = (height * frame.height + entryGap) / (textStyle.fontSize + entryGap)
  const hasRoom = columns && columns.rows <= mostRows
  return {
    ...row,
    width: rowWidth,
    textStyle: hasRoom ? setWidth(textStyle, columns.nameWidth) : textStyle,
  }
}

/** Names break where the place ends, but not within words, and all of them stay within the chart. */
function placeFreeColumn(
  { left, top, width }: ChartPlaceJson,
  { settings, names, textStyle, iconWidth }: UnplacedLegend,
  frame: ChartFrame,
): LegendComponentOption {
  const { textGap, edgeGap } = legendStyle
  const besideText = iconWidth + textGap + 2 * getLegendPadding(settings)
  const longestWord = getWidest(listWords(names), textStyle)
  const room = width ? Math.max(width * frame.width - besideText, longestWord) : Infinity
  const widest = getWidest(names, textStyle)
  const columnWidth = besideText + Math.min(widest, room) + edgeGap
  return {
    textStyle,
    ...(widest > room && {
      formatter: name => breakLines(removeNamePrefix(name), textStyle, room).join('\n'),
    }),
    left: Math.max(0, Math.min(left * frame.width, frame.width - columnWidth)),
    top: top * frame.height,
    orient: 'vertical',
  }
}

/** Names that are wider than the chart are cut. */
function layRow(
  { textStyle, iconWidth }: UnplacedLegend,
  { width, legend }: ChartFrame,
): LegendComponentOption {
  const rowWidth = getRowWidth(width)
  const room = rowWidth - iconWidth - legendStyle.textGap
  return {
    textStyle: setWidth(textStyle, legend.nameWidth),
    width: rowWidth,
    orient: 'horizontal',
    formatter: name => cutLines(breakLines(removeNamePrefix(name), textStyle, room), 1).join(''),
  }
}

/** Texts take up that width for the library where they have a ground, also one that isn't seen. */
const setWidth = (
  textStyle: TextOptions,
  width: number | undefined,
): LegendComponentOption['textStyle'] =>
  width && !textStyle.backgroundColor
    ? { ...textStyle, width, backgroundColor: 'transparent' }
    : textStyle

function placeColumn(
  legend: UnplacedLegend,
  side: 'left' | 'right',
  frame: ChartFrame,
): LegendComponentOption {
  const { settings, textStyle } = legend
  const { textWidth, reach } = fitColumn(legend, side, frame)
  const middle = (frame.height - (frame.legend.height ?? 0)) / 2
  return {
    textStyle,
    orient: 'vertical',
    ...(frame.legend.entryGap && { itemGap: frame.legend.entryGap }),
    // Names too long for the room go on in a second line.
    formatter: name => {
      const lines = breakLines(removeNamePrefix(name), textStyle, textWidth)
      return cutLines(lines, frame.legend.mostLines ?? lines.length).join('\n')
    },
    top: settings.getIsCentered()
      ? Math.max(frame.legend.top ?? frame.bound.top, middle)
      : frame.bound.top,
    // Held at the edge that faces the plot area.
    [side === 'left' ? 'right' : 'left']: frame.width - reach - 2 * getLegendPadding(settings),
  }
}

/** px that the names of a column have, and that all of it reaches from its edge into the chart */
interface ColumnFit {
  readonly textWidth: number
  readonly reach: number
}

function fitColumn(
  { settings, names, textStyle, iconWidth, keepsToEdge }: UnplacedLegend,
  side: 'left' | 'right',
  { width, bound, legend }: ChartFrame,
): ColumnFit {
  const { textGap, edgeGap } = legendStyle
  const column = (text: number) => iconWidth + textGap + text + edgeGap
  const widest = getWidest(names.slice(0, legend.count), textStyle)
  const room = settings.getIsOver()
    ? column(Math.min(widest, width * largestColumnShare))
    : bound[side] - PLOT_STYLE.plotGap
  const usualWidth = room - iconWidth - textGap - edgeGap
  const longestWord = getWidest(listWords(names), textStyle)
  // Rather than tear a word, the names come close to the edge, or cover the plot area where that leaves too little room.
  const isNear = longestWord <= usualWidth + edgeGap
  const isOver = keepsToEdge && longestWord <= width * largestColumnShare
  const textWidth = isNear || isOver ? Math.max(usualWidth, longestWord) : usualWidth
  // Short names leave room beside them: the column begins at the chart's edge, not at the plot area.
  const needed = keepsToEdge && widest <= textWidth ? column(widest) : room
  const reach = isNear ? Math.min(room, needed) : Math.max(room, column(textWidth))
  return { textWidth, reach }
}
