import bidiFactory, { type Bidi, type EmbeddingLevels } from 'bidi-js'
import { BoundedCache } from '#common/bounded-cache.ts'

export type TextDirection = 'ltr' | 'rtl'

const rightToLeft = '\\u0591-\\u07ff\\ufb1d-\\ufdfd\\ufe70-\\ufefc'
const leftToRight =
  'A-Za-z\\u00c0-\\u00d6\\u00d8-\\u00f6\\u00f8-\\u02b8\\u0300-\\u0590\\u0800-\\u1fff\\u200e\\u2c00-\\ufb1c\\ufe00-\\ufe6f\\ufefd-\\uffff'
const firstStrong = new RegExp(`[${rightToLeft}${leftToRight}]`)
const startsRightToLeft = new RegExp(`^[${rightToLeft}]`)

/** The reading order says it (1 is left to right, 2 right to left), or else the first strong character. */
export function getTextDirection(
  text: string | null | undefined,
  readingOrder?: number | null,
): TextDirection {
  if (readingOrder === 2) return 'rtl'
  if (readingOrder === 1 || !text) return 'ltr'
  const strong = firstStrong.exec(text)?.[0]
  return strong && startsRightToLeft.test(strong) ? 'rtl' : 'ltr'
}

let bidi: Bidi | undefined

/** Cells are laid out again each time they are drawn. Longer texts are rare, and not kept. */
const longestKept = 1000
const knownLevels: Readonly<Record<TextDirection, BoundedCache<string, EmbeddingLevels>>> = {
  ltr: new BoundedCache(2000),
  rtl: new BoundedCache(2000),
}

/** The bidirectional embedding level of each code unit: odd ones run from right to left. */
export function getEmbeddingLevels(text: string, direction: TextDirection): EmbeddingLevels {
  const known = knownLevels[direction]
  let levels = known.get(text)
  if (!levels) {
    bidi ??= bidiFactory()
    levels = bidi.getEmbeddingLevels(text, direction)
    if (text.length <= longestKept) known.set(text, levels)
  }
  return levels
}

/** Right-to-left letters (those beyond the BMP by their first halves), marks and embeddings. */
const mayTurn =
  /[\u0590-\u08ff\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufeff\ud802\ud803\ud83a\ud83b]/

/** Whether every level is 0, without asking for them. */
export function runsLeftToRight(text: string, direction: TextDirection): boolean {
  return direction === 'ltr' && !mayTurn.test(text)
}
