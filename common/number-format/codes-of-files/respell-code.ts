import { splitSections } from '../split-sections.ts'
import { usualPalette } from '../usual-palette.ts'
import { findDateSeparator } from './date-separator.ts'
import { findNumerals } from './numerals-of-codes.ts'
import { type AuthorLanguage, readTag } from './section-tag.ts'

const halvesOfDay: ReadonlyMap<string, AuthorLanguage> = new Map([
  ['上午/下午', 'zh-CN'],
  ['午前/午後', 'ja-JP'],
  ['오전/오후', 'ko-KR'],
])

const thaiCalendar = 0x07
const islamicCalendars = [0x06, 0x17]

/** All that `respellSign` may change, and what is in quotes, in brackets or behind a backslash: nothing is changed within. */
const signs =
  /"[^"]*"?|\\.|[_*].|\[[^\]]*\]|G\/(?:通用格式|標準|表示標準)|general|am\/pm|a\/p|上午\/下午|午前\/午後|오전\/오후|a{3,4}|b[12]|!.|(?<=[0#?])e[+-]|y+|g*e+|(?<=(?<!\\)[dmy](?:"[^"]*")?)\//gis

/**
 * Writes a format code with the signs that the engine knows, which are those of English workbooks. Calendars and
 * numerals become part of a language's name: "[$-D07041E]yyyy" is "[$-th-u-nu-thai]bbbb". Where the code names no language,
 * `author` tells what signs of East Asia mean, and `home` what stands between the numbers of a date. Both are the language of
 * whoever wrote the file: `author` is a guess by its fonts or its reader, `home` is only given where the file tells it.
 */
export function respellCode(code: string, author?: AuthorLanguage, home?: string): string {
  return splitSections(code)
    .map(section => respellSection(section, author, home))
    .join(';')
}

function respellSection(
  section: string,
  author: AuthorLanguage | undefined,
  home: string | undefined,
): string {
  const found: readonly string[] = section.match(signs) ?? []
  const tag = found.map(readTag).find(one => one !== null) ?? { number: 0, language: undefined }
  const calendar = (tag.number >> 16) & 0xff
  const isThai = calendar === thaiCalendar
  const isIslamic = islamicCalendars.includes(calendar) || found.some(sign => /^b2$/i.test(sign))
  const separator = findDateSeparator(tag, home)
  const respelled = section.replace(signs, sign =>
    sign === '/' ? separator : respellSign(sign, isThai),
  )
  const language = tag.language ?? impliedLanguage(found, author)
  const digits = findNumerals(found, tag.number, language)
  const extension = (isIslamic ? '-ca-islamic' : '') + (digits && `-nu-${digits}`)
  const hasInitials = /^zh/.test(language ?? '') && found.some(sign => /^aaa$/i.test(sign))
  if (extension) return `[$-${language ?? 'und'}-u${extension}]${respelled}`
  if (hasInitials) return `[$-${language}-x-initials]${respelled}`
  return language && !tag.language ? `[$-${language}]${respelled}` : respelled
}

/** Some signs are used in one part of the world alone. */
function impliedLanguage(
  found: readonly string[],
  author: AuthorLanguage | undefined,
): AuthorLanguage | undefined {
  for (const sign of found) {
    const ofHalves = halvesOfDay.get(sign)
    if (ofHalves) return ofHalves
    if (/^(?:a{3,4}|g+e+)$/i.test(sign)) return author ?? 'ja-JP'
    if (/^e+$/i.test(sign) && author === 'ja-JP') return author
    if (/^\[DBNum/i.test(sign)) return author ?? 'zh-CN'
  }
  return undefined
}

function respellSign(sign: string, isThai: boolean): string {
  if (/^(?:general|g\/.*)$/i.test(sign)) return 'General'
  if (/^am\/pm$/i.test(sign) || halvesOfDay.has(sign)) return 'AM/PM'
  if (/^a/i.test(sign)) return sign.includes('/') ? 'A/P' : 'd'.repeat(sign.length)
  const color = usualPalette[Number(/^\[color ?(\d\d?)\]$/i.exec(sign)?.[1]) - 1]
  if (color) return `[#${color}]`
  // In East Asia, it makes the next sign a mere letter.
  if (sign.startsWith('!')) return `\\${sign[1]}`
  if (/^e[+-]$/.test(sign)) return sign.toUpperCase()
  // The engine would take the point for that of a number.
  if (sign === '*.') return '*\u2024'
  if (isThai && /^[ye]/i.test(sign)) return sign.length > 2 || /^e/i.test(sign) ? 'bbbb' : 'bb'
  return sign
}
