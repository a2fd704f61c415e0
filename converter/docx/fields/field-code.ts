import { memoize } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { computedPageField } from './computed-field.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { mostPages } from './page-number-look.ts'

/** A heading of the text, which headers repeat. */
export interface ChapterField {
  /** from 0 */
  readonly level: number
  /** A plain number is "2" where the heading's own is "Chapter 2". */
  readonly shows: 'text' | 'number' | 'plain number'
  /** as in `PageField` */
  isWritten?: boolean
}

/** Words and quoted texts of a field's code; the first one is its kind. */
export function codeWords(code: string): string[] {
  return Array.from(code.matchAll(/"([^"]*)"|(\S+)/g), match => match[1] ?? match[2] ?? '')
}

export function linkOf(words: readonly string[]): LinkTarget | undefined {
  const kind = words[0]?.toUpperCase()
  if (kind === 'REF' || kind === 'PAGEREF' || kind === 'NOTEREF') {
    return words.includes('\\h') ? { bookmark: words[1] } : undefined
  }
  if (kind !== 'HYPERLINK') return undefined
  const place = words.indexOf('\\l')
  const bookmark = place > 0 ? words[place + 1] : undefined
  const address = words[1]?.startsWith('\\') ? undefined : words[1]
  return { address, bookmark }
}

export function pageFieldOf(code: string): PageField | undefined {
  const [kind = '', ...words] = codeWords(code)
  const value = pageFields.get(kind.toUpperCase())
  const format = formatIn(words)
  if (!value) return computedPageField(code, format)
  const digits = /\\#\s*"?(0{2,9})(?!\d)/.exec(code)?.[1]?.length
  return digits ? { value, signs: numbersWith(digits) } : { value, format }
}

/** The number format that one of the words names. */
export const formatIn = (words: readonly string[]): string | undefined =>
  words.map(formatNamed).find(isDefined)

function formatNamed(word: string): string | undefined {
  const name = word.toLowerCase()
  const inCapitals = word[0] === name[0] ? undefined : capitalFormats.get(name)
  return inCapitals ?? fieldFormats.get(name)
}

/** "01", "02" and so on, as the mark `page_field` has them */
const numbersWith = memoize((digits: number): string =>
  Array.from({ length: mostPages }, (_, at) => String(at + 1).padStart(digits, '0')).join('\n'),
)

/** Headings are named in the author's language, but always by the number of their level. */
export function chapterOf([kind, style, ...switches]: readonly string[]): ChapterField | undefined {
  const found = kind?.toUpperCase() === 'STYLEREF' && /(?:^|\s)([1-9])$/.exec(style ?? '')
  if (!found) return undefined
  const has = (...names: readonly string[]) => names.some(name => switches.includes(name))
  const isPlain = has('\\s', '\\t')
  const shows = isPlain ? 'plain number' : has('\\n', '\\r', '\\w') ? 'number' : 'text'
  return { level: Number(found[1]) - 1, shows }
}

export const pageFields: ReadonlyMap<string, PageField['value']> = new Map([
  ['PAGE', 'page'],
  ['NUMPAGES', 'pages'],
  ['SECTIONPAGES', 'sectionPages'],
])

/** By their names in codes, which are read in small letters */
const fieldFormats: ReadonlyMap<string, string> = new Map([
  ['arabic', 'decimal'],
  ['roman', 'lowerRoman'],
  ['alphabetic', 'lowerLetter'],
  ['chinesenum1', 'chineseCounting'],
  ['chinesenum2', 'chineseLegalSimplified'],
  ['chinesenum3', 'chineseCountingThousand'],
  ['kanjinum1', 'ideographDigital'],
  ['kanjinum2', 'japaneseCounting'],
  ['kanjinum3', 'japaneseLegal'],
  ['dbchar', 'decimalFullWidth'],
  ['gb1', 'decimalEnclosedFullstop'],
  ['gb2', 'decimalEnclosedParen'],
  ['gb3', 'decimalEnclosedCircle'],
  ['circlenum', 'decimalEnclosedCircle'],
  ['ganada', 'ganada'],
  ['chosung', 'chosung'],
  ['cardtext', 'cardinalText'],
  ['ordtext', 'ordinalText'],
  ['ordinal', 'ordinal'],
  ['arabicdash', 'numberInDash'],
  ['arabicabjad', 'arabicAbjad'],
  ['arabicalpha', 'arabicAlpha'],
  ['hebrew1', 'hebrew1'],
  ['hebrew2', 'hebrew2'],
  ['thaiarabic', 'thaiNumbers'],
  ['thailetter', 'thaiLetters'],
])

/** Numbers in letters are written in capitals where the name of their format begins with one. */
const capitalFormats: ReadonlyMap<string, string> = new Map([
  ['roman', 'upperRoman'],
  ['alphabetic', 'upperLetter'],
])
