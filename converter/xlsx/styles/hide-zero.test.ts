/*
 * Formats zero and one other value by the code from `hideZero`: zero must give empty text, the
 * other its expected one.
 */
import { expect, it } from 'vitest'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { hideZero } from './hide-zero.ts'

// The condition `[>=100]` makes `hideZero` fall back to plain numbers, so 5 is written by General.
it.each([
  ['', -5, '-5'],
  ['0.0%', 0.25, '25.0%'],
  ['yyyy-mm-dd', 45429, '2024-05-17'],
  ['[$-407]0.0', -1, '-1.0'],
  ['0;(0);"none";"<"@', -1, '(1)'],
  ['0;(0);"none";"<"@', 'a', '<a'],
  ['[>=100]"many";0', 5, '5'],
  ['0"', 5, '5'],
])('shows nothing for zero in the format %s, and %s as %s', (code, value, text) => {
  const formatter = new NumberFormatter()
  expect([0, value].map(one => formatter.format(hideZero(code), one).v)).toEqual(['', text])
})
