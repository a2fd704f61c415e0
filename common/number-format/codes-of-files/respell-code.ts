import { languageNumbers } from '../../language-numbers.ts'
import { own } from '../../own.ts'
import { splitSections } from '../format-code.ts'
import { usualPalette } from '../usual-palette.ts'

/** Programs leave the meaning of some signs to the language of their user. It matters for these four. */
export type AuthorLanguage = 'ja-JP' | 'zh-CN' | 'zh-TW' | 'ko-KR'

/** What a format asks for in "[$-D07041E]" or "[$-th-TH]". */
interface SectionTag {
  /** The lower half is the language's; above it stand a byte for the calendar and one for the numerals. */
  readonly number: number
  readonly language: string | undefined
}

/** Languages that need their country beside them. */
const languages: ReadonlyMap<number, AuthorLanguage> = new Map([
  [0x404, 'zh-TW'],
  [0x411, 'ja-JP'],
  [0x412, 'ko-KR'],
  [0x804, 'zh-CN'],
])

const halvesOfDay: ReadonlyMap<string, AuthorLanguage> = new Map([
  ['上午/下午', 'zh-CN'],
  ['午前/午後', 'ja-JP'],
  ['오전/오후', 'ko-KR'],
])

/** By the number in "[DBNum1]" and so on. */
const numerals: Readonly<Record<AuthorLanguage, readonly string[]>> = {
  'ja-JP': ['jpan', 'jpanfin', 'fullwide'],
  'zh-CN': ['hans', 'hansfin', 'fullwide'],
  'zh-TW': ['hant', 'hantfin', 'fullwide'],
  'ko-KR': ['hant', 'hantfin', 'fullwide', 'kore'],
}

/** By the highest byte of a language's number, from 2 on. */
const scripts =
  'arab arabext deva beng guru gujr orya tamldec telu knda mlym thai laoo tibt mymr'.split(' ')
/** The highest byte for the first of `numerals`; the others follow, one language after the other. */
const firstNumerals = 0x1b
const allNumerals = Object.values(numerals).flat()

/** What stands between the numbers of a date, where that isn't "/". Some countries differ from their language. */
const dateSeparators: readonly (readonly [languages: ReadonlySet<string>, sign: string])[] = [
  [
    new Set(
      'az be bg cs de et fi hr hu is kk lv mk nb no pl ro ru sk sl sr tr uk fr-CH it-CH'.split(' '),
    ),
    '.',
  ],
  [new Set('da lt sv nl-NL pt-PT fr-CA en-CA'.split(' ')), '-'],
]
const otherCountries: ReadonlyMap<number, string> = new Map([
  [0x40f, 'is'],
  [0x413, 'nl-NL'],
  [0x810, 'it-CH'],
  [0x816, 'pt-PT'],
  [0xc0c, 'fr-CA'],
  [0x1009, 'en-CA'],
  [0x100c, 'fr-CH'],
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

function readTag(sign: string): SectionTag | null {
  // From the first hyphen on: the country of "de-DE" alone would pass as a hexadecimal number.
  const [, digits, name] =
    /^\[\$.*?-(?:([\da-f]{1,8})|([a-z]{2,3}-[a-z]{2})\b.*)(?:,[\da-f]+)?\]$/is.exec(sign) ?? []
  if (name) return { number: 0, language: name }
  if (!digits) return null
  const number = Number.parseInt(digits, 16)
  return { number, language: languages.get(number & 0xffff) ?? languageNumbers[number & 0x3ff] }
}

/** "/" stands for the sign that the author's country has between the numbers of a date. */
function findDateSeparator({ number, language }: SectionTag, home = ''): string {
  const named = otherCountries.get(number & 0xffff) ?? language ?? (number === 0 ? home : '')
  const found = dateSeparators.find(
    ([languages]) => languages.has(named) || languages.has(named.split('-', 1)[0]!),
  )
  return found ? `\\${found[1]}` : '/'
}

/** Some signs are used in one part of the world alone. */
function impliedLanguage(
  found: readonly string[],
  author: AuthorLanguage | undefined,
): AuthorLanguage | undefined {
  for (const sign of found) {
    const ofHalves = halvesOfDay.get(sign)
    if (ofHalves) return ofHalves
    if (/^(?:aaa|ge|gg)/i.test(sign)) return author ?? 'ja-JP'
    if (/^e+$/i.test(sign) && author === 'ja-JP') return author
    if (/^\[DBNum/i.test(sign)) return author ?? 'zh-CN'
  }
  return undefined
}

function findNumerals(found: readonly string[], number: number, language = ''): string {
  const script = number >>> 24
  const digitsName = scripts[script - 2] ?? allNumerals[script - firstNumerals]
  if (digitsName) return digitsName
  const kind = found.map(sign => /^\[DBNum([1-4])\]$/i.exec(sign)?.[1]).find(Boolean)
  return (kind && own(numerals, language)?.[Number(kind) - 1]) || ''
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
