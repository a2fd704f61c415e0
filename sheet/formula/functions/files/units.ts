import { toEffective } from '#common/number-format/effective-number.ts'
import * as errors from '../../../syntax/error-values.ts'
import { number, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { type Unit, unitPrefixes, units } from './unit-table.ts'

export const fileUnits: FunctionFamily = {
  CONVERT: defineFunction({
    args: [number, text, text],
    call: (amount, from, to) => convertUnits(amount, from, to) ?? errors.na,
  }),
}

/** Undefined where the units measure different things, or one of them is unknown. */
function convertUnits(amount: number, fromName: string, toName: string): number | undefined {
  const [from, to] = [findUnit(fromName), findUnit(toName)]
  if (!from || from.base !== to?.base) return undefined
  // Beyond 15 digits the quotient has rounding errors: 12.000000000000002 inches to a foot.
  const product = amount * toEffective(from.factor / to.factor)
  if (from.start === to.start) return product
  // Without the noise that adding leaves in the last digits
  const start = ((from.start ?? 0) - (to.start ?? 0)) / to.factor
  return Number((product + start).toFixed(9))
}

function findUnit(name: string): Unit | undefined {
  const own = units.get(name)
  if (own) return own
  for (const length of [2, 1]) {
    const prefix = unitPrefixes.get(name.slice(0, length))
    const unit = units.get(name.slice(length))
    if (prefix && unit?.power) return { ...unit, factor: unit.factor * prefix ** unit.power }
  }
  return undefined
}
