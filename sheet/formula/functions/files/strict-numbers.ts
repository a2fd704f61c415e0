import { type ErrorValue, value as valueError } from '../../../syntax/error-values.ts'
import { type Argument, keepNull } from '../../evaluate/argument.ts'
import { toInteger, toNumberValue } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { FormulaFunction, FunctionTable } from '../../evaluate/formula-function.ts'

/**
 * Where functions take a number, an empty cell is 0, but the empty text that formulas like `=IF(A1=0,"",A1)` leave in
 * others is none. Where they take a whole number, -1.9 is -1.
 */
export function readNumbersStrictly(functions: FunctionTable): FunctionTable {
  return new Map([...functions].map(([name, target]) => [name, withStrictNumbers(target)]))
}

function withStrictNumbers(target: FormulaFunction): FormulaFunction {
  return { ...target, args: target.args.map(makeStrict), repeat: target.repeat.map(makeStrict) }
}

function makeStrict(argument: Argument<unknown>): Argument<unknown> {
  const { convert, scope } = argument
  const isNumber = convert === toNumberValue || convert === toInteger
  if (!isNumber || scope === 'whole') return argument
  const read = convert === toInteger ? cutDecimals : convert
  return keepNull({
    ...argument,
    convert: (value, context) => (value === '' ? valueError : read(value, context)),
  })
}

function cutDecimals(value: unknown, context: EvalContext): number | ErrorValue {
  const number = toNumberValue(value, context)
  // What is left of -0.5 is no -0.
  return typeof number === 'number' ? Math.trunc(number) + 0 : number
}
