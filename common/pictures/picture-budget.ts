import { mostPoints as most } from '../painting/costs.ts'
import { type PictureSize, pictureSize } from './picture-size.ts'

/** Each frame is unpacked while the one before is in view, so they have to be smaller. */
const mostCountedFrames = 10

/** Moving pictures are unpacked over and over, which counts as so many times. */
const timesOfMoving = 5

/** What the pictures of one file may have the browser unpack and draw. Each is paid for once, by its name. */
export class PictureBudget {
  #left: number = most.file
  readonly #paid = new Set<string>()

  /** False when others have used it up. A file pays for its pictures by its length, too. */
  spend(name: string, points: number, byteCount: number): boolean {
    const unpaid = Math.max(0, points - byteCount * most.ofByte)
    if (unpaid === 0 || this.#paid.has(name)) return true
    if (unpaid > this.#left) return false
    this.#left -= unpaid
    this.#paid.add(name)
    return true
  }

  /**
   * The size of a picture that is too large for itself, or with the others. It pays with the bytes that it takes in
   * its file, as any number of empty ones can be packed into few.
   */
  refuse(name: string, bytes: Uint8Array, byteCount = bytes.length): PictureSize | undefined {
    const size = pictureSize(bytes)
    if (!size) return undefined
    const points = pointCount(size) * (size.frameCount > 1 ? timesOfMoving : 1)
    const isShown = !isTooLarge(size) && this.spend(name, points, byteCount)
    return isShown ? undefined : size
  }
}

export function isTooLarge(size: PictureSize): boolean {
  return pointCount(size) > most.picture
}

/** Counts the frames of those that move. */
export function pointCount({ width, height, frameCount }: PictureSize): number {
  return width * height * Math.min(frameCount, mostCountedFrames)
}

/**
 * How many times as many points as it needs a picture may have. Photos of good cameras have 24 million: browsers
 * unpack a larger picture anew whenever they paint it.
 */
const mostSurplus = 2.4

/** Points that show all that a picture of so many bytes can hold, and that its place can show. */
function neededPointCount(byteCount: number): number {
  return Math.min(most.fitted, most.empty + byteCount * most.ofByte)
}

/** Whether a picture has so many more points than it needs that it is better made smaller first. */
export function isLarge({ width, height, frameCount }: PictureSize, byteCount: number): boolean {
  return frameCount === 1 && width * height > mostSurplus * neededPointCount(byteCount)
}

/** Photos have some ten points a byte. */
const mostPointsOfPhotoByte = 50

export function isPhoto({ width, height }: PictureSize, byteCount: number): boolean {
  return width * height < mostPointsOfPhotoByte * byteCount
}

/** What both sides of a large picture, or of a part of it, are multiplied by. */
export function fittingScale(width: number, height: number, byteCount: number): number {
  return Math.min(1, Math.sqrt(neededPointCount(byteCount) / (width * height)))
}

/** units of the drawing */
const longestSide = 1000
/** of the drawing's height, which the text in it has at most */
const textHeight = 0.2
/** of the drawing's width to that of a digit: digits are some 0.6 times as wide as high, and need air beside them */
const digitsAcross = 1.4

/** A drawing in the shape of a picture that isn't shown, with the number of its points. */
export function drawTooLarge({ width, height }: PictureSize): string {
  const scale = longestSide / Math.max(width, height, 1)
  const [across, down] = [width, height].map(side => Math.max(1, Math.round(side * scale)))
  const text = `${width} × ${height}`
  const fontSize = Math.min(down! * textHeight, (across! * digitsAcross) / text.length)
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${across}" height="${down}">` +
    '<rect width="100%" height="100%" fill="#eee"/>' +
    `<text x="50%" y="50%" text-anchor="middle" dominant-baseline="central" fill="#666" ` +
    `font-family="sans-serif" font-size="${fontSize.toFixed(1)}">${text}</text></svg>`
  )
}
