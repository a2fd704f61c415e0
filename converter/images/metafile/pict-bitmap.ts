import { bmpOfPixels } from '../bmp.ts'
import type { Bitmap } from './bitmap.ts'
import type { Box } from './coordinates.ts'
import { innerPicture } from './inner-picture.ts'
import type { PictReader } from './pict-reader.ts'
import { mostBitmapPoints } from './svg-drawing.ts'

export interface PlacedBitmap {
  readonly bitmap: Bitmap
  readonly source: Box
  readonly target: Box
}

export interface BitmapKind {
  /** It has channels instead of numbers in a list of colours. */
  readonly isDirect: boolean
  /** A region stands before the pixels. */
  readonly hasRegion: boolean
}

interface PixelFormat {
  readonly bits: number
  readonly packing: number
  readonly channels: number
  readonly colors: readonly (readonly [red: number, green: number, blue: number])[]
}

/** Set beside the length of a row where it says how pixels are stored. */
const withFormat = 0x8000
const lengthBits = 0x3fff

export function readPictBitmap(reader: PictReader, kind: BitmapKind): PlacedBitmap {
  if (kind.isDirect) reader.u32() // an address that means nothing here
  const layout = reader.u16()
  const rowLength = layout & lengthBits
  const bounds = reader.box()
  const [width, height] = [bounds.right - bounds.left, bounds.bottom - bounds.top]
  if (width <= 0 || height <= 0 || width * height > mostBitmapPoints) {
    throw new RangeError(`A bitmap has ${width} x ${height} pixels.`)
  }
  const format = layout & withFormat ? readFormat(reader, kind.isDirect) : blackAndWhite
  const inBitmap = reader.box()
  const target = reader.box()
  // What takes no bytes, or isn't shown, would take time all the same.
  if (rowLength === 0 || inBitmap.left === inBitmap.right || inBitmap.top === inBitmap.bottom) {
    throw new RangeError('Nothing of a bitmap can be shown.')
  }
  reader.u16() // how it joins what lies below
  if (kind.hasRegion) reader.sized()

  const pixels = new Uint8Array(width * height * 4)
  for (let row = 0; row < height; row++) {
    const line = readRow(reader, rowLength, format)
    writeRow(line, format, pixels.subarray(row * width * 4, (row + 1) * width * 4))
  }
  const file = innerPicture(bmpOfPixels(width, height, pixels), 'image/bmp')
  return {
    bitmap: { width, height, isBottomUp: false, file },
    source: {
      left: inBitmap.left - bounds.left,
      top: inBitmap.top - bounds.top,
      right: inBitmap.right - bounds.left,
      bottom: inBitmap.bottom - bounds.top,
    },
    target,
  }
}

const plainPattern = 2

/** Reads a pattern in colours, and gives the one in black and white that stands in for it: eight rows of eight points. */
export function readPattern(reader: PictReader): Uint8Array {
  const kind = reader.u16()
  const standIn = reader.bytes(8)
  if (kind === plainPattern) {
    reader.color()
    return standIn
  }
  const rowLength = reader.u16() & lengthBits
  const { top, bottom } = reader.box()
  const format = readFormat(reader, false)
  if (rowLength > 0) for (let row = top; row < bottom; row++) storedRow(reader, rowLength, format)
  return standIn
}

const blackAndWhite: PixelFormat = {
  bits: 1,
  packing: 0,
  channels: 1,
  colors: [
    [255, 255, 255],
    [0, 0, 0],
  ],
}

function readFormat(reader: PictReader, isDirect: boolean): PixelFormat {
  reader.u16() // version
  const packing = reader.u16()
  reader.bytes(14) // length and resolution, and that it is a bitmap
  const bits = reader.u16()
  const channels = reader.u16()
  reader.bytes(14) // bits of a channel, and addresses
  return { bits, packing, channels, colors: isDirect ? [] : readColors(reader) }
}

function readColors(reader: PictReader): PixelFormat['colors'] {
  reader.u32() // the number of the list
  const areInOrder = (reader.u16() & 0x8000) !== 0
  const count = reader.u16() + 1
  const colors: [number, number, number][] = []
  for (let index = 0; index < Math.min(count, 256); index++) {
    const value = reader.u16()
    colors[areInOrder ? index : value & 255] = [
      reader.u16() >> 8,
      reader.u16() >> 8,
      reader.u16() >> 8,
    ]
  }
  return colors
}

