import { NumberFormatter } from '../number-formatter.ts'
import { splitSections } from '../split-sections.ts'
import { longDateOf, longTimeOf } from './long-date.ts'
import { quoteWords } from './quote-words.ts'
import { respellCode } from './respell-code.ts'
import type { AuthorLanguage } from './section-tag.ts'

/** Spreadsheets take no longer codes. In endless ones, searching for the end of each bracket would take too long. */
const longestCode = 255

export interface FormatLanguages {
  /** The reader's language, which is the browser's unless another is given. */
  readonly language?: string | undefined
  /** The language of the program that wrote the file, as far as it is known. */
  readonly home?: string | undefined
}

/** The code that shows numbers in one line, also where the given one has several. */
export function toFormatCode(
  code: string,
  author?: AuthorLanguage,
  languages: FormatLanguages = {},
): string {
  return toLinedFormatCode(code.replace(/[\n\r]+/g, ' '), author, languages)
}

/**
 * Like `toFormatCode`, but with the line breaks of the given code. One that can't be read would show the bare number: what
 * makes it so is left out. Empty for the General format, and where nothing helps.
 */
export function toLinedFormatCode(
  code: string,
  author: AuthorLanguage | undefined,
  { language, home }: FormatLanguages,
): string {
  if (!code || code.length > longestCode || code.toLowerCase() === 'general') return ''
  const line = code.replace(/\t+/g, ' ')
  const joined = writeSystemDates(line, language)
    // A blank before the sign is part of the number, however it is written. Quoted text means itself.
    .replace(/([0#?])(?:"\s"|\\?\s)%|"[^"]*"?|\\./gs, (found, place?: string) =>
      place ? `${place}\\ %` : found,
    )
    // The engine knows no per cents that begin with a place for a blank.
    .replace(/(?<![\d#?.,/])\?(?=[?0.,]*(?:\\ )?%)|"[^"]*"?|\\./gs, found =>
      found === '?' ? '#?' : found,
    )
  const plain = joined.replace(/\[\$(?:[^\]-]*)-[^\]]*\]/g, '').replace(/\*./g, '')
  const known = [joined, plain].map(one => respell(quoteWords(one), author, home)).find(canFormat)
  return signTimes(known ?? '')
}

const systemDates: readonly (readonly [sign: RegExp, write: typeof longDateOf])[] = [
  [/\[\$-(?:F800|x-sysdate)\]/i, longDateOf],
  [/\[\$-(?:F400|x-systime)\]/i, longTimeOf],
]

/**
 * Some signs ask for a date or time as the reader's system writes it, whatever follows them. They stay behind it: narrow
 * columns know by them that they may show a shorter date (`sheet/paint/shorter-dates.ts`).
 */
function writeSystemDates(code: string, language: string | undefined): string {
  const found = systemDates.find(([sign]) => sign.test(code))
  if (!found) return code
  const [sign, write] = found
  return splitSections(code)
    .map(section => {
      const [mark] = sign.exec(section) ?? []
      return mark ? write(language) + mark : section
    })
    .join(';')
}

/** Negative times are "-1:30" in most programs. Without a section for them, the formatter would show the bare number. */
function signTimes(code: string): string {
  if (!NumberFormatter.isTime(code) && !NumberFormatter.isDuration(code)) return code
  const [time, ...others] = splitSections(code)
  const isSigned = others.length > 1 || others.some(section => !section.includes('@'))
  return isSigned ? code : [time, `-${time}`, ...others].join(';')
}

function respell(
  code: string,
  author: AuthorLanguage | undefined,
  home: string | undefined,
): string {
  try {
    return respellCode(code, author, home)
  } catch {
    // Quotes without an end.
    return code
  }
}

const formatter = new NumberFormatter()

function canFormat(code: string): boolean {
  try {
    formatter.format(code, 1)
    return true
  } catch {
    return false
  }
}
