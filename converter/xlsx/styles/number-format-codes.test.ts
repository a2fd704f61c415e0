import { expect, it } from 'vitest'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { NumberFormatCodes, toFormatCode } from './number-format-codes.ts'

it.each([
  ['en-US', 14, '12/28/2026'],
  ['de-DE', 14, '28.12.2026'],
  ['fa-IR', 14, '2026/12/28'],
  ['bg-BG', 14, '28.12.2026 г.'],
  ['sv-SE', 22, '2026-12-28 18:00'],
  ['de-DE', 15, '28-Dec-26'],
])('writes the dates that a file leaves to the reader as people do in %s', (language, id, text) => {
  const code = new NumberFormatCodes(undefined, language).get(id)
  expect(new NumberFormatter().format(code, 46384.75).v).toBe(text)
})

it.each(['0.0 %', '0.0\\ %', '0.0\\\u00a0%', '0.0" "%'])(
  'keeps the blank of the percentage %s',
  code => {
    expect(new NumberFormatter().format(toFormatCode(code), 0.256).v).toBe('25.6 %')
  },
)
