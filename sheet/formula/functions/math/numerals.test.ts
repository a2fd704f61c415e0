/*
 * Checks the conversion of numbers to and from other radixes and Roman numerals. Besides plain
 * conversions, the cases cover padding, numbers of 22 digits, text with signs or trailing letters,
 * the shorter Roman forms, and arguments out of range.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * No cells are needed, since the formulas hold their input themselves.
 */
const calculate = createCalculator()

describe('numerals', () => {
  it.each([
    ['BASE(255,16)', 'ff'],
    ['BASE(5,2,8)', '00000101'],
    ['BASE(10^21,10)', '1000000000000000000000'],
    ['BASE(5,2,1E9)', '#VALUE!'],
    ['BASE(5,1)', '#NUM!'],
    ['DECIMAL("FF",16)', 255],
    ['DECIMAL(" -12x",3)', -5],
    ['DECIMAL("z",10)', '#NUM!'],
    ['DECIMAL("",10)', 0],
    ['DECIMAL("1",37)', '#NUM!'],
    ['ROMAN(1999)', 'MCMXCIX'],
    ['ROMAN(1999,4)', 'MIM'],
    ['ROMAN(1999,FALSE)', 'MIM'],
    ['ROMAN(499,1)', 'LDVLIV'],
    ['ROMAN(499,2)', 'XDIX'],
    ['ROMAN(499,3)', 'VDIV'],
    ['ROMAN(0)', ''],
    ['ROMAN(4000)', '#VALUE!'],
    ['ROMAN(9,5)', '#VALUE!'],
    ['ARABIC("mcmxciv")', 1994],
    ['ARABIC("IIII")', '#VALUE!'],
    ['ARABIC("")', 0],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
