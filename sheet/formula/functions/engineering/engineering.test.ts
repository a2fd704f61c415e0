/*
 * Runs formulas for number bases, bits, steps, the error function and Bessel functions through one
 * calculator, each row pairing a formula with its result.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

// Base conversions yield texts, so leading zeros and capitals matter. The row with ten ones and 2
// places shows that a negative number keeps all its ten digits whatever the places are.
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

  ['BITAND(165,48)', 32],
  ['BITOR(2^40,1)', 2 ** 40 + 1],
  ['BITXOR(5,3)', 6],
  ['BITAND(1.5,1)', '#NUM!'],
  ['BITLSHIFT(86,2)', 344],
  ['BITRSHIFT(345,2)', 86],
  ['BITLSHIFT(1,54)', '#NUM!'],

  ['DELTA(5)', 0],
  ['DELTA(3,3)', 1],
  ['GESTEP(-0.2,-0.2)', 1],
  ['ERF(0.745)', 0.70792892],
  ['ERF(0.2,0)', 0.2227026],
  ['ERF(0)', 0],
  ['ERFC(0)', 1],
  ['BESSELI(1.5,1)', 0.98166643],
  ['BESSELI(100,1)/10^42', 1.0683694],
  ['BESSELJ(1.9,2)', 0.32992573],
  ['BESSELK(1.5,1)', 0.2773878],
  ['BESSELY(2.5,1)', 0.14591814],
  ['BESSELJ(1,-1)', '#NUM!'],
  ['BESSELJ(1,999999999)', '#NUM!'],
])('%s', (formula, expected) => {
  const value = calculate(formula)
  // Numbers may differ in their last decimals, since the expected curve values are rounded. Texts
  // and error codes must match exactly.
  if (typeof expected === 'number') expect(value).toBeCloseTo(expected, 7)
  else expect(value).toBe(expected)
})
