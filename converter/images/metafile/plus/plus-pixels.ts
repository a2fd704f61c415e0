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
export function readPixels(
  reader: PlusReader,
  { width, height, rowLength, format }: PixelLayout,
): Uint8Array {
  const depth = (format >> 8) & 0xff
  const colors = format & isIndexed ? readPalette(reader) : undefined
  if (!colors && depth !== 24 && depth !== 32) throw new RangeError(`Points of ${depth} bits.`)
  if (rowLength * 8 < width * depth) throw new RangeError('Rows are shorter than their points.')
  const stored = reader.bytes(rowLength * height)
  const pixels = new Uint8Array(width * height * 4)
  const size = depth / 8
  for (let row = 0, to = 0; row < height; row++) {
    for (let col = 0; col < width; col++, to += 4) {
      if (colors) {
        const bit = col * depth
        const byte = stored[row * rowLength + (bit >> 3)]!
        const color = colors[(byte >> (8 - depth - (bit & 7))) & ((1 << depth) - 1)] ?? 0
        setPixel(pixels, to, color >> 16, color >> 8, color, color >>> 24)
        continue
      }
      const from = row * rowLength + col * size
      const opacity = format & hasOpacity ? stored[from + 3]! : 255
      const share = format & isMultiplied && opacity ? 255 / opacity : 1
      const [blue, green, red] = [stored[from]!, stored[from + 1]!, stored[from + 2]!]
      setPixel(pixels, to, whole(red, share), whole(green, share), whole(blue, share), opacity)
    }
  }
  return pixels
}

/** A colour that was multiplied by its opacity. Some pictures have more of it than that allows. */
const whole = (part: number, share: number) => Math.min(255, part * share)

function setPixel(
  pixels: Uint8Array,
  at: number,
  red: number,
  green: number,
  blue: number,
  opacity: number,
): void {
  pixels[at] = red
  pixels[at + 1] = green
  pixels[at + 2] = blue
  pixels[at + 3] = opacity
}

function readPalette(reader: PlusReader): number[] {
  reader.skip(1) // whether it has greys or opacity
  return reader.list(reader.u32(), 4, () => reader.u32())
}
