/*
 * Defines what the operators of a formula do, as a table of functions like any others. Arithmetic
 * goes through `defineBinary` and `defineUnary`, which turn operands into numbers with the given
 * `read` and results that are no finite number into errors. Comparisons leave the operands as they
 * are and hand them to `Comparator`.
 */
import type { ErrorValue } from '../../syntax/error-values.ts'
import * as errors from '../../syntax/error-values.ts'
import { toNumber } from '../../syntax/plain-values.ts'
import { type Argument, anything, keepFormat, keepNull, type Plain } from './argument.ts'
import { Comparator } from './comparator.ts'
import type { EvalContext } from './eval-context.ts'
import { defineFunction, type FormulaFunction, type OperatorTable } from './formula-function.ts'
import { toText } from './to-text.ts'

/** NaN for what is no number. */
type ReadNumber = (operand: Plain, context: EvalContext) => number

/**
 * The arithmetic operators. `read` makes numbers of the operands: workbooks differ in which texts they take for one.
 */
export function defineArithmetic(read: ReadNumber, operand: Argument<Plain>) {
  // Only sums and differences take over a format: a date plus 1 still looks like a date, a date
  // times 2 doesn't.
  const withFormat = keepFormat(operand)
  return {
    '+': defineBinary(add, read, withFormat),
    '-': defineBinary((a, b) => add(a, -b), read, withFormat),
    '*': defineBinary((a, b) => a * b, read, operand),
    '/': defineBinary(divide, read, operand),
    '^': defineBinary((a, b) => a ** b, read, operand),
    '%': defineUnary(a => 0.01 * a, read, operand),
    invert: defineUnary(a => -a, read, operand),
  }
}

/**
 * `plus` hands its operand on untouched, so +"abc" stays a text while -"abc" is #VALUE!.
 */
export const operatorTable: OperatorTable = {
  ...defineArithmetic(toNumber, anything),
  plus: defineFunction({ args: [anything], call: value => value }),

  '&': defineFunction({
    args: [anything, anything],
    call: (a, b) => toText(a) + toText(b),
  }),

  '=': defineComparison(Comparator.equal),
  '<>': defineComparison(Comparator.not),
  '<': defineComparison(Comparator.lessThan),
  '>': defineComparison(Comparator.greaterThan),
  '<=': defineComparison(Comparator.lessThanOrEqual),
  '>=': defineComparison(Comparator.greaterThanOrEqual),
}

export function defineBinary(
  calculate: (a: number, b: number) => number | ErrorValue,
  read: ReadNumber,
  operand: Argument<Plain>,
): FormulaFunction {
  return defineFunction({
    args: [operand, operand],
    // A method, not an arrow function, because `this` is the context that `read` needs.
    call(left, right) {
      const a = read(left, this)
      const b = read(right, this)
      // This has to come before the calculation: in JavaScript NaN ** 0 is 1, so "abc"^0 would
      // pass for a number.
      if (Number.isNaN(a) || Number.isNaN(b)) return errors.value
      const result = calculate(a, b)
      // Catches 10^400, which overflows, and (-8)^(1/3), which is NaN. Error values pass through.
      return typeof result === 'number' && !Number.isFinite(result) ? errors.num : result
    },
  })
}

/**
 * A sum that is a smaller share of its first operand is a rounding error, and counts as 0: so 0.3 - 0.1 - 0.2 is 0.
 */
const rounding = 1e-15

function add(a: number, b: number): number {
  const sum = a + b
  // Safe integers skip the rounding: 9007199254740991-9007199254740985 is 6, less than the
  // threshold of about 9, and would become 0.
  const isExact = Number.isSafeInteger(a) && Number.isSafeInteger(b)
  return !isExact && Math.abs(sum) < rounding * Math.abs(a) ? 0 : sum
}

function divide(a: number, b: number): number | ErrorValue {
  if (b === 0) return errors.div0
  const quotient = a / b
  if (Number.isNaN(quotient)) return errors.value
  // Below 0 it stays infinite, which `defineBinary` makes #NUM! of.
  return quotient === Number.POSITIVE_INFINITY ? errors.div0 : quotient
}

function defineUnary(
  calculate: (a: number) => number,
  read: ReadNumber,
  argument: Argument<Plain>,
): FormulaFunction {
  return defineFunction({
    args: [argument],
    call(operand) {
      const a = read(operand, this)
      // Neither a sign nor a hundredth makes a finite number overflow, so the result needs no
      // check.
      return Number.isNaN(a) ? errors.value : calculate(a)
    },
  })
}

function defineComparison(holds: (a: Plain, b: Plain) => boolean): FormulaFunction {
  // Empty cells arrive as null, which lets one equal 0, "" and FALSE alike.
  const operand = keepNull(anything)
  return defineFunction({ args: [operand, operand], hint: 'none', call: holds })
}
