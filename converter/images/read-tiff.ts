import { decode, decodeImage, type IFD, toRGBA8 } from 'utif2'
import { bmpOfPixels } from './bmp.ts'
import { type BrowserImage, fromBlob } from './browser-image.ts'

/** bytes of a picture as it is unpacked */
const mostUnpacked = 160_000_000
/** A page of 300 dots per inch has fewer. */
const shownPixelCount = 10_000_000
/** that get their colours at once, in four bytes each */
const pixelsAtOnce = 4_000_000

/** The file's first page, scaled down if it is large. Undefined for one that would fill the memory. */
export async function readTiff(bytes: Uint8Array): Promise<BrowserImage | undefined> {
  const { buffer } = firstPageOf(bytes)
  const [page] = decode(buffer)
  if (!page) throw new Error('The TIFF file is empty.')
  const layout = layoutOf(page)
  // Also where the file doesn't say its size, which is NaN then.
  if (!(layout.height * layout.rowLength <= mostUnpacked && areTilesAffordable(page, layout))) {
    return undefined
  }
  dropNeedlessStrips(page, layout, bytes.length)
  decodeImage(buffer, page)
  const { width, height } = page
  const factor = Math.ceil(Math.sqrt((width * height) / shownPixelCount))
  if (factor <= 1) return imageOfPixels(width, height, colorsOf(page))
  const [columns, rows] = [Math.ceil(width / factor), Math.ceil(height / factor)]
  const pixels = new Uint8Array(columns * rows * 4)
  const atOnce = layout.isPlain ? factor * Math.ceil(pixelsAtOnce / (width * factor)) : height
  for (let top = 0; top < height; top += atOnce) {
    const part = rowsOf(page, layout.rowLength, top, Math.min(atOnce, height - top))
    pixels.set(shrink(colorsOf(part), width, part.height, factor), (top / factor) * columns * 4)
  }
  return imageOfPixels(columns, rows, pixels)
}

/** What the library calls the fields of a page, which have numbers in the file. */
const field = {
  width: 't256',
  height: 't257',
  /** bits of a sample */
  depth: 't258',
  /** what the samples mean */
  kind: 't262',
  /** samples of a pixel */
  samples: 't277',
  /** where the strips begin that the rows are stored in */
  strips: 't273',
  /** bytes */
  stripSizes: 't279',
  tileWidth: 't322',
  tileHeight: 't323',
  tiles: 't324',
  tileSizes: 't325',
} as const

/** Photographic interpretations in which each pixel is stored by itself, and CMYK. */
const plainKinds: readonly unknown[] = [0, 1, 2, 3, 5]
const cmyk = 5

interface TiffLayout {
  readonly width: number
  readonly height: number
  /** of a pixel */
  readonly bits: number
  /** bytes */
  readonly rowLength: number
  /** Its rows can be understood one by one. */
  readonly isPlain: boolean
}

function layoutOf(page: IFD): TiffLayout {
  const depth = numberIn(page, field.depth) ?? 1
  const width = numberIn(page, field.width) ?? Number.NaN
  const bits = depth * (numberIn(page, field.samples) ?? 1)
  const rowLength = Math.ceil((width * bits) / 8)
  const isPlain = depth <= 16 && plainKinds.includes(numberIn(page, field.kind))
  return { width, height: numberIn(page, field.height) ?? Number.NaN, bits, rowLength, isPlain }
}

/** The library unpacks whole tiles, as large as the file says, and one for each place, whether the file has it or not. */
function areTilesAffordable(page: IFD, { width, height, bits }: TiffLayout): boolean {
  const tileWidth = numberIn(page, field.tileWidth)
  if (tileWidth === undefined) return true
  const tileHeight = numberIn(page, field.tileHeight) ?? Number.NaN
  const count = Math.ceil(width / tileWidth) * Math.ceil(height / tileHeight)
  const tiles = page[field.tiles]
  const isComplete = Array.isArray(tiles) && count <= tiles.length
  return isComplete && (count * tileWidth * tileHeight * bits) / 8 <= mostUnpacked
}

