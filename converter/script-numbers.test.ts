/*
 * Looks up a writer by its format name and compares what it makes of chosen numbers, many at the
 * edges of its range.
 */
import { expect, it } from 'vitest'
import { scriptNumbers } from './script-numbers.ts'

// Past its last letter an alphabet starts again, doubled: of 46 kana, 47 takes index 46 % 46 = 0,
// repeated ceil(47 / 46) = 2 times.
it.each([
  ['hebrew1', { 3: 'ג', 15: 'טו', 116: 'קטז', 500: 'תק' }],
  ['arabicAlpha', { 0: '0', 3: 'ت', 29: 'أأ' }],
  ['thaiNumbers', { 10: '๑๐' }],
  ['russianLower', { 9: 'и', 10: 'к', 27: 'э' }],
  ['aiueoFullWidth', { 1: 'ア', 46: 'ン', 47: 'アア' }],
  ['decimalEnclosedCircle', { 20: '⑳', 21: '21' }],
  ['decimalBlackCircle', { 10: '❿', 11: '⓫', 21: '21' }],
  ['ordinal', { 0: '0th', 1: '1st', 12: '12th', 22: '22nd', 103: '103rd', 111: '111th' }],
  ['cardinalText', { 0: 'Zero', 21: 'Twenty-one', 1113: 'One thousand one hundred thirteen' }],
  ['ordinalText', { 1: 'First', 12: 'Twelfth', 20: 'Twentieth', 35: 'Thirty-fifth' }],
  ['koreanCounting', { 1: '일', 10: '십', 21: '이십일', 105: '백오', 10000: '10000' }],
  ['koreanLegal', { 0: '0', 1: '하나', 12: '열둘' }],
  ['decimalZero3', { 7: '007', 1000: '1000' }],
  ['chicago', { 2: '†', 5: '**' }],
])('writes list numbers as %s', (format, written) => {
  for (const [number, text] of Object.entries(written)) {
    // Object keys come back as strings, so they are made numbers again.
    expect(scriptNumbers.get(format)!(Number(number)), number).toBe(text)
  }
})
