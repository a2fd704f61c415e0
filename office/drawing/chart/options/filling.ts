import type { GridComponentOption, TitleComponentOption } from 'echarts/components'
import { isRecord } from '#office/model/values/records.ts'
import type { ChartBorderJson } from '../chart-json.ts'
import { colorOr, parseHexColor, unseenColor } from '../colors.ts'
import type { FramedConfig, GroundConfig } from '../config/ground.ts'
import type { LabelConfig } from '../config/label.ts'
import type { PlotAreaConfig } from '../config/plot-area.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { TitleConfig } from '../config/title.ts'
import { type LinearGradient, toGroundGradient, toLinearGradient } from '../gradient.ts'
import type { Unchecked } from '../values.ts'

interface Border {
  readonly borderWidth?: number
  readonly borderColor?: string
}

interface Ground extends Border {
  readonly backgroundColor: string
}

export function getBorder(item: FramedConfig): Border {
  const borderWidth = Number(item.getBorderWidth()) || 0
  return borderWidth > 0
    ? { borderWidth, borderColor: colorOr(unseenColor, item.getBorderColor()) }
    : {}
}

/** What stands behind the plot area or the legend, where the chart stores something of it. */
export function getGround(item: GroundConfig): Ground | undefined {
  const color = item.getBackgroundColor()
  const border = getBorder(item)
  if (!color && !border.borderWidth) return undefined
  return { backgroundColor: colorOr(unseenColor, color), borderWidth: 0, ...border }
}

/** px around the letters of labels that stand on lines and bars */
export const letterEdge = 3
/** px between the letters of a label and the edge of its ground */
export const labelPadding = 3

export function getLabelGround(label: LabelConfig): (Ground & { padding: number }) | undefined {
  const ground = getGround(label)
  return ground && { ...ground, padding: labelPadding }
}

/** px between the letters of a title and the sides of its ground */
const titlePadding = 6

/** Above and below the letters the height of their lines leaves enough room. */
export function getTitleGround(title: TitleConfig): TitleComponentOption {
  const ground = getGround(title)
  if (!ground) return { padding: 0 }
  const gradient = toGroundGradient(title.getBackgroundGradient())
  const padding = [0, titlePadding]
  return { padding, ...ground, ...(gradient && { backgroundColor: gradient }) }
}

/** What a grid of the chart library shows behind the series. */
export function getPlotGround(plotArea: PlotAreaConfig): GridComponentOption | undefined {
  const ground = getGround(plotArea)
  if (!ground) return undefined
  const gradient = toGroundGradient(plotArea.getBackgroundGradient())
  return { show: true, ...ground, ...(gradient && { backgroundColor: gradient }) }
}

/** Undefined for a slice with the border of all. */
export function getSliceBorder(series: SeriesConfig, index: number): Border | undefined {
  const borders = series.getSliceBorders()
  const own: unknown = Array.isArray(borders) ? borders[index] : undefined
  if (!isRecord(own)) return undefined
  const { borderColor, borderWidth }: Unchecked<ChartBorderJson> = own
  return {
    borderColor: parseHexColor(colorOr(unseenColor, borderColor)),
    borderWidth: Number(borderWidth) || 0,
  }
}

/** The gradient of a single bar or slice; `index` is that of its category. */
export function getPointGradient(series: SeriesConfig, index: number): LinearGradient | undefined {
  const gradients = series.getPointGradients()
  return Array.isArray(gradients) ? toLinearGradient(gradients[index]) : undefined
}
