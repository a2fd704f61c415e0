/*
 * Checks what fields show without a stored result: single signs straight from `textWithoutResult`,
 * and sequence numbers through a whole converted body, as these depend on the fields before them.
 */
import { expect, it } from 'vitest'
import { bodyOf, textOf } from '../testing/convert-body.ts'
import { textWithoutResult } from './text-without-result.ts'

// The first expected sign is a Greek capital alpha, not the Latin letter.
it.each([
  ['SYMBOL 65 \\f "Symbol"', 'Α'],
  ['SYMBOL 65', 'A'],
])('shows the sign that %s asks for', (code, sign) => {
  expect(textWithoutResult({ code })).toBe(sign)
})

it('counts in the numbers that a sequence asks for', () => {
  const next = (format: string) =>
    `<w:p><w:fldSimple w:instr=" SEQ Figure \\* ${format} "></w:fldSimple></w:p>`
  const body = next('ARABIC') + next('ROMAN') + next('roman') + next('ALPHABETIC') + next('ordinal')
  expect(textOf(bodyOf(body))).toBe('1|II|iii|D|5th|')
})

it('counts on in a sequence whose name is written in other letters', () => {
  const next = (name: string) => `<w:p><w:fldSimple w:instr=" SEQ ${name} "></w:fldSimple></w:p>`
  expect(textOf(bodyOf(next('Figure') + next('figure') + next('Table')))).toBe('1|2|1|')
})