/** Rows shorter than this are never packed. */
const shortestPacked = 8
/** Longer ones say in two bytes how long they are when packed. */
const longestShort = 250
/** Ways to pack rows; 0 is the usual one. */
const unpacked = 1
const withoutPadding = 2
const inWords = 3

function readRow(reader: PictReader, length: number, format: PixelFormat): Uint8Array {
  const stored = storedRow(reader, length, format)
  if (!isPacked(length, format)) return stored
  const { bits, packing } = format
  return unpackRow(stored, length, bits === 16 && (packing === 0 || packing === inWords) ? 2 : 1)
}

function storedRow(reader: PictReader, length: number, format: PixelFormat): Uint8Array {
  if (isPacked(length, format)) {
    return reader.bytes(length > longestShort ? reader.u16() : reader.u8())
  }
  const isShorter = length >= shortestPacked && format.packing === withoutPadding
  return reader.bytes(isShorter ? (length / 4) * 3 : length)
}

function isPacked(length: number, { bits, packing }: PixelFormat): boolean {
  const isPlain = (bits > 8 && packing === unpacked) || (bits === 32 && packing === withoutPadding)
  return length >= shortestPacked && !isPlain
}

/**
 * A byte tells what follows: below 128 some pieces as they are, above it one piece that is repeated. `size` is the length
 * of a piece.
 */
function unpackRow(packed: Uint8Array, length: number, size: number): Uint8Array {
  const row = new Uint8Array(length)
  let to = 0
  for (let at = 0; at < packed.length && to < length; ) {
    const code = packed[at++]!
    if (code === 128) continue
    const isRun = code > 128
    const count = (isRun ? 257 - code : code + 1) * size
    const taken = isRun ? size : count
    const piece = packed.subarray(at, at + taken)
    for (let index = 0; index < count && to < length; index++) row[to++] = piece[index % taken] ?? 0
    at += taken
  }
  return row
}

/** Writes the points of a row as red, green, blue and opacity. */
function writeRow(row: Uint8Array, format: PixelFormat, pixels: Uint8Array): void {
  if (format.bits === 16) writeShortPoints(row, pixels)
  else if (format.bits === 32) writeChannels(row, format, pixels)
  else writeListedColors(row, format, pixels)
}

/** Points of two bytes, with five bits a channel */
function writeShortPoints(row: Uint8Array, pixels: Uint8Array): void {
  for (let from = 0, to = 0; to < pixels.length; from += 2, to += 4) {
    const value = (row[from]! << 8) | row[from + 1]!
    for (let channel = 0; channel < 3; channel++) {
      pixels[to + channel] = (((value >> (10 - channel * 5)) & 31) * 255) / 31
    }
    pixels[to + 3] = 255
  }
}

/** Packed rows have all reds first, then all greens and blues, after the opacity if there is one. */
function writeChannels(
  row: Uint8Array,
  { packing, channels }: PixelFormat,
  pixels: Uint8Array,
): void {
  const width = pixels.length / 4
  const isSplit = packing !== unpacked && packing !== withoutPadding
  const pointSize = packing === unpacked ? 4 : 3
  for (let x = 0; x < width; x++) {
    const to = x * 4
    const red = isSplit ? (channels - 3) * width + x : (x + 1) * pointSize - 3
    const step = isSplit ? width : 1
    for (let channel = 0; channel < 3; channel++) pixels[to + channel] = row[red + channel * step]!
    pixels[to + 3] = 255
  }
}

/** Points that are numbers in the list of colours */
function writeListedColors(
  row: Uint8Array,
  { bits, colors }: PixelFormat,
  pixels: Uint8Array,
): void {
  for (let place = 0, to = 0; to < pixels.length; place += bits, to += 4) {
    const value = (row[place >> 3]! >> (8 - bits - (place & 7))) & ((1 << bits) - 1)
    pixels.set(colors[value] ?? [0, 0, 0], to)
    pixels[to + 3] = 255
  }
}
