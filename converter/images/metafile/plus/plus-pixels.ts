import type { PlusReader } from './plus-reader.ts'

export interface PixelLayout {
  readonly width: number
  readonly height: number
  /** bytes */
  readonly rowLength: number
  /** Its second byte has the bits of a point; the bits above tell what these are. */
  readonly format: number
}

const isIndexed = 0x1_0000
const hasOpacity = 0x4_0000
const isMultiplied = 0x8_0000

/** Red, green, blue and opacity of each. */
export function readPixels(reader: PlusReader, layout: PixelLayout): Uint8Array {
  const { width, height, rowLength, format } = layout
  const depth = depthOf(layout)
  const colors = format & isIndexed ? readPalette(reader) : undefined
  if (!colors && depth !== 24 && depth !== 32) throw new RangeError(`Points of ${depth} bits.`)
  if (rowLength * 8 < width * depth) throw new RangeError('Rows are shorter than their points.')
  const stored = reader.bytes(rowLength * height)
  return colors ? listedColors(stored, layout, colors) : ownColors(stored, layout)
}

const depthOf = ({ format }: PixelLayout): number => (format >> 8) & 0xff

/** Points that are numbers in a list of colours */
function listedColors(
  stored: Uint8Array,
  layout: PixelLayout,
  colors: readonly number[],
): Uint8Array {
  const { width, height, rowLength } = layout
  const depth = depthOf(layout)
  const pixels = new Uint8Array(width * height * 4)
  for (let row = 0, to = 0; row < height; row++) {
    for (let col = 0; col < width; col++, to += 4) {
      const bit = col * depth
      const byte = stored[row * rowLength + (bit >> 3)]!
      const color = colors[(byte >> (8 - depth - (bit & 7))) & ((1 << depth) - 1)] ?? 0
      pixels[to] = color >> 16
      pixels[to + 1] = color >> 8
      pixels[to + 2] = color
      pixels[to + 3] = color >>> 24
    }
  }
  return pixels
}

/** Points that have their colours themselves: blue, green and red. */
function ownColors(stored: Uint8Array, layout: PixelLayout): Uint8Array {
  const { width, height, rowLength, format } = layout
  const size = depthOf(layout) / 8
  const pixels = new Uint8Array(width * height * 4)
  for (let row = 0, to = 0; row < height; row++) {
    for (let col = 0; col < width; col++, to += 4) {
      const from = row * rowLength + col * size
      const opacity = format & hasOpacity ? stored[from + 3]! : 255
      const share = format & isMultiplied && opacity ? 255 / opacity : 1
      // Some pictures have more of a colour than their opacity allows.
      for (let channel = 0; channel < 3; channel++) {
        pixels[to + channel] = Math.min(255, stored[from + 2 - channel]! * share)
      }
      pixels[to + 3] = opacity
    }
  }
  return pixels
}

function readPalette(reader: PlusReader): number[] {
  reader.skip(1) // whether it has greys or opacity
  return reader.list(reader.u32(), 4, () => reader.u32())
}
