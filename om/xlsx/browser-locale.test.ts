/*
 * Checks the locale data that localeOf derives from the browser's Intl by running it through the
 * sheet's own formatter and input parser. What counts is the text a cell shows or the date it
 * understands, not the fields of the data. Dates are serial day numbers: 45077 is 31 May 2023.
 */
import { expect, it } from 'vitest'
import { getInputParser } from '#sheet/model/locale/input-parser.ts'
import { LocaleHelper } from '#sheet/model/locale/locale-helper.ts'
import { localeOf } from './browser-locale.ts'

it.each([
  ['en-US', '1,234.50', 'May', '5/31/2023'],
  ['de-DE', '1.234,50', 'Mai', '31.05.2023'],
  ['fa-IR', '1,234.50', 'مه', '2023/5/31'],
  ['ja-JP', '1,234.50', 'May', '2023/5/31'],
  ['sv-SE', '1\u{a0}234,50', 'maj', '2023-05-31'],
])('writes numbers and dates as people do in %s', (language, number, month, date) => {
  const { locale, locale_info } = localeOf(language)
  const helper = new LocaleHelper(locale, locale_info)
  const format = (code: string, value: number) => helper.getSSF().format(code, value).v
  expect([format('#,##0.00', 1234.5), format('mmmm', 45077)]).toEqual([number, month])
  expect(format(helper.getData().short_date, 45077)).toBe(date)
})

// Czech is here twice because the pattern as written, "D. M. Y", has blanks, while the typed one
// joins the same letters with the first separator alone: "D.M.Y".
it.each([
  ['en-US', '5/31/2023'],
  ['ar-EG', '31/5/2023'],
  ['bg-BG', '31.5.2023'],
  ['cs-CZ', '31.5.2023'],
  ['cs-CZ', '31. 5. 2023'],
  ['hu-HU', '2023.5.31'],
])('reads dates as people type them in %s: %s', (language, text) => {
  const { locale, locale_info } = localeOf(language)
  expect(getInputParser(new LocaleHelper(locale, locale_info)).parse(text)?.v).toBe(45077)
})

// For en-IN the second group of digits in 12,34,567 is "34", two long, which turns on grouping by
// pairs; for en-GB it is "234".
it.each([
  ['en-IN', '₹ 12,34,567.50'],
  ['en-GB', '₹ 1,234,567.50'],
])('groups the digits of large amounts as people do in %s', (language, text) => {
  const { locale, locale_info } = localeOf(language)
  const helper = new LocaleHelper(locale, locale_info)
  expect(helper.getSSF().format('"₹" #,##0.00', 1234567.5).v).toBe(text)
})

it.each([
  ['pt-BR', 'jan/24'],
  ['fr-FR', 'janv./24'],
  ['de-DE', 'Mrz/24'],
  ['de-AT', 'Mär/24'],
  ['ru-RU', 'мар/24'],
  ['bg-BG', 'мар/24'],
])('has short months in %s as spreadsheet programs do', (language, text) => {
  const { locale, locale_info } = localeOf(language)
  // 45300 is 9 January 2024 and 45360 is 9 March 2024; the expected text tells which month is
  // meant.
  const day = text.startsWith('ja') ? 45300 : 45360
  expect(new LocaleHelper(locale, locale_info).getSSF().format('mmm/yy', day).v).toBe(text)
})

it.each([
  ['de', 'de'],
  ['ja-JP-u-ca-japanese', 'ja_JP'],
  ['zh-Hans-CN', 'zh_CN'],
])('names the locale of %s as workbooks do', (language, code) => {
  expect(localeOf(language).locale).toBe(code)
})
