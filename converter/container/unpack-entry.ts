import { type FlateError, FlateErrorCode, Inflate, inflateSync } from 'fflate'
import { packedBytes, packing, type ZipEntry } from './zip-entry.ts'

/** So many zeros in a row are a hole in the file. */
const gapLength = 64

/** Packed bytes that are unpacked together. The library doesn't stop among them, however many they become. */
const pieceLength = 128 * 1024
/** Bytes that a packed one can become: the format allows no more. */
const mostGrowth = 1032

/** What an entry holds, up to where it is damaged. */
export interface Unpacked {
  readonly bytes: Uint8Array
  /** It ends early, and all before is right. */
  readonly isCut: boolean
  /** Something in it is wrong. What follows that place is, too, and unpacking may notice it late. */
  readonly isWrong: boolean
  /** Bytes that may have been unpacked beyond those that were announced: they take time, too. */
  readonly surplus: number
}

/** Never gives more than the directory announced. Throws for an entry that isn't there. */
export function unpackEntry(archive: Uint8Array, entry: ZipEntry): Unpacked {
  const packed = packedBytes(archive, entry)
  const isCut = packed.length < entry.packedSize
  if (entry.method === packing.stored)
    return { bytes: packed.slice(), isCut, isWrong: false, surplus: 0 }
  if (entry.method !== packing.deflated) {
    throw new Error(`It is packed by the unknown method ${entry.method}.`)
  }
  // One byte more tells of an entry that doesn't end where it should.
  const { bytes, wantsMore } = unpackStart(packed, entry.size + 1)
  if (!isCut && bytes.length === entry.size) return { bytes, isCut, isWrong: false, surplus: 0 }
  const isLonger = bytes.length > entry.size
  const surplus = isLonger ? Math.min(packed.length, pieceLength) * mostGrowth : 0
  const gap = findGap(packed)
  if (gap !== undefined) {
    const start = unpackStart(packed.subarray(0, gap), entry.size)
    return { bytes: start.bytes, isCut: true, isWrong: false, surplus }
  }
  const isRight = isCut && wantsMore
  return { bytes: bytes.subarray(0, entry.size), isCut: isRight, isWrong: !isRight, surplus }
}

/** Where a disk or a download has left a hole. Packed texts never have as many zeros in a row. */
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
  const out = new Uint8Array(Math.min(most, packed.length * mostGrowth))
  let known = packed
  if (packed.length > pieceLength) {
    const { isRight, length, read } = unpackPieces(packed, out)
    if (isRight) return { bytes: out.subarray(0, length), wantsMore: false }
    // Piece by piece, the library gives nothing of a damaged one. So all up to there is unpacked again in one go.
    known = packed.subarray(0, read)
  }
  try {
    return { bytes: inflateSync(known, { out }), wantsMore: false }
  } catch (error) {
    // The library has written what came before. No text ends with zeros.
    const end = findEnd(out)
    const wantsMore = (error as Partial<FlateError>).code === FlateErrorCode.UnexpectedEOF
    return { bytes: out.subarray(0, end), wantsMore }
  }
}

/** Where only zeros follow. There may be a hundred megabytes of them, so it goes by four bytes first. */
function findEnd(bytes: Uint8Array<ArrayBuffer>): number {
  const words = new Uint32Array(bytes.buffer, 0, bytes.length >> 2)
  let count = words.length
  let end = bytes.length
  if (bytes.subarray(count * 4).every(byte => byte === 0)) {
    while (count > 0 && words[count - 1] === 0) count--
    end = count * 4
  }
  while (end > 0 && bytes[end - 1] === 0) end--
  return end
}

interface UnpackedPieces {
  readonly isRight: boolean
  readonly length: number
  /** packed bytes */
  readonly read: number
}

/** Stops as soon as there is no more room. */
function unpackPieces(packed: Uint8Array, out: Uint8Array): UnpackedPieces {
  let length = 0
  let read = 0
  const pieces = new Inflate(bytes => {
    out.set(bytes.subarray(0, out.length - length), length)
    length = Math.min(length + bytes.length, out.length)
  })
  try {
    while (read < packed.length && length < out.length) {
      const piece = packed.subarray(read, read + pieceLength)
      read += piece.length
      pieces.push(piece, read === packed.length)
    }
    return { isRight: true, length, read }
  } catch {
    return { isRight: false, length, read }
  }
}
