import { LEGEND_POSITION } from '../config/vocabulary.ts'
import { measureText } from '../measure-text.ts'
import type { ChartModel } from '../model.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import type { Options } from './converter.ts'
import { removeNamePrefix } from './name-prefix.ts'
import { type TextOptions, toTextOptions } from './text-style.ts'

export interface LegendEntry {
  /** as the chart library knows the series or slice */
  readonly name: string
  readonly icon: string
  readonly color: string
}

const ICON_SIZE = 12
/** The library's own: between icon and name, and between entries. */
const TEXT_GAP = 5
const ENTRY_GAP = 8
/** what a legend keeps from the edge of the chart */
const EDGE_GAP = 4

export function convertLegend(
  model: ChartModel,
  entries: readonly LegendEntry[],
  bound: PlotBound,
  width: number,
): Options {
  const legend = model.ensureChartLegend()
  if (legend.getHidden()) return { show: false }
  const textStyle = toTextOptions(legend.ensureTextStyle())
  const common = {
    selectedMode: false,
    itemWidth: ICON_SIZE,
    itemHeight: ICON_SIZE,
    padding: 0,
    formatter: removeNamePrefix,
    data: entries.map(convertEntry),
  }
  const { padding, plotGap } = PLOT_STYLE
  const fontSize = textStyle.fontSize || model.ensureGlobalTextStyle().getFontSize()

  const position = legend.getPosition()
  if (position === LEGEND_POSITION.TOP) {
    const top = bound.top - plotGap - getFontHeight(fontSize)
    return { ...common, textStyle, top, orient: 'horizontal' }
  }
  if (position === LEGEND_POSITION.BOTTOM) {
    // There is room for one row above the padding: further rows take up the padding.
    const furtherRows = countRows(entries, textStyle, width) - 1
    const overflow = furtherRows * (Math.max(fontSize, ICON_SIZE) + ENTRY_GAP)
    const bottom = Math.max(padding.bottom - overflow, EDGE_GAP)
    return { ...common, textStyle, bottom, orient: 'horizontal' }
  }

  const isLeft = position === LEGEND_POSITION.LEFT
  const room = (isLeft ? bound.left : bound.right) - plotGap
  const textWidth = room - ICON_SIZE - TEXT_GAP - EDGE_GAP
  return {
    ...common,
    // Names too long for the room go on in a second line.
    textStyle: textWidth > 0 ? { ...textStyle, width: textWidth, overflow: 'break' } : textStyle,
    top: bound.top,
    ...(isLeft ? { right: width - room } : { left: width - room }),
    orient: 'vertical',
  }
}

function convertEntry({ name, icon, color }: LegendEntry): Options {
  if (icon !== 'line') return { name, icon }
  // Of a line the library draws only the border, and gives it none.
  return { name, icon, itemStyle: { borderColor: color, borderWidth: 2 } }
}

function countRows(entries: readonly LegendEntry[], style: TextOptions, width: number): number {
  const font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize}px ${style.fontFamily}`
  let rows = 1
  let end = 0
  for (const { name } of entries) {
    const entryWidth = ICON_SIZE + TEXT_GAP + measureText(removeNamePrefix(name), font).width
    if (end > 0 && end + entryWidth > width) {
      rows++
      end = 0
    }
    end += entryWidth + ENTRY_GAP
  }
  return rows
}
