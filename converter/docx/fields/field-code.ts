import { memoize } from 'es-toolkit'
import { computedPageField } from './computed-field.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { mostPages } from './page-number-look.ts'

/** A heading of the text, which headers repeat. */
export interface ChapterField {
  /** from 0 */
  readonly level: number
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

export const formatIn = (words: readonly string[]): string | undefined =>
  words.map(word => fieldFormats.get(word)).find(name => name !== undefined)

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

export const pageFields = new Map<string, PageField['value']>([
  ['PAGE', 'page'],
  ['NUMPAGES', 'pages'],
  ['SECTIONPAGES', 'sectionPages'],
])

const fieldFormats = new Map([
  ['Arabic', 'decimal'],
  ['ARABIC', 'decimal'],
  ['arabic', 'decimal'],
  ['roman', 'lowerRoman'],
  ['Roman', 'upperRoman'],
  ['ROMAN', 'upperRoman'],
  ['alphabetic', 'lowerLetter'],
  ['Alphabetic', 'upperLetter'],
  ['ALPHABETIC', 'upperLetter'],
  ['CHINESENUM1', 'chineseCounting'],
  ['CHINESENUM2', 'chineseLegalSimplified'],
  ['CHINESENUM3', 'chineseCountingThousand'],
  ['KANJINUM1', 'ideographDigital'],
  ['KANJINUM2', 'japaneseCounting'],
  ['KANJINUM3', 'japaneseLegal'],
  ['DBCHAR', 'decimalFullWidth'],
  ['GB1', 'decimalEnclosedFullstop'],
  ['GB2', 'decimalEnclosedParen'],
  ['GB3', 'decimalEnclosedCircle'],
  ['CircleNum', 'decimalEnclosedCircle'],
  ['GANADA', 'ganada'],
  ['CHOSUNG', 'chosung'],
  ['CardText', 'cardinalText'],
  ['OrdText', 'ordinalText'],
  ['Ordinal', 'ordinal'],
  ['ArabicDash', 'numberInDash'],
  ['ARABICABJAD', 'arabicAbjad'],
  ['ARABICALPHA', 'arabicAlpha'],
  ['HEBREW1', 'hebrew1'],
  ['HEBREW2', 'hebrew2'],
  ['THAIARABIC', 'thaiNumbers'],
  ['THAILETTER', 'thaiLetters'],
])
