/*
 * Checks that letters get the shapes their neighbours call for: the first case expects a
 * beginning, a middle and an end shape.
 */
import { expect, it } from 'vitest'
import { shapeArabic } from './arabic-shaping.ts'

it.each([
  ['joins letters on both sides', 'بيت', '\ufe91\ufef4\ufe96'],
  ['begins anew after a letter that joins none', 'دار', '\ufea9\ufe8d\ufead'],
  ['writes lam and alef as one', 'سلام', '\ufeb3\ufefc\ufee1'],
  ['passes over marks', 'بَب', '\ufe91\u064e\ufe90'],
  ['leaves other letters', 'a ب 1', 'a \ufe8f 1'],
])('%s', (_, text, shaped) => {
  expect(shapeArabic(text)).toBe(shaped)
})
