/*
 * Checks codes mostly by the text that `NumberFormatter` writes with them, not by their spelling.
 * Some tests go through `NumberFormatCodes`, which looks up a number in a style sheet or among the
 * usual formats; the others give a code straight to `toFormatCode`. Dates are counts of days,
 * whose fraction is the time of day.
 */
import { expect, it } from 'vitest'
import { toFormatCode } from '#common/number-format/codes-of-files/to-format-code.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { NumberFormatCodes } from './number-format-codes.ts'

// Format 14 is the reader's short date alone, and 22 adds the time, where .75 of a day gives
// 18:00. Format 15 isn't among the local dates, so a German reader gets the same pattern as
// others.
it.each([
  ['en-US', 14, '12/28/2026'],
  ['de-DE', 14, '28.12.2026'],
  ['fa-IR', 14, '2026/12/28'],
  ['bg-BG', 14, '28.12.2026 г.'],
  ['sv-SE', 22, '2026-12-28 18:00'],
  ['de-DE', 15, '28-Dec-26'],
])('writes the dates that a file leaves to the reader as people do in %s', (language, id, text) => {
  const code = new NumberFormatCodes(undefined, { language }).get(id)
  expect(new NumberFormatter().format(code, 46384.75).v).toBe(text)
})

// No font here names a character set, so the author's country is guessed from the reader's
// language. English matches none of the four, and "aaaa" is then written as a Japanese weekday.
it.each([
  ['zh-CN', '星期日'],
  ['ko-KR', '일요일'],
  ['en-US', '日曜日'],
])('takes a file that names no country for one from %s', (language, day) => {
  const format = '<s:numFmt numFmtId="200" formatCode="aaaa"/>'
  const styles = parseXml(`<s:styleSheet><s:numFmts>${format}</s:numFmts></s:styleSheet>`)
  const code = new NumberFormatCodes(styles, { language }).get(200)
  expect(new NumberFormatter().format(code, 44262).v).toBe(day)
})

// "G" and "e" are also the signs for era and year, as in "ggge".
it('takes the word "General" for no sign of a Japanese date', () => {
  expect(toFormatCode('General" kg"')).toBe('General" kg"')
})

// Each "?" holds a place: 25 fills two of the three and leaves one blank, 5 leaves two.
it('aligns per cents', () => {
  const read = (value: number) => new NumberFormatter().format(toFormatCode('"+"???%'), value).v
  expect([0.25, 0.05].map(read)).toEqual(['+ 25%', '+  5%'])
})

// The blank comes bare, behind a backslash, as a no-break space behind a backslash, and in quotes.
it.each(['0.0 %', '0.0\\ %', '0.0\\\u00a0%', '0.0" "%'])(
  'keeps the blank of the percentage %s',
  code => {
    expect(new NumberFormatter().format(toFormatCode(code), 0.256).v).toBe('25.6 %')
  },
)

// The tag decides, not the pattern behind it: "[$-F800]dddd" asks for a weekday only, yet the
// whole long date is written.
it.each([
  ['en-US', '[$-F800]dddd\\,\\ mmmm\\ dd\\,\\ yyyy', 'Sunday, March 7, 2021'],
  ['de', '[$-x-sysdate]dddd, mmmm dd, yyyy;@', 'Sonntag, 7. März 2021'],
  ['es-ES', '[$-F800]dddd', 'domingo, 7 de marzo de 2021'],
  ['ru-RU', '[$-F800]dddd', 'воскресенье, 7 марта 2021 г.'],
  ['en-US', '[$-F400]h:mm:ss\\ AM/PM', '6:05:00 PM'],
  ['de-DE', '[$-x-systime]h:mm:ss AM/PM', '18:05:00'],
])("writes the system's dates and times as in %s", (language, code, text) => {
  const written = toFormatCode(code, undefined, { language })
  // 18/24 of a day is 6 PM and 5/1440 are five minutes, hence 18:05.
  expect(new NumberFormatter().format(written, 44262 + 18 / 24 + 5 / 1440).v).toBe(text)
})

/** 2 PM, less a quarter, on 17 March 2024, a Sunday */
const spring = 45368 + 13.75 / 24
/**
 * 7 May 2024, a whole number and so midnight, which is why a time in its format reads 12:00 AM.
 */
const may = 45419

