/*
 * Feeds `lettersOfBitmaps` codes as a font with few letters has them, and reads the answer back as
 * text, once for each order of letters it can choose.
 */
import { expect, it } from 'vitest'
import { lettersOfBitmaps } from './bitmap-letters.ts'

/** As such files have them: a code without a letter follows each stretch. */
function read(codes: readonly number[], nameOf = (code: number) => `a${code}`) {
  // Gaps go in first, so that a letter at the next code replaces one: 16 and 17 below are both
  // drawn.
  const names = Object.fromEntries(codes.flatMap(code => [[code + 1, '.notdef']]))
  for (const code of codes) names[code] = nameOf(code)
  const letters = lettersOfBitmaps(names)
  return letters && codes.map(code => letters[code]).join('')
}

it.each([
  ['Czech', [80, 0xb0, 0xed, 108, 105, 0xb2], 'Příliš'],
  ['French', [0xc9, 116, 0xe9], 'Été'],
  ['joined letters and quotes', [16, 28, 110, 17], '“ﬁn”'],
  ['Russian', [0xc2, 0xe2, 0xe5, 0xe0, 0xbc], 'Ввеаё'],
  ['signs', [0x88, 0xbf], '•€'],
])('knows the letters of fonts that are pictures: %s', (_, codes, text) => {
  expect(read(codes)).toBe(text)
})

it('leaves fonts that name their letters', () => {
  // Code 97 would have to be named `a97`; a single other name rules out the font.
  expect(read([97, 0xb0], code => (code === 97 ? 'a' : 'rcaron'))).toBeUndefined()
})
