import { mostPoints as most } from '../painting/costs.ts'
import { type PictureSize, pictureSize } from './picture-size.ts'

/**
 * Each frame is unpacked while the one before is in view, so pictures with several have to be smaller. More frames than
 * these make no difference.
 */
const mostCountedFrames = 10

/** Moving pictures are unpacked over and over, which counts as so many times. */
const timesOfMoving = 5

/** What the pictures of one file may have the browser unpack and draw. Each is paid for once, by its name. */
export class PictureBudget {
  #left: number = most.file
  readonly #paid = new Set<string>()

  /**
   * Whether the file's pictures may have these points as well. Only those count that are more than `ofByte` for each byte that
   * the picture takes in the file.
   */
  spend(name: string, points: number, byteCount: number): boolean {
    const unpaid = Math.max(0, points - byteCount * most.ofByte)
    if (unpaid === 0 || this.#paid.has(name)) return true
    if (unpaid > this.#left) return false
    this.#left -= unpaid
    this.#paid.add(name)
    return true
  }

  /**
   * The size of a picture that must not be shown, as it is too large by itself or together with those before it. Undefined
   * for all others. `byteCount` is how many bytes it takes in its file, where it may be packed: any number of large empty
   * pictures fits into few of these.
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

/** Of pictures that move, each frame counts, up to `mostCountedFrames`. */
export function pointCount({ width, height, frameCount }: PictureSize): number {
  return width * height * Math.min(frameCount, mostCountedFrames)
}