// Some results need arithmetic. The year 2024 is 113 in Taiwan's count (less 1911) and 2567 in the
// Thai one (plus 543). In `0!.0,"万"` the comma divides 123456 by a thousand and "!" makes the
// point a mere sign between digits, so 123 is written as 12.3. A value of -0.0625 days is minus an
// hour and a half.
it.each([
  ['h":"mm" "am/pm', spring, '1:45 PM'],
  ['[$-804]上午/下午h"时"mm"分"', spring, '下午1时45分'],
  ['午前/午後h"時"', spring, '午後1時'],
  ['m/d(aaa)', spring, '3/17(日)'],
  ['[$-804]aaaa', spring, '星期日'],
  ['[$-804]"周"aaa', spring, '周日'],
  ['0.00e+00', 12345, '1.23E+04'],
  ['[$-ja-JP-x-gannen]ggge"年"m"月"d"日";@', may, '令和6年5月7日'],
  ['[$-ja-JP-x-gannen]ggge"年"', 43600, '令和元年'],
  ['[$]ggge"年"m"月"d"日";@', may, '令和6年5月7日'],
  ['[$-404]e/m/d;@', may, '113/5/7'],
  ['[$-407]dd/mm/yyyy', may, '07.05.2024'],
  ['[$-de-DE]dd/mm/yyyy', may, '07.05.2024'],
  ['[$-fr-CA]yyyy/mm/dd', may, '2024-05-07'],
  ['[$-405]d/\\ mmmm\\ yyyy', may, '7. května 2024'],
  ['[$-413]d/m/yy h:mm am/pm', may, '7-5-24 12:00 AM'],
  ['[$-813]d/m/yy', may, '7/5/24'],
  ['[$-404]ggge"年"m"月"d"日"', may, '民國113年5月7日'],
  ['[$-107041E]d mmm yy;@', may, '7 พ.ค. 67'],
  ['[$-D07041E]d mmmm yyyy;@', may, '๗ พฤษภาคม ๒๕๖๗'],
  ['[$-1070000]d/mm/yyyy;@', may, '7/05/2567'],
  ['B2yyyy/mm/dd', may, '1445/10/28'],
  ['[$-2060401]B2dd/mm/yyyy', may, '٢٨/١٠/١٤٤٥'],
  ['[DBNum1][$-804]General', 12345, '一万二千三百四十五'],
  ['[DBNum2][$-804]G/通用格式"元整"', 120, '壹佰贰拾元整'],
  ['[DBNum2]General', 10_500.2, '壹万零伍佰.贰'],
  ['[DBNum2][$-804]General', 100_005_000, '壹亿零伍仟'],
  ['[DBNum1][$-411]General', 1015, '千十五'],
  ['[DBNum4][$-412]General"원"', 12_000, '일만이천원'],
  ['[DBNum1][$-804]yyyy"年"m"月"d"日"', 45_656, '二〇二四年十二月三十日'],
  ['[DBNum3][$-411]0', 123, '１２３'],
  ['[$-1E000804]m"月"d"日"', 45_656, '十二月三十日'],
  ['[$-27000412]General', 12, '일십이'],
  ['[$-2000401]0', 123, '١٢٣'],
  ['[$-3000429]#,##0.0', 1234.5, '۱,۲۳۴.۵'],
  ['[$-4000439]0', 123, '१२३'],
  ['0!.0,"万"', 123_456, '12.3万'],
  ['0" kg";-0" kg";General', -5, '-5 kg'],
  ['#,##0.0,K', 1_234_567, '1,234.6K'],
  ['#,##0.00 EUR;-#,##0.00 EUR', -5, '-5.00 EUR'],
  ['"Net" [Red]0 USD', 5, 'Net 5 USD'],
  ['0.0 m/s', 5, '5.0 m/s'],
  ['0 days', 5, '5 days'],
  ['Rs.#,##0.00', 1234.5, 'Rs.1,234.50'],
  ['0 шт.', 25, '25 шт.'],
  ['0.0 %;-0.0 %;"0 %"', 0, '0 %'],
  ['# #/#', 1.25, '1 1/4'],
  ['0/0', 1.25, '5/4'],
  ['00/00/0000', 12_312_026, '12/31/2026'],
  ['YYYY-MM-DDTHH:MM:SSZ', 45_656.5, '2024-12-30T12:00:00Z'],
  ['h:mm AM/PM', 0.75, '6:00 PM'],
  ['Standard', 5, '5'],
  ['ddd\nd/m', 45_656.5, 'Mon 30/12'],
  ['[h]:mm', -0.0625, '-1:30'],
  ['h:mm;@', -0.0625, '-1:30'],
  ['h:mm;"late"', -0.0625, 'late'],
])('writes %s as programs of its country do', (code, value, text) => {
  // An empty code stands for General, which the formatter gets by name here.
  expect(new NumberFormatter().format(toFormatCode(code) || 'General', value).v).toBe(text)
})

it('has the colours that a code names by number', () => {
  const colors = ['[Color10]0', '[Color 3]0', '[Color57]0'].map(
    code => new NumberFormatter().format(toFormatCode(code), 5).c,
  )
  // 10 and 3 give colours, also with a blank before the number, while 57 gives none.
  expect(colors).toEqual(['008000', 'ff0000', null])
})

it('gives codes of several lines their lines where the cell wraps its text', () => {
  // The line break must be written as `&#10;`, since XML turns a bare one in an attribute into a
  // blank.
  const [day, kilos] = ['ddd&#10;d/m', '0&#10;&quot;kg&quot;'].map(
    (code, index) => `<s:numFmt numFmtId="${170 + index}" formatCode="${code}"/>`,
  )
  const codes = new NumberFormatCodes(
    parseXml(`<s:styleSheet><s:numFmts>${day}${kilos}</s:numFmts></s:styleSheet>`),
  )
  const write = (code: string) => new NumberFormatter().format(code, 45_656).v
  expect([170, 171].map(id => write(codes.getLines(id)))).toEqual(['Mon\n30/12', '45656\nkg'])
  // Asked of the same object after `getLines`, which doesn't store its code of several lines, so
  // `get` still gives the form with one line.
  expect([170, 171].map(id => write(codes.get(id)))).toEqual(['Mon 30/12', '45656 kg'])
})
