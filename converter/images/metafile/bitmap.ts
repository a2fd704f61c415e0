import { viewOf } from '#common/view-of.ts'
import { bmpField, bmpFile, bmpOfPixels, fileHeaderLength } from '../bmp.ts'
import { headerLength, shortHeader } from '../bmp-header.ts'
import { bmpPoints } from '../bmp-points.ts'
import type { BrowserImage } from '../browser-image.ts'
import type { Box } from './coordinates.ts'
import { innerPicture } from './inner-picture.ts'

/** A bitmap inside a drawing. */
export interface Bitmap {
  readonly width: number
  readonly height: number
  /** Rows are stored from the bottom up, and places in the bitmap count from there. */
  readonly isBottomUp: boolean
  readonly file: BrowserImage
}

/** Ways to store the pixels. */
const jpeg = 4
const png = 5

/** `info` is the bitmap's header with its colours. The pixels follow that, unless they are given. */
export function readBitmap(
  info: Uint8Array,
  pixels = info.subarray(headerLength(info)),
  hasOpacity = false,
): Bitmap {
  const view = viewOf(info)
  const isShort = view.getUint32(0, true) === shortHeader
  const width = isShort ? view.getUint16(4, true) : view.getInt32(4, true)
  const signedHeight = isShort ? view.getUint16(6, true) : view.getInt32(8, true)
  const height = Math.abs(signedHeight)
  if (width <= 0 || height === 0) throw new RangeError('The bitmap is empty.')
  const compression = isShort ? 0 : view.getUint32(16, true)
  const isBottomUp = signedHeight > 0
  const bitmap = { width, height, isBottomUp }
  if (compression === jpeg) return { ...bitmap, file: innerPicture(pixels, 'image/jpeg') }
  if (compression === png) return { ...bitmap, file: innerPicture(pixels, 'image/png') }
  const file =
    hasOpacity && !isShort && view.getUint16(14, true) === 32
      ? bmpOfPixels(width, height, transparentPixels(pixels, bitmap))
      : bmpFile(info.subarray(0, headerLength(info)), pixels)
  return { ...bitmap, file: innerPicture(file, 'image/bmp') }
}

/** Shows only the part of a picture that lies in `source`, in its own size. `picture` is an element. */
export function cutOut(picture: string, { left, top, right, bottom }: Box): string {
  const [width, height] = [right - left, bottom - top]
  return `<svg width="${width}" height="${height}" viewBox="${left} ${top} ${width} ${height}">${picture}</svg>`
}

/** The part of a bitmap, counted from its top. */
export function fromTop(source: Box, { height, isBottomUp }: Bitmap): Box {
  if (!isBottomUp) return source
  return { ...source, top: height - source.bottom, bottom: height - source.top }
}

/**
 * Browsers mix the last points of a part with those beside it, where bitmaps keep other pictures: icons and their
 * stencils would have lines at their edges.
 */
export function withoutNeighbours(
  { left, top, right, bottom }: Box,
  { width, height }: Bitmap,
): Box {
  const across = borderWithin(right - left)
  const down = borderWithin(bottom - top)
  return {
    left: left > 0 ? left + across : left,
    top: top > 0 ? top + down : top,
    right: right < width ? right - across : right,
    bottom: bottom < height ? bottom - down : bottom,
  }
}

/** Half a point, or of a single one less: something of it has to stay. */
const borderWithin = (length: number) => Math.min(0.5, 0.48 * Math.abs(length))

/**
 * A bitmap of true colours in which one of them is seen through; any other bitmap as it is. The lowest byte of `ground` is red,
 * the next ones green and blue.
 */
export function withoutGround(bitmap: Bitmap, ground: number): Bitmap {
  const points = bmpPoints(bitmap.file.bytes)
  if (!points) return bitmap
  const { width, height, data } = points
  const [red, green, blue] = [ground & 255, (ground >> 8) & 255, (ground >> 16) & 255]
  for (let at = 0; at < data.length; at += 4) {
    const isGround = data[at] === red && data[at + 1] === green && data[at + 2] === blue
    if (isGround) data[at + 3] = 0
  }
  const file = { bytes: bmpOfPixels(width, height, new Uint8Array(data.buffer)), type: 'image/bmp' }
  return { ...bitmap, file }
}

/** Whether all bytes of its points are 0, and stand for black where the bitmap has a list of colours. */
export function isBlack({ file: { bytes, type } }: Bitmap): boolean {
  if (type !== 'image/bmp') return false
  const view = viewOf(bytes)
  const start = view.getUint32(bmpField.pixels, true)
  const headerEnd = fileHeaderLength + view.getUint32(bmpField.headerLength, true)
  const colors = bytes.subarray(headerEnd, start)
  return [colors.subarray(0, 3), bytes.subarray(start)].every(part => part.every(byte => !byte))
}

/**
 * Red, green, blue and opacity of each pixel, from the top row down. The drawing stores colours that are already multiplied by
 * their opacity.
 */
function transparentPixels(
  stored: Uint8Array,
  { width, height, isBottomUp }: { width: number; height: number; isBottomUp: boolean },
): Uint8Array {
  if (width * height * 4 > stored.length) throw new RangeError('The bitmap is cut short.')
  const pixels = new Uint8Array(width * height * 4)
  for (let row = 0; row < height; row++) {
    let from = (isBottomUp ? height - 1 - row : row) * width * 4
    for (let to = row * width * 4; to < (row + 1) * width * 4; to += 4, from += 4) {
      const opacity = stored[from + 3]!
      if (opacity === 0) continue
      for (let channel = 0; channel < 3; channel++) {
        pixels[to + channel] = Math.min(255, (stored[from + 2 - channel]! * 255) / opacity)
      }
      pixels[to + 3] = opacity
    }
  }
  return pixels
}
