import { fittingScale } from '#common/picture-budget.ts'
import { pictureSize } from '#common/picture-size.ts'
import { bmpPoints } from './bmp-points.ts'
import type { ShownImage } from './shown-image.ts'

/** Parts cut away at each side, as shares of the picture. */
export interface Cut {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

interface Fitting {
  /** the whole by default */
  readonly cut?: Cut
  /** Bytes that the picture takes in its file, where others pack it once more */
  readonly byteCount?: number
}

const uncut: Cut = { left: 0, top: 0, right: 0, bottom: 0 }
/** of 1 */
const photoQuality = 0.92

/** Points that are unpacked at a time, each in four bytes: some photos, or one of the largest pictures. */
const mostUnpacked = 110_000_000
let unpacked = 0
/** Those that have to wait for others, in the order in which they were asked for. */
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
  image: ShownImage,
  fitting: Fitting = {},
): Promise<ShownImage | undefined> {
  const { width, height } = pictureSize(image.bytes) ?? { width: 0, height: 0 }
  const points = width * height
  await new Promise<void>(begin => {
    waiting.push({ points, begin })
    beginNext()
  })
  try {
    return await fitNow(image, fitting)
  } finally {
    unpacked -= points
    beginNext()
  }
}

async function fitNow(
  image: ShownImage,
  { cut = uncut, byteCount = image.bytes.length }: Fitting,
): Promise<ShownImage | undefined> {
  if (!('OffscreenCanvas' in globalThis)) return undefined
  const points = image.type === 'image/bmp' ? bmpPoints(image.bytes) : undefined
  const stored = points ?? new Blob([image.bytes as BlobPart], { type: image.type })
  // Pages may still show something of a picture that is cut short.
  const bitmap = await createImageBitmap(stored).catch(() => undefined)
  if (!bitmap) return undefined
  const width = Math.max(1, bitmap.width * (1 - cut.left - cut.right))
  const height = Math.max(1, bitmap.height * (1 - cut.top - cut.bottom))
  const scale = fittingScale(width, height, byteCount)
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale))
  const context = canvas.getContext('2d')
  if (!context) return undefined
  context.imageSmoothingQuality = 'medium'
  const [left, top] = [bitmap.width * cut.left, bitmap.height * cut.top]
  context.drawImage(bitmap, left, top, width, height, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  const type = image.type === 'image/jpeg' ? image.type : 'image/png'
  const fitted = await canvas.convertToBlob({ type, quality: photoQuality })
  return { bytes: new Uint8Array(await fitted.arrayBuffer()), type: fitted.type }
}
