import type { Box, Crop, Line } from '../../drawing/figure.ts'
import { shareUnit } from '../../drawing/units.ts'

const uncropped: Crop = { l: 0, t: 0, r: 0, b: 0 }

/**
 * The engine draws a line over the edge of a picture. One that lies around it, and covers nothing, goes along a larger
 * box, in which the picture keeps its place.
 */
export function withLineAround(
  box: Box,
  { width: line }: Line,
  crop = uncropped,
): { readonly box: Box; readonly crop: Crop } {
  const { left, top, width, height } = box
  const { l, t, r, b } = crop
  const across = ((line / 2) * (shareUnit - l - r)) / Math.max(1, width)
  const down = ((line / 2) * (shareUnit - t - b)) / Math.max(1, height)
  return {
    box: {
      ...box,
      left: left - line / 2,
      top: top - line / 2,
      width: width + line,
      height: height + line,
    },
    crop: { l: l - across, t: t - down, r: r - across, b: b - down },
  }
}
