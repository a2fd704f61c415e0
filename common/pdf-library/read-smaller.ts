import type { Size } from '../size.ts'
import type { PackedPicture, PictureTools } from './packed-picture.ts'
import { splitRows, unpackPicture } from './unpack-picture.ts'

type Samples = Pick<PackedPicture, 'image' | 'width' | 'height' | 'bpc' | 'numComps'>

/**
 * Reads a picture row by row, and keeps the mean of the points that lie on one of the smaller picture: the whole
 * of a large one never is in the memory. Sizes count points. What the file lacks is missing below.
 */
export async function readSmaller(
  { image, width, height, bpc, numComps }: Samples,
  size: Size,
  tools: PictureTools,
  palette?: Uint8Array,
): Promise<Uint8Array> {
  // values of each point: a palette turns its one sample into a colour
  const parts = palette ? 3 : numComps
  const rowBytes = (width * numComps * bpc + 7) >> 3
  const samples = new Uint8Array(width * parts)
  const mean = new MeanRow(width, size.width, parts)
  const smaller = new Uint8Array(size.width * size.height * parts)
  let rowCount = 0
  let filled = 0
  const keepMean = () => {
    mean.take(smaller, filled * size.width * parts)
    filled += 1
  }
  for await (const row of splitRows(unpackPicture(image, rowBytes * height, tools), rowBytes)) {
    mean.add(readSamples(row, bpc, samples, palette))
    rowCount += 1
    if (Math.floor((rowCount * size.height) / height) > filled) keepMean()
    if (rowCount === height) break
  }
  return smaller.subarray(0, filled * size.width * parts)
}

/** Adds rows up, and gives their mean. */
class MeanRow {
  readonly #sums: Uint32Array
  /** where each sample of a row is added */
  readonly #places: Uint32Array
  /** samples of a row that are added to each */
  readonly #counts: Uint32Array
  #rowCount = 0

  constructor(width: number, smallerWidth: number, parts: number) {
    this.#sums = new Uint32Array(smallerWidth * parts)
    this.#places = new Uint32Array(width * parts)
    this.#counts = new Uint32Array(smallerWidth * parts)
    for (let x = 0; x < width; x++) {
      const place = Math.floor((x * smallerWidth) / width) * parts
      for (let part = 0; part < parts; part++) {
        this.#places[x * parts + part] = place + part
        this.#counts[place + part]! += 1
      }
    }
  }

  add(samples: Uint8Array): void {
    const sums = this.#sums
    const places = this.#places
    for (let at = 0; at < samples.length; at++) sums[places[at]!]! += samples[at]!
    this.#rowCount += 1
  }

  /** Writes the mean of the rows since the last time. */
  take(target: Uint8Array, start: number): void {
    const sums = this.#sums
    const counts = this.#counts
    for (let at = 0; at < sums.length; at++) {
      // Arrays of bytes cut fractions off, so the half makes them round.
      target[start + at] = sums[at]! / (counts[at]! * this.#rowCount) + 0.5
    }
    sums.fill(0)
    this.#rowCount = 0
  }
}

/** As values up to 255, or as the colours of a palette. */
function readSamples(
  row: Uint8Array,
  bits: number,
  samples: Uint8Array,
  palette: Uint8Array | undefined,
): Uint8Array {
  if (!palette) return bits === 8 ? row : readValues(row, bits, samples, 255 / (2 ** bits - 1))
  const count = samples.length / 3
  const values = bits === 8 ? row : readValues(row, bits, new Uint8Array(count), 1)
  for (let at = 0; at < count; at++) {
    const color = 3 * values[at]!
    samples[3 * at] = palette[color]!
    samples[3 * at + 1] = palette[color + 1]!
    samples[3 * at + 2] = palette[color + 2]!
  }
  return samples
}

function readValues(row: Uint8Array, bits: number, values: Uint8Array, scale: number): Uint8Array {
  if (bits === 16) {
    // The first of two bytes is all that a screen can show.
    for (let at = 0; at < values.length; at++) values[at] = row[2 * at]!
    return values
  }
  const most = 2 ** bits - 1
  for (let at = 0, bit = 0; at < values.length; at++, bit += bits) {
    values[at] = ((row[bit >> 3]! >> (8 - bits - (bit & 7))) & most) * scale
  }
  return values
}
