import { decode, decodeImage, type IFD, toRGBA8 } from 'utif2'
import { bmpOfPixels } from './bmp.ts'
import type { ShownImage } from './image-url.ts'

/** Some 160 MB while it is unpacked */
const maximalPixelCount = 40_000_000
/** A page of 300 dots per inch has fewer. */
const shownPixelCount = 10_000_000

/** The file's first page. */
export function readTiff(bytes: Uint8Array): Promise<ShownImage> {
  const { buffer } = withoutOtherPages(bytes)
  const [page] = decode(buffer)
  if (!page || numberIn(page, 't256') * numberIn(page, 't257') > maximalPixelCount) {
    throw new Error('The TIFF file is empty or too large.')
  }
  decodeImage(buffer, page)
  const { width, height } = page
  const factor = Math.ceil(Math.sqrt((width * height) / shownPixelCount))
  const pixels = toRGBA8(page)
  if (factor <= 1) return imageOfPixels(width, height, pixels)
  const [columns, rows] = [Math.ceil(width / factor), Math.ceil(height / factor)]
  return imageOfPixels(columns, rows, shrink(pixels, width, height, factor))
}

/** A copy in which the first page is the last one: the library reads them all, and they may go in circles. */
function withoutOtherPages(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  const copy = bytes.slice()
  const view = new DataView(copy.buffer)
  const isLittleEndian = bytes[0] === 0x49
  const page = view.getUint32(4, isLittleEndian)
  const next = page + 2 + 12 * view.getUint16(page, isLittleEndian)
  if (next + 4 <= copy.length) view.setUint32(next, 0)
  return copy
}

function numberIn(page: IFD, tag: string): number {
  const value = page[tag]
  return Array.isArray(value) ? Number(value[0]) : Number.POSITIVE_INFINITY
}

/** Packed by the browser where it can: the address of a bitmap of a whole page stops the viewer for seconds. */
async function imageOfPixels(
  width: number,
  height: number,
  pixels: Uint8Array,
): Promise<ShownImage> {
  const canvas = 'OffscreenCanvas' in globalThis ? new OffscreenCanvas(width, height) : undefined
  const context = canvas?.getContext('2d')
  if (!canvas || !context) return { bytes: bmpOfPixels(width, height, pixels), type: 'image/bmp' }
  context.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0)
  const blob = await canvas.convertToBlob({ type: 'image/png' })
  return { bytes: new Uint8Array(await blob.arrayBuffer()), type: blob.type }
}

/** Each pixel of the smaller picture is the mean of a square. */
function shrink(pixels: Uint8Array, width: number, height: number, factor: number): Uint8Array {
  const columns = Math.ceil(width / factor)
  const shrunk = new Uint8Array(columns * Math.ceil(height / factor) * 4)
  const sums = new Uint32Array(columns * 4)
  for (let top = 0, to = 0; top < height; top += factor, to += sums.length) {
    const bottom = Math.min(top + factor, height)
    sums.fill(0)
    for (let y = top, from = top * width * 4; y < bottom; y++) {
      for (let x = 0; x < width; x++) {
        const column = Math.floor(x / factor) * 4
        for (let channel = 0; channel < 4; channel++) sums[column + channel]! += pixels[from++]!
      }
    }
    for (let at = 0; at < sums.length; at++) {
      const across = Math.min(factor, width - (at >> 2) * factor)
      shrunk[to + at] = sums[at]! / (across * (bottom - top))
    }
  }
  return shrunk
}
