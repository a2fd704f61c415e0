import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type Argument, keepNull } from '../../evaluate/argument.ts'
import { toInteger, toNumberValue } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { FormulaFunction, FunctionTable } from '../../evaluate/formula-function.ts'
import { readOperand } from './read-operand.ts'

/**
 * Where functions take a number, an empty cell is 0, but the empty text that formulas like `=IF(A1=0,"",A1)` leave in
 * others is none, and a text such as "$1,200" is what a person takes it for. Where they take a whole number, -1.9 is -1.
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
  return keepNull({ ...argument, convert: convert === toInteger ? cutDecimals : readNumber })
}

function cutDecimals(value: unknown, context: EvalContext): number | ErrorValue {
  const number = readNumber(value, context)
  // Adding 0 makes 0 of the -0 that is left of -0.5.
  return typeof number === 'number' ? Math.trunc(number) + 0 : number
}

function readNumber(value: unknown, context: EvalContext): number | ErrorValue {
  if (typeof value !== 'string') return toNumberValue(value, context)
  const number = readOperand(value, context)
  return Number.isNaN(number) ? errors.value : number
}
