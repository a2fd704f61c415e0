/*
 * Checks conversions between binary, octal, decimal and hexadecimal, with the edges of the
 * negative range.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

// The ends of the ranges are the telling rows: in binary -512 is the lowest number, and 512 is
// already too large.
it.each([
  ['BIN2DEC("1111111111")', -1],
  ['BIN2DEC("1000000000")', -512],
  ['BIN2DEC(101)', 5],
  ['BIN2DEC("102")', '#NUM!'],
  ['BIN2HEX("1010")', 'A'],
  ['BIN2HEX("1010",4)', '000A'],
  ['BIN2HEX("1010",0)', '#NUM!'],
  ['BIN2HEX("1010",1000000000)', '#NUM!'],
  ['BIN2HEX("1111111111",2)', 'FFFFFFFFFF'],
  ['BIN2OCT("1000000000")', '7777777000'],
  ['DEC2BIN(-100)', '1110011100'],
  ['DEC2BIN(512)', '#NUM!'],
  ['DEC2HEX(-1)', 'FFFFFFFFFF'],
  ['DEC2HEX(90)', '5A'],
  ['DEC2HEX(12.5)', '#NUM!'],
  ['DEC2HEX(TRUE)', '#VALUE!'],
  ['DEC2OCT(536870912)', '#NUM!'],
  ['HEX2BIN("FFFFFFFE00")', '1000000000'],
  ['HEX2BIN("200")', '#NUM!'],
  ['HEX2DEC("ffffffffff")', -1],
  ['HEX2OCT("FFE0000000")', '4000000000'],
  ['HEX2OCT("20000000")', '#NUM!'],
  ['OCT2HEX("4000000000")', 'FFE0000000'],
])('%s', (formula, value) => {
  // The comparison is strict, so the text "5A" and the number -1 must also have the right type.
  expect(calculate(formula)).toBe(value)
})
