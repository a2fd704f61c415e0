import { calendarOf, getDateWriter, writeElapsed } from './date-text.ts'
import { type DateWords, dateWordsOf } from './date-words.ts'
import { decimalText } from './decimal-digits.ts'
import { type FormatCondition, type FormatToken, readSection } from './format-tokens.ts'
import { formatGeneral } from './general-format.ts'
import type { NumberFormatLocale } from './number-format-locale.ts'
import { joinNumberRuns, writeNumberRuns } from './number-runs.ts'
import { type Numerals, numeralsOf } from './numerals.ts'
import { SerialDateParts } from './serial-date.ts'

const FormatType = { TEXT: 0, NUMBER: 1, DATETIME: 2 } as const

type FormatType = (typeof FormatType)[keyof typeof FormatType]

/** What a section shows of dates. One with a date and a time has neither `isDate` nor `isTime`. */
export interface DateInfo {
  /** digits behind the point of seconds, at most 3 */
  readonly ss0: number
  readonly isDate: boolean
  readonly isTime: boolean
  readonly isDuration: boolean
}

/** Where a text is stretched to the width of its cell. */
export interface TextFill {
  /** offset in the text */
  readonly at: number
  /** the character that is repeated there */
  readonly char: string
}

/** What a section makes of a value. */
export interface SectionText {
  readonly text: string
  readonly fill?: TextFill
}

const comparisons: ReadonlyMap<string, (value: number, operand: number) => boolean> = new Map([
  ['=', (value, operand) => value === operand],
  ['>', (value, operand) => value > operand],
  ['<', (value, operand) => value < operand],
  ['<>', (value, operand) => value !== operand],
  ['>=', (value, operand) => value >= operand],
  ['<=', (value, operand) => value <= operand],
])

/** One of the parts of a format code that semicolons separate. */
export class FormatSection {
  /** The General format, which has no tokens. */
  readonly isDefault: boolean
  readonly tokens: readonly FormatToken[] = []
  readonly cond: FormatCondition | null = null
  /** three or six hex digits */
  readonly color: string | null = null
  readonly type: FormatType = FormatType.TEXT
  readonly dateInfo: DateInfo | null = null

  /** The tokens as they are shown: each run of placeholders is whole. */
  readonly #shown: readonly FormatToken[] = []
  readonly #numberRuns: readonly string[] = []
  readonly #elapsedBlocks: readonly string[] = []
  readonly #language: string | null = null
  readonly #calendar: ReturnType<typeof calendarOf>
  readonly #numerals: Numerals | null = null
  /** Of its language, null for the reader's own. Found with the first date. */
  #words: DateWords | null | undefined

  constructor(section: string) {
    this.isDefault = section === 'General'
    if (this.isDefault) return
    const { tokens, cond, color, dateSeen, language } = readSection(section)
    this.tokens = tokens
    this.cond = cond
    this.color = color
    this.#language = language
    this.#calendar = calendarOf(language)
    this.#numerals = numeralsOf(language)
    this.#shown = joinNumberRuns(tokens)
    this.#numberRuns = this.#shown.filter(token => token.isPlaceholder).map(token => token.text)
    this.#elapsedBlocks = tokens.filter(({ kind }) => kind === 'Z').map(({ text }) => text)
    if (dateSeen) {
      this.type = FormatType.DATETIME
      this.dateInfo = describeDate(tokens)
    } else if (this.#numberRuns.length > 0) {
      this.type = FormatType.NUMBER
    }
  }

  get hasCondition(): boolean {
    return this.cond !== null
  }

  isApplicable(value: unknown): boolean {
    return typeof value !== 'number' || this.cond === null || this.checkCondition(value)
  }

  /** A condition with an operator that nobody knows never holds. */
  checkCondition(value: number): boolean {
    const { cond } = this
    return cond !== null && (comparisons.get(cond.operator)?.(value, cond.operand) ?? false)
  }

  /** Whether its condition lets negative numbers alone through, so that it draws their sign itself. */
  isForNegative(): boolean {
    if (!this.cond) return false
    const { operator, operand } = this.cond
    if (operator === '<') return operand <= 0
    return (operator === '<=' || operator === '=') && operand < 0
  }

