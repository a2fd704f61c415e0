import { viewOf } from '#common/view-of.ts'
import { headerLength } from '../bmp-header.ts'

/** A pattern of points without colours of their own: some have that of texts, the others that of the ground behind them. */
export interface PatternDots {
  readonly width: number
  readonly height: number
  /** around the points that have the colour of texts */
  readonly path: string
}

/** px of a side; usual patterns have 8 */
const mostPoints = 64

/** Of a bitmap with one bit a point. Undefined for others. */
export function readPatternDots(
  info: Uint8Array,
  pixels = info.subarray(headerLength(info)),
): PatternDots | undefined {
  const view = viewOf(info)
  const [width, signedHeight] = [view.getInt32(4, true), view.getInt32(8, true)]
  const height = Math.abs(signedHeight)
  const isSmall = width > 0 && width <= mostPoints && height > 0 && height <= mostPoints
  if (!isSmall || view.getUint16(14, true) !== 1) return undefined
  // Rows fill up to four bytes.
  const rowLength = Math.ceil(width / 32) * 4
  let path = ''
  for (let y = 0; y < height; y++) {
    const row = (signedHeight > 0 ? height - 1 - y : y) * rowLength
    for (let x = 0; x < width; x++) {
      const isGround = ((pixels[row + (x >> 3)] ?? 0) >> (7 - (x & 7))) & 1
      if (!isGround) path += `M${x} ${y}h1v1h-1z`
    }
  }
  return { width, height, path }
}
