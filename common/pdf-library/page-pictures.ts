import { mostPointsOnPage as most } from '../painting/costs.ts'
import type { Size } from '../size.ts'
import type { ByteStream, PackedPicture, PictureTools } from './packed-picture.ts'
import { readSmaller } from './read-smaller.ts'

/** What the library makes of a picture */
export interface UnpackedPicture {
  width: number
  height: number
  bitmap?: ImageBitmap | VideoFrame
}

/**
 * Unpacks the pictures of a page one after the other, and large ones with fewer points. Used by the PDF library (see
 * `tools/pdf-library-changes.mjs`), as is `unpackLargeStencil`.
 */
export class PagePictures {
  /** points that the pictures still to come may share; each gets some in any case */
  #left: number = most.page
  #last: Promise<unknown> = Promise.resolve()

  constructor(private readonly tools: PictureTools) {}

  /** `unpack` is what the library does with the picture. */
  unpack(picture: PackedPicture, unpack: () => Promise<UnpackedPicture>): Promise<UnpackedPicture> {
    const points = picture.drawWidth * picture.drawHeight
    if (points <= most.least) return unpack()
    const unpacking = this.#last.then(async () => {
      // Half of what is left, so that the pictures after it get some of that, too.
      const room = Math.min(most.picture, Math.max(this.#left / 2, most.least))
      this.#left = Math.max(this.#left - Math.min(points, room), 0)
      if (points <= room) return unpack()
      await fitPicture(picture, room, this.tools)
      return fitUnpacked((await readPhoto(picture)) ?? (await unpack()), room)
    })
    this.#last = unpacking.catch(() => {})
    return unpacking
  }
}

/** Leaves the picture as it is where it can only be read as a whole. */
async function fitPicture(
  picture: PackedPicture,
  room: number,
  tools: PictureTools,
): Promise<void> {
  const { drawWidth, drawHeight, smask, mask } = picture
  refuseLarger(drawWidth, drawHeight, most.rowByRow)
  const size = fittingSize(drawWidth, drawHeight, room)
  const masks = [smask, mask].filter(part => part && 'image' in part) as PackedPicture[]
  for (const part of [picture, ...masks]) await fitPart(part, size, tools)
  refuseLarger(picture.drawWidth, picture.drawHeight, most.atOnce)
}

/** Fails for a picture of more points: the page is drawn without it. */
function refuseLarger(width: number, height: number, pointCount: number): void {
  if (width * height <= pointCount) return
  throw new Error(`A picture of ${width} × ${height} points is too large.`)
}

async function fitPart(part: PackedPicture, largest: Size, tools: PictureTools): Promise<void> {
  const size = {
    width: Math.min(part.width, largest.width),
    height: Math.min(part.height, largest.height),
  }
  const isSmall = size.width === part.width && size.height === part.height
  if (isSmall) return
  if (isPhoto(part.image, tools)) {
    part.image.fittingSize = { desiredWidth: size.width, desiredHeight: size.height }
    return
  }
  // Colours that aren't drawn must be exact.
  if (Array.isArray(part.mask)) return
  const palette = part.colorSpace?.name === 'Indexed' ? readPalette(part) : undefined
  const bytes = await readSmaller(part, size, tools, palette)
  if (palette) Object.assign(part, { colorSpace: tools.rgb, numComps: 3, needsDecode: false })
  // The samples go up to 255 now, so what is added to them has to grow as well.
  const scale = 255 / (2 ** part.bpc - 1)
  const decodeAddends = part.decodeAddends?.map(addend => addend * scale)
  Object.assign(part, { ...size, image: new tools.Stream(bytes), bpc: 8, decodeAddends })
}

const isPhoto = (image: ByteStream, { JpegStream, JpxStream }: PictureTools) =>
  [JpegStream, JpxStream].some(Kind => image instanceof Kind)

/** The colours of all samples, in three bytes each. */
function readPalette({ bpc, colorSpace, decodeCoefficients, decodeAddends }: PackedPicture) {
  const [factor = 1] = decodeCoefficients ?? []
  const [addend = 0] = decodeAddends ?? []
  const last = 2 ** bpc - 1
  const indexes = Uint8Array.from({ length: 256 }, (_, sample) =>
    Math.min(Math.max(addend + sample * factor, 0), last),
  )
  const colors = new Uint8Array(3 * indexes.length)
  colorSpace!.getRgbBuffer(indexes, 0, indexes.length, colors, 0, 8, 0)
  return colors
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

function fittingSize(width: number, height: number, pointCount: number): Size {
  const scale = Math.min(1, Math.sqrt(pointCount / (width * height)))
  const side = (length: number) => Math.max(1, Math.floor(length * scale))
  return { width: side(width), height: side(height) }
}

/** A stencil, in which each bit says whether a point is painted. Undefined when it is small. */
export async function unpackLargeStencil(
  image: ByteStream,
  width: number,
  height: number,
  paintsOnes: boolean,
  tools: PictureTools,
): Promise<ImageBitmap | undefined> {
  if (width * height <= most.picture) return undefined
  refuseLarger(width, height, most.rowByRow)
  const size = fittingSize(width, height, most.picture)
  const shares = await readSmaller({ image, width, height, bpc: 1, numComps: 1 }, size, tools)
  const points = new ImageData(size.width, size.height)
  for (let at = 0; at < shares.length; at++) {
    points.data[4 * at + 3] = paintsOnes ? shares[at]! : 255 - shares[at]!
  }
  return createImageBitmap(points)
}
