import type { AuthorLanguage } from '#common/number-format/codes-of-files/section-tag.ts'
import { traditionalChinese } from '../../traditional-chinese.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'

/** by the numbers that fonts have for their character sets */
const authors: ReadonlyMap<string | undefined, AuthorLanguage> = new Map([
  ['128', 'ja-JP'],
  ['129', 'ko-KR'],
  ['134', 'zh-CN'],
  ['136', 'zh-TW'],
])

/**
 * Programs of East Asia name the character set of their fonts. A file without it comes from a script, mostly of the
 * reader's own country.
 */
export function findAuthorLanguage(
  styleSheet: XmlElement | undefined,
  reader = new Intl.NumberFormat().resolvedOptions().locale,
): AuthorLanguage | undefined {
  for (const font of childrenNamed(descendant(styleSheet, 's:fonts'), 's:font')) {
    const author = authors.get(descendant(font, 's:charset')?.attributes.val)
    if (author) return author
  }
  if (/^zh/.test(reader)) return traditionalChinese.test(reader) ? 'zh-TW' : 'zh-CN'
  return [...authors.values()].find(author => author.startsWith(`${reader.split('-', 1)[0]}-`))
}

const monthOfYear = 'yyyy"年"m"月"'
const dayOfMonth = 'm"月"d"日"'
const wholeDate = `${monthOfYear}d"日"`
const reignDate = '[$-411]ge.m.d'
const longReignDate = '[$-411]ggge"年"m"月"d"日"'
const republicDate = '[$-404]e/m/d'
const longRepublicDate = '[$-404]e"年"m"月"d"日"'
const koreanDate = 'yyyy"年" mm"月" dd"日"'
const simpleTimes = ['h"时"mm"分"', 'h"时"mm"分"ss"秒"']
const traditionalTimes = ['hh"時"mm"分"', 'hh"時"mm"分"ss"秒"']
const halfDays = (times: readonly string[]) => times.map(time => `上午/下午${time}`)

/**
 * The formats with the numbers from 27 to 36, and behind them those from 50 to 58. Files mostly name them by these numbers
 * alone, which mean something else in each country.
 */
const formats: Readonly<Record<AuthorLanguage, readonly string[]>> = {
  'ja-JP': [
    ...[reignDate, longReignDate, longReignDate, 'm/d/yy', wholeDate],
    ...['h"時"mm"分"', 'h"時"mm"分"ss"秒"', monthOfYear, dayOfMonth, reignDate],
    ...[reignDate, longReignDate, monthOfYear, dayOfMonth, longReignDate],
    ...[monthOfYear, dayOfMonth, reignDate, longReignDate],
  ],
  'zh-CN': [
    ...[monthOfYear, dayOfMonth, dayOfMonth, 'm-d-yy', wholeDate],
    ...[...simpleTimes, ...halfDays(simpleTimes), monthOfYear],
    ...[monthOfYear, dayOfMonth, monthOfYear, dayOfMonth, dayOfMonth],
    ...[...halfDays(simpleTimes), monthOfYear, dayOfMonth],
  ],
  'zh-TW': [
    ...[republicDate, longRepublicDate, longRepublicDate, 'm/d/yy', wholeDate],
    ...[...traditionalTimes, ...halfDays(traditionalTimes), republicDate],
    ...[republicDate, longRepublicDate, ...halfDays(traditionalTimes), longRepublicDate],
    ...[...halfDays(traditionalTimes), republicDate, longRepublicDate],
  ],
  'ko-KR': [
    ...[koreanDate, 'mm-dd', 'mm-dd', 'mm-dd-yy', 'yyyy"년" mm"월" dd"일"'],
    ...['h"시" mm"분"', 'h"시" mm"분" ss"초"', 'yyyy-mm-dd', 'yyyy-mm-dd', koreanDate],
    ...[koreanDate, 'mm-dd', 'yyyy-mm-dd', 'yyyy-mm-dd', 'mm-dd'],
    ...['yyyy-mm-dd', 'yyyy-mm-dd', koreanDate, 'mm-dd'],
  ],
}

/** Where nothing tells the country, it is the one whose programs use the format most. */
export function easternFormat(id: number, author?: AuthorLanguage): string | undefined {
  const at = id >= 27 && id <= 36 ? id - 27 : id >= 50 && id <= 58 ? id - 40 : -1
  return formats[author ?? (id === 55 || id === 56 ? 'ja-JP' : 'zh-CN')][at]
}
