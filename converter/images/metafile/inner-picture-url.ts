import { PictureBudget } from '#common/picture-budget.ts'
import { dataUrl } from '../data-url.ts'

/** The address of a picture that a drawing brings along. Throws when it has more points than fit the memory. */
export function innerPictureUrl(bytes: Uint8Array, type: string): string {
  const tooLarge = new PictureBudget().refuse('', bytes)
  if (tooLarge) throw new Error(`A picture of ${tooLarge.width} × ${tooLarge.height} points.`)
  return dataUrl(bytes, type)
}
