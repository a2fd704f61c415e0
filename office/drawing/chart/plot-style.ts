import { pxFromPt } from '#common/css-units.ts'

/** The room that titles and legend take around the plot area, in px. */
export const PLOT_STYLE = {
  titleGap: 8,
  legendWidth: 72,
  padding: { top: 32, bottom: 32, left: 16, right: 16 },
  plotGap: 12,
  cm2pxMultiplier: pxFromPt(72 / 2.54),
} as const

/** The distances between the edges of a chart and its plot area. */
export interface PlotBound {
  readonly top: number
  readonly left: number
  readonly right: number
  readonly bottom: number
}

export function getFontHeight(fontSize: number): number {
  return 1.4 * fontSize
}
