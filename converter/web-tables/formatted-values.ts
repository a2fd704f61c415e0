import { type DatePart, readDate } from '../csv/field-dates.ts'

/** Characters at the start of a page, among which there mostly is a number with decimals */
const sampleLength = 200_000

/**
 * Reads the numbers and dates of cells that have a number format. They are written as the page's author writes
 * them, and the format tells how: "05/03/2024" is in May only where the month stands first in it.
 */
export class FormattedValues {
  readonly #decimal: string | undefined

  /** `page` tells which sign its decimals have. */
  constructor(page = '') {
    this.#decimal = findDecimal(page.slice(0, sampleLength))
  }

  /** Undefined where the format says nothing of the text. */
  read(text: string, format: string): number | undefined {
    if (!/^-?\d/.test(text)) return undefined
    // Letters in quotes and brackets stand for no part of a date.
    const [code = ''] = format.replace(/"[^"]*"|\[[^\]]*\]|\\./g, '').split(';')
    const order = [...new Set(code.toLowerCase().match(/[dy]|m(?!m?:)/g))]
    if (order.length === 0) return this.#readNumber(text, code)
    // "m/d/yy" is also the code of the built-in short date, which is written in the order of the author's country.
    if (order.length < 3 || /^m\/d\/y/.test(code)) return undefined
    const parts = order.map(letter => partOf[letter]!)
    return readDate(text, parts)?.value
  }

  #readNumber(text: string, code: string): number | undefined {
    const isPercent = text.endsWith('%')
    const number = isPercent ? text.slice(0, -1) : text
    if (!/^-?\d[\d., '\u2019\u00a0\u202f]*$/.test(number)) return undefined
    const signs = number.match(/[.,]/g) ?? []
    const last = signs.at(-1)
    // The last one of two different signs is the decimal point. A sign that comes again parts thousands.
    const isGrouped =
      new Set(signs).size === 1 && (signs.length > 1 || this.#isGroup(number.trim(), last, code))
    const decimal = isGrouped ? undefined : last
    const digits = [...number].filter(sign => /[-\d]/.test(sign) || sign === decimal)
    const value = Number(digits.join('').replace(',', '.'))
    if (!Number.isFinite(value)) return undefined
    return isPercent ? value / 100 : value
  }

  /** Whether `sign`, the only point or comma in a number such as "1.234", parts thousands and not decimals. */
  #isGroup(number: string, sign: string | undefined, code: string): boolean {
    if (!sign || !/^-?[1-9]\d{0,2}[.,]\d{3}$/.test(number)) return false
    if (this.#decimal) return sign !== this.#decimal
    return /[#0],[#0]/.test(code) && !/\.[0#?]{3}(?![0#?])/.test(code)
  }
}

const partOf: Readonly<Record<string, DatePart>> = { d: 'day', m: 'month', y: 'year' }

/** Undefined where no cell has decimals that can't be thousands. */
function findDecimal(page: string): string | undefined {
  return />\s*-?(?:\d+|\d{1,3}(?:[., ]\d{3})+)([.,])(?:\d\d?|\d{4,})\s*(?:%\s*)?</.exec(page)?.[1]
}
