/*
 * Converts whole numbers between decimal and the bases 2, 8 and 16. Readers turn digits into a
 * signed number and writers turn a signed number into digits, so a conversion between two bases
 * passes through a plain number. Both sides use the same range, radix to the power of 10, to wrap
 * negative numbers.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, integer, optional } from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsText } from '../../evaluate/limits.ts'
import { toText } from '../../evaluate/to-text.ts'

/**
 * Numbers have at most ten digits, and the upper half of those with ten stands for the negative ones: -1 is FFFFFFFFFF,
 * the last number with ten digits.
 */
interface Base {
  readonly radix: number
  /**
   * Has to refuse every foreign digit, since parseInt would stop at it without an error and read
   * "102" in base 2 as 2.
   */
  readonly digits: RegExp
}

const binary: Base = { radix: 2, digits: /^[01]{1,10}$/ }
const octal: Base = { radix: 8, digits: /^[0-7]{1,10}$/ }
const hexadecimal: Base = { radix: 16, digits: /^[\da-f]{1,10}$/i }

export const numberBaseFunctions: FunctionFamily = {
  BIN2DEC: defineReading(binary),
  OCT2DEC: defineReading(octal),
  HEX2DEC: defineReading(hexadecimal),

  DEC2BIN: defineWriting(parseNumber, binary),
  DEC2OCT: defineWriting(parseNumber, octal),
  DEC2HEX: defineWriting(parseNumber, hexadecimal),
  BIN2OCT: defineWriting(value => readDigits(value, binary), octal),
  BIN2HEX: defineWriting(value => readDigits(value, binary), hexadecimal),
  OCT2BIN: defineWriting(value => readDigits(value, octal), binary),
  OCT2HEX: defineWriting(value => readDigits(value, octal), hexadecimal),
  HEX2BIN: defineWriting(value => readDigits(value, hexadecimal), binary),
  HEX2OCT: defineWriting(value => readDigits(value, hexadecimal), octal),
}

function defineReading(base: Base): FormulaFunction {
  return defineFunction({ args: [anything], call: value => readDigits(value, base) })
}

function defineWriting(
  read: (value: unknown) => number | ErrorValue,
  { radix }: Base,
): FormulaFunction {
  // The count of ten-digit numbers: 1024 in binary, which leaves -512 to 511.
  const range = radix ** 10
  return defineFunction({
    args: [anything, optional(integer)],
    call(value, places) {
      const number = read(value)
      if (isError(number)) return number
      if (!Number.isInteger(number) || number < -range / 2 || number >= range / 2) return errors.num
      // Adding the range moves a negative number to the upper half: -100 becomes 924, or
      // 1110011100. That has ten digits already, so the places are ignored.
      if (number < 0) return write(number + range, radix)
      const digits = write(number, radix)
      if (places === undefined) return digits
      // Too few places give #NUM! and cut nothing off. fitsText is asked before padStart, so a
      // huge count doesn't build a huge text.
      return places < digits.length || !fitsText(places) ? errors.num : digits.padStart(places, '0')
    },
  })
}

/** The upper half of the ten-digit numbers is the negative ones. */
function readDigits(value: unknown, { radix, digits }: Base): number | ErrorValue {
  // A number such as 101 is read by its digits, as if it were typed as text.
  const text = toText(value)
  if (!digits.test(text)) return errors.num
  const number = Number.parseInt(text, radix)
  const range = radix ** 10
  // In binary 1111111111 is 1023, and 1023 - 1024 gives -1; 511 and below stay as they are.
  return number >= range / 2 ? number - range : number
}

function write(number: number, radix: number): string {
  // Expects a number of 0 or more, as toString would put a minus sign before others.
  return number.toString(radix).toUpperCase()
}
