import { decode, decodeImage, type IFD, toRGBA8 } from 'utif2'
import { bmpOfPixels } from './bmp.ts'
import { type BrowserImage, fromBlob } from './browser-image.ts'
import { firstPageOf } from './first-tiff-page.ts'
import { shrink } from './shrink-pixels.ts'
import { FaxStrip } from './unpack-fax.ts'
import { unpackLzw } from './unpack-lzw.ts'

type Strip = ConstructorParameters<typeof FaxStrip>

// From damaged pictures the library's own functions return late, or never.
Object.assign(decode, {
  _decodeLZW: unpackLzw,
  _decodeG2: (...strip: Strip) => new FaxStrip(...strip).unpackPlainRows(),
  _decodeG3: (...[data, from, length, target, to, width, order, isMixed]: [...Strip, boolean]) =>
    new FaxStrip(data, from, length, target, to, width, order).unpackMarkedRows(isMixed),
  _decodeG4: (...strip: Strip) => new FaxStrip(...strip).unpackJoinedRows(),
})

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

/** Photographic interpretations: CMYK, and all in which each pixel is stored by itself */
const cmyk = 5
const plainKinds: ReadonlySet<number | undefined> = new Set([0, 1, 2, 3, cmyk])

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
  const isPlain = depth <= 16 && plainKinds.has(numberIn(page, field.kind))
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
