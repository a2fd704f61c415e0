import type { Crop } from '../figure.ts'
import { shareUnit } from '../units.ts'

/** Where the whole picture lies, in terms of the part that is seen. */
export function wholePlace({ l, t, r, b }: Crop) {
  const width = shareUnit / (shareUnit - l - r)
  const height = shareUnit / (shareUnit - t - b)
  return { left: (-l / shareUnit) * width, top: (-t / shareUnit) * height, width, height }
}
