import type { Size } from '#common/size.ts'
import type { SeriesConfig } from '../../config/series.ts'
import type { ChartModel } from '../../model.ts'
import type { ChartFrame } from '../frame.ts'
import type { IconSize, LegendContent } from '../legend-size.ts'
import type { LabelPlace } from '../library-options.ts'
import type { AxisLayout, AxisPlot } from './axis-layout.ts'

/** What differs between the charts that people make here and those that office files bring. */
export interface ChartHabits {
  /** divides the container of a chart */
  readonly createFrame: (model: ChartModel, listed: LegendContent, size: Size) => ChartFrame
  /** finds the room and the places of axes, with their labels and titles */
  readonly AxisLayout: new (
    plot: AxisPlot,
    frame: ChartFrame,
  ) => AxisLayout
  /** the height of a title's line, in sizes of its text */
  readonly titleLine: number
  readonly legend: LegendHabits
  /** px of the edge around letters that stand inside a bar or slice */
  readonly innerEdge: number
  /** where labels stand that are to be in the middle of points */
  readonly middlePlace: LabelPlace
  /** Lines fall to 0 where a value is missing and the chart takes it for 0. */
  readonly fillsGaps: boolean
  /** Gaps in a stack have labels, too. */
  readonly labelsGaps: boolean
  /** Lines lie down with the bars beside them. */
  readonly laysLines: boolean
  /** Lines go through the points of scatter charts that have a width for them. */
  readonly joinsPoints: boolean
  /** Axes of values may begin with the highest. */
  readonly turnsValues: boolean
  /** Logarithmic axes have the base that the chart stores, not always 10. */
  readonly keepsLogBase: boolean
  /** how the parts of a line meet, where that isn't left to the library */
  readonly lineJoin?: 'round'
}

export interface LegendHabits {
  /** what stands for a line */
  readonly lineIcon: (series: SeriesConfig) => string
  /** what stands for a line of a radar chart */
  readonly roundLineIcon: (series: SeriesConfig) => string
  /** px; `icons` are those of all entries, `fontSize` is that of their names */
  readonly measureIcons: (icons: readonly string[], fontSize: number) => IconSize
  /** Short names stand at the edge of the chart, and long words reach over the plot area rather than be torn. */
  readonly keepsToEdge: boolean
  /** Icons have the same borders as what they stand for, and let as much through. */
  readonly keepsLooks: boolean
}
