/*
 * Gathers line breaking, bidi levels and letter joining for all scripts in one object.
 */
import bidiFactory, { type Bidi } from 'bidi-js'
import { IcuLineBreaker } from './icu-line-breaker.ts'
import { findJoiningClass, isRightToLeftLetter } from './joining-classes.ts'
import type { ScriptRules } from './script-rules.ts'

let bidi: Bidi | undefined

export const allScripts: ScriptRules = {
  createLineBreaker: text => new IcuLineBreaker(text),
  getEmbeddingLevels(text, direction) {
    // Created at the first call, then shared by the texts that follow.
    bidi ??= bidiFactory()
    return bidi.getEmbeddingLevels(text, direction)
  },
  findJoiningClass,
  isRightToLeftLetter,
}
