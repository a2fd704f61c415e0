import { calendarOf } from './calendars.ts'
import { type DateWriters, getDateWriter } from './date-text.ts'
import { type DateWords, dateWordsOf } from './date-words.ts'
import { decimalText } from './decimal-digits.ts'
import { writeElapsed } from './elapsed-time.ts'
import type { FormatToken, SectionTokens } from './format-tokens.ts'
import { formatGeneral } from './general-format.ts'
import type { NumberFormatLocale } from './number-format-locale.ts'
import { joinNumberRuns, writeNumberRuns } from './number-runs.ts'
import { type Numerals, numeralsOf } from './numerals.ts'
import { SerialDateParts } from './serial-date.ts'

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

/** Writes values as the tokens of one section say. */
export class SectionWriter {
  /** as they are shown: each run of placeholders is whole */
  readonly #tokens: readonly FormatToken[]
  readonly #numberRuns: readonly string[]
  readonly #elapsedBlocks: readonly string[]
  /** Digits behind the point of seconds; null where the section shows nothing of a date or time. */
  readonly #secondDigits: number | null
  /** Whether it shows a part of a day, and not only how much time has passed. */
  readonly #showsDay: boolean
  readonly #calendar: DateWriters | undefined
  readonly #numerals: Numerals | null
  readonly #language: string | null
  /** Of its language, null for the reader's own. Found with the first date. */
  #words: DateWords | null | undefined

  constructor({ tokens, language }: SectionTokens, secondDigits: number | null) {
    this.#tokens = joinNumberRuns(tokens)
    this.#numberRuns = this.#tokens.filter(token => token.isPlaceholder).map(token => token.text)
    this.#elapsedBlocks = tokens.filter(({ kind }) => kind === 'Z').map(({ text }) => text)
    this.#secondDigits = secondDigits
    this.#calendar = calendarOf(language)
    this.#numerals = numeralsOf(language)
    this.#language = language
    this.#showsDay = tokens.some(token => getDateWriter(token, this.#calendar) !== undefined)
  }

  get hasPlaceholders(): boolean {
    return this.#numberRuns.length > 0
  }

  /** Whether numbers are written with a language's own signs. */
  get hasNumerals(): boolean {
    return this.#numerals !== null
  }

  write(value: number | string, locale: NumberFormatLocale): SectionText {
    const showsNumber = this.hasPlaceholders || this.#secondDigits !== null
    if (showsNumber && typeof value === 'string') return { text: value }
    const number = typeof value === 'number' ? value : Number.NaN
    const date =
      this.#secondDigits === null ? null : new SerialDateParts(number, this.#secondDigits)
    // No calendar has this day.
    if (date && !date.valid && this.#showsDay) return { text: decimalText(number) }
    const words = (date && this.#findWords()) || locale
    const numbers = this.hasPlaceholders ? writeNumberRuns(this.#numberRuns, number, locale) : []
    let nextNumber = 0
    let text = ''
    let fill: TextFill | undefined
    for (const token of this.#tokens) {
      const datePart = date && this.#writeDatePart(token, date, words)
      if (typeof datePart === 'string') text += datePart
      else if (token.isPlaceholder) text += this.#spell(numbers[nextNumber++]!)
      else if (token.kind === '@') text += value
      else if (token.kind === 'G') text += this.#count(formatGeneral(value, locale.DEC))
      else if (token.kind === '*') fill = { at: text.length, char: token.text }
      else if (token.kind !== 'X') text += token.text
    }
    return fill ? { text, fill } : { text }
  }

  /** Undefined for a token that shows nothing of a date or time. */
  #writeDatePart(token: FormatToken, date: SerialDateParts, words: DateWords): string | undefined {
    if (token.kind === 'Z') return writeElapsed(token.text, date, this.#elapsedBlocks)
    const part = getDateWriter(token, this.#calendar)?.(token.text, date, words)
    if (part === undefined) return undefined
    const isYear = token.kind === 'y' || token.kind === 'b'
    return isYear ? this.#spell(part) : (this.#numerals?.countDays(part) ?? part)
  }

  #spell(number: string): string {
    return this.#numerals?.spell(number) ?? number
  }

  #count(number: string): string {
    return this.#numerals?.count(number) ?? number
  }

  #findWords(): DateWords | null {
    if (this.#words === undefined) {
      // "d" and "dd" are the day's number, longer ones its name.
      const hasDay = this.#tokens.some(({ kind, text }) => kind === 'd' && text.length < 3)
      this.#words = (this.#language && dateWordsOf(this.#language, hasDay)) || null
    }
    return this.#words
  }
}
