import bidiFactory, { type Bidi } from 'bidi-js'
import { IcuLineBreaker } from './icu-line-breaker.ts'
import { findJoiningClass, isRightToLeftLetter } from './joining-classes.ts'
import { setScriptRules } from './script-rules.ts'

// For whoever can't know the text ahead: cells, whose formulas make texts, and engines whose documents are changed.

let bidi: Bidi | undefined

setScriptRules({
  createLineBreaker: text => new IcuLineBreaker(text),
  getEmbeddingLevels(text, direction) {
    bidi ??= bidiFactory()
    return bidi.getEmbeddingLevels(text, direction)
  },
  findJoiningClass,
  isRightToLeftLetter,
})
