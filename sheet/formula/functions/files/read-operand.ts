import { serialize } from '#common/number-format/serial-date.ts'
import { toNumber } from '../../../syntax/plain-values.ts'
import type { Plain } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'

/** An empty cell is 0, and an empty text no number. */
export function readOperand(value: Plain, context: EvalContext): number {
  return typeof value === 'string' ? readText(value.trim(), context) : toNumber(value)
}

/** Such as "1.5e3" or "12 %", but not "0x1F" */
const decimal = /^([-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?)( ?%)?$/i
/** Such as "$1,200.50", or "(50)" for -50. Only in brackets may commas stand anywhere. */
const amount = /^(?:-?(?:\$\d+|\$?\d{1,3}(?:,\d{3})+)(?:\.\d+)?|\(\$?\d[\d,]*(?:\.\d+)?\))$/
/** Such as "1 1/2". "1/2" alone is a date. */
const mixedFraction = /^([-+]?)(\d+) +(\d+)\/(0*[1-9]\d*)$/

function readText(text: string, context: EvalContext): number {
  const plain = decimal.exec(text)
  if (plain) return Number(plain[1]) / (plain[2] ? 100 : 1)
  if (amount.test(text)) {
    const value = Number(text.replace(/[$,()]/g, ''))
    return text.startsWith('(') ? -value : value
  }
  const mixed = mixedFraction.exec(text)
  if (mixed) {
    const [, sign, whole, above, below] = mixed
    const value = Number(whole) + Number(above) / Number(below)
    return sign === '-' ? -value : value
  }
  const moment = context.readDate(text)
  return moment ? serialize(moment.v) : Number.NaN
}
