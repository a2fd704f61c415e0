import type { Size } from '../size.ts'
import { bytesOf } from '../view-of.ts'
import { codedParts } from './coded-parts.ts'
import { codedSize } from './coded-size.ts'
import { wordAt } from './word-at.ts'

/** Kinds of boxes, each the four letters of its name: the size of a picture, of the frames of a film, and AV1 frames */
const ispe = 0x6973_7065
const stsz = 0x7374_737a
const av01 = 0x6176_3031

/**
 * AVIF and HEIC: the picture, each of its parts and each row of frames have a box with a size. The bits of AVIF have
 * sizes of their own, which need not be the same.
 */
export function boxedSize(view: DataView): (Size & { readonly frameCount: number }) | undefined {
  let [width, height, frameCount] = [0, 0, 1]
  const addSize = (across: number, down: number) => {
    width = Math.max(width, across)
    height = Math.max(height, down)
  }
  for (const { word, start, end } of describingBoxes(view)) {
    // Boxes are in each other at any depth, so they are looked for at every byte. `at` is where the letters of a
    // box's kind begin. Behind them and its version, which take 8 bytes, a picture has its width and height, and a row of
    // frames their usual length and their count.
    for (let at = start; at + 16 <= end; at++) {
      const kind = view.getUint32(at)
      if (kind === ispe) addSize(view.getUint32(at + 8), view.getUint32(at + 12))
      if (kind === stsz) frameCount = Math.max(frameCount, view.getUint32(at + 12))
      // Here 24 bytes of other things stand before the size. Elsewhere "av01" is the kind of an item, and has no size.
      if (kind === av01 && word === 'moov' && at + 32 <= end) {
        addSize(view.getUint16(at + 28), view.getUint16(at + 30))
      }
    }
  }
  if (width === 0) return undefined
  const coded = codedSize(bytesOf(view), allParts(view))
  addSize(coded.width, coded.height)
  return { width, height, frameCount }
}

function* allParts(view: DataView): ReturnType<typeof codedParts> {
  for (const { start, end } of describingBoxes(view)) yield* codedParts(view, start, end)
}

interface DescribingBox {
  readonly word: 'meta' | 'moov'
  readonly start: number
  readonly end: number
}

/** What such a file says of its pictures may follow anything else, at any distance. */
function* describingBoxes(view: DataView): Generator<DescribingBox> {
  for (let at = 0, length = 0; at + 16 <= view.byteLength; at += length) {
    length = view.getUint32(at)
    if (length === 1) length = Number(view.getBigUint64(at + 8))
    // The last may leave it open.
    if (length === 0) length = view.byteLength - at
    if (length < 8) return
    const word = wordAt(view, at + 4)
    if (word === 'meta' || word === 'moov') {
      yield { word, start: at + 8, end: Math.min(at + length, view.byteLength) }
    }
  }
}
