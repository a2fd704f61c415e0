/*
 * Checks how typed texts become values and how stored formulas and numbers change into the form of
 * a locale and back. Each `LocaleHelper` merges a few given settings over defaults; the parser or
 * converter asked for it takes its symbols from that data and stays cached for that object. Three
 * locales are built once and shared, so a test that needs other settings makes its own. The clock
 * is fixed around each test, since a date typed without a year depends on today.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { getInputParser } from './input-parser.ts'
import { getLocaleConverter } from './locale-converter.ts'
import { LocaleHelper } from './locale-helper.ts'

const american = new LocaleHelper()
const german = new LocaleHelper('de_DE', { dec_sym: ',', group_sym: '.', currency_sym: '€' })
/**
 * A group symbol that is whitespace matches any whitespace, so "1 000,5" is read although the
 * symbol here is a narrow space.
 */
const french = new LocaleHelper('fr_FR', { dec_sym: ',', group_sym: '\u202f' })

beforeEach(() => {
  // Months count from 0, so this is 31 August 2021 at noon. "3/5" takes its year from here and
  // becomes 44,260. Timers stay real.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2021, 7, 31, 12) })
})
afterEach(() => {
  vi.useRealTimers()
})

// The first reading that succeeds wins, from booleans through percentages, money, parentheses and
// plain numbers to dates. Times are fractions of a day: 10:30 PM is 22.5 / 24 = 0.9375, and 25:30
// is 25.5 / 24 = 1.0625, which needs "[hh]" to count past a day.
describe('typed input', () => {
  it.each([
    [' TRUE ', { v: true }],
    ['yes', null],
    ['', null],
    ['5%', { v: 0.05, fc: '0%' }],
    ['5.5%', { v: 0.055, fc: '0.00%' }],
    ['1,000%', { v: 10, fc: '#,##0%' }],
    ['1e2%', { v: 1, fc: '0.00E-00' }],
    ['$5', { v: 5, fc: '[$$]#,##0' }],
    ['-$5', { v: -5, fc: '[$$]#,##0' }],
    ['$1,234.5', { v: 1234.5, fc: '[$$]#,##0.00' }],
    ['US$5', { v: 5, fc: '[$US$]#,##0' }],
    ['5$', null],
    ['(5)', { v: -5, fc: '#,##0;(#,##0)' }],
    ['(-5)', null],
    ['1000', { v: 1000, numeric: true }],
    ['1,000.5', { v: 1000.5, fc: '#,##0.00', numeric: true }],
    ['1,00', null],
    ['1e5', { v: 100_000, fc: '0.00E-00', numeric: true }],
    ['1e+5', { v: 100_000, fc: '0.00E+00', numeric: true }],
    ['1e400', null],
    ['0.1234567890123456789', { v: 0.123456789012346, numeric: true }],
    ['3/5/2021', { v: 44_260, fc: 'm/d/yyyy', d: true, datetime: true }],
    ['03/05/21', { v: 44_260, fc: 'mm/dd/yy', d: true, datetime: true }],
    ['march/5/2021', { v: 44_260, fc: 'mmmm/d/yyyy', d: true, datetime: true }],
    ['3/5', { v: 44_260, fc: 'm/d', d: true, datetime: true }],
    ['2021-03-05', { v: 44_260, fc: 'yyyy-mm-dd', d: true, datetime: true }],
    ['2/30/2021', { v: 44_257, fc: 'm/d/yyyy', d: true, datetime: true }],
    ['1/0/1900', { v: 0, fc: 'm/d/yyyy', d: true, datetime: true }],
    ['1/0/2021', null],
    ['13/1/2021', null],
    ['10:30 PM', { v: 0.9375, fc: 'hh:mm AM/PM', t: true, datetime: true }],
    ['12:00 am', { v: 0, fc: 'hh:mm AM/PM', t: true, datetime: true }],
    ['25:30', { v: 1.0625, fc: '[hh]:mm', t: true, datetime: true }],
    ['13:00 PM', null],
    ['9999999999999999999:00', null],
    ['3/5/2021 10:30', { v: 44_260.4375, fc: 'm/d/yyyy hh:mm', datetime: true }],
    ['10:30 3/5/2021', { v: 44_260.4375, fc: 'm/d/yyyy hh:mm', datetime: true }],
  ])('%s', (text, expected) => {
    // `toEqual` also fails on extra flags, so "5%" must come without `numeric`.
    expect(getInputParser(american).parse(text)).toEqual(expected)
  })

  // The locale's own currency may follow the number, while "US$" depends on the locale code and is
  // a text for de_DE.
  it.each([
    [german, '1,5', { v: 1.5, numeric: true }],
    [german, '1.000,5', { v: 1000.5, fc: '#,##0.00', numeric: true }],
    [german, '5\u00a0€', { v: 5, fc: '#,##0[$€]' }],
    [german, 'US$5', null],
    [french, '1 000,5', { v: 1000.5, fc: '#,##0.00', numeric: true }],
  ])('in the notation of the locale', (locale, text, expected) => {
    expect(getInputParser(locale).parse(text)).toEqual(expected)
  })

  it('takes dates in the order and with the names of the locale', () => {
    // Copied, because `american` is shared with other tests.
    const months = [...american.getData().months]
    months[2] = ['M', 'mär.', 'März']
    const locale = new LocaleHelper('de_DE', { months, date_patterns: ['D.M.Y', 'D. M Y'] })
    const parser = getInputParser(locale)
    const date = { v: 44_260, d: true, datetime: true }
    expect(parser.parse('5.3.2021')).toEqual({ ...date, fc: 'd"."m"."yyyy' })
    expect(parser.parse('5. März 2021')).toEqual({ ...date, fc: 'd"."mmmm"."yyyy' })
    expect(parser.parse('5. mär 2021')).toEqual({ ...date, fc: 'd"."mmm"."yyyy' })
  })

  it('takes what a file has as null for missing', () => {
    // Nulls are dropped before the merge. Otherwise they would replace the defaults, and spreading
    // null patterns would throw.
    const parser = getInputParser(new LocaleHelper('en_US', { date_patterns: null, dec_sym: null }))
    expect(parser.parse('3/5/2021')?.v).toBe(44_260)
    expect(parser.parse('1.5')?.v).toBe(1.5)
  })
})

