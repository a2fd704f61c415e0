import type { ReadingBudget } from '../container/reading-budget.ts'
import { letterA, letterZ, nine, smallBit, zero } from './ascii-codes.ts'

/** Hears what an RTF file consists of, in order. */
export interface RtfHandler {
  openGroup(): void
  closeGroup(): void
  /** A word such as "par", or a sign such as "~". The number behind it may be missing. */
  control(word: string, value: number | undefined): void
  /** In the character set that counts at that place. */
  text(bytes: Uint8Array): void
  /** Data that isn't written as text. */
  binary(bytes: Uint8Array): void
}

const tab = 9
export const lineFeed = 10
const carriageReturn = 13
export const space = 32
/** Before two hex digits, which are a byte of text. */
const quote = 39
const minus = 45
export const backslash = 92
export const open = 123
export const close = 125
/** Pieces that are taken from the budget at a time */
const countedAtOnce = 4096
/** Letters of a word and digits of a number that are read. All known words are shorter. */
const longestWord = 32
const longestNumber = 12

/**
 * The file is its outermost group. A mark of UTF-8 may stand before it, and anything behind it. Gives the place behind
 * it, or nothing if it has no end.
 */
export function scanRtf(
  bytes: Uint8Array,
  handler: RtfHandler,
  budget: ReadingBudget,
): number | undefined {
  let at = Math.max(0, bytes.indexOf(open))
  let count = 0
  let depth = 0
  while (at < bytes.length) {
    if (++count % countedAtOnce === 0) budget.addElements(countedAtOnce)
    const code = bytes[at]!
    if (code === open) {
      handler.openGroup()
      depth++
      at++
    } else if (code === close) {
      handler.closeGroup()
      at++
      if (--depth <= 0) return at
    } else if (code === backslash) at = scanControl(bytes, at + 1, handler)
    else if (code === tab) {
      handler.control('tab', undefined)
      at++
    } else if (code < space) at++
    else {
      const start = at
      while (at < bytes.length && isText(bytes[at]!)) at++
      handler.text(bytes.subarray(start, at))
    }
  }
  return undefined
}

function isText(code: number): boolean {
  return code >= space && code !== backslash && code !== open && code !== close
}

function isLetter(code: number | undefined): boolean {
  if (code === undefined) return false
  const small = code | smallBit
  return small >= letterA && small <= letterZ
}

function isDigit(code: number | undefined): boolean {
  return code !== undefined && code >= zero && code <= nine
}

/** Gives the place behind the control. */
export function scanControl(
  bytes: Uint8Array,
  start: number,
  handler: Pick<RtfHandler, 'control' | 'text' | 'binary'>,
): number {
  const sign = bytes[start]
  if (sign === undefined) return start
  if (!isLetter(sign)) {
    if (sign !== quote) {
      // A line end after a backslash ends a paragraph.
      const isLineEnd = sign === lineFeed || sign === carriageReturn
      handler.control(isLineEnd ? 'par' : String.fromCharCode(sign), undefined)
      return start + 1
    }
    const code = Number.parseInt(String.fromCharCode(...bytes.subarray(start + 1, start + 3)), 16)
    if (code >= 0) handler.text(Uint8Array.of(code))
    return start + 3
  }
  let at = start
  while (isLetter(bytes[at])) at++
  const word = String.fromCharCode(...bytes.subarray(start, Math.min(at, start + longestWord)))
  const numberStart = at
  if (bytes[at] === minus) at++
  while (isDigit(bytes[at])) at++
  const digits = String.fromCharCode(
    ...bytes.subarray(numberStart, Math.min(at, numberStart + longestNumber)),
  )
  const value = /\d/.test(digits) ? Number(digits) : undefined
  if (bytes[at] === space) at++
  if (word !== 'bin') {
    handler.control(word, value)
    return at
  }
  const end = at + Math.max(0, value ?? 0)
  handler.binary(bytes.subarray(at, end))
  return end
}
