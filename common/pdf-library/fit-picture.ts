import { isList } from '../is-list.ts'
import { mostPointsOnPage as most } from '../painting/costs.ts'
import type { Size } from '../size.ts'
import type { ByteStream, PackedPicture, PictureTools } from './packed-picture.ts'
import { fittingSize, refuseLarger } from './picture-limits.ts'
import { readSmaller } from './read-smaller.ts'

/** Has the picture read with no more points than `room`. Leaves it as it is where it can only be read as a whole. */
export async function fitPicture(
  picture: PackedPicture,
  room: number,
  tools: PictureTools,
): Promise<void> {
  const { drawWidth, drawHeight, smask, mask } = picture
  refuseLarger(drawWidth, drawHeight, most.rowByRow)
  const size = fittingSize(drawWidth, drawHeight, room)
  for (const part of [picture, smask, isList(mask) ? undefined : mask]) {
    if (part) await fitPart(part, size, tools)
  }
  refuseLarger(picture.drawWidth, picture.drawHeight, most.atOnce)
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
  const [bits, alphaBytes] = [8, 0]
  colorSpace!.getRgbBuffer(indexes, 0, indexes.length, colors, 0, bits, alphaBytes)
  return colors
}