describe('stored and localised forms', () => {
  const converter = getLocaleConverter(german)

  // "2021!A1" and "1:3" begin with digits, so the lexer must try references before it settles on a
  // number.
  it.each([
    ['=SUM(1.5,2)', '=SUM(1,5;2)'],
    ['={1,2;3,4}', '={1\\2;3\\4}'],
    ['=Sheet1!A1+1.5', '=Sheet1!A1+1,5'],
    ['=2021!A1', '=2021!A1'],
    ['=SUM(1:3)', '=SUM(1:3)'],
    ['=IF(A1,"1,5",{1.5})', '=IF(A1;"1,5";{1,5})'],
    ['1,234.5', '1.234,5'],
    ['abc', 'abc'],
    ['', ''],
  ])('%s and %s', (stored, localised) => {
    expect(converter.localize(stored)).toBe(localised)
    expect(converter.normalize(localised)).toBe(stored)
  })

  it('write values as texts', () => {
    expect([2.5, true, null].map(value => converter.localize(value))).toEqual(['2,5', 'TRUE', null])
    // A value that is no string skips the locale's symbols, so its point isn't taken for the
    // German group symbol.
    expect(converter.normalize(2.5)).toBe('2.5')
  })

  it('keep the rest of a formula that can’t be read', () => {
    // In the second argument "1" is read as a number, then the lone point makes ".5)" one unread
    // rest, which is joined back unchanged.
    expect(converter.normalizeFormula('=SUM(1,5;1.5)')).toBe('=SUM(1.5,1.5)')
    expect(converter.localeTokenize('=1.5+1').isValid()).toBe(false)
  })

  it('differ only between thousands where the point is the decimal symbol', () => {
    const swiss = new LocaleHelper('de_CH', { group_sym: '’' })
    expect(getLocaleConverter(swiss).localize('=SUM(1.5,2)')).toBe('=SUM(1.5,2)')
    expect(getLocaleConverter(swiss).localize('1,234.5')).toBe('1’234.5')
    expect(getLocaleConverter(swiss).normalize('1’234.5')).toBe('1,234.5')
    expect(getInputParser(swiss).parse('1’000')).toEqual({ v: 1000, fc: '#,##0', numeric: true })
  })
})

it('derives the time patterns and shows what the locale says', () => {
  const locale = new LocaleHelper('fi_FI', {
    short_time: 'hh.mm',
    months: american.getData().months,
  })
  // The point found after "hh" in `short_time` also joins the derived `datetime` and `duration`.
  expect(locale.getData()).toMatchObject({
    time_sym: '.',
    datetime: 'M/d/YYYY hh.mm.ss',
    duration: '[hh].mm.ss',
    date_patterns: ['M/D/Y', 'M/D', 'Y-M-D', 'Y/M/D'],
  })
  expect(german.getSSF().format('#,##0.00', 1234.5).v).toBe('1.234,50')
})

it('finds the time symbol after hours in capitals, too', () => {
  const { time_sym } = new LocaleHelper('da_DK', { short_time: 'HH.mm' }).getData()
  expect(time_sym).toBe('.')
})

it('looks for the time symbol in a long text only once', () => {
  const find = (length: number) =>
    new LocaleHelper('en_US', { short_time: 'a'.repeat(length) }).getData().time_sym
  expect(find(9)).toBe(':')
  // A search restarted at each of 30,000 letters would take hundreds of millions of steps.
  expect(timeAtOnce(30_000, find)).toBeLessThan(5)
})

it('compares texts by accents but not by case, whatever the code', () => {
  // Underscores become hyphens for `Intl.Collator`; "!" is refused even so and falls back to
  // English.
  for (const code of ['en_US', 'zh_Hant_TW', '!']) {
    const { compare } = new LocaleHelper(code).getCollator()
    expect([compare('a', 'A') === 0, compare('a', 'á') === 0]).toEqual([true, false])
  }
})
