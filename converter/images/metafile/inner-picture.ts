import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { PictureBudget } from '#common/pictures/picture-budget.ts'
import type { BrowserImage } from '../browser-image.ts'

/**
 * A picture that a drawing brings along, as a file of its own. One with more points than fit the memory is replaced by a
 * note that says how many it has.
 */
export function innerPicture(bytes: Uint8Array, type: string): BrowserImage {
  // Names tell pictures apart that share a budget, and this one has its own.
  const tooLarge = new PictureBudget().refuse('', bytes)
  return tooLarge
    ? { bytes: new TextEncoder().encode(drawTooLarge(tooLarge)), type: 'image/svg+xml' }
    : { bytes, type }
}
