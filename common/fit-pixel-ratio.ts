import type { Size } from './size.ts'

/**
 * Phones refuse canvases of more than 16 million pixels, and need a third of a second for one of those. A
 * chart as wide as a slide is sharp with these up to one and a half times its size on a fine screen.
 */
const mostPixels = 5e6
const longestSide = 16000

/** The scale at which a picture of a size in px still fits a canvas. */
export function fitPixelRatio({ width, height }: Size, wanted: number): number {
  return Math.min(
    wanted,
    Math.sqrt(mostPixels / (width * height)),
    longestSide / Math.max(width, height),
  )
}
