import { type DatePart, findDateOrder, localDateOrder, readDate } from './field-dates.ts'
import { isForeignAmount, isForeignTime, isInOtherDigits } from './foreign-values.ts'
import { isCode } from './number-or-code.ts'

export interface FieldValue {
  readonly value: number | string
  /** The number format that shows it as it was written. */
  readonly format?: string
  /** A text that other people write for a number, a day or a time. It stands where numbers do. */
  readonly isForeign?: boolean
}

/** Digits that a cell without a format shows, the point among them. */
export const usualLength = 10
/** More aren't written by people, but left by calculations. */
const mostPlaces = 8

const powerOfTen = /^-?\d(?:[.,]\d+e[-+]?|e[-+])\d+$/i

/** Programs write codes as a formula, so that they aren't taken for numbers. */
const forcedText = /^="([^"]*)"$/

const tab = 9
const space = 32
const minus = 45
const zero = 48
const nine = 57
const equalsSign = 61

/** Reads the fields of a text file as the people of a country write them. */
export class FieldReader {
  /** What stands before the decimals. */
  readonly decimal: string
  readonly #group: string
  readonly #dateOrder: readonly DatePart[]
  readonly #number: RegExp

  /** `sample` is the text that the fields come from, or its beginning. */
  constructor(locale?: string, sample = '') {
    // Only Latin digits are read here. Some languages have other signs beside these than beside their own digits.
    const parts = new Intl.NumberFormat(locale, { numberingSystem: 'latn' }).formatToParts(12345.6)
    const symbolOf = (type: string) => parts.find(part => part.type === type)?.value
    this.decimal = symbolOf('decimal') ?? '.'
    this.#group = symbolOf('group') ?? ','
    this.#dateOrder = findDateOrder(sample) ?? localDateOrder(locale)
    const [decimal, group] = [this.decimal, this.#group].map(
      symbol => `\\u{${symbol.codePointAt(0)!.toString(16)}}`,
    )
    this.#number = new RegExp(
      `^-?(?:0|[1-9]\\d*|[1-9]\\d{0,2}(?:${group}\\d{3})+)(?:${decimal}\\d+)?(%?)$`,
      'u',
    )
  }

  read(text: string): FieldValue {
    const first = text.charCodeAt(0)
    if (first === equalsSign) return { value: forcedText.exec(text)?.[1] ?? text }
    // Tabs around a text keep it from being read as a number, too.
    if (first === tab || text.endsWith('\t')) return { value: text.replace(/^\t|\t$/g, '') }
    // Some programs fill numbers with blanks, so that they end below each other.
    if (first === space || text.endsWith(' ')) {
      const read = this.read(text.trim())
      return typeof read.value === 'number' || read.isForeign ? read : { value: text }
    }
    // Most fields are words: nothing that begins like one is a number or a date.
    const isCounted = (first >= zero && first <= nine) || first === minus
    const read = isCounted && (this.#readNumber(text) ?? readDate(text, this.#dateOrder))
    if (read) return read
    const isForeign = isForeignAmount(text) || isForeignTime(text) || isInOtherDigits(text)
    return isForeign ? { value: text, isForeign } : { value: text }
  }

  #readNumber(text: string): FieldValue | undefined {
    const found = this.#number.exec(text)
    if (!found) return readPowerOfTen(text)
    if (isCode(text)) return undefined
    const digits = text.replaceAll(this.#group, '').replace(this.decimal, '.')
    const value = Number.parseFloat(digits)
    const isGrouped = text.length > digits.length
    if (found[1]) return { value: value / 100, format: `${codeOf(digits, isGrouped)}%` }
    const [, decimals = ''] = digits.split('.')
    const isUsual = !isGrouped && digits.length <= usualLength && !decimals.endsWith('0')
    if (isUsual || decimals.length > mostPlaces) return { value }
    // No value keeps more than 15 digits.
    if (/\d{16}/.test(digits.replace('.', ''))) return undefined
    return { value, format: codeOf(digits, isGrouped) }
  }
}

/** Calculations leave such numbers: "2.0000000003439408e-18". Without a point or a sign, "1E5" may be a name. */
function readPowerOfTen(text: string): FieldValue | undefined {
  if (!powerOfTen.test(text)) return undefined
  const value = Number(text.replace(',', '.'))
  return Number.isFinite(value) ? { value } : undefined
}

/** The format of numbers with as many decimals as `digits` has. */
function codeOf(digits: string, isGrouped: boolean): string {
  const decimals = /\.(\d+)/.exec(digits)?.[1]
  return (isGrouped ? '#,##0' : '0') + (decimals ? `.${'0'.repeat(decimals.length)}` : '')
}
