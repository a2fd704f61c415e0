import { unzlibSync } from 'fflate'
import { viewOf } from '#common/view-of.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { bmpField, fileHeaderLength } from '../images/bmp.ts'
import { usualHeader } from '../images/bmp-header.ts'
import { mostPictureBytes } from '../images/most-picture-bytes.ts'

const signature = 'VCLMTF'

/** A drawing in a format of the office program's own, which mostly holds a single bitmap. */
export const isOwnDrawing = (bytes: Uint8Array): boolean =>
  String.fromCharCode(...bytes.subarray(0, signature.length)) === signature

/** The actions that paint a bitmap, as it is and scaled */
const paintsBitmap = (action: number) => action === 116 || action === 117
/** Between those that set a clip, a colour or a font: transparent areas, printed pages, lines of texts and gradients */
const paintingActions: readonly number[] = [142, 143, 146, 147, 148]
const commentAction = 512
const paintsNothing = (action: number) =>
  (action >= 128 && action <= 151 && !paintingActions.includes(action)) || action === commentAction

/** Bytes of a bitmap file before its colours and points */
const headLength = fileHeaderLength + usualHeader
/** says that colours and points are packed in the program's own way */
const packed = 0x0100_4453

/** The bitmap file of a drawing that paints nothing else. */
export function bitmapOfDrawing(bytes: Uint8Array, budget: ReadingBudget): Uint8Array | undefined {
  const view = viewOf(bytes)
  let bitmap: Uint8Array | undefined
  // Behind the signature come a version, the length of what else precedes the actions, and that itself.
  for (let at = 12 + view.getUint32(8, true); at + 8 <= bytes.length; ) {
    const action = view.getUint16(at, true)
    const end = at + 8 + view.getUint32(at + 4, true)
    if (paintsBitmap(action) && !bitmap) bitmap = bytes.subarray(at + 8, end)
    else if (!paintsNothing(action)) return undefined
    at = end
  }
  if (!bitmap || bitmap.length < headLength) return undefined
  return viewOf(bitmap).getUint32(bmpField.packing, true) === packed
    ? unpacked(bitmap, budget)
    : bitmap
}

/** Behind the head stand the sizes of the packed and the unpacked rest, and how it is packed. */
function unpacked(bitmap: Uint8Array, budget: ReadingBudget): Uint8Array | undefined {
  const stored = viewOf(bitmap)
  const from = headLength + 12
  const rest = bitmap.subarray(from, from + stored.getUint32(headLength, true))
  const size = stored.getUint32(headLength + 4, true)
  if (size > mostPictureBytes) return undefined
  budget.unpack(size)
  const file = new Uint8Array(headLength + size)
  file.set(bitmap.subarray(0, headLength))
  unzlibSync(rest, { out: file.subarray(headLength) })
  const view = viewOf(file)
  const depth = view.getUint16(bmpField.bitsOfPixel, true)
  const colorCount = depth > 8 ? 0 : view.getUint32(bmpField.colorCount, true) || 1 << depth
  view.setUint32(bmpField.fileLength, file.length, true)
  view.setUint32(bmpField.pixels, headLength + colorCount * 4, true)
  view.setUint32(bmpField.packing, 0, true)
  return file
}
