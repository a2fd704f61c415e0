/*
 * Calculates with complex numbers that worksheets hold as texts. A call parses its texts with
 * parseComplex, works on pairs of real and imaginary parts, and turns the pair back into a text
 * with write, which also refuses parts that aren't finite. The define functions wrap this path
 * around a bare calculation, so the formulas in the table need no error handling of their own.
 * Functions that measure a number return a plain number instead of a text.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, complexText, number, optional, whole } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { toText } from '../../evaluate/to-text.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { type ComplexNumber, parseComplex, writeComplex } from './complex-number.ts'

/**
 * The bare pair that calculations pass on; the suffix travels beside it and is joined again in
 * write.
 */
type Parts = readonly [real: number, imaginary: number]

const { cos, cosh, sin, sinh } = Math

/**
 * In the mappings a is the real and b the imaginary part. IMSEC and IMCSC divide 1 by the same
 * pairs that IMCOS and IMSIN give, while the other quotients have a real divisor and go through
 * scale.
 */
export const complexFunctions: FunctionFamily = {
  COMPLEX: defineFunction({
    args: [number, number, optional(anything)],
    // The suffix is compared exactly, so a capital "I" gives #VALUE!.
    call: (real, imaginary, suffix = 'i') =>
      suffix === 'i' || suffix === 'j' ? writeComplex(real, imaginary, suffix) : errors.value,
  }),

  IMREAL: defineMeasure(({ real }) => real),
  IMAGINARY: defineMeasure(({ imaginary }) => imaginary),
  IMABS: defineMeasure(getLength),
  IMARGUMENT: defineMeasure(z => (isZero(z) ? errors.div0 : getAngle(z))),
  IMCONJUGATE: defineFunction({
    args: [complexText],
    call(text) {
      const z = parseComplex(text)
      if (isError(z)) return z
      // A real number is its own conjugate, and its text comes back as it was typed.
      return z.imaginary === 0 ? text : writeComplex(z.real, -z.imaginary, z.suffix)
    },
  }),

  IMCOS: defineMapping((a, b) => [cos(a) * cosh(b), -sin(a) * sinh(b)]),
  IMCOSH: defineMapping((a, b) => [cos(b) * cosh(a), sin(b) * sinh(a)]),
  IMSIN: defineMapping((a, b) => [sin(a) * cosh(b), cos(a) * sinh(b)]),
  IMSINH: defineMapping((a, b) => [cos(b) * sinh(a), sin(b) * cosh(a)]),
  IMTAN: defineMapping((a, b) =>
    scale([sin(a) * cos(a), cosh(b) * sinh(b)], cos(a) ** 2 + sinh(b) ** 2),
  ),
  IMCOT: defineMapping((a, b) =>
    scale([sin(a) * cos(a), -sinh(b) * cosh(b)], cosh(b) ** 2 - cos(a) ** 2),
  ),
  IMSECH: defineMapping((a, b) =>
    scale([cosh(a) * cos(b), -sin(b) * sinh(a)], cos(b) ** 2 + sinh(a) ** 2),
  ),
  IMCSCH: defineMapping((a, b) =>
    scale([cos(b) * sinh(a), -cosh(a) * sin(b)], sin(b) ** 2 + sinh(a) ** 2),
  ),
  IMSEC: defineMapping((a, b) => divide([1, 0], [cos(a) * cosh(b), -sin(a) * sinh(b)])),
  IMCSC: defineMapping((a, b) => divide([1, 0], [sin(a) * cosh(b), cos(a) * sinh(b)])),

  IMEXP: defineMapping((a, b) => [Math.exp(a) * cos(b), Math.exp(a) * sin(b)]),
  IMLN: defineLogarithm(1),
  IMLOG10: defineLogarithm(Math.LN10),
  IMLOG2: defineLogarithm(Math.LN2),
  IMSQRT: defineMapping((a, b) => raise({ real: a, imaginary: b }, 0.5)),
  IMPOWER: defineFunction({
    args: [complexText, number],
    call(text, exponent) {
      const z = parseComplex(text)
      return isError(z) ? z : write(raise(z, exponent), z.suffix)
    },
  }),

  IMSUB: defineOperation(([a1, b1], [a2, b2]) => [a1 - a2, b1 - b2]),
  IMDIV: defineOperation(divide),
  IMSUM: defineChain(([a1, b1], [a2, b2]) => [a1 + a2, b1 + b2]),
  IMPRODUCT: defineChain(([a, b], [c, d]) => [a * c - b * d, a * d + b * c]),
}

function defineMeasure(measure: (z: ComplexNumber) => number | ErrorValue): FormulaFunction {
  return defineFunction({
    args: [complexText],
    call(text) {
      const z = parseComplex(text)
      return isError(z) ? z : measure(z)
    },
  })
}

