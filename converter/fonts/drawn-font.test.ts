/*
 * Passes lists of font names through `drawnFont` and compares the fonts that come back in their
 * place.
 */
import { expect, it } from 'vitest'
import { drawnFont } from './drawn-font.ts'

it('draws text in a font that is at hand, else in one of the same kind', () => {
  const drawn = (...names: string[]) => names.map(drawnFont)
  expect(drawn('Arial', 'Times New Roman', 'Courier New')).toEqual([
    'Arial',
    'Times New Roman',
    'Courier New',
  ])
  expect(drawn('Times New Roman Light')).toEqual(['Times New Roman'])
  // The end of an unknown name decides: "Nowhere Sans Serif" gives Arial although it holds the
  // word Serif too.
  expect(drawn('Nowhere Book', 'Nowhere Serif', 'Nowhere Mono', 'Nowhere Sans Serif')).toEqual([
    'Arial',
    'Times New Roman',
    'Courier New',
    'Arial',
  ])
})
