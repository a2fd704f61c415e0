import { drawTooLarge, PictureBudget } from '#common/picture-budget.ts'
import { dataUrl } from '../data-url.ts'

/** The address of a picture that a drawing brings along. One that has more points than fit the memory says how many. */
export function innerPictureUrl(bytes: Uint8Array, type: string): string {
  const tooLarge = new PictureBudget().refuse('', bytes)
  return tooLarge
    ? dataUrl(new TextEncoder().encode(drawTooLarge(tooLarge)), 'image/svg+xml')
    : dataUrl(bytes, type)
}
