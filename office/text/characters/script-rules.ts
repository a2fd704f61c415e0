import type { EmbeddingLevels } from 'bidi-js'
import type { IcuLineBreaker } from './icu-line-breaker.ts'
import type { TextDirection } from './text-direction.ts'

/** Bits: how a letter or mark joins its neighbours. */
export const joining = { following: 1, preceding: 2, transparent: 4, causing: 8 } as const

/** What laying out text takes beyond Latin letters. It is large, and most documents never need it. */
export interface ScriptRules {
  createLineBreaker(text: string): IcuLineBreaker
  getEmbeddingLevels(text: string, direction: TextDirection): EmbeddingLevels
  /** The bits of `joining` for a code point. */
  findJoiningClass(code: number): number
  isRightToLeftLetter(code: number): boolean
}

let rules: ScriptRules | undefined

/**
 * Undefined until they are loaded: lines then end at spaces, no letters join, and a text runs in its
 * paragraph's direction.
 */
export function getScriptRules(): ScriptRules | undefined {
  return rules
}

/** For `all-scripts.ts`, which has them. */
export function setScriptRules(loaded: ScriptRules): void {
  rules = loaded
}
