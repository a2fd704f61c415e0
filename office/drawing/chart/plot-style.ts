import { pxFromPt } from '#common/css-units.ts'

/** px that titles, legend and edges keep around the plot area */
export const PLOT_STYLE = {
  titleGap: 8,
  legendWidth: 72,
  padding: { top: 32, bottom: 32, left: 16, right: 16 },
  plotGap: 12,
  /** px in a centimetre */
  cm2pxMultiplier: pxFromPt(72 / 2.54),
} as const

/** The distances between the edges of a chart and its plot area. */
export interface PlotBound {
  readonly top: number
  readonly left: number
  readonly right: number
  readonly bottom: number
}

/** In sizes of its text */
const lineHeight = 1.4

/** px of a line of text */
export function getFontHeight(fontSize: number): number {
  return lineHeight * fontSize
}
