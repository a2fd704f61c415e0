/*
 * Pins down the texts that format codes give, mostly as tables of code, value and expected text
 * run through one shared formatter. Some cases also look at the colour, the date flag and the
 * place where a text fills its cell. The rest covers the static helpers that classify a code or
 * change its decimals, the codes that are refused, and the time that very long ones take. The
 * formatter keeps its locale between tests, so the symbols are put back after each one.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { createCivilDate } from './civil-date.ts'
import { toEffective } from './effective-number.ts'
import { NumberFormatter } from './number-formatter.ts'

const formatter = new NumberFormatter()
const show = (code: string, value: unknown) => formatter.format(code, value).v

// `updateLocaleData` overwrites just the keys it is given, so both symbols must be named to undo a
// test's change.
afterEach(() => formatter.updateLocaleData({ dec_sym: '.', group_sym: ',' }))

describe('numbers', () => {
  // 1.005 is stored slightly below itself and still has to round up to 1.01. Runs split by
  // literals share one number, filled from the end: for 123456789 under "000\-00\-0000" the last
  // run takes 6789, the middle one 45 and the first the remaining 123. In "#\ ##0.0," the last
  // comma divides by a thousand, so 1,234,567,890 becomes 1234567.9, of which the second run takes
  // 567.9 and the first 1234.
  it.each([
    ['0', -0.5, '-1'],
    ['0.00', 1.005, '1.01'],
    ['0.00', 1e-7, '0.00'],
    ['#,##0.00', 1234567.891, '1,234,567.89'],
    ['#,##0', 1e21, '1,000,000,000,000,000,000,000'],
    ['0,000', 5, '0,005'],
    ['#.##', 0, '.'],
    ['0.##', 12.5, '12.5'],
    ['0..##', 12, '12'],
    ['#..##', 0, ''],
    ['#,##0..##" €"', 1200.5, '1,200.5 €'],
    ['0..##%', 0.12, '12%'],
    ['##0..##E+0', 258000, '258E+3'],
    ['.00', 1.5, '1.50'],
    ['0.0%', 0.285, '28.5%'],
    ['0.00%', 0.07, '7.00%'],
    ['%0.0', -0.255, '-%25.5'],
    ['0.0,,"M"', 12_345_678, '12.3M'],
    ['#,##0,', 1_234_567, '1,235'],
    ['0.0000000000000000000000000', 0.1, '0.1000000000000000000000000'],
    ['0.0000000000000000', 0.1 + 0.7, '0.8000000000000000'],
    ['0', 0.285 * 100, '29'],
    ['0', 4_929_123_412_341_234, '4929123412341234'],
    ['???.??', 1.5, '  1.5 '],
    ['000\\-00\\-0000', 123456789, '123-45-6789'],
    ['(000) 000-0000', 5551234567, '(555) 123-4567'],
    ['[<=9999999]###-####;(###) ###-####', 5551234, '555-1234'],
    ['#\\ ##0.0,', 1_234_567_890, '1234 567.9'],
    ['[$€-407] #,##0', 5, '€ 5'],
    ['[$USD-409] #,##0', 1234, 'USD 1,234'],
    ['_(* #,##0.00_);_(* \\(#,##0.00\\);_(* "-"??_);_(@_)', -1234.5, ' (1,234.50)'],
    ['_(* #,##0.00_);_(* \\(#,##0.00\\);_(* "-"??_);_(@_)', 0, ' -   '],
    ['# ?/?', 2.5, '2 1/2'],
    ['# ?/?', 0.5, ' 1/2'],
    ['# ?/?', 3, '3    '],
    ['# ??/??', Math.PI, '3  1/7 '],
    ['# ??/16', 0.99, '1      '],
    ['?/?', 2.5, '5/2'],
    ['0.00E+00', 12345, '1.23E+04'],
    ['0.00E+00', 3.355e-11, '3.36E-11'],
    ['##0.0E+0', 12345, '12.3E+3'],
    ['##0.0E+0', 0.00012345, '123.5E-6'],
    ['##0.0E+0', 9.99, '10.0E+0'],
    ['0.0E+0', 9.99, '1.0E+1'],
    ['0.00E-00', 12345, '1.23E4'],
    ['0.00E+00', 0, '0.00E+00'],
    ['0.00E+00', -12345, '-1.23E+04'],
    ['0E+0', 5e-324, '5E-324'],
  ])('shows under %s %d as "%s"', (code, value, text) => {
    expect(show(code, value)).toBe(text)
  })
})

describe('sections', () => {
  // An empty third section hides zero, while a value that meets no condition falls to the last
  // section, as 3 does after [=1] and [=2]. Texts pass through number sections unchanged.
  it.each([
    ['0;-0;;@', 0, ''],
    ['0;-0;;@', 'x', 'x'],
    ['@', 1.5, '1.5'],
    ['0', 'x', 'x'],
    ['0', true, 'TRUE'],
    ['0.00;[Red]-0.00', -5, '-5.00'],
    ['[>100]0;0', -5, '-5'],
    ['[>0]"+"0;[<0]"-"0;General', -5, '-5'],
    ['[h]@', 'x', 'x'],
    ['[=1]"one";[=2]"two";0', 2, 'two'],
    ['[=1]"one";[=2]"two";0', 3, '3'],
    ['[Color10]0', 5, '5'],
    ['"a;b"0', 5, 'a;b5'],
    ['"TRUE";"TRUE";"FALSE"', 0, 'FALSE'],
  ])('of %s show %s as "%s"', (code, value, text) => {
    expect(show(code, value)).toBe(text)
  })

  // The second section brings no minus of its own, so -5 shows as a red 5.
  it('choose the colour and tell a date', () => {
    expect(formatter.format('0;[Red]0', -5)).toEqual({ v: '5', d: false, c: 'f00' })
    expect(formatter.format('yyyy', 1)).toEqual({ v: '1900', d: true, c: null })
  })

  // Offsets count characters of the finished text, not of the code: under "$"* 0 the minus of -5
  // comes before the dollar sign, so the fill is at 2.
  it.each([
    ['_("$"* #,##0_);_("$"* (#,##0)', 1234, { at: 2, char: ' ' }],
    ['"$"* 0', -5, { at: 2, char: ' ' }],
    ['0*-', 5, { at: 1, char: '-' }],
  ])('of %s tell where the text of %d fills its cell', (code, value, fill) => {
    expect(formatter.format(code, value).fill).toEqual(fill)
  })
})

describe('dates', () => {
  // Serial 60 is the 29 February 1900 that no real calendar has, and weekdays before it are
  // shifted by one. How far seconds are shown decides the rounding: 0.99999999 is 86,399.999
  // seconds, which without decimals carries over to 00:00:00 but with three stays 23:59:59.999.
  // Negative serials, and those from 2,958,466 on, show as plain numbers.
  it.each([
    ['yyyy-mm-dd', 60, '1900-02-29'],
    ['yyyy-mm-dd', 61, '1900-03-01'],
    ['yyyy-mm-dd', 59, '1900-02-28'],
    ['d', 0, '0'],
    ['dddd', 1, 'Sunday'],
    ['dddd', 61, 'Thursday'],
    ['hh:mm:ss', 0.99999999, '00:00:00'],
    ['hh:mm:ss.000', 0.99999999, '23:59:59.999'],
    ['hh:mm:ss.00', 0.75 + 0.25 / 86_400, '18:00:00.25'],
    ['ss.00', 0.29 / 86_400, '00.29'],
    ['m:s.0', 65.25 / 86_400, '1:5.3'],
    ['h:mm AM/PM', 0.5, '12:00 PM'],
    ['mm:ss', 0.5 + 65 / 86_400, '01:05'],
    ['mm/dd', 44_260, '03/05'],
    ['m/d/yyyy h:mm', 44_260.4375, '3/5/2021 10:30'],
    ['[h]:mm', 1.5, '36:00'],
    ['[h]:mm', -0.5, '-0.5'],
    ['[mm]:ss "@ hour" [hh]', 3 + (3 * 3600 + 53 * 60 + 23) / 86_400, '53:23 @ hour 75'],
    ['[m]:ss', 0.0625, '90:00'],
    ['[$-409]mmmm\\ d\\,\\ yyyy;@', 44_260, 'March 5, 2021'],
    ['[$-F800]dddd', 44_260, 'Friday'],
    ['[$-407]dddd, d. mmmm yyyy;@', 44_260, 'Freitag, 5. März 2021'],
    ['[$-1C1A]dddd, d. mmmm', 44_260, 'петак, 5. март'],
    ['[$-407]d. mmm', 44_260, '5. Mrz'],
    ['[$-40C]ddd d mmm', 44_260, 'ven. 5 mars'],
    ['[$-en-US]d\\-mmm\\-yy;@', 44_260, '5-Mar-21'],
    ['[$-de-DE,1]mmmm', 44_260, 'März'],
    ['[$-,100]yyyy', 44_260, '2021'],
    ['[$-x-sysdate]dddd', 44_260, 'Friday'],
    ['[$-a-bc]dddd', 44_260, 'Friday'],
    ['[$-415]d mmmm', 44_260, '5 marca'],
    ['[$-439]d mmmm', 44_260, '5 मार्च'],
    ['[$-415]mmmm yyyy', 44_260, 'marzec 2021'],
    ['[$-804]AM/PMh:mm', 0.75, '下午6:00'],
    ['[$-401]h:mm AM/PM', 0.75, '6:00 م'],
    ['[$-411]ggge"年"m"月"d"日"', 43_586, '令和1年5月1日'],
    ['[$-411]ge.m.d', 43_585, 'H31.4.30'],
    ['mmmmm', 44_260, 'M'],
    ['mmmmmm', 44_260, 'March'],
    ['BBBB', 44_260, '2564'],
    ['yyyy年m月d日', 44_260, '2021年3月5日'],
    ['yyyy', 2_958_466, '2958466'],
  ])('show under %s %d as "%s"', (code, value, text) => {
    expect(show(code, value)).toBe(text)
  })

  it('come from the calendar', () => {
    // Months count from 0 here, so 2 is March.
    expect(formatter.formatDateTime('yyyy-mm-dd hh:mm', createCivilDate(2021, 2, 5, 10, 30))).toBe(
      '2021-03-05 10:30',
    )
  })

  it.each([
    ['yyyy-mm-dd', [true, false, true, false]],
    ['hh:mm', [false, true, true, false]],
    ['[h]:mm', [false, true, true, true]],
    ['m/d/yyyy h:mm', [false, false, true, false]],
    ['0 %', [false, false, false, false]],
  ])('are told by their code: %s', (code, expected) => {
    // Taken off the class, these are called without `this`, so they must not come to depend on it.
    // A code that can't be read, such as "0 %", is false for all four.
    const { isDate, isTime, isDateTime, isDuration } = NumberFormatter
    expect([isDate, isTime, isDateTime, isDuration].map(test => test(code))).toEqual(expected)
  })
})

// Leaving out the minus, no text here is longer than 11 characters; decimals are rounded to fit,
// or the exponent form takes over.
it.each([
  [0.1, '0.1'],
  [1 / 3, '0.333333333'],
  [Math.PI, '3.141592654'],
  [1.23456789012e11, '1.23457E+11'],
  [1234567.891, '1234567.891'],
  [-1234567.8912, '-1234567.891'],
  [0.00001234, '0.00001234'],
  [1.23456789015e10, '12345678901'],
  [2 ** 31, '2147483648'],
  [1e15, '1E+15'],
  [1e-10, '1E-10'],
  [-0, '0'],
])('shows %d without a format as %s', (value, text) => {
  expect(show('General', value)).toBe(text)
})

it('writes numbers with the symbols of the locale', () => {
  // Every plain object inherits `constructor`, so a bare lookup in a key map would find something
  // for it. Such a key must not become a locale field.
  formatter.updateLocaleData({ dec_sym: ',', group_sym: '.', constructor: 1 })
  expect(show('#,##0.00', 1234567.89)).toBe('1.234.567,89')
  expect(show('General', 1.5)).toBe('1,5')
})

it.each([
  ['0\\', 'Format |0\\| unterminated'],
  ['"a', 'Format |"a| unterminated'],
  ['0;0;0;0;0', 'Invalid number of section'],
  ['0 %', 'unrecognized character % in 0 %'],
  ['general', 'unrecognized character n in general'],
  ['Good', 'unrecognized string |Good|'],
  ['[Red', 'unterminated "[" block'],
  ['hhh', 'bad hour format: hhh'],
])('refuses %s, but shows the value', (code, message) => {
  expect(() => formatter.format(code, 0.5)).toThrow(message)
  // The number itself comes back, not its text.
  expect(formatter.render(code, 0.5)).toBe(0.5)
})

// Each section changes, quoted digits stay, and the point goes with the last decimal. Fractions
// and seconds are left as they are.
it.each([
  ['#,##0_);(#,##0)', '#,##0.0_);(#,##0.0)', '#,##0_);(#,##0)'],
  ['0.0%', '0.00%', '0%'],
  ['0%', '0.0%', '0%'],
  ['# ?/?', '# ?/?', '# ?/?'],
  ['hh:mm:ss.00', 'hh:mm:ss.00', 'hh:mm:ss.00'],
  ['[s].00', '[s].00', '[s].00'],
  ['"0"0.00', '"0"0.000', '"0"0.0'],
  ['.00', '.000', '.0'],
])('adds and removes a decimal of %s', (code, more, less) => {
  expect(NumberFormatter.increaseDecimal(code)).toBe(more)
  expect(NumberFormatter.decreaseDecimal(code)).toBe(less)
})

// The columns are head, repeated part, end and the start of the text. With commas, the second run
// counts as long as all its commas, so it takes all of 005 and the run before the x shows nothing:
// x005.
it.each([
  ['commas', '0\\x0', ',', '0', 'x005'],
  ['optional decimals', '0.', '#', '0E+0', '5.0'],
  ['places for a denominator', '0/', '?', '1', '0/0'],
])('takes no time over a code with endless %s', (_, head, repeated, end, start) => {
  const showLong = (length: number) => {
    // Codes are read once, and the same comes several times here.
    NumberFormatter.clearCache()
    expect(show(head + repeated.repeat(length) + end, 5).slice(0, start.length)).toBe(start)
  }
  expect(timeAtOnce(40_000, showLong)).toBeLessThan(5)
})

it('rounds to 15 digits', () => {
  // 0.1 + 0.2 is 0.30000000000000004 before rounding. `toEqual` takes NaN as equal to itself,
  // which `===` would not.
  expect([0.1 + 0.2, -123456789012345.67, 1e21, Number.NaN].map(toEffective)).toEqual([
    0.3,
    -123456789012346,
    1e21,
    Number.NaN,
  ])
})
