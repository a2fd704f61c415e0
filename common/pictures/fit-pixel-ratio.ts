import { mostPixels } from '../painting/costs.ts'
import type { Size } from '../size.ts'

const longestSide = 16000

/** The scale at which a picture of a size in px still fits a canvas. */
export function fitPixelRatio({ width, height }: Size, wanted: number): number {
  return Math.min(
    wanted,
    Math.sqrt(mostPixels.picture / (width * height)),
    longestSide / Math.max(width, height),
  )
}