function numberIn(page: IFD, tag: (typeof field)[keyof typeof field]): number | undefined {
  const value = page[tag]
  return Array.isArray(value) ? Number(value[0]) : undefined
}

/** How often the file's bytes may be read: empty strips may share theirs, but hardly all that a picture has. */
const mostReadings = 4

/**
 * Damaged files name more strips than a picture can have, or longer ones than the file, and the library reads them all. A
 * strip has a row of pixels at least, or a row of one sample of each, such as all reds.
 */
function dropNeedlessStrips(page: IFD, { height }: TiffLayout, fileSize: number): void {
  const strips = page[field.strips]
  const most = height * (numberIn(page, field.samples) ?? 1)
  if (Array.isArray(strips) && strips.length > most) strips.length = most
  let left = mostReadings * fileSize
  for (const tag of [field.stripSizes, field.tileSizes]) {
    const sizes = page[tag]
    if (!Array.isArray(sizes)) continue
    page[tag] = sizes.map(size => {
      const read = Math.min(Number(size), fileSize, left)
      left -= read
      return read
    })
  }
}

function rowsOf(page: IFD, rowLength: number, top: number, height: number): IFD {
  if (height === page.height) return page
  return { ...page, height, data: page.data.slice(top * rowLength, (top + height) * rowLength) }
}

/** Red, green, blue and opacity of each pixel. */
function colorsOf(page: IFD): Uint8Array {
  // In a worker the library fails at these.
  return numberIn(page, field.kind) === cmyk ? colorsOfInks(page) : toRGBA8(page)
}

function colorsOfInks(page: IFD): Uint8Array {
  const { width, height, data } = page
  const samples = numberIn(page, field.samples) ?? 4
  // Of two bytes the second is enough: the library has the higher one there, whatever the file's order.
  const step = numberIn(page, field.depth) === 16 ? 2 : 1
  const pixels = new Uint8Array(width * height * 4)
  for (let from = step - 1, to = 0; to < pixels.length; from += samples * step, to += 4) {
    const light = (255 - data[from + 3 * step]!) / 255
    for (let ink = 0; ink < 3; ink++) pixels[to + ink] = (255 - data[from + ink * step]!) * light
    pixels[to + 3] = 255
  }
  return pixels
}

/** Bytes of a value, by its type */
const valueSizes = [1, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/**
 * A copy in which the first page is the last one, and no field has more values than there is room for: the library reads
 * them all, and pages may go in circles.
 */
function firstPageOf(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  const copy = bytes.slice()
  const view = new DataView(copy.buffer)
  const isLittleEndian = bytes[0] === 0x49
  const page = view.getUint32(4, isLittleEndian)
  const next = page + 2 + 12 * view.getUint16(page, isLittleEndian)
  for (let at = page + 2; at < next && at + 12 <= copy.length; at += 12) {
    const size = valueSizes[view.getUint16(at + 2, isLittleEndian)] ?? 1
    const count = view.getUint32(at + 4, isLittleEndian)
    // Few values stand in place of their address.
    if (count * size <= 4) continue
    const room = Math.max(0, copy.length - view.getUint32(at + 8, isLittleEndian))
    view.setUint32(at + 4, Math.min(count, Math.floor(room / size)), isLittleEndian)
  }
  if (next + 4 <= copy.length) view.setUint32(next, 0)
  return copy
}

/** Packed by the browser where it can: the address of a bitmap of a whole page stops the viewer for seconds. */
async function imageOfPixels(
  width: number,
  height: number,
  pixels: Uint8Array,
): Promise<BrowserImage> {
  const canvas = 'OffscreenCanvas' in globalThis ? new OffscreenCanvas(width, height) : undefined
  const context = canvas?.getContext('2d')
  if (!canvas || !context) return { bytes: bmpOfPixels(width, height, pixels), type: 'image/bmp' }
  context.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0)
  return fromBlob(await canvas.convertToBlob({ type: 'image/png' }))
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
