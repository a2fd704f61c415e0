import { serialize } from '#common/number-format/serial-date.ts'
import { toNumber } from '../../../syntax/plain-values.ts'
import { anything, keepNull, type Plain } from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type OperatorTable } from '../../evaluate/formula-function.ts'
import { defineArithmetic, defineBinary, operatorTable } from '../../evaluate/operators.ts'
import { raise } from '../math/powers.ts'

const operand = keepNull(anything)

/** Arithmetic takes texts that a person would take for a number. */
export const fileOperators: OperatorTable = {
  ...operatorTable,
  ...defineArithmetic(readOperand, operand),
  '^': defineBinary(raise, readOperand, operand),
  plus: defineFunction({ args: [operand], call: value => value }),
}

/** An empty cell is 0, and an empty text no number. */
function readOperand(value: Plain, context: EvalContext): number {
  if (value === '') return Number.NaN
  const number = toNumber(value)
  return Number.isNaN(number) && typeof value === 'string'
    ? readText(value.trim(), context)
    : number
}

/** Such as "$1,200.50", or "(50)" for -50 */
const amount = /^(?:-?(?:\$\d+|\$?\d{1,3}(?:,\d{3})+)(?:\.\d+)?|\(\$?\d[\d,]*(?:\.\d+)?\))$/

function readText(text: string, context: EvalContext): number {
  const number = parseNumber(text)
  if (typeof number === 'number') return number
  if (amount.test(text)) {
    const value = Number(text.replace(/[$,()]/g, ''))
    return text.startsWith('(') ? -value : value
  }
  const moment = context.readDate(text)
  return moment ? serialize(moment.v) : Number.NaN
}
