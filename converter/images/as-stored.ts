import { viewOf } from '#common/view-of.ts'
import { jpegStart } from './image-kind.ts'

/** The marks of a photo's parts, and how the one begins in which cameras describe it: "Exif" */
const pointsMark = 0xda
const descriptionMark = 0xe1
const descriptionStart = 0x4578_6966

const orientation = 0x0112
const upright = 1

/**
 * A photo whose points are shown as they lie in it. Cameras add how it is to be turned, which browsers do. Office programs
 * don't: they say of the picture's place how that is turned.
 */
export function asStored(bytes: Uint8Array | undefined): Uint8Array | undefined {
  const found = bytes && findOrientation(viewOf(bytes))
  if (!found || found.value === upright) return bytes
  const plain = bytes.slice()
  viewOf(plain).setUint16(found.at, upright, found.isLittleEndian)
  return plain
}

interface Orientation {
  readonly at: number
  readonly isLittleEndian: boolean
  readonly value: number
}

/** bytes from the mark of the cameras' part to its first tags: mark and length, "Exif" with two empty bytes, and a header */
const tagsStart = 18

function findOrientation(view: DataView): Orientation | undefined {
  if (view.byteLength < 4 || view.getUint16(0) !== jpegStart) return undefined
  for (let at = 2; at + tagsStart < view.byteLength && view.getUint8(at) === 0xff; ) {
    const marker = view.getUint8(at + 1)
    if (marker === pointsMark) return undefined
    const length = view.getUint16(at + 2)
    if (marker === descriptionMark && view.getUint32(at + 4) === descriptionStart) {
      // The tags begin behind "Exif" and two empty bytes.
      return findInTags(view, at + 10, Math.min(at + 2 + length, view.byteLength))
    }
    at += 2 + length
  }
  return undefined
}

/** Tags are stored as in TIFF files, in 12 bytes each: number, kind, count and value. */
function findInTags(view: DataView, from: number, end: number): Orientation | undefined {
  // "II", and "MM" otherwise
  const isLittleEndian = view.getUint16(from) === 0x4949
  const list = from + view.getUint32(from + 4, isLittleEndian)
  if (list + 2 > end) return undefined
  const count = view.getUint16(list, isLittleEndian)
  for (let at = list + 2, left = count; left > 0 && at + 12 <= end; left--, at += 12) {
    if (view.getUint16(at, isLittleEndian) !== orientation) continue
    return { at: at + 8, isLittleEndian, value: view.getUint16(at + 8, isLittleEndian) }
  }
  return undefined
}
