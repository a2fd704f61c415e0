import type { Size } from '#common/size.ts'
import type { TitleConfig } from '../config/title.ts'
import type { ChartModel } from '../model.ts'
import { PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { cutName } from './cut-name.ts'
import type { LegendSize } from './legend-size.ts'
import { countLines } from './measure-lines.ts'
import { toTextOptions } from './text-options.ts'

/** How the container of a chart is divided, in px. */
export interface ChartFrame extends Size {
  /** what titles and legend keep from the edges */
  readonly padding: PlotBound
  /** the distances between the edges and the plot area */
  readonly bound: PlotBound
  /** where the file itself places the plot area: the distances between the edges and the texts around it */
  readonly outside?: PlotBound
  /** `bound` ends at the plot area itself: the labels and titles of the axes stand within these distances. */
  readonly isInner: boolean
  readonly legend: LegendSize
  /** where there is less room below the plot area than usual */
  readonly below?: PlacesBelow
}

/** px */
export interface PlacesBelow {
  /** from the plot area to the title of the axis below it */
  readonly title: number
  /** from the edge of the chart to the legend */
  readonly legend: number
}

/** px; a smaller chart has smaller padding, in proportion */
export const leastUsualSize = { width: 400, height: 300 }

export function scalePadding(usual: PlotBound, { width, height }: Size): PlotBound {
  const scale = Math.min(1, width / leastUsualSize.width, height / leastUsualSize.height)
  return ofEachSide(side => usual[side] * scale)
}

/** The margins that the chart sets itself, which it stores in centimetres. */
export function getStoredBound(model: ChartModel): PlotBound | undefined {
  const layout = model.ensurePlotArea().ensureLayout()
  if (!layout.getEnabled()) return undefined
  const toPx = (centimetres: number | null) => (centimetres ?? 0) * PLOT_STYLE.cm2pxMultiplier
  return {
    top: toPx(layout.getTop()),
    left: toPx(layout.getLeft()),
    right: toPx(layout.getRight()),
    bottom: toPx(layout.getBottom()),
  }
}

export function getTitleWidth(width: number, padding: PlotBound): number {
  return width - padding.left - padding.right
}

export function countTitleLines(title: TitleConfig, width: number): number {
  return countLines(cutName(title.getText()), toTextOptions(title.ensureTextStyle()), width)
}

export function ofEachSide(pxOf: (side: keyof PlotBound) => number): PlotBound {
  return {
    top: pxOf('top'),
    left: pxOf('left'),
    right: pxOf('right'),
    bottom: pxOf('bottom'),
  }
}
