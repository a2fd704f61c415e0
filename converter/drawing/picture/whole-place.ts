import type { Crop } from '../figure.ts'
import { shareUnit } from '../units.ts'

/** The box of the uncropped picture, in widths and heights of the part that is shown. */
export function wholePlace({ l, t, r, b }: Crop) {
  const width = shareUnit / (shareUnit - l - r)
  const height = shareUnit / (shareUnit - t - b)
  return { left: (-l / shareUnit) * width, top: (-t / shareUnit) * height, width, height }
}
