import type { TooltipComponentOption } from 'echarts/components'
import { escape as escapeMarkup } from 'es-toolkit'
import { colorOr } from '../colors.ts'

export const tooltipOptions: TooltipComponentOption = {
  show: true,
  position: 'top',
  transitionDuration: 0,
  padding: [4, 12],
  backgroundColor: '#606264',
  borderWidth: 1,
  borderColor: '#FFF',
  extraCssText: 'box-shadow: 0 1px 4px rgba(0,0,0,0.1); border-radius: 3px;',
}

interface TooltipContent {
  readonly category: string
  readonly series: string
  readonly value: string
  /** of the bar, mark or slice, as the library tells it: also a gradient, or a text from the file */
  readonly color: unknown
  /** shown where `color` isn't a plain colour */
  readonly paletteColor: string
}

/** The tooltip's markup, in which every text comes from the file. */
export function toTooltipMarkup(content: TooltipContent): string {
  const { category, series, value, color, paletteColor } = content
  const heading = category
    ? `<span class="orli-o-chart-tooltip-category">${escapeMarkup(category)}</span><br>`
    : ''
  const iconColor = colorOr(paletteColor, color)
  const icon = `<span class="orli-o-chart-tooltip-icon" style="background-color:${iconColor}"></span>`
  const name = series ? `${escapeMarkup(series)}: ` : ''
  return `${heading}${icon}<span class="orli-o-chart-tooltip-series">${name}${escapeMarkup(value)}</span>`
}
