/*
 * Formats numbers by number format codes and reads typed texts as values, taking the locale from
 * the evaluation context in `this`. TEXT uses the code that the formula gives, while FIXED and
 * DOLLAR build theirs from the number of places and round beforehand when no decimals are shown.
 */
import { serialize } from '#common/number-format/serial-date.ts'
import { getDateParser } from '../../../model/locale/date-parser.ts'
import { getInputParser } from '../../../model/locale/input-parser.ts'
import * as errors from '../../../syntax/error-values.ts'
import { anything, boolean, integer, number, optional, text } from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsText } from '../../evaluate/limits.ts'
import { toText } from '../../evaluate/to-text.ts'
import { roundToDigits } from '../math/tolerance-rounding.ts'

/** Numbers as texts and back, in the notation of the workbook's locale. */
export const textConversionFunctions: FunctionFamily = {
  TEXT: defineFunction({
    args: [anything, text],
    call(value, code) {
      // A text that reads as a number or date is formatted as one: "12%" with "0.00" gives 0.12.
      const shown = typeof value === 'string' ? readValue(value, this) : value
      try {
        return this.getLocale().getSSF().format(code, shown).v
      } catch {
        // The code can't be read, or has no way to show the value.
        return errors.value
      }
    },
  }),
  VALUE: defineFunction({
    args: [anything],
    call(typed) {
      // Its text would have a decimal point, which the locale may read as something else.
      if (typeof typed === 'number') return typed
      const value = getInputParser(this.getLocale()).parse(toText(typed))?.v
      return typeof value === 'number' ? value : errors.value
    },
  }),

  FIXED: defineFunction({
    args: [number, optional(integer), optional(boolean)],
    call(value, places = 2, hasNoGroups = false) {
      // Checked before the code is built, since `getDecimalCode` repeats a zero for each place and
      // 1E9 of them would be far too long.
      if (!fitsText(places)) return errors.value
      const code = (hasNoGroups ? '0' : '#,##0') + getDecimalCode(places)
      return this.getLocale().getSSF().render(code, dropPlaces(value, places))
    },
  }),
  DOLLAR: defineFunction({
    args: [number, optional(integer)],
    call(amount, places = 2) {
      if (!fitsText(places)) return errors.value
      const locale = this.getLocale()
      // Unlike FIXED, it never parts thousands.
      const code = `[$${locale.getData().currency_sym ?? '$'}]0${getDecimalCode(places)}`
      // The second section serves negative amounts, with parentheses in place of the minus:
      // -1234.5 becomes ($1234.50).
      return locale.getSSF().render(`${code};(${code})`, dropPlaces(amount, places))
    },
  }),
}

function readValue(value: string, context: EvalContext): number | string {
  const number = parseNumber(value)
  if (typeof number === 'number') return number
  const moment = getDateParser(context.getLocale()).parse(value)
  // A date becomes its serial number, 44256 for 2021-03-01. Any other text stays as it is, so
  // TEXT("word","0") gives "word".
  return moment ? serialize(moment.v) : value
}

function getDecimalCode(places: number): string {
  return places > 0 ? `.${'0'.repeat(places)}` : ''
}

/** With -2 places, hundreds remain. */
function dropPlaces(value: number, places: number): number {
  // Decimals are left to the format code, which can't round to tens or hundreds. With -2 places,
  // -1250 becomes -1300 here.
  return places > 0 ? value : roundToDigits(value, places)
}
