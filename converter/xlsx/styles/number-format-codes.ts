import { builtinFormats } from '#common/number-format/builtin-formats.ts'
import type { AuthorLanguage } from '#common/number-format/codes-of-files/section-tag.ts'
import {
  type FormatLanguages,
  toFormatCode,
  toLinedFormatCode,
} from '#common/number-format/codes-of-files/to-format-code.ts'
import { shortDateOf } from '#common/short-date.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { easternFormat, findAuthorLanguage } from './eastern-formats.ts'

/** Formats with a date as the reader writes it, and what follows it. */
const localDates: ReadonlyMap<number, string> = new Map([
  [14, ''],
  [22, ' h:mm'],
])

/** The codes that charts have for these formats, in whatever country they are made. */
const namesOfDates: ReadonlyMap<string, number> = new Map([
  ['m/d/yy', 14],
  ['m/d/yyyy', 14],
  ['m/d/yy h:mm', 22],
  ['m/d/yyyy h:mm', 22],
])

/** Other formats that depend on the country. Here all readers get those of the United States. */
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

/** The number formats of a workbook by id, in the form that cells take. */
export class NumberFormatCodes {
  readonly #own: ReadonlyMap<number, string>
  readonly #languages: FormatLanguages
  readonly #author: AuthorLanguage | undefined
  readonly #known = new Map<number, string>()
  #shortDate: string | undefined

  constructor(styleSheet: XmlElement | undefined, languages: FormatLanguages = {}) {
    this.#languages = languages
    this.#author = findAuthorLanguage(styleSheet, languages.language)
    const formats = childrenNamed(descendant(styleSheet, 's:numFmts'), 's:numFmt')
    this.#own = new Map(
      formats.map(({ attributes }) => [Number(attributes.numFmtId), attributes.formatCode ?? '']),
    )
  }

  /** Empty for General. */
  get(id: number): string {
    const known = this.#known.get(id)
    if (known !== undefined) return known
    const { language, home } = this.#languages
    const own = this.#own.get(id)
    // Formats that the file names by number alone are written as the reader does, whatever the program's language (`home`).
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
    return toFormatCode(code, this.#author, this.#languages) || code
  }

  /** For cells that wrap their texts: there a code may have several lines, "ddd" and "d/m" below it. */
  getLines(id: number): string {
    const own = this.#own.get(id)
    return own && /[\n\r]/.test(own)
      ? toLinedFormatCode(own.replace(/[\n\r]+/g, '\n'), this.#author, this.#languages)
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
    this.#shortDate ??= shortDateOf(this.#languages.language)
    return this.#shortDate + rest
  }
}
