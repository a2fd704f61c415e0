import { builtinFormats } from '#common/number-format/builtin-formats.ts'
import { splitSections } from '#common/number-format/format-code.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { shortDateOf } from '#common/short-date.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { easternFormat, findAuthorLanguage } from './eastern-formats.ts'
import { longDateOf, longTimeOf } from './long-date.ts'
import { quoteWords } from './quote-words.ts'
import { type AuthorLanguage, respellCode } from './respell-code.ts'

/** Spreadsheets take no longer ones. Unclosed brackets are searched for their end from each one. */
const longestCode = 255

/** Formats with a date as the reader writes it, and what follows it. */
const localDates: ReadonlyMap<number, string> = new Map([
  [14, ''],
  [22, ' h:mm'],
])

/** What charts call these, wherever they are made. */
const namesOfDates: ReadonlyMap<string, number> = new Map([
  ['m/d/yy', 14],
  ['m/d/yyyy', 14],
  ['m/d/yy h:mm', 22],
  ['m/d/yyyy h:mm', 22],
])

/** Other formats that depend on the reader's country, as they are where this viewer's texts are English. */
const localFormats: ReadonlyMap<number, string> = new Map([
  [5, '"$"#,##0_);("$"#,##0)'],
  [6, '"$"#,##0_);[Red]("$"#,##0)'],
  [7, '"$"#,##0.00_);("$"#,##0.00)'],
  [8, '"$"#,##0.00_);[Red]("$"#,##0.00)'],
  [37, '#,##0_);(#,##0)'],
  [38, '#,##0_);[Red](#,##0)'],
  [39, '#,##0.00_);(#,##0.00)'],
  [40, '#,##0.00_);[Red](#,##0.00)'],
  [41, '_(* #,##0_);_(* (#,##0);_(* "-"_);_(@_)'],
  [42, '_("$"* #,##0_);_("$"* (#,##0);_("$"* "-"_);_(@_)'],
  [43, '_(* #,##0.00_);_(* (#,##0.00);_(* "-"??_);_(@_)'],
  [44, '_("$"* #,##0.00_);_("$"* (#,##0.00);_("$"* "-"??_);_(@_)'],
])

interface Places {
  /** The reader's language, which is the browser's unless another is given. */
  readonly language?: string | undefined
  /** The language of the program that wrote the file, as far as it is known. */
  readonly home?: string | undefined
}

/** The number formats of a workbook by id, in the form that cells take. */
export class NumberFormatCodes {
  readonly #own: ReadonlyMap<number, string>
  readonly #places: Places
  readonly #author: AuthorLanguage | undefined
  readonly #known = new Map<number, string>()
  #shortDate: string | undefined

  constructor(styleSheet: XmlElement | undefined, places: Places = {}) {
    this.#places = places
    this.#author = findAuthorLanguage(styleSheet, places.language)
    const formats = childrenNamed(descendant(styleSheet, 's:numFmts'), 's:numFmt')
    this.#own = new Map(
      formats.map(({ attributes }) => [Number(attributes.numFmtId), attributes.formatCode ?? '']),
    )
  }

  /** Empty for General. */
  get(id: number): string {
    const known = this.#known.get(id)
    if (known !== undefined) return known
    const { language, home } = this.#places
    const own = this.#own.get(id)
    // The others are written as the reader does.
    const code =
      own === undefined
        ? toFormatCode(this.#findUsual(id) ?? '', this.#author, { language })
        : toFormatCode(own, this.#author, { language, home })
    this.#known.set(id, code)
    return code
  }

  /** A code that stands in a chart, as cells with the same format have it. */
  spell(code: string): string {
    const date = namesOfDates.get(code)
    if (date !== undefined) return this.get(date)
    return toFormatCode(code, this.#author, this.#places) || code
  }

  /** For cells that wrap their texts: there a code may have several lines, "ddd" and "d/m" below it. */
  getLines(id: number): string {
    const own = this.#own.get(id)
    return own && /[\n\r]/.test(own)
      ? readCode(own.replace(/[\n\r]+/g, '\n'), this.#author, this.#places)
      : this.get(id)
  }

  #findUsual(id: number): string | undefined {
    return (
      this.#writeLocalDate(id) ??
      localFormats.get(id) ??
      easternFormat(id, this.#author) ??
      builtinFormats.get(id)
    )
  }

  #writeLocalDate(id: number): string | undefined {
    const rest = localDates.get(id)
    if (rest === undefined) return undefined
    this.#shortDate ??= shortDateOf(this.#places.language)
    return this.#shortDate + rest
  }
}

/** The code that shows numbers in one line, also where the given one has several. */
export function toFormatCode(code: string, author?: AuthorLanguage, places: Places = {}): string {
  return readCode(code.replace(/[\n\r]+/g, ' '), author, places)
}

/** A code that can't be read would show the bare number: what makes it so is left out. */
function readCode(
  code: string,
  author: AuthorLanguage | undefined,
  { language, home }: Places,
): string {
  if (!code || code.length > longestCode || code.toLowerCase() === 'general') return ''
  const line = code.replace(/\t+/g, ' ')
  // A blank before the sign is part of the number, however it is written.
  const joined = writeSystemDates(line, language)
    .replace(/([0#?])(?:"\s"|\\?\s)%/g, '$1\\ %')
    // The engine knows no per cents that begin with a place for a blank.
    .replace(/(?<![\d#?.,/])\?(?=[?0.,]*(?:\\ )?%)/g, '#?')
  const plain = joined.replace(/\[\$(?:[^\]-]*)-[^\]]*\]/g, '').replace(/\*./g, '')
  const known = [joined, plain].map(one => respell(quoteWords(one), author, home)).find(canFormat)
  return signTimes(known ?? '')
}

const systemDates: readonly (readonly [sign: RegExp, write: typeof longDateOf])[] = [
  [/\[\$-(?:F800|x-sysdate)\]/i, longDateOf],
  [/\[\$-(?:F400|x-systime)\]/i, longTimeOf],
]

/**
 * These signs ask for a date or time as the reader's system writes it, whatever follows them. They stay behind it, for
 * those that look for a shorter form.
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

/** Less than no time is "-1:30" in most programs. The formatter would show the bare number. */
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
