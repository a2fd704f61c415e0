import { getValidNumber } from '#common/number-format/decimal-digits.ts'
import { toEffective } from '#common/number-format/effective-number.ts'
import { serialize } from '#common/number-format/serial-date.ts'
import { replaceNbsp } from '../../shared/input-text.ts'
import { getDateParser } from './date-parser.ts'
import { getLocaleConverter } from './locale-converter.ts'
import type { LocaleHelper } from './locale-helper.ts'
import type { NumberSymbols } from './number-symbols.ts'
import { oncePerLocale } from './once-per-locale.ts'

/** What a typed text means. */
export interface ParsedInput {
  /** Dates and times are serial numbers. */
  readonly v: boolean | number
  /** the format code that shows it as it was typed */
  readonly fc?: string
  /** a number alone, without a percent sign, a currency or parentheses */
  readonly numeric?: true
  /** a date, a time or both */
  readonly datetime?: true
  /** a date alone */
  readonly d?: true
  /** a time alone */
  readonly t?: true
}

interface ParsedNumber extends ParsedInput {
  readonly v: number
}

/** Understands what is typed into a cell, in the notation of one locale. */
class InputParser {
  readonly #locale: LocaleHelper
  readonly #symbols: NumberSymbols

  constructor(locale: LocaleHelper) {
    this.#locale = locale
    this.#symbols = getLocaleConverter(locale).symbols
  }

  /** Gives null for what is a text and nothing else. */
  parse(input: unknown): ParsedInput | null {
    if (typeof input !== 'string') return null
    const text = replaceNbsp(input.trim())
    return (
      this.parseBooleanString(text) ??
      this.parsePercentageString(text) ??
      this.parseCurrencyString(text) ??
      this.parseFinancialString(text) ??
      this.parseNumericString(text) ??
      this.parseDateTimeString(text)
    )
  }

  parseBooleanString(text: string): ParsedInput | null {
    const word = text.toUpperCase()
    return word === 'TRUE' || word === 'FALSE' ? { v: word === 'TRUE' } : null
  }

  parsePercentageString(text: string): ParsedNumber | null {
    if (text.length < 2 || !text.endsWith('%')) return null
    const number = this.parseNumericString(text.slice(0, -1))
    if (!number) return null
    const code = number.fc ?? (this.#hasDecimals(text) ? '0.00' : '0')
    return { v: toEffective(number.v / 100), fc: code.includes('E') ? code : `${code}%` }
  }

  parseCurrencyString(text: string): ParsedNumber | null {
    const { currency_sym: own } = this.#locale.getData()
    const found = own ? this.#parseMoney(text, own, true) : null
    if (found) return found
    for (const symbol of this.#getCommonCurrencies()) {
      const found = this.#parseMoney(text, symbol, false)
      if (found) return found
    }
    return null
  }

  /** A negative number in parentheses. */
  parseFinancialString(text: string): ParsedNumber | null {
    if (!/^\(.+\)$/s.test(text)) return null
    const number = this.parseNumericString(text.slice(1, -1))
    if (!number || number.v < 0) return null
    const code = number.fc ?? this.#getGroupedCode(text)
    // `-number.v` would be −0 for zero, which is another number.
    return { v: 0 - number.v, fc: `${code};(${code})` }
  }

  parseNumericString(text: string): ParsedNumber | null {
    const trimmed = text.trim()
    const isPlain = this.#symbols.plainNumber.test(trimmed)
    if (!isPlain && !this.#symbols.groupedNumber.test(trimmed)) return null
    const v = this.getValidNumber(this.normalizeNumericString(trimmed))
    // Beyond what a cell can hold and a file can save.
    if (!Number.isFinite(v)) return null
    if (!isPlain) return { v, fc: this.#getGroupedCode(trimmed), numeric: true }
    const exponent = /e([+-])?/i.exec(trimmed)
    if (!exponent) return { v, numeric: true }
    return { v, fc: exponent[1] ? '0.00E+00' : '0.00E-00', numeric: true }
  }

  parseDateTimeString(text: string): ParsedInput | null {
    const found = getDateParser(this.#locale).parse(text, true)
    return found && { ...found, v: serialize(found.v), datetime: true }
  }

  getValidNumber(text: string): number {
    return getValidNumber(text)
  }

  normalizeNumericString(text: string): string {
    return this.#symbols.translate(text, { decimal: '.', group: '' })
  }

  #parseMoney(text: string, symbol: string, mayFollow: boolean): ParsedNumber | null {
    const sign = /^[+-]/.exec(text)?.[0] ?? ''
    const unsigned = text.slice(sign.length)
    const leads = unsigned.startsWith(symbol)
    if (!leads && !(mayFollow && text.endsWith(symbol))) return null
    const rest = leads
      ? sign + unsigned.slice(symbol.length).trim()
      : text.slice(0, text.length - symbol.length)
    const number = this.parseNumericString(rest)
    if (!number) return null
    const code = number.fc ?? this.#getGroupedCode(text)
    return { v: number.v, fc: leads ? `[$${symbol}]${code}` : `${code}[$${symbol}]` }
  }

  /** Signs that mean money beside the locale's own. American and East Asian texts also write "US$". */
  #getCommonCurrencies(): readonly string[] {
    const code = this.#locale.getCode()
    const writesUSDollars = code === 'en_US' || /^(?:zh|ja|ko)(?:_|$)/.test(code)
    return writesUSDollars ? ['$', '€', 'US$'] : ['$', '€']
  }

  #getGroupedCode(text: string): string {
    return this.#hasDecimals(text) ? '#,##0.00' : '#,##0'
  }

  #hasDecimals(text: string): boolean {
    return text.includes(this.#symbols.decimal)
  }
}

export const getInputParser = oncePerLocale(locale => new InputParser(locale))
