import type { Size } from '#common/size.ts'
import { hasUprightBars } from '../../config/chart.ts'
import { showsTitle } from '../../config/title.ts'
import type { ChartModel } from '../../model.ts'
import { getLegendSide } from '../../plot-bound.ts'
import { belowPlot } from '../axis-look.ts'
import { countTitleLines, type PlacesBelow } from '../frame.ts'
import { readLegendPlace } from '../legend-place.ts'
import { toTextOptions } from '../text-options.ts'

/** px between a legend and the text above it */
const aboveLegend = 12

/** A chart whose file says where its plot area is; all in px. */
interface PlacedChart extends Size {
  /** between the plot area and the lower edge of the chart */
  readonly room: number
  /** between a legend and the edge of the chart, where there is room for it */
  readonly padding: number
  /** the height of the legend's rows after the first */
  readonly growth: number
}

/**
 * Below such a plot area stand the names of its axis, the title of the axis and a legend. Where there is too little room
 * for the usual distances between them, all of these shrink in proportion, so that no text covers another.
 */
export function fitBelow(
  model: ChartModel,
  { width, height, room, padding, growth }: PlacedChart,
): PlacesBelow {
  const isUpright = hasUprightBars(model.ensureChart())
  const axis = isUpright ? model.ensureXAxis() : model.ensureYAxis()
  const [label, title, legend] = [axis.ensureLabel(), axis.ensureTitle(), model.ensureChartLegend()]
  const hasTitle = showsTitle(title)
  const place = readLegendPlace(legend)
  // From the upper edge of the legend to that of the chart, where the file has placed it, too.
  const placedLegend = place ? (1 - place.top) * height : 0
  const isBelow = place ? placedLegend < room : getLegendSide(model) === 'bottom'
  const hasLegend = isBelow && !legend.getHidden()
  const namesHeight = label.getHidden() ? 0 : toTextOptions(label.ensureTextStyle()).fontSize
  const titleHeight = hasTitle
    ? countTitleLines(title, width) * toTextOptions(title.ensureTextStyle()).fontSize
    : 0
  const legendHeight = placedLegend || toTextOptions(legend.ensureTextStyle()).fontSize + growth
  const namesEnd = belowPlot.margin + namesHeight
  const toTitle = hasTitle ? belowPlot.nameGap - namesEnd : 0
  const usualGaps = toTitle + (hasLegend ? aboveLegend + (place ? 0 : padding) : 0)
  const free = Math.max(0, room - namesEnd - titleHeight - (hasLegend ? legendHeight : 0))
  const share = Math.min(1, free / Math.max(1, usualGaps))
  return { title: namesEnd + share * toTitle, legend: share * padding }
}
