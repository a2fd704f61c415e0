/*
 * Runs short texts through the replacement of symbol fonts and compares what is shown, first
 * directly by `symbolText`, one test for each row of the table, then by `writtenSigns` without a
 * font.
 */
import { expect, it } from 'vitest'
import { symbolText, writtenSigns } from './symbol-fonts.ts'

it.each([
  ['a sign of the font', 'Wingdings', '\uf0fc', '✓'],
  ['a dot, which is a letter elsewhere', 'Monotype Sorts', 'l', '●'],
  ['the brackets of old equations', 'Fences', 'af', '()'],
  ['their dots', 'MT Extra', 'L', '⋯'],
  ['the dot above a letter', 'MT Extra', '&', '˙'],
  ['their Greek letters', 'MT Symbol', 'ta', 'τα'],
  ['a bullet of open office programs', 'OpenSymbol', '\ue00a', '■'],
  ['their picture that nothing is like', 'StarSymbol', '\ue011', '•'],
  ['a straight and a curly letter', 'Symbol', 'fj', 'ϕφ'],
  ['a box to tick', 'Symbol', '\uf0f0', '☐'],
  ['a blank', 'Symbol', 'a\uf020', 'α '],
  ['a sign that the font lacks as one that is missing', 'Symbol', '\uf094', '•'],
  ['letters that a font has moved', '', '\uf031\uf036', '16'],
  ['nothing invisible', '', '\uf094', '•'],
])('shows %s', (_fact, font, text, shown) => {
  expect(symbolText(font, text)).toBe(shown)
})

it('reads the letters of a code, but not the pictures of an unknown font', () => {
  // U+F031 and U+F036 lie between U+F020 and U+F07E, so they lose 0xF000 and become "1" and "6".
  // U+F0E0 is beyond, so it stays.
  expect(writtenSigns(undefined, 'No. \uf031\uf036 \uf0e0')).toBe('No. 16 \uf0e0')
})
