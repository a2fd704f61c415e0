import { mostPixels } from '../painting/costs.ts'
import type { Size } from '../size.ts'

/** Pixels of a canvas. Some browsers draw nothing on longer ones, however narrow they are. */
const longestSide = 16_000

/** The scale at which a picture of a size in px still fits a canvas. */
export function fitPixelRatio({ width, height }: Size, wanted: number): number {
  return Math.min(
    wanted,
    Math.sqrt(mostPixels.picture / (width * height)),
    longestSide / Math.max(width, height),
  )
}
