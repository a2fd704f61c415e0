import type { EmbeddingLevels } from 'bidi-js'
import type { IcuLineBreaker } from './icu-line-breaker.ts'
import type { TextDirection } from './text-direction.ts'

/** Bits that say how a letter or mark joins its neighbours. A letter that joins both has two of them. */
export const joining = {
  /** joins the letter after it */
  following: 1,
  /** joins the letter before it */
  preceding: 2,
  /** a mark that the letters around it join across */
  transparent: 4,
  /** has its neighbours join it, and looks the same with and without them, such as the joiner U+200D */
  causing: 8,
} as const

/**
 * What laying out text takes beyond Latin letters. It is large, and most documents never need it: whoever lays out
 * text says what it has. Without the rules lines end at spaces, no letters join, and a text runs in its paragraph's
 * direction.
 */
export interface ScriptRules {
  createLineBreaker(text: string): IcuLineBreaker
  getEmbeddingLevels(text: string, direction: TextDirection): EmbeddingLevels
  /** The bits of `joining` for a code point. */
  findJoiningClass(code: number): number
  isRightToLeftLetter(code: number): boolean
}

/** The rules that the texts of one file take. Undefined as long as all of them are in usual Latin letters. */
export interface NeededScripts {
  readonly rules: ScriptRules | undefined
}
