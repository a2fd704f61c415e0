/*
 * Checks that numbers below 0 or above 32767 stay plain digits, while 2 becomes a letter.
 */
import { expect, it } from 'vitest'
import { writtenNumber } from './written-number.ts'

it.each([
  ['russianLower', 2, 'б'],
  ['russianLower', 2_147_483_647, '2147483647'],
  ['upperLetter', 2_147_483_647, '2147483647'],
  ['chicago', -9, '-9'],
])('writes a number as %s: %i', (format, number, text) => {
  expect(writtenNumber(format, number)).toBe(text)
})
