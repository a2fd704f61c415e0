import { inflateSync } from 'fflate'
import { packedBytes, packing, type ZipEntry } from './zip-entry.ts'

/** bytes */
const gapLength = 64

/** What an entry holds, up to where it is damaged. */
export interface Unpacked {
  readonly bytes: Uint8Array
  /** It ends early, and all before is right. */
  readonly isCut: boolean
  /** Something in it is wrong. What follows that place is, too, and unpacking may notice it late. */
  readonly isWrong: boolean
}

/** Never gives more than the directory announced. Throws for an entry that isn't there. */
export function unpackEntry(archive: Uint8Array, entry: ZipEntry): Unpacked {
  const packed = packedBytes(archive, entry)
  const isCut = packed.length < entry.packedSize
  if (entry.method === packing.stored) return { bytes: packed.slice(), isCut, isWrong: false }
  if (entry.method !== packing.deflated) {
    throw new Error(`It is packed by the unknown method ${entry.method}.`)
  }
  // One byte more tells of an entry that doesn't end where it should.
  const bytes = unpackStart(packed, entry.size + 1)
  if (bytes.length === entry.size) return { bytes, isCut: false, isWrong: false }
  const gap = findGap(packed)
  if (gap !== undefined) {
    const start = unpackStart(packed.subarray(0, gap), entry.size)
    return { bytes: start, isCut: true, isWrong: false }
  }
  return { bytes: bytes.subarray(0, entry.size), isCut, isWrong: !isCut }
}

/** Where a disk or a download has left a hole. Packed texts have no such row of zeros. */
function findGap(packed: Uint8Array): number | undefined {
  let zeros = 0
  for (let at = 0; at < packed.length; at++) {
    zeros = packed[at] === 0 ? zeros + 1 : 0
    if (zeros === gapLength) return at + 1 - gapLength
  }
  return undefined
}

/** As much as can be unpacked, at most so many bytes. */
export function unpackStart(packed: Uint8Array, most: number): Uint8Array {
  // The library would give it back full of zeros.
  if (packed.length === 0) return packed
  const out = new Uint8Array(most)
  try {
    return inflateSync(packed, { out })
  } catch {
    // The library has written what came before. No text ends with zeros.
    let end = out.length
    while (end > 0 && out[end - 1] === 0) end--
    return out.subarray(0, end)
  }
}
