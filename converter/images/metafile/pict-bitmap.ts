import { bmpOfPixels } from '../bmp.ts'
import type { Bitmap } from './bitmap.ts'
import type { Box } from './coordinates.ts'
import { innerPicture } from './inner-picture.ts'
import type { PictReader } from './pict-reader.ts'
import { type PixelFormat, readRow, storedRow, writeRow } from './pict-rows.ts'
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
