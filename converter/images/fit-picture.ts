import { pictureSize } from '#common/pictures/picture-size.ts'
import { fittingScale } from '#common/pictures/surplus-points.ts'
import { bmpPoints } from './bmp-points.ts'
import { type BrowserImage, fromBlob, toBlob } from './browser-image.ts'
import { type Cut, uncut } from './cut.ts'

export interface Fitting {
  /** what isn't shown of the picture; nothing by default */
  readonly cut?: Cut
  /** Bytes that the picture takes in its file, where others pack it once more */
  readonly byteCount?: number
  /** the most points that the picture's place can show */
  readonly mostPoints?: number
}

/** the quality in which photos are packed anew; 1 is the best */
const photoQuality = 0.92

/** Points that are unpacked at a time, each in four bytes: some photos, or one of the largest pictures. */
const mostUnpacked = 110_000_000
let unpacked = 0
/** Pictures that have to wait for others, in the order in which they were asked for. */
const waiting: { readonly points: number; readonly begin: () => void }[] = []

function beginNext(): void {
  while (waiting[0] && (unpacked === 0 || unpacked + waiting[0].points <= mostUnpacked)) {
    const { points, begin } = waiting.shift()!
    unpacked += points
    begin()
  }
}

/**
 * What is left of a large picture, with no more points than places can show. Undefined where this system can't
 * draw it.
 */
export async function fitPicture(
  image: BrowserImage,
  fitting: Fitting = {},
): Promise<BrowserImage | undefined> {
  return unpackPicture(image, bitmap =>
    drawPart(bitmap, image.type, { byteCount: image.bytes.length, ...fitting }),
  )
}

/** Undefined where this system can't unpack it. The bitmap is closed when `draw` has ended. */
export async function unpackPicture<Result>(
  image: BrowserImage,
  draw: (bitmap: ImageBitmap) => Promise<Result>,
): Promise<Result | undefined> {
  const { width, height } = pictureSize(image.bytes) ?? { width: 0, height: 0 }
  const points = width * height
  await new Promise<void>(begin => {
    waiting.push({ points, begin })
    beginNext()
  })
  try {
    const bitmap = await bitmapOf(image)
    return bitmap && (await draw(bitmap).finally(() => bitmap.close()))
  } finally {
    unpacked -= points
    beginNext()
  }
}

async function bitmapOf(image: BrowserImage): Promise<ImageBitmap | undefined> {
  if (!('OffscreenCanvas' in globalThis)) return undefined
  const points = image.type === 'image/bmp' ? bmpPoints(image.bytes) : undefined
  const stored = points ?? toBlob(image)
  // Pages may still show something of a picture that is cut short.
  return createImageBitmap(stored).catch(() => undefined)
}

/** `type` is that of the picture. */
export async function drawPart(
  bitmap: ImageBitmap,
  type: string,
  { cut = uncut, byteCount = 0, mostPoints = Number.POSITIVE_INFINITY }: Fitting,
): Promise<BrowserImage | undefined> {
  const width = Math.max(1, bitmap.width * (1 - cut.left - cut.right))
  const height = Math.max(1, bitmap.height * (1 - cut.top - cut.bottom))
  const scale = Math.min(
    fittingScale(width, height, byteCount),
    Math.sqrt(mostPoints / (width * height)),
  )
  // A place without a width or height shows no points, but no canvas is as small.
  const canvas = new OffscreenCanvas(Math.ceil(width * scale) || 1, Math.ceil(height * scale) || 1)
  const context = canvas.getContext('2d')
  if (!context) return undefined
  context.imageSmoothingQuality = 'medium'
  const [left, top] = [bitmap.width * cut.left, bitmap.height * cut.top]
  context.drawImage(bitmap, left, top, width, height, 0, 0, canvas.width, canvas.height)
  const fittedType = type === 'image/jpeg' ? type : 'image/png'
  return fromBlob(await canvas.convertToBlob({ type: fittedType, quality: photoQuality }))
}
