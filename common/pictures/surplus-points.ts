import { mostPoints as most } from '../painting/costs.ts'
import type { PictureSize } from './picture-size.ts'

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
