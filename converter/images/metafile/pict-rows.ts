import type { PictReader } from './pict-reader.ts'

export interface PixelFormat {
  readonly bits: number
  readonly packing: number
  readonly channels: number
  readonly colors: readonly (readonly [red: number, green: number, blue: number])[]
}

/** Rows shorter than this are never packed. */
const shortestPacked = 8
/** Longer ones say in two bytes how long they are when packed. */
const longestShort = 250
/** Ways to pack rows; 0 is the usual one. */
const unpacked = 1
const withoutPadding = 2
const inWords = 3

export function readRow(reader: PictReader, length: number, format: PixelFormat): Uint8Array {
  const stored = storedRow(reader, length, format)
  if (!isPacked(length, format)) return stored
  const { bits, packing } = format
  return unpackRow(stored, length, bits === 16 && (packing === 0 || packing === inWords) ? 2 : 1)
}

export function storedRow(reader: PictReader, length: number, format: PixelFormat): Uint8Array {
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
export function writeRow(row: Uint8Array, format: PixelFormat, pixels: Uint8Array): void {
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
