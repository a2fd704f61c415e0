import { expect, it } from 'vitest'
import { lettersOfGlyphs } from './glyph-letters.ts'

it.each([
  ['100%', 'Calibri', [1005, 1004, 1004, 1081]],
  ['The', 'Calibri', [100, 346, 286]],
  ['1.5', 'Arial', [20, 17, 24]],
  // A shape for both letters of "fi", and a font of which nothing is known
  [undefined, 'Arial', [20, 400]],
  [undefined, 'Cambria', [20]],
])('reads %s in %s from the numbers of its shapes', (text, font, glyphs) => {
  expect(lettersOfGlyphs(String.fromCharCode(...glyphs), font)).toBe(text)
})
