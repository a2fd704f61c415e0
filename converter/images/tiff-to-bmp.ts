/*
 * Turns a TIFF file into a BMP by way of RGBA pixels, and refuses a first page with too many of
 * them before unpacking it.
 */
import { decode, decodeImage, type IFD, toRGBA8 } from 'utif2'
import { bmpOfPixels } from './bmp.ts'

/** Some 160 MB while it is unpacked */
const maximalPixelCount = 40_000_000

/** The file's first page. */
export function tiffToBmp(bytes: Uint8Array): Uint8Array {
  // A copy, as `bytes` may be a view of part of a larger buffer.
  const buffer = bytes.slice().buffer
  const [page] = decode(buffer)
  if (!page || numberIn(page, 't256') * numberIn(page, 't257') > maximalPixelCount) {
    throw new Error('The TIFF file is empty or too large.')
  }
  decodeImage(buffer, page)
  return bmpOfPixels(page.width, page.height, toRGBA8(page))
}

/**
 * Infinity for a missing tag, which exceeds the limit when multiplied by any positive side.
 */
function numberIn(page: IFD, tag: string): number {
  const value = page[tag]
  return Array.isArray(value) ? Number(value[0]) : Number.POSITIVE_INFINITY
}