/** The result keeps the argument's suffix. */
function defineMapping(map: (real: number, imaginary: number) => Parts): FormulaFunction {
  return defineFunction({
    args: [complexText],
    call(text) {
      const z = parseComplex(text)
      return isError(z) ? z : write(map(z.real, z.imaginary), z.suffix)
    },
  })
}

function defineLogarithm(lnOfBase: number): FormulaFunction {
  return defineMapping((real, imaginary) => {
    const z = { real, imaginary }
    // The logarithm of z has the real part ln|z| and the angle as its imaginary part; dividing
    // both by ln of the base changes the base. For 0 the real part is -Infinity, which write turns
    // into #NUM!.
    return [Math.log(getLength(z)) / lnOfBase, getAngle(z) / lnOfBase]
  })
}

function defineOperation(calculate: (one: Parts, other: Parts) => Parts): FormulaFunction {
  return defineFunction({
    args: [complexText, complexText],
    call(left, right) {
      const one = parseComplex(left)
      const other = parseComplex(right)
      // When both texts are wrong, the left one's error is the result.
      if (isError(one)) return one
      if (isError(other)) return other
      // One "j" is enough: "1+2i" and "3j" give a result with "j".
      const suffix = one.suffix === 'j' || other.suffix === 'j' ? 'j' : 'i'
      return write(calculate([one.real, one.imaginary], [other.real, other.imaginary]), suffix)
    },
  })
}

/** For any number of arguments. A single one is its own result; that of several is written with "i", also where they have "j". */
function defineChain(calculate: (one: Parts, other: Parts) => Parts): FormulaFunction {
  return defineFunction({
    args: [whole(complexText)],
    repeat: [whole(complexText)],
    call(...areas) {
      // Anything that isn't a text after flattening is skipped; if nothing remains, the result is
      // #N/A.
      const texts = flatten(areas).filter(one => typeof one === 'string')
      if (texts.length === 0) return errors.na
      // An empty first text stands for 0.
      let result = texts[0] || '0'
      for (const text of texts.slice(1)) {
        const one = parseComplex(result)
        const other = parseComplex(text)
        if (isError(one)) return one
        if (isError(other)) return other
        const next = write(calculate([one.real, one.imaginary], [other.real, other.imaginary]))
        if (isError(next)) return next
        // The running result is kept as text because the next turn parses it again. write can also
        // give the number 0, as for "1+2i" and "-1-2i", hence toText.
        result = toText(next)
      }
      return result
    },
  })
}

/** No number comes of a division by 0. */
function write([real, imaginary]: Parts, suffix?: string): string | number | ErrorValue {
  // An undefined suffix, as from defineChain or a real argument, leaves writeComplex to its
  // default "i".
  const isNumber = Number.isFinite(real) && Number.isFinite(imaginary)
  return isNumber ? writeComplex(real, imaginary, suffix) : errors.num
}

function divide([a1, b1]: Parts, [a2, b2]: Parts): Parts {
  // Both numbers are multiplied by the conjugate of the divisor, which makes the divisor real.
  // (1+2i)/(3+4i) becomes (11+2i)/25, or 0.44+0.08i.
  return scale([a1 * a2 + b1 * b2, b1 * a2 - a1 * b2], a2 * a2 + b2 * b2)
}

function scale([real, imaginary]: Parts, divisor: number): Parts {
  // A divisor of 0 doesn't throw but gives NaN or an infinity, which write catches later.
  return [real / divisor, imaginary / divisor]
}

function raise(z: ComplexNumber, exponent: number): Parts {
  // In polar form the length is raised and the angle multiplied. For -4 and the exponent 0.5 the
  // length is 2 and the angle -pi/2, so the result is about -2i.
  const length = getLength(z) ** exponent
  const angle = exponent * getAngle(z)
  return [length * cos(angle), length * sin(angle)]
}

function getLength({ real, imaginary }: ComplexNumber): number {
  // Math.hypot avoids the overflow that squaring large parts would cause.
  return Math.hypot(real, imaginary)
}

/** The angle of a negative number is -pi in workbooks that are made here. For files `fileComplex` makes it pi. */
function getAngle({ real, imaginary }: ComplexNumber): number {
  // Math.atan2(0, -1) would give pi, so negative real numbers are handled apart. The choice also
  // reaches IMLN, IMSQRT and IMPOWER, which all use this angle.
  return imaginary === 0 && real < 0 ? -Math.PI : Math.atan2(imaginary, real)
}

function isZero({ real, imaginary }: ComplexNumber): boolean {
  // Lets IMARGUMENT answer #DIV/0!, where Math.atan2(0, 0) would give 0.
  return real === 0 && imaginary === 0
}
