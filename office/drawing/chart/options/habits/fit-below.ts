import type { Size } from '#common/size.ts'
import { DIRECTION } from '../../config/vocabulary.ts'
import type { ChartModel } from '../../model.ts'
import { getLegendSide } from '../../plot-bound.ts'
import { isEmpty } from '../../values.ts'
import { belowPlot } from '../axis-look.ts'
import { countTitleLines, type PlacesBelow } from '../frame.ts'
import { readLegendPlace } from '../legend-place.ts'
import { toTextOptions } from '../text-style.ts'

/** px between a legend and the text above it */
const aboveLegend = 12

/** px of a chart whose file has placed the plot area */
interface PlacedChart extends Size {
  /** below the plot area */
  readonly room: number
  /** what a legend keeps from the edge where it can */
  readonly padding: number
  /** of the rows of the legend after the first */
  readonly growth: number
}

/**
 * Below a plot area that the file has placed, the names of its axis, their title and a legend share what is left. Where they
 * would lie over each other at their usual distances, these get smaller.
 */
export function fitBelow(
  model: ChartModel,
  { width, height, room, padding, growth }: PlacedChart,
): PlacesBelow {
  const isLying = model.ensureChart().getBarDir() !== DIRECTION.COL
  const axis = isLying ? model.ensureYAxis() : model.ensureXAxis()
  const [label, title, legend] = [axis.ensureLabel(), axis.ensureTitle(), model.ensureChartLegend()]
  const hasTitle = !title.getHidden() && !isEmpty(title.getText())
  const place = readLegendPlace(legend)
  const placedRow = place ? (1 - place.top) * height : 0
  // One that the file has placed may also stand above or over the plot area.
  const isBelow = place ? placedRow < room : getLegendSide(model) === 'bottom'
  const hasRow = isBelow && !legend.getHidden()
  const names = label.getHidden() ? 0 : toTextOptions(label.ensureTextStyle()).fontSize
  const titleHeight = hasTitle
    ? countTitleLines(title, width) * toTextOptions(title.ensureTextStyle()).fontSize
    : 0
  const row = placedRow || toTextOptions(legend.ensureTextStyle()).fontSize + growth
  const start = belowPlot.margin + names
  const toTitle = hasTitle ? belowPlot.nameGap - start : 0
  const usual = toTitle + (hasRow ? aboveLegend + (place ? 0 : padding) : 0)
  const free = Math.max(0, room - start - titleHeight - (hasRow ? row : 0))
  const share = Math.min(1, free / Math.max(1, usual))
  return { title: start + share * toTitle, legend: share * padding }
}
