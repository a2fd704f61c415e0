import { expect, it } from 'vitest'
import { hasSeparateLetters } from './letter-fit.ts'

it.each([
  ['ﬁeld AV', true],
  ['a.b/\u200bAV', true],
  ['e\u0301', false],
  ['مرحبا', false],
])('knows whether the letters of %j may stand apart', (text, expected) => {
  expect(hasSeparateLetters(text)).toBe(expected)
})
