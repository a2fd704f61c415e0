/*
 * Checks the widths of letters by CSS font, and the encoded rows that one thread gives another.
 */
import { expect, it } from 'vitest'
import './all-letters.ts'
import { letterRowsFor, lettersOf, widthInFont } from './letters-of-fonts.ts'

const widthOf = (font: string, letter: string) =>
  widthInFont(lettersOf(font)!, letter.charCodeAt(0))

// `Times New Roman Bold` is bold by its name alone.
it.each([
  ['12px Calibri,sans-serif', 'a', 479],
  ['12px Calibri,sans-serif', 'é', 498],
  ['12px Calibri,sans-serif', 'ж', 689],
  ['bold 9pt / 1.2 "Book Antiqua",serif', ' ', 250],
  ['italic bold 12px Arial', '%', 889],
  ['12px "Times New Roman Bold"', 'a', 500],
  ['12px "Calibri Light",sans-serif', 'a', 471],
  ['italic 12px Lato', '0', 543],
])('knows that in %s, %s is %i wide', (font, letter, width) => {
  expect(widthOf(font, letter)).toBeCloseTo(width, 0)
})

it('tells of fonts in ASCII, and of each once', () => {
  const rows = letterRowsFor(['arial', 'helvetica', 'no such font'])
  expect(rows).toEqual([expect.stringMatching(/^[ -~]+$/)])
  // The row's own `%` must be encoded too, or decoding would fail or change it.
  expect(decodeURIComponent(rows[0]!)).toContain('889=%æ')
})
