import type { ChartModel } from './model.ts'
import { isString } from './values.ts'

/** The hex digits of every colour that the chart itself stores, in lower case: "ffcc00" for "#FFCC00". */
export function getAllColors(model: ChartModel): string[] {
  const colors: unknown[] = [model.ensureChart().getBackgroundColor(true)]
  model.handleTitle(null, title => colors.push(title.ensureTextStyle().getColor(true)))
  model.forEachStoredSeries(series => {
    colors.push(
      series.getColor(true),
      series.getPieBorderColor(true),
      series.ensureLabel().ensureTextStyle().getColor(true),
    )
    // Not spread: a file's list can be longer than a call takes arguments.
    for (const color of series.getPieColor() ?? []) colors.push(color)
  })
  colors.push(model.ensureChartLegendStyle().getColor(true))
  model.handleAxis(null, axis => {
    colors.push(
      axis.ensureLabel().ensureTextStyle().getColor(true),
      axis.ensureMajorGridLines().getColor(true),
    )
  })
  const hexColors = colors.filter(isString).filter(color => color.startsWith('#'))
  return hexColors.map(color => color.slice(1).toLowerCase())
}
