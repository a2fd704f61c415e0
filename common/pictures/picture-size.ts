import { bytesOf, viewOf } from '../view-of.ts'
import { boxedSize } from './boxed-size.ts'
import { pngChunks } from './png-chunks.ts'
import { wordAt } from './word-at.ts'

/** How many points a picture has, as its file says before any of it is unpacked. */
export interface PictureSize {
  readonly width: number
  readonly height: number
  /** 1 for pictures that stand still */
  readonly frameCount: number
}

/** Undefined for bytes that are no picture of a known kind. */
export function pictureSize(bytes: Uint8Array): PictureSize | undefined {
  const view = viewOf(bytes)
  const kind = kinds.find(({ signature, at = 0 }) => {
    return [...signature].every((letter, index) => bytes[at + index] === letter.charCodeAt(0))
  })
  try {
    return kind?.read(view)
  } catch {
    // Cut short: browsers show nothing of one whose size is missing.
    return undefined
  }
}

const still = (width: number, height: number): PictureSize => ({ width, height, frameCount: 1 })

interface Kind {
  readonly signature: string
  readonly at?: number
  readonly read: (view: DataView) => PictureSize | undefined
}

const kinds: readonly Kind[] = [
  { signature: '\x89PNG', read: pngSize },
  { signature: '\xff\xd8', read: jpegSize },
  { signature: 'GIF8', read: gifSize },
  { signature: 'BM', read: bmpSize },
  { signature: 'WEBP', at: 8, read: webpSize },
  { signature: 'II*\0', read: tiffSize },
  { signature: 'MM\0*', read: tiffSize },
  { signature: 'ftyp', at: 4, read: boxedSize },
]

function pngSize(view: DataView): PictureSize {
  let frameCount = 1
  for (const { name, start } of pngChunks(view)) {
    if (name === 'acTL') frameCount = view.getUint32(start)
    if (name === 'acTL' || name === 'IDAT') break
  }
  return { width: view.getUint32(16), height: view.getUint32(20), frameCount }
}

/** Markers of a photo's parts: a frame that becomes sharper with each scan, and the start of a scan */
const progressiveFrame = 0xc2
const scanStart = 0xda

/** A picture that becomes sharper with each scan is worked out anew for each. With more than these, they count as frames. */
const usualScanCount = 20

function jpegSize(view: DataView): PictureSize | undefined {
  for (let at = 2; at + 9 < view.byteLength; ) {
    const marker = view.getUint8(at + 1)
    if (view.getUint8(at) !== 0xff || marker === 0xff) {
      at += 1
      continue
    }
    if (isJpegFrame(marker)) {
      const scanCount = marker === progressiveFrame ? countScans(view, at) : 1
      return {
        width: view.getUint16(at + 7),
        height: view.getUint16(at + 5),
        frameCount: scanCount > usualScanCount ? scanCount : 1,
      }
    }
    at += 2 + view.getUint16(at + 2)
  }
  return undefined
}

/** The marks of other parts of a photo that are between those of frames */
const besideFrames = [0xc4, 0xc8, 0xcc]

/** Whether the part of a photo with this mark tells its size. */
export const isJpegFrame = (marker: number): boolean =>
  marker >= 0xc0 && marker <= 0xcf && !besideFrames.includes(marker)

function countScans(view: DataView, from: number): number {
  const bytes = bytesOf(view)
  let count = 0
  for (let at = bytes.indexOf(0xff, from); at >= 0; at = bytes.indexOf(0xff, at + 1)) {
    if (bytes[at + 1] === scanStart) count += 1
  }
  return count
}

/** The first bytes of a GIF's blocks */
const gifFrame = 0x2c
const gifExtension = 0x21

/** Browsers make room for frames that are larger than the picture. */
function gifSize(view: DataView): PictureSize {
  const colorsLength = (flags: number) => (flags & 0x80 ? 3 << ((flags & 7) + 1) : 0)
  let [width, height, frameCount] = [view.getUint16(6, true), view.getUint16(8, true), 0]
  let at = 13 + colorsLength(view.getUint8(10))
  while (at + 10 < view.byteLength) {
    const block = view.getUint8(at)
    if (block === gifFrame) {
      frameCount += 1
      width = Math.max(width, view.getUint16(at + 1, true) + view.getUint16(at + 5, true))
      height = Math.max(height, view.getUint16(at + 3, true) + view.getUint16(at + 7, true))
      // the frame's place and size, its own colours, and how long the codes of its points are
      at += 11 + colorsLength(view.getUint8(at + 9))
    } else if (block === gifExtension) at += 2
    else break
    // What follows is in pieces, each with its length before it. An empty one is the last.
    for (let length = 1; length > 0 && at < view.byteLength; at += length + 1) {
      length = view.getUint8(at)
    }
  }
  return { width, height, frameCount: Math.max(frameCount, 1) }
}

function bmpSize(view: DataView): PictureSize {
  // The length of its header, which is 12 in the oldest version alone
  const isOld = view.getUint32(14, true) === 12
  if (isOld) return still(view.getUint16(18, true), view.getUint16(20, true))
  return still(Math.abs(view.getInt32(18, true)), Math.abs(view.getInt32(22, true)))
}

/** "VP8 " is a photo, "VP8L" has every point as it was, and "VP8X" consists of parts, such as frames. */
function webpSize(view: DataView): PictureSize | undefined {
  const kind = wordAt(view, 12)
  if (kind === 'VP8 ') {
    return still(view.getUint16(26, true) & 0x3fff, view.getUint16(28, true) & 0x3fff)
  }
  if (kind === 'VP8L') {
    const bits = view.getUint32(21, true)
    return still((bits & 0x3fff) + 1, ((bits >> 14) & 0x3fff) + 1)
  }
  if (kind !== 'VP8X') return undefined
  let frameCount = 0
  for (let at = 30; at + 8 <= view.byteLength; ) {
    if (wordAt(view, at) === 'ANMF') frameCount += 1
    const length = view.getUint32(at + 4, true)
    at += 8 + length + (length % 2)
  }
  const width = (view.getUint32(24, true) & 0xff_ffff) + 1
  const height = (view.getUint32(26, true) >>> 8) + 1
  return { width, height, frameCount: Math.max(frameCount, 1) }
}

/** The numbers of a page's fields, and that of the type for numbers of two bytes. */
const tiff = { width: 256, height: 257, short: 3 } as const

/** Of the first page. */
function tiffSize(view: DataView): PictureSize {
  const isLittleEndian = view.getUint8(0) === 0x49
  const page = view.getUint32(4, isLittleEndian)
  const values = new Map<number, number>()
  for (let left = view.getUint16(page, isLittleEndian), at = page + 2; left > 0; left--, at += 12) {
    const isShort = view.getUint16(at + 2, isLittleEndian) === tiff.short
    const value = isShort
      ? view.getUint16(at + 8, isLittleEndian)
      : view.getUint32(at + 8, isLittleEndian)
    values.set(view.getUint16(at, isLittleEndian), value)
  }
  return still(values.get(tiff.width) ?? 0, values.get(tiff.height) ?? 0)
}
