/*
 * Turns numbers into texts and texts into numbers, for workbooks whose formulas are read as in
 * files. Most functions here first settle the cases in which they differ and then hand the rest to
 * the general function of the same name, with the evaluation context as `this`. TEXT also
 * translates its format from the author's language, and keeps what it has read in a cache that all
 * workbooks share.
 */
import { trimEnd } from 'es-toolkit'
import { BoundedCache } from '#common/bounded-cache.ts'
import { toFormatCode } from '#common/number-format/codes-of-files/to-format-code.ts'
import * as errors from '../../../syntax/error-values.ts'
import { anything, integer, keepNull, number, optional, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsText } from '../../evaluate/limits.ts'
import { toText } from '../../evaluate/to-text.ts'
import { numeralFunctions } from '../math/numerals.ts'
import { roundToDigits } from '../math/tolerance-rounding.ts'
import { textConversionFunctions } from '../text/text-conversion.ts'
import { type FormatAuthor, toEnglishDate } from './local-dates.ts'
import { readCommaFormat, writeWithComma } from './local-numbers.ts'
import { readOperand } from './read-operand.ts'

const { call: writeNumber } = textConversionFunctions.TEXT!
const { call: readNumber } = textConversionFunctions.VALUE!
const { call: writeDigits } = numeralFunctions.BASE!
const { call: readRoman } = numeralFunctions.ARABIC!

interface TextFormat {
  readonly code: string
  /** What stands between thousands, where the format's language has a comma before decimals. Undefined for others. */
  readonly group?: string | undefined
}

/** Spreadsheets read no longer ones. */
const longestFormat = 255
/**
 * The cache outlives single workbooks, so a key must hold all that the reading of a format depends
 * on.
 */
const textFormats = new BoundedCache<string, TextFormat>(256)

export const fileNumberTexts: FunctionFamily = {
  /** The formats of texts are read as those of cells are, and an empty cell is 0. */
  TEXT: defineFunction({
    args: [keepNull(anything), text],
    call(value, format) {
      if (format.length > longestFormat) return errors.value
      const { code, group } = readFormat(format, this.workbook.fileFormulas)
      // Returns before the operand is read, so a text such as "1/2" stays as it is and doesn't
      // become a date.
      if (code === '@') return toText(value ?? '')
      // NaN means "no number here". Booleans and mere words then reach the general function
      // unchanged.
      const operand = typeof value === 'boolean' ? Number.NaN : readOperand(value, this)
      const written = writeNumber.apply(this, [Number.isNaN(operand) ? value : operand, code])
      const hasComma = group !== undefined && typeof written === 'string'
      return hasComma ? writeWithComma(written, group) : written
    },
  }),
  VALUE: defineFunction({
    args: [keepNull(anything)],
    call(written) {
      if (written === null) return 0
      const operand = typeof written === 'string' ? readOperand(written, this) : Number.NaN
      if (!Number.isNaN(operand)) return operand
      // Days that no month has, such as "2/30/2024", would be read as other days.
      return /\d[-/]\d/.test(String(written)) ? errors.value : readNumber.apply(this, [written])
    },
  }),
  DOLLAR: defineFunction({
    args: [number, optional(integer)],
    call(amount, places = 2) {
      if (!fitsText(places)) return errors.value
      const code = `$#,##0${places > 0 ? `.${'0'.repeat(places)}` : ''}`
      // The code has no decimals for 0 places or fewer, so the rounding is done beforehand: 1234
      // with -2 places becomes 1200 and then "$1,200".
      const rounded = places > 0 ? amount : roundToDigits(amount, places)
      return this.getLocale().getSSF().render(`${code};(${code})`, rounded)
    },
  }),
  BASE: {
    ...numeralFunctions.BASE!,
    call(...values) {
      const digits = writeDigits.apply(this, values)
      return typeof digits === 'string' ? digits.toUpperCase() : digits
    },
  },
  ARABIC: defineFunction({
    args: [text],
    call(numeral) {
      // The `s` flag lets the point match line breaks too, so that the match can't fail. "-XIV" is
      // split into "-" and "XIV", which gives -14.
      const [, minus, digits] = /^(-?)(.*)$/s.exec(numeral.trim())!
      const size = readRoman.apply(this, [digits])
      return minus && typeof size === 'number' ? -size : size
    },
  }),
  NUMBERVALUE: defineFunction({
    args: [text, optional(text), optional(text)],
    call(written, point = '.', group = ',') {
      const plain = written.replace(/\s/g, '')
      const amount = trimEnd(plain, '%')
      const [whole = '', ...decimals] = amount.split(point[0] ?? '.')
      const digits = [whole.replaceAll(group[0] ?? ',', ''), ...decimals].join('.')
      // Number alone would also take "0x1F". A second decimal point, as in "1.2.3", fails as not
      // finite, and an empty text gives 0.
      if (!/^[-+.\de]*$/i.test(digits) || !Number.isFinite(Number(digits))) return errors.value
      // Each percent sign at the end divides by 100 once more: "5%%" is 5 / 10000.
      return Number(digits) / 100 ** (plain.length - amount.length)
    },
  }),
}

/** What several languages call the format of cells that have none */
const plainFormat = /^(?:standard|estándar|geral|standaard|основной)$/i

function readFormat(format: string, author: FormatAuthor = {}): TextFormat {
  const key = `${author.language} ${author.isDayFirst} ${format}`
  const known = textFormats.get(key)
  if (known) return known
  const named = plainFormat.test(format) ? 'General' : format
  const { code, group } = readCommaFormat(named, author) ?? { code: toEnglishDate(named, author) }
  const read = { code: toFormatCode(code) || code, group }
  textFormats.set(key, read)
  return read
}
