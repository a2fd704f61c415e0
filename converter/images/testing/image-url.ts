/*
 * Gives tests a data URL of what `shownImage` makes of a picture, or undefined when it shows
 * nothing.
 */
import { dataUrl } from '#common/pictures/data-address.ts'
import { shownImage } from '../shown-image.ts'

export async function imageUrl(bytes: Uint8Array, part: string): Promise<string | undefined> {
  const image = await shownImage(bytes, part)
  return image && dataUrl(image.bytes, image.type)
}
