import type { LegendComponentOption } from 'echarts/components'
import { isRecord } from '#office/model/values/records.ts'
import type { ChartPlaceJson } from '../chart-json.ts'
import type { ChartModel } from '../model.ts'
import { getLegendSide } from '../plot-bound.ts'
import { getFontHeight, PLOT_STYLE } from '../plot-style.ts'
import { isNumber, type Unchecked } from '../values.ts'
import { getGround } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import type { LegendHabits } from './habits/chart-habits.ts'
import {
  getLegendPadding,
  type LegendContent,
  largestColumnShare,
  legendStyle,
} from './legend-size.ts'
import { getDash } from './line-dash.ts'
import { breakLines, cutLines, getTextWidth } from './measure-lines.ts'
import { removeNamePrefix } from './name-prefix.ts'
import { toTextOptions } from './text-style.ts'

export interface LegendEntry {
  /** as the chart library knows the series or slice */
  readonly name: string
  readonly icon: string
  readonly color: string
  /** the source place of the series or slice */
  readonly index: number
}

export function convertLegend(
  model: ChartModel,
  entries: readonly LegendEntry[],
  frame: ChartFrame,
  habits: LegendHabits,
): LegendComponentOption {
  const legend = model.ensureChartLegend()
  if (legend.getHidden()) return { show: false }
  const { textGap, edgeGap } = legendStyle
  const { iconWidth, iconHeight } = listNames(model, entries, habits)
  const textStyle = toTextOptions(legend.ensureTextStyle())
  const ground = getGround(legend)
  const padding = getLegendPadding(legend)
  const shown = entries.slice(0, frame.legend.count)
  const common = {
    selectedMode: false,
    itemWidth: iconWidth,
    itemHeight: iconHeight,
    padding,
    ...ground,
    ...(habits.keepsBorders && { itemStyle: { borderWidth: 'inherit' as const } }),
    formatter: removeNamePrefix,
    data: shown.map(entry => convertEntry(entry, model)),
  }
  const { plotGap } = PLOT_STYLE
  const { width, bound } = frame
  const side = getLegendSide(model)
  const place = readPlace(legend.getPlace())
  if (place) {
    const widths = entries.map(({ name }) => getTextWidth(removeNamePrefix(name), textStyle))
    const rowWidth = widths.reduce((sum, width) => sum + iconWidth + textGap + width, 0)
    const columnWidth = iconWidth + textGap + Math.max(0, ...widths) + 2 * padding + edgeGap
    return { ...common, textStyle, ...placeFreely(place, { side, rowWidth, columnWidth }, frame) }
  }
  const rowRoom = width - iconWidth - textGap
  const inRow = {
    ...common,
    textStyle,
    orient: 'horizontal' as const,
    formatter: (name: string) =>
      cutLines(breakLines(removeNamePrefix(name), textStyle, rowRoom), 1).join(''),
  }
  if (side === 'top') {
    const fontSize = textStyle.fontSize || model.ensureGlobalTextStyle().getFontSize()
    const abovePlot = bound.top - plotGap - getFontHeight(fontSize) - frame.legend.growth
    return { ...inRow, top: frame.legend.top ?? abovePlot }
  }
  if (side === 'bottom') {
    return { ...inRow, bottom: frame.padding.bottom }
  }

  const column = (width: number) => iconWidth + textGap + width + edgeGap
  const widest = Math.max(
    0,
    ...shown.map(({ name }) => getTextWidth(removeNamePrefix(name), textStyle)),
  )
  const room = legend.getIsOver()
    ? column(Math.min(widest, width * largestColumnShare))
    : bound[side] - plotGap
  const middle = (frame.height - (frame.legend.height ?? 0)) / 2
  const words = entries.flatMap(({ name }) => removeNamePrefix(name).split(/[\s-]/))
  const longest = Math.max(0, ...words.map(word => getTextWidth(word, textStyle)))
  const usualWidth = room - iconWidth - textGap - edgeGap
  // Rather close to the edge than torn, or over the plot area where the file leaves too little room.
  const isNear = longest <= usualWidth + edgeGap
  const isOver = habits.keepsToEdge && longest <= width * largestColumnShare
  const textWidth = isNear || isOver ? Math.max(usualWidth, longest) : usualWidth
  // Not at that of the plot area, which the file may have placed.
  const needed = habits.keepsToEdge && widest <= textWidth ? column(widest) : room
  const reach = isNear ? Math.min(room, needed) : Math.max(room, column(textWidth))
  return {
    ...common,
    // Names too long for the room go on in a second line.
    formatter: (name: string) => {
      const lines = breakLines(removeNamePrefix(name), textStyle, textWidth)
      return cutLines(lines, frame.legend.mostLines ?? lines.length).join('\n')
    },
    textStyle,
    top: legend.getIsCentered() ? Math.max(bound.top, middle) : bound.top,
    [side === 'left' ? 'right' : 'left']: width - reach - 2 * padding,
    orient: 'vertical',
  }
}

type LegendItem = Exclude<NonNullable<LegendComponentOption['data']>[number], string>

function readPlace(place: unknown): ChartPlaceJson | undefined {
  const { left, top, width }: Unchecked<ChartPlaceJson> = isRecord(place) ? place : {}
  if (!isNumber(left) || !isNumber(top)) return undefined
  return { left, top, ...(isNumber(width) && { width }) }
}

/** How much wider a row may be than its place: the names may be somewhat wider here than where they were placed. */
const rowTolerance = 1.2

interface LegendExtent {
  readonly side: string
  readonly rowWidth: number
  readonly columnWidth: number
}

/**
 * Names stand side by side where the place is wide enough for all, else below each other, where they stay within the
 * chart.
 */
function placeFreely(
  { left, top, width }: ChartPlaceJson,
  { side, rowWidth, columnWidth }: LegendExtent,
  frame: ChartFrame,
): LegendComponentOption {
  const isRow = width
    ? rowWidth <= width * frame.width * rowTolerance
    : side === 'top' || side === 'bottom'
  const start = left * frame.width
  return {
    left: isRow ? start : Math.max(0, Math.min(start, frame.width - columnWidth)),
    top: top * frame.height,
    orient: isRow ? 'horizontal' : 'vertical',
  }
}

export function listNames(
  model: ChartModel,
  entries: readonly LegendEntry[],
  { measureIcons }: LegendHabits,
): LegendContent {
  const { fontSize } = toTextOptions(model.ensureChartLegend().ensureTextStyle())
  const icon = measureIcons(
    entries.map(({ icon }) => icon),
    fontSize,
  )
  return {
    names: entries.map(({ name }) => removeNamePrefix(name)),
    iconWidth: icon.width,
    iconHeight: icon.height,
  }
}

function convertEntry({ name, icon, color, index }: LegendEntry, model: ChartModel): LegendItem {
  if (icon !== 'line') return { name, icon }
  // Of a line the library draws only the border, and gives it none.
  const line = model.ensureSeries(index).ensureLineStyle()
  const borderWidth = Math.min(line.getWidth(), legendStyle.iconSize)
  return {
    name,
    icon,
    itemStyle: {
      borderColor: color,
      borderWidth,
      borderType: getDash(line.getType(), borderWidth),
    },
  }
}
