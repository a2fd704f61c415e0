/*
 * Checks what `filterText` leaves of a typed text, for whole numbers and for both kinds of mask.
 */
import { expect, it } from 'vitest'
import { filterText } from './typed-text.ts'

it.each([
  ['0012', 12],
  ['000', 0],
  ['12a3', 123],
  ['-007', -7],
  ['--5', -5],
  ['-0', '-'],
  ['-', '-'],
  ['', ''],
  ['12345678901234567890', '12345678901234567890'],
])('keeps of %j the whole number %j', (text, kept) => {
  expect(filterText(text, { numberOnly: true })).toBe(kept)
})

it('takes away what matches the mask, or asks it', () => {
  expect(filterText('a1b2', { mask: /\d/ })).toBe('ab2')
  // With the flag `g` both digits go; without it, just the first.
  expect(filterText('a1b2', { mask: /\d/g })).toBe('ab')
  expect(filterText('a1b2', { mask: text => text.toUpperCase() })).toBe('A1B2')
})
