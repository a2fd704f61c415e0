import { dataUrl } from '#common/pictures/data-address.ts'
import { equalBytes } from '../../container/equal-bytes.ts'
import type { BrowserImage } from '../browser-image.ts'
import { fitPicture } from '../fit-picture.ts'
import type { FinishedDrawing } from './svg-drawing.ts'

/** The drawing's text with its long bitmaps, which are packed first. Some drawings bring each twice. */
export async function packBitmaps({ svg, bitmaps }: FinishedDrawing): Promise<string> {
  const packed = new Map<
    string,
    { readonly bytes: Uint8Array; readonly address: Promise<string> }
  >()
  const addressOf = (bitmap: BrowserImage) => {
    const key = keyOf(bitmap.bytes)
    const known = packed.get(key)
    if (known && equalBytes(known.bytes, bitmap.bytes)) return known.address
    const address = packedAddress(bitmap)
    packed.set(key, { bytes: bitmap.bytes, address })
    return address
  }
  const parts = svg.split(/(?<=href=")(bitmap\d+)(?=")/)
  const filled = parts.map((part, at) => {
    const bitmap = at % 2 ? bitmaps.get(part) : undefined
    return bitmap ? addressOf(bitmap) : part
  })
  return (await Promise.all(filled)).join('')
}

async function packedAddress(bitmap: BrowserImage): Promise<string> {
  const { bytes, type } = (await fitPicture(bitmap)) ?? bitmap
  return dataUrl(bytes, type)
}

/** Bytes of each that are looked at: bitmaps have millions. */
const sampleSize = 10_000

/** Other bytes mostly have another key, so that few bitmaps are compared: each with all others could take minutes. */
function keyOf(bytes: Uint8Array): string {
  // Odd, as rows are a multiple of four bytes long: each is looked at in other places.
  const step = Math.ceil(bytes.length / sampleSize) | 1
  let sum = 0
  for (let at = 0; at < bytes.length; at += step) sum = (Math.imul(sum, 31) + bytes[at]!) | 0
  return `${bytes.length} ${sum}`
}
