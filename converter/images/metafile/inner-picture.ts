import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { PictureBudget } from '#common/pictures/picture-budget.ts'

/** A picture that a drawing brings along, as a file of its own. */
export interface InnerPicture {
  readonly bytes: Uint8Array
  /** its media type */
  readonly type: string
}

/** A picture with more points than fit the memory is replaced by a note that says how many it has. */
export function innerPicture(bytes: Uint8Array, type: string): InnerPicture {
  const tooLarge = new PictureBudget().refuse('', bytes)
  return tooLarge
    ? { bytes: new TextEncoder().encode(drawTooLarge(tooLarge)), type: 'image/svg+xml' }
    : { bytes, type }
}
