/*
 * Checks the conversion of formulas between A1 and R1C1 form, then transposing, the bounds of
 * references, their `$` forms and the closing of brackets. Cells are given as row and column from
 * 0, while absolute R1C1 numbers count from 1: the cell 1, 1 is B2, but `$C$3` is `R3C3`.
 */
import { expect, it } from 'vitest'
import {
  changeRefMode,
  deabsoluteToken,
  isFormulaAbsolute,
  isSelfRelativeFormula,
} from './absolute-references.ts'
import { closeFormulaParens } from './close-parens.ts'
import { fromA1ToR1C1, fromR1C1ToA1, getFormulaBound, transposeR1C1 } from './r1c1.ts'
import { tokenizeFormula } from './token-list.ts'

it.each([
  ['SUM(A1:B2)*$C$3', 1, 1, 'SUM(R[-1]C[-1]:R[0]C[0])*R3C3'],
  ['B:C+$2:3', 0, 0, 'C[1]:C[2]+R2:R[2]'],
  ['Sheet1!A1 & "A1"', 0, 0, 'Sheet1!R[0]C[0] & "A1"'],
  ['RCOUNT*rc_2', 4, 2, 'RCOUNT*rc_2'],
])('writes %s relative to a cell, and back', (formula, row, col, relative) => {
  expect(fromA1ToR1C1(formula, row, col)).toBe(relative)
  expect(fromR1C1ToA1(relative, row, col)).toBe(formula)
})

// A range whose first cell is lost goes as a whole, so `R[-5]C1:R2C2` leaves one `#REF!`; a lost
// second cell leaves the first standing. The 400 nines become Infinity, which is off the sheet
// too.
it.each([
  ['R[-1]C[-1]', 0, 0, '#REF!'],
  ['RC', 4, 2, 'C5'],
  ['r1c1', 4, 2, '$A$1'],
  ['R[-5]C1:R2C2+1', 0, 0, '#REF!+1'],
  ['R1C1:R[-5]C1', 0, 0, '$A$1:#REF!'],
  [`R${'9'.repeat(400)}C1`, 0, 0, '#REF!'],
])('reads %s at %i, %i', (formula, row, col, text) => {
  expect(fromR1C1ToA1(formula, row, col)).toBe(text)
})

it('turns rows into columns', () => {
  expect(transposeR1C1('R[1]C[-2]+C[1]:C[3]+RC4')).toBe('R[-2]C[1]+R[1]:R[3]+R4C')
})

it('tells how near formulas come to the edge', () => {
  expect(getFormulaBound(['R[-2]C[0]+R[-1]C[-3]', 5], true)).toEqual({ row: 2, col: 3 })
  // `$B$2` is absolute and doesn't count. C4 is row 3, column 2 and D3 is row 2, column 3, so the
  // smaller of each is 2.
  expect(getFormulaBound(['C4+$B$2', 'D3'], false)).toEqual({ row: 2, col: 2 })
  // The unreadable `?` discards the bound found before it.
  expect(getFormulaBound(['R[-2]C[-1]+?'], true)).toEqual({})
})

it('goes through the forms of a reference', () => {
  const forms = ['A1:B2']
  while (forms.length < 5) forms.push(changeRefMode(forms.at(-1)!))
  expect(forms).toEqual(['A1:B2', '$A$1:$B$2', 'A$1:B$2', '$A1:$B2', 'A1:B2'])
  expect(['B', '$1', 'A-1'].map(changeRefMode)).toEqual(['$B', '1', 'A-1'])
  expect(deabsoluteToken(tokenizeFormula('S!$A$1 : $B$2').get(0)!)).toBe('S!A1:B2')
})

it('tells whether a formula depends on its place', () => {
  expect(['$A$1+$B:$B+$1:$3', '1+Total', 'A$1'].map(isFormulaAbsolute)).toEqual([true, true, false])
  const formulas = ['R[0]C[0]>0', 'R[0]C[0]:R[0]C[0]', 'S!R[0]C[0]', 'R[0]C[0]+R[1]C[0]']
  expect(formulas.map(isSelfRelativeFormula)).toEqual([true, true, false, false])
})

// Nothing is added without a leading `=` or behind an open quote, and brackets within quotes don't
// count.
it.each([
  ['=IF((A1', '=IF((A1))'],
  ['=A1)', '=A1)'],
  ['SUM(A1', 'SUM(A1'],
  ['=F(")"', '=F(")")'],
  ['=F("(', '=F("('],
  [`=SUM('a(b'!A1`, `=SUM('a(b'!A1)`],
])('closes the brackets of %s', (text, closed) => {
  expect(closeFormulaParens(text)).toBe(closed)
})
