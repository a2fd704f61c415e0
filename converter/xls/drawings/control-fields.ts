import type { BinaryView } from '../../container/binary-view.ts'
import { narrowText } from '../../container/narrow-text.ts'

/**
 * Bytes that a field takes among the numbers of a control; for 0, the bit that tells whether it is there says all. A
 * "text" has its length among the numbers and its letters behind them all, and a "size" stands only behind them.
 */
type Width = 0 | 1 | 2 | 4 | 'text' | 'size'
/** In the order of the bits that tell which values are there. */
export type Fields = readonly (readonly [name: string, width: Width])[]

/** bytes before the values: a version and how long they are together */
const headSize = 4

/** bytes of a width and a height */
const sizeOfSize = 8

interface FieldValues {
  readonly numbers: ReadonlyMap<string, number>
  readonly texts: ReadonlyMap<string, string>
  /** where the next part begins */
  readonly end: number
}

/**
 * A bit for each field, in numbers of 32 bits, tells whether it is there. Then come the numbers, then texts and
 * sizes.
 */
export function readFields(view: BinaryView, fields: Fields): FieldValues {
  const isThere = fields.map((_, bit) => {
    return (view.u32(headSize + 4 * (bit >> 5)) & (1 << (bit & 31))) !== 0
  })
  const numbers = new Map<string, number>()
  let at = headSize + 4 * Math.ceil(fields.length / 32)
  // Each value stands at a multiple of its width.
  const take = (width: 1 | 2 | 4) => {
    const place = Math.ceil(at / width) * width
    at = place + width
    return width === 1 ? view.u8(place) : width === 2 ? view.u16(place) : view.u32(place)
  }
  const present = fields.filter((_, bit) => isThere[bit])
  for (const [name, width] of present) {
    if (width === 0 || width === 'size') continue
    numbers.set(name, take(width === 'text' ? 4 : width))
  }
  at = Math.ceil(at / 4) * 4
  const texts = new Map<string, string>()
  for (const [name, width] of present) {
    if (width === 'size') at += sizeOfSize
    if (width !== 'text') continue
    const { text, size } = readText(view, at, numbers.get(name)!)
    texts.set(name, text)
    at += Math.ceil(size / 4) * 4
  }
  return { numbers, texts, end: headSize + view.u16(2) }
}

/** in the length of a text that has one byte for each character, not two */
const latinFlag = 0x8000_0000

function readText(view: BinaryView, at: number, length: number): { text: string; size: number } {
  const size = length % latinFlag
  if (length < latinFlag) return { text: view.text(at, size >> 1), size }
  return { text: narrowText(view.part(at, size).bytes), size }
}
