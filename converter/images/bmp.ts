import { bitFields, headerLength } from './bmp-header.ts'
import { bmpStart } from './image-kind.ts'

/** Where a bitmap file says what its points are like, and where they begin */
export const bmpField = {
  fileLength: 2,
  pixels: 10,
  headerLength: 14,
  width: 18,
  height: 22,
  bitsOfPixel: 28,
  packing: 30,
  dotsPerMeter: 38,
  colorCount: 46,
} as const

/** what a file has before the bitmap's own header */
export const fileHeaderLength = 14
/** of a header that has a mask for opacity, too */
const alphaHeaderLength = 108

/** A bitmap file of a bitmap's own header, with its colours, and its pixels. */
export function bmpFile(header: Uint8Array, pixels: Uint8Array): Uint8Array {
  const offset = fileHeaderLength + header.length
  const file = new Uint8Array(offset + pixels.length)
  const view = new DataView(file.buffer)
  view.setUint16(0, bmpStart)
  view.setUint32(bmpField.fileLength, file.length, true)
  view.setUint32(bmpField.pixels, offset, true)
  file.set(header, fileHeaderLength)
  file.set(pixels, offset)
  return file
}

/** A bitmap file of a bitmap whose pixels follow its header. */
export function bmpOfBitmap(bitmap: Uint8Array): Uint8Array {
  const length = headerLength(bitmap)
  return bmpFile(bitmap.subarray(0, length), bitmap.subarray(length))
}

/** A bitmap file of pixels from the top, each with red, green, blue and opacity. */
export function bmpOfPixels(width: number, height: number, pixels: Uint8Array): Uint8Array {
  const header = new DataView(new ArrayBuffer(alphaHeaderLength))
  const masks = [0xff, 0xff00, 0xff0000, 0xff000000]
  header.setUint32(0, alphaHeaderLength, true)
  header.setInt32(4, width, true)
  header.setInt32(8, -height, true)
  // one plane, of 32 bits a pixel
  header.setUint16(12, 1, true)
  header.setUint16(14, 32, true)
  header.setUint32(16, bitFields, true)
  header.setUint32(20, pixels.length, true)
  masks.forEach((mask, index) => {
    header.setUint32(40 + index * 4, mask, true)
  })
  // "sRGB"
  header.setUint32(56, 0x73524742, true)
  return bmpFile(new Uint8Array(header.buffer), pixels)
}
