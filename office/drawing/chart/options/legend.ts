import type { LegendComponentOption } from 'echarts/components'
import type { Size } from '#common/size.ts'
import { CHART_TYPE } from '../config/vocabulary.ts'
import type { ChartModel } from '../model.ts'
import { getGround } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import type { LegendHabits } from './habits/chart-habits.ts'
import { placeLegend } from './legend-place.ts'
import { getLegendPadding, type IconSize, type LegendContent, legendStyle } from './legend-size.ts'
import { getDash } from './line-dash.ts'
import { removeNamePrefix } from './name-prefix.ts'
import { toTextOptions } from './text-options.ts'

export interface LegendEntry {
  /** as the chart library knows the series or slice */
  readonly name: string
  readonly icon: string
  /** Only lines take it. The library gives other icons the colour of their series or slice. */
  readonly color: string
  /** the source place of the series, or of the category of a slice or bar */
  readonly index: number
}

export function convertLegend(
  model: ChartModel,
  entries: readonly LegendEntry[],
  frame: ChartFrame,
  habits: LegendHabits,
): LegendComponentOption {
  const settings = model.ensureChartLegend()
  if (settings.getHidden()) return { show: false }
  const { names, icons } = getLegendContent(model, entries, habits)
  const textStyle = toTextOptions(settings.ensureTextStyle())
  const { keepsToEdge, keepsLooks } = habits
  return {
    selectedMode: false,
    itemWidth: icons.width,
    itemHeight: icons.height,
    padding: getLegendPadding(settings),
    ...getGround(settings),
    ...(keepsLooks && { itemStyle: { borderWidth: hasThickBorders(model) ? 1 : 'inherit' } }),
    formatter: removeNamePrefix,
    data: entries.slice(0, frame.legend.count).map(entry => {
      const item = convertEntry(entry, model, icons)
      // Of a slice or bar, the index is no series': none must be made for it.
      const series = keepsLooks ? model.ensurePlotArea().getSeries(entry.index) : null
      return series?.getType() === CHART_TYPE.AREA
        ? { ...item, itemStyle: { opacity: series.getAreaOpacity() } }
        : item
    }),
    ...placeLegend(
      model,
      { settings, names, textStyle, iconWidth: icons.width, keepsToEdge },
      frame,
    ),
  }
}

/** Around slices, such as white gaps between them, which would leave nothing of their icons. */
const hasThickBorders = (model: ChartModel): boolean =>
  model.ensureChart().getType() === CHART_TYPE.PIE &&
  Number(model.ensurePieSeries().getBorderWidth()) > 1

/** What is to find room in the legend. */
export function getLegendContent(
  model: ChartModel,
  entries: readonly LegendEntry[],
  { measureIcons }: LegendHabits,
): LegendContent {
  const { fontSize } = toTextOptions(model.ensureChartLegend().ensureTextStyle())
  const icons = entries.map(({ icon }) => icon)
  return {
    names: entries.map(({ name }) => removeNamePrefix(name)),
    icons: measureIcons(icons, fontSize),
  }
}

type LegendItem = Exclude<NonNullable<LegendComponentOption['data']>[number], string>

function convertEntry(
  { name, icon, color, index }: LegendEntry,
  model: ChartModel,
  icons: IconSize,
): LegendItem {
  if (icon === 'rect' && icons.square) return { name, icon: drawSquare(icons.square, icons) }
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

/**
 * The library would stretch a square to the width of a line. A path keeps its shape: the two empty moves at its start
 * make it as large as the whole icon, in which the square stands at the right, beside the name.
 */
function drawSquare(side: number, { width, height }: Size): string {
  const [left, top] = [width - side, (height - side) / 2]
  return `path://M0,0M${width},${height}M${left},${top}h${side}v${side}h${-side}z`
}
