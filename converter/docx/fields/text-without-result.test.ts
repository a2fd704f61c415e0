import { expect, it } from 'vitest'
import { textWithoutResult } from './text-without-result.ts'

it.each([
  ['SYMBOL 65 \\f "Symbol"', 'Α'],
  ['SYMBOL 65', 'A'],
])('shows the sign that %s asks for', (code, sign) => {
  expect(textWithoutResult({ code })).toBe(sign)
})
