import { serialize } from '#common/number-format/serial-date.ts'
import { toNumber } from '../../../syntax/constants.ts'
import { anything, type Plain } from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { OperatorTable } from '../../evaluate/formula-function.ts'
import { defineArithmetic, operatorTable } from '../../evaluate/operators.ts'

/** They reckon with texts that a person would take for a number. */
export const fileOperators: OperatorTable = {
  ...operatorTable,
  ...defineArithmetic(readOperand, anything),
}

function readOperand(value: Plain, context: EvalContext): number {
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
