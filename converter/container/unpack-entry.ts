import { type FlateError, FlateErrorCode, inflateSync } from 'fflate'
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
  const { bytes, wantsMore } = unpackStart(packed, entry.size + 1)
  if (!isCut && bytes.length === entry.size) return { bytes, isCut, isWrong: false }
  const gap = findGap(packed)
  if (gap !== undefined) {
    const start = unpackStart(packed.subarray(0, gap), entry.size)
    return { bytes: start.bytes, isCut: true, isWrong: false }
  }
  const isRight = isCut && wantsMore
  return { bytes: bytes.subarray(0, entry.size), isCut: isRight, isWrong: !isRight }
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

interface UnpackedStart {
  readonly bytes: Uint8Array
  /** It was right to its end, and isn't finished there. */
  readonly wantsMore: boolean
}

/** As much as can be unpacked, at most so many bytes. */
export function unpackStart(packed: Uint8Array, most: number): UnpackedStart {
  // The library would give it back full of zeros.
  if (packed.length === 0) return { bytes: packed, wantsMore: true }
  const out = new Uint8Array(most)
  try {
    return { bytes: inflateSync(packed, { out }), wantsMore: false }
  } catch (error) {
    // The library has written what came before. No text ends with zeros.
    let end = out.length
    while (end > 0 && out[end - 1] === 0) end--
    const wantsMore = (error as Partial<FlateError>).code === FlateErrorCode.UnexpectedEOF
    return { bytes: out.subarray(0, end), wantsMore }
  }
}
