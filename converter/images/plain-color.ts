import { unzlibSync } from 'fflate'
import { hexDigits } from '#common/hex-digits.ts'
import { pngChunks } from '#common/pictures/png-chunks.ts'
import { viewOf } from '#common/view-of.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { pngStart } from './image-kind.ts'

/** px; nothing but a colour or a fine pattern is as small as this */
const largestTile = 16
/** By the kind of PNG, the bytes of a pixel: red, green and blue, and how opaque it is */
const pixelSizes: ReadonlyMap<number, number> = new Map([
  [2, 3],
  [6, 4],
])

/**
 * Some programs store the colour of an area as a tiny picture that is repeated. Gives it as rrggbb,
 * as if nothing were seen through it; undefined for pictures with more in them, or nothing that is seen.
 */
export function plainColor(png: Uint8Array): string | undefined {
  const view = viewOf(png)
  try {
    if (view.getUint32(0) !== pngStart) return undefined
    const [width, height] = [view.getUint32(16), view.getUint32(20)]
    // of pictures with 8 bits for each part of a colour
    const size = view.getUint8(24) === 8 ? pixelSizes.get(view.getUint8(25)) : undefined
    const isInterlaced = view.getUint8(28) !== 0
    if (!size || isInterlaced || Math.max(width, height) > largestTile) return undefined
    const rows = readRows(findPixels(view), width * size, height, size)
    const first = rows[0]!.subarray(0, size)
    const isPlain = rows.every(row => row.every((value, at) => value === first[at % size]))
    if (!isPlain || first[3] === 0) return undefined
    return hexDigits(first.subarray(0, 3))
  } catch {
    // cut short or damaged
    return undefined
  }
}

/** They are packed together, and stored in one chunk or more. */
function findPixels(view: DataView): Uint8Array {
  const packed: Uint8Array[] = []
  for (const { name, start, length } of pngChunks(view)) {
    if (name === 'IDAT') packed.push(new Uint8Array(view.buffer, view.byteOffset + start, length))
  }
  return joinBytes(packed)
}

/** Each byte is stored as what it differs by from those before it: left, above or both. */
function readRows(packed: Uint8Array, length: number, height: number, size: number): Uint8Array[] {
  const stored = unzlibSync(packed, { out: new Uint8Array((length + 1) * height) })
  const rows: Uint8Array[] = []
  for (let index = 0; index < height; index++) {
    const start = index * (length + 1)
    const guess = guesses[stored[start]!]!
    const row = stored.slice(start + 1, start + 1 + length)
    const above = rows[index - 1]
    for (let at = 0; at < length; at++) {
      row[at]! += guess(row[at - size] ?? 0, above?.[at] ?? 0, above?.[at - size] ?? 0)
    }
    rows.push(row)
  }
  return rows
}

type Guess = (left: number, above: number, corner: number) => number

/** By the number before each row */
const guesses: readonly Guess[] = [
  () => 0,
  left => left,
  (_left, above) => above,
  (left, above) => (left + above) >> 1,
  (left, above, corner) => {
    const sum = left + above - corner
    const distances = [left, above, corner].map(value => Math.abs(sum - value))
    return [left, above, corner][distances.indexOf(Math.min(...distances))]!
  },
]
