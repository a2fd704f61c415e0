/*
 * Looks up single codes in the table that `symbolCodes` gives for a font name.
 */
import { expect, it } from 'vitest'
import { symbolCodes } from './symbol-codes.ts'

it.each([
  ['ABCDEF+Wingdings-Regular', 0xfc, '✓'],
  ['Wingdings', 0x6c, '●'],
  ['Helvetica', 0x6c, undefined],
])('knows what %s draws for %i', (font, code, sign) => {
  // Helvetica has no table, so `character` stays undefined.
  const character = symbolCodes(font)?.[code]
  expect(character && String.fromCodePoint(character)).toBe(sign)
})
