/*
 * Converts numbers to text in another radix or in Roman numerals, and back. Roman numerals are
 * written digit by digit in the classic form, then shortened by text replacements up to the form
 * asked for. Reading them accepts the classic form and refuses the shortened ones, so not
 * everything that ROMAN writes can be read by ARABIC.
 */
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { anything, integer, number, optional, text } from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsText } from '../../evaluate/limits.ts'

/**
 * These four lists are indexed by a decimal digit. This one ends at 3, which is why 3999 is the
 * greatest number that can be written.
 */
const thousands = ['', 'M', 'MM', 'MMM']
const hundreds = ['', 'C', 'CC', 'CCC', 'CD', 'D', 'DC', 'DCC', 'DCCC', 'CM']
const tens = ['', 'X', 'XX', 'XXX', 'XL', 'L', 'LX', 'LXX', 'LXXX', 'XC']
const units = ['', 'I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX']

/**
 * One group each for hundreds, tens and units, so IIII and the shortened MIM don't match. Any
 * number of leading M is accepted, even beyond what ROMAN writes.
 */
const romanDigits = /^M*(?:D?C{0,3}|C[MD])(?:L?X{0,3}|X[CL])(?:V?I{0,3}|I[XV])$/
const romanValues = { I: 1, V: 5, X: 10, L: 50, C: 100, D: 500, M: 1000 }

/**
 * Replacements ("XLV-VL" turns XLV into VL), made in this order. Each row is for the forms from `first` to `last`: ROMAN
 * takes a form from 0, the classic one, to 4, the shortest.
 */
const shortenings: readonly (readonly [first: number, last: number, rules: string])[] = [
  [1, 4, 'XLV-VL XCV-VC CDL-LD CML-LM CMVC-LMVL'],
  [1, 1, 'CDXC-LDXL CDVC-LDVL CMXC-LMXL XCIX-VCIV XLIX-VLIV'],
  [2, 4, 'XLIX-IL XCIX-IC CDXC-XD CDVC-XDV CDIC-XDIX LMVL-XMV CMIC-XMIX CMXC-XM'],
  [3, 4, 'XDV-VD XDIX-VDIV XMV-VM XMIX-VMIV'],
  [4, 4, 'VDIV-ID VMIV-IM'],
]

export const numeralFunctions: FunctionFamily = {
  BASE: defineFunction({
    args: [integer, integer, optional(integer)],
    call(value, radix, length = 0) {
      // BigInt throws for Infinity and NaN, so they have to be refused before the conversion.
      if (!Number.isFinite(value) || value < 0 || length < 0) return errors.num
      if (radix < 2 || radix > 36) return errors.num
      // This has to come before padStart, which would build a text of that length.
      if (!fitsText(length)) return errors.value
      // Plain numbers write an exponent from 10^21 on.
      return BigInt(value).toString(radix).padStart(length, '0')
    },
  }),
  DECIMAL: defineFunction({
    args: [text, integer],
    call(digits, radix) {
      if (radix !== 0 && (radix < 2 || radix > 36)) return errors.num
      // By convention, a radix of 0 stands for 10, and what follows the last digit is left out: "12x" is 12.
      const value = digits === '' ? 0 : Number.parseInt(digits, radix || 10)
      // parseInt skips leading spaces, accepts a sign and stops at the first character that is no
      // digit of the radix: " -12x" in radix 3 is -5. It gives NaN when there is no digit at all,
      // as for "z" in radix 10.
      return Number.isNaN(value) ? errors.num : value
    },
  }),

  ROMAN: defineFunction({
    args: [number, optional(anything)],
    call(value, form = true) {
      // TRUE stands for the classic form 0 and FALSE for the shortest, 4. An error from parsing
      // the form is returned as the result.
      const shortness = typeof form === 'boolean' ? (form ? 0 : 4) : parseNumber(form)
      return typeof shortness === 'number' ? writeRoman(Math.floor(value), shortness) : shortness
    },
  }),
  ARABIC: defineFunction({
    args: [text],
    call(numeral) {
      const digits = numeral.toUpperCase()
      return romanDigits.test(digits) ? readRoman(digits) : errors.value
    },
  }),
}

function writeRoman(value: number, form: number): string | ErrorValue {
  // Written as a negated range, so that NaN is refused too.
  if (!(form >= 0 && form <= 4 && value >= 0 && value <= 3999)) return errors.value
  // Dividing by 1000, 100, 10 and 1 and taking the remainder by 10 picks the digits: 499 gives 0,
  // 4, 9 and 9, thus CDXCIX.
  let numeral = [thousands, hundreds, tens, units]
    .map((digits, at) => digits[Math.floor(value / 10 ** (3 - at)) % 10])
    .join('')
  for (const [first, last, rules] of shortenings) {
    if (form < first || form > last) continue
    for (const rule of rules.split(' ')) {
      const [long, short] = rule.split('-') as [string, string]
      // Later rules work on what earlier ones left, so their order matters. In form 4, 499 goes
      // from CDXCIX to CDIC, XDIX, VDIV and finally ID; form 3 stops at VDIV.
      numeral = numeral.replaceAll(long, short)
    }
  }
  return numeral
}

/** A digit before a greater one is taken away. */
function readRoman(digits: string): number {
  const values = [...digits].map(digit => romanValues[digit as keyof typeof romanValues])
  // The last digit has no successor and is compared with 0, so it is always added. MCMXCIV is 1000
  // - 100 + 1000 - 10 + 100 - 1 + 5 = 1994.
  return values.reduce((sum, one, at) => (one < (values[at + 1] ?? 0) ? sum - one : sum + one), 0)
}
