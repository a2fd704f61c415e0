import { FormatPieces } from './format-pieces.ts'

/** Who wrote a format, as far as the file tells. */
export interface FormatAuthor {
  /** the language of the program, such as "de" */
  readonly language?: string | undefined
  /** Dates begin with the day there. */
  readonly isDayFirst?: boolean
}

type Letters = Readonly<Record<string, string>>

/**
 * What stands for the parts of a date in the formats of a language, with the English letter for it. Where several
 * languages could have written a format, the first one counts.
 */
const languages: ReadonlyMap<string, Letters> = new Map<string, Letters>([
  ['fr', { j: 'd', a: 'y' }],
  ['de', { t: 'd', j: 'y' }],
  ['it', { g: 'd', a: 'y' }],
  // Spanish and Portuguese
  ['es', { a: 'y' }],
  ['nl', { j: 'y', u: 'h' }],
  // Polish and Czech
  ['pl', { r: 'y', g: 'h' }],
  ['ru', { д: 'd', м: 'm', г: 'y', ч: 'h', с: 's' }],
  ['uk', { д: 'd', м: 'm', р: 'y', г: 'h', х: 'm', с: 's' }],
  ['tr', { g: 'd', a: 'm', s: 'h', d: 'm', n: 's' }],
  ['fi', { p: 'd', k: 'm', v: 'y', t: 'h' }],
  // Swedish, Danish and Norwegian
  ['sv', { å: 'y', t: 'h' }],
  ['hu', { é: 'y', h: 'm', n: 'd', ó: 'h', p: 'm' }],
  ['el', { η: 'd', μ: 'm', ε: 'y', ω: 'h', λ: 'm', δ: 's' }],
])

const letterRun = /[\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}]+/gu

/**
 * Programs read the formats of TEXT in the language of whoever uses them, which they don't store: "TT.MM.JJJJ" is
 * "dd.mm.yyyy". Other formats stay as they are.
 */
export function toEnglishDate(format: string, author: FormatAuthor = {}): string {
  const pieces = new FormatPieces(format)
  const { open } = pieces
  const letters = open.toLowerCase().replace(/am\/pm|a\/p/g, '')
  if (/[#0?]/.test(letters) || isEnglish(letters, author)) return format
  // A year in German. In French it would be a weekday, but nobody writes that in capitals.
  const likeliest = open.includes('JJJJ') ? 'de' : ''
  const own = languages.get(author.language?.slice(0, 2) ?? likeliest)
  const known = [...(own ? [own] : []), ...languages.values()]
  const language = known.find(one => isDate(translate(letters, one)))
  return language ? pieces.translate(piece => translate(piece.toLowerCase(), language)) : format
}

/**
 * Puts English letters in the place of a language's own. "d" has no meaning in a German format, where days are "t", and
 * becomes "x", which no date has. Only "m" always stays, as minutes mostly keep it.
 */
function translate(text: string, language: Letters): string {
  const replaced = new Set(Object.values(language))
  replaced.delete('m')
  return text.replace(
    /\p{L}/gu,
    letter => language[letter] ?? (replaced.has(letter) ? 'x' : letter),
  )
}

/**
 * Whether all letters have a meaning in English formats: e, g and b are years and eras there. "aaa" counts as a weekday,
 * as in China and Japan. So does "aaaa" where it can't be a Spanish year, as it can in "dd/mm/aaaa" and, by an author
 * whose dates begin with the day, alone.
 */
function isEnglish(letters: string, { isDayFirst = false }: FormatAuthor): boolean {
  // With "y" or "e" there is a year already, and with the month first, as in "m/d aaaa", the date isn't Spanish.
  const isLongWeekday = /[ye]|m.*d.*a/.test(letters) || !(isDayFirst || /[md]/.test(letters))
  const weekday = isLongWeekday ? /(?<!a)a{3,4}(?!a)/g : /(?<!a)aaa(?!a)/g
  return !/[^ymdhsegb]/.test((letters.replace(weekday, '').match(letterRun) ?? []).join(''))
}

/** Whether somebody would write a date or time so. */
function isDate(format: string): boolean {
  const runs = (format.match(letterRun) ?? []).join(' ')
  if (!/^(?:yy|[mdhs ])+$/.test(runs) || /d:|:d/.test(format)) return false
  // One letter for each part: year, weekday, day, time of day (hours and minutes) and month
  const parts = runs
    .replace(/yyyy|yy/g, 'Y')
    .replace(/d{3,4}/g, 'W')
    .replace(/dd?/g, 'D')
    .replace(/h+ *m+/g, 'H')
    .replace(/m+/g, 'M')
  if (/(?<part>[YWDMH]).*\k<part>/.test(parts)) return false
  const has = (part: string) => parts.includes(part)
  // The month comes before the day only where the year comes before both.
  const isOrdered = !/M.*D/.test(parts) || /Y.*M/.test(parts)
  // Nobody leaves out the month between day and year, or the day between weekday and month.
  const isComplete = has('M') ? has('D') || !has('W') : !(has('D') && has('Y'))
  return parts.trim() !== '' && isOrdered && isComplete
}
