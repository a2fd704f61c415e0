/*
 * Checks how numbers become formatted texts and how texts are read back, first in the calculator's
 * default locale, en_US, then with German signs.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('text conversion', () => {
  it.each([
    ['TEXT(1234.567,"#,##0.00")', '1,234.57'],
    ['TEXT("12%","0.00")', '0.12'],
    ['TEXT("2021-03-01","D")', '1'],
    ['TEXT("word","0")', 'word'],
    ['TEXT(5,"0|0")', '0|5'],
    ['VALUE("$1,234.50")', 1234.5],
    ['VALUE("(5)")', -5],
    ['VALUE("TRUE")', '#VALUE!'],
    ['VALUE("2021-03-01")', 44256],
    ['VALUE("")', '#VALUE!'],
    ['FIXED(1234.567,1)', '1,234.6'],
    ['FIXED(1234.567,1,TRUE)', '1234.6'],
    ['FIXED(1.234,1.5)', '1.2'],
    ['FIXED(-1250,-2)', '-1,300'],
    ['FIXED(1.5,,TRUE)', '1.50'],
    ['FIXED(1,1E9)', '#VALUE!'],
    ['DOLLAR(1234.5)', '$1234.50'],
    ['DOLLAR(-1234.5)', '($1234.50)'],
    ['DOLLAR(-1250,-2)', '($1300)'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })

  it('writes and reads in the notation of the locale', () => {
    // Comma and point trade their roles here, so a notation fixed in the code would show up in
    // both directions.
    const german = createCalculator(
      {},
      { locale: ['de_DE', { dec_sym: ',', group_sym: '.', currency_sym: '€' }] },
    )
    expect(german('FIXED(1234.5,1)')).toBe('1.234,5')
    expect(german('DOLLAR(2)')).toBe('€2,00')
    expect(german('VALUE("1.234,5")')).toBe(1234.5)
    // As a text, 661.5 would meet a locale whose point parts thousands. The number has to come
    // back untouched.
    expect(german('VALUE(661.5)')).toBe(661.5)
  })
})
