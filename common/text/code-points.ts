export interface CodePointRecord {
  /** the code point, or the code unit of a surrogate without its other half */
  readonly value: number
  readonly index: number
  /** in code units: 1 or 2 */
  readonly length: number
  readonly isSupplementary: boolean
}

export interface CodePointOptions {
  readonly from?: number
  readonly to?: number
  readonly reversed?: boolean
}

export function isControlCode(value: number): boolean {
  return (value >= 0 && value <= 31) || value === 127
}

export function isSurrogate(unit: number): boolean {
  return unit >= 0xd800 && unit <= 0xdfff
}

export function isLowSurrogate(unit: number): boolean {
  return unit >= 0xdc00 && unit <= 0xdfff
}

export function isBmpCodePoint(value: number): boolean {
  return value >= 0 && value <= 0xffff
}

export function isAstralCodePoint(value: number): boolean {
  return value >= 0x10000 && value <= 0x10ffff
}

/** The code points between two offsets; a pair that an offset parts comes as lone halves. None where one is outside the text. */
export function* iterateCodePoints(
  text: string,
  { from = 0, to = text.length, reversed = false }: CodePointOptions = {},
): Generator<CodePointRecord, void> {
  if (!(from >= 0 && from < to && to <= text.length)) return
  let offset = reversed ? to : from
  while (reversed ? offset > from : offset < to) {
    const value = reversed ? codePointBefore(text, offset, from) : codePointAt(text, offset, to)
    const isSupplementary = isAstralCodePoint(value)
    const length = isSupplementary ? 2 : 1
    if (reversed) offset -= length
    yield { value, index: offset, length, isSupplementary }
    if (!reversed) offset += length
  }
}

function codePointAt(text: string, offset: number, to: number): number {
  return offset + 1 === to ? text.charCodeAt(offset) : text.codePointAt(offset)!
}

/** The code point that ends at the offset; of a pair that `from` parts, the half behind it. */
export function codePointBefore(text: string, offset: number, from = 0): number {
  const unit = text.charCodeAt(offset - 1)
  if (offset - 1 === from || !isLowSurrogate(unit)) return unit
  const pair = text.codePointAt(offset - 2)!
  return isAstralCodePoint(pair) ? pair : unit
}

/** Whether the offset lies between the two halves of one code point. */
export function partsPair(text: string, offset: number): boolean {
  return isAstralCodePoint(codePointBefore(text, offset + 1))
}

/** The first `length` code units of a text, or one less where the last would be the first half of a pair. */
export function startOfText(text: string, length: number): string {
  if (length <= 0) return ''
  return text.slice(0, partsPair(text, length) ? length - 1 : length)
}

// With the flag u a surrogate matches only where it stands alone.
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const unsafeText = /[\0-\x1f\x7f\ud800-\udfff]/u
const unsafeTextGlobal = new RegExp(unsafeText, 'gu')

/** A text node's text as JSON may hold it: without control characters and lone surrogates. */
export function sanitizeText(text: string, replacement = ''): string {
  return unsafeText.test(text) ? text.replace(unsafeTextGlobal, () => replacement) : text
}

export type CodePointRange = readonly [first: number, last: number]

/**
 * Sorted ranges, joined where they overlap or touch. Characters of one code unit (up to U+FFFF) and of two never share a range.
 */
export function normalizeCodePointRanges(
  list: readonly (number | CodePointRange)[],
): CodePointRange[] {
  const sorted = list
    .map((item): CodePointRange => (typeof item === 'number' ? [item, item] : item))
    .sort((a, b) => a[0] - b[0])
  const ranges: [number, number][] = []
  for (const [first, last] of sorted) {
    const previous = ranges.at(-1)
    if (
      previous &&
      first <= previous[1] + 1 &&
      isBmpCodePoint(first) === isBmpCodePoint(previous[0])
    ) {
      previous[1] = Math.max(previous[1], last)
    } else {
      ranges.push([first, last])
    }
  }
  return ranges
}

/** Whether a code point, or the first code unit of a text, is in one of the ranges, which have to be sorted. */
export function inCodePointRanges(
  ranges: readonly CodePointRange[],
  value: number | string,
): boolean {
  const code = typeof value === 'string' ? value.charCodeAt(0) : value
  for (const [first, last] of ranges) {
    if (code < first) return false
    if (code <= last) return true
  }
  return false
}

/** CR LF counts as one break. */
export const lineBreaks = /\r\n?|\n/g

/** The unit as the source of a regular expression writes it. */
export function toUnicodeEscape(unit: number): string {
  return `\\u${unit.toString(16).padStart(4, '0')}`
}