  containsAtSymbol(): boolean {
    return this.tokens.some(token => token.kind === '@')
  }

  isNumber(): boolean {
    return this.type === FormatType.NUMBER
  }

  isDateTime(): boolean {
    return this.type === FormatType.DATETIME
  }

  isDate(): boolean {
    return this.dateInfo?.isDate ?? false
  }

  isTime(): boolean {
    return this.dateInfo?.isTime ?? false
  }

  isDuration(): boolean {
    return this.dateInfo?.isDuration ?? false
  }

  /** Whether it shows numbers as cells without a format do, apart from their sign. */
  isGeneral(): boolean {
    const { tokens } = this
    if (this.#numerals) return false
    return this.isDefault || (tokens.at(-1)?.kind === 'G' && /^-?General$/.test(textOf(tokens)))
  }

  formatValue(value: unknown, locale: NumberFormatLocale): SectionText {
    if (this.isDefault) return { text: formatGeneral(value, locale.DEC) }
    if (typeof value === 'boolean') return this.#writeTokens(value ? 'TRUE' : 'FALSE', locale)
    if (value === '' || value === null || value === undefined) return { text: '' }
    return this.#writeTokens(typeof value === 'number' ? value : String(value), locale)
  }

  #writeTokens(value: number | string, locale: NumberFormatLocale): SectionText {
    const plainText = typeof value === 'number' ? decimalText(value) : value
    const showsNumber = this.#numberRuns.length > 0 || this.dateInfo !== null
    if (showsNumber && typeof value === 'string') return { text: plainText }
    const number = typeof value === 'number' ? value : Number.NaN
    const numbers =
      this.#numberRuns.length > 0 ? writeNumberRuns(this.#numberRuns, number, locale) : []
    const date = this.dateInfo && new SerialDateParts(number, this.dateInfo.ss0)
    const words = (date && this.#findWords()) || locale
    const numerals = this.#numerals
    let text = ''
    let nextNumber = 0
    let fill: TextFill | undefined
    for (const token of this.#shown) {
      const writeDate = date && getDateWriter(token, this.#calendar)
      if (writeDate) {
        // No calendar has this day.
        if (!date.valid) return { text: plainText }
        const part = writeDate(token.text, date, words)
        const isYear = token.kind === 'y' || token.kind === 'b'
        text += (isYear ? numerals?.spell(part) : numerals?.countDays(part)) ?? part
      } else if (token.isPlaceholder) {
        const run = numbers[nextNumber++]!
        text += numerals?.spell(run) ?? run
      } else if (token.kind === '@') {
        text += value
      } else if (token.kind === 'G') {
        const general = formatGeneral(value, locale.DEC)
        text += numerals?.count(general) ?? general
      } else if (token.kind === 'Z') {
        text += writeElapsed(token.text, date!, this.#elapsedBlocks)
      } else if (token.kind === '*') {
        fill = { at: text.length, char: token.text }
      } else if (token.kind !== 'X') {
        text += token.text
      }
    }
    return fill ? { text, fill } : { text }
  }

  #findWords(): DateWords | null {
    if (this.#words === undefined) {
      // "d" and "dd" are the day's number, longer ones its name.
      const hasDay = this.tokens.some(({ kind, text }) => kind === 'd' && text.length < 3)
      this.#words = (this.#language && dateWordsOf(this.#language, hasDay)) || null
    }
    return this.#words
  }
}

function textOf(tokens: readonly FormatToken[]): string {
  return tokens.map(({ text }) => text).join('')
}

function describeDate(tokens: readonly FormatToken[]): DateInfo {
  const has = (kinds: string) => tokens.some(token => kinds.includes(token.kind))
  const countDigits = ({ kind, text }: FormatToken) =>
    kind === 's' && text.startsWith('.') ? text.length - 1 : 0
  return {
    ss0: tokens.reduce((most, token) => Math.min(Math.max(most, countDigits(token)), 3), 0),
    isDate: !has('ZHhMs'),
    isTime: !has('bymd'),
    isDuration: has('Z'),
  }
}
