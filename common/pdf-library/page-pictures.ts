import { mostPointsOnPage as most } from '../painting/costs.ts'
import type { Size } from '../size.ts'
import { fitPicture } from './fit-picture.ts'
import type { PackedPicture, PictureTools } from './packed-picture.ts'
import { fittingSize } from './picture-limits.ts'

/** What the library makes of a picture */
export interface UnpackedPicture {
  width: number
  height: number
  bitmap?: ImageBitmap | VideoFrame
}

/**
 * Unpacks the pictures of a page one after the other, and large ones with fewer points. Used by the PDF library
 * (see `tools/pdf-library-changes.mjs`).
 */
export class PagePictures {
  /** points that the pictures still to come may share; each gets some in any case */
  #left: number = most.page
  #last: Promise<unknown> = Promise.resolve()

  constructor(private readonly tools: PictureTools) {}

  /** `unpack` is what the library does with the picture. */
  unpack(picture: PackedPicture, unpack: () => Promise<UnpackedPicture>): Promise<UnpackedPicture> {
    const points = picture.drawWidth * picture.drawHeight
    if (points <= most.inAnyCase) return unpack()
    const unpacking = this.#last.then(async () => {
      // Half of what is left, so that the pictures after it get some of that, too.
      const room = Math.min(most.picture, Math.max(this.#left / 2, most.inAnyCase))
      this.#left = Math.max(this.#left - Math.min(points, room), 0)
      if (points <= room) return unpack()
      await fitPicture(picture, room, this.tools)
      return fitUnpacked((await readPhoto(picture)) ?? (await unpack()), room)
    })
    this.#last = unpacking.catch(() => {})
    return unpacking
  }
}

/** By the browser. The library does it by itself beyond some size, which takes five times as much memory. */
async function readPhoto(picture: PackedPicture): Promise<UnpackedPicture | undefined> {
  const { image, colorSpace, needsDecode, smask, mask } = picture
  const isPlain = colorSpace?.name.startsWith('Device') && !needsDecode && !smask && !mask
  const bitmap = isPlain && (await image.getTransferableImage())
  return bitmap ? { ...sizeOf(bitmap), bitmap } : undefined
}

/** Makes a picture smaller that was read with all its points. */
async function fitUnpacked(unpacked: UnpackedPicture, room: number): Promise<UnpackedPicture> {
  const { bitmap } = unpacked
  if (!bitmap) return unpacked
  const { width, height } = sizeOf(bitmap)
  if (width * height <= room) return unpacked
  const size = fittingSize(width, height, room)
  const smaller = await createImageBitmap(bitmap, {
    resizeWidth: size.width,
    resizeHeight: size.height,
    resizeQuality: 'medium',
  })
  bitmap.close()
  return Object.assign(unpacked, size, { bitmap: smaller })
}

function sizeOf(bitmap: ImageBitmap | VideoFrame): Size {
  if ('width' in bitmap) return { width: bitmap.width, height: bitmap.height }
  return { width: bitmap.displayWidth, height: bitmap.displayHeight }
}
