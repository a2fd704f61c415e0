import { isError } from '../../../syntax/error-values.ts'
import type { FormulaFunction, FunctionFamily } from '../../evaluate/formula-function.ts'
import { complexFunctions } from '../engineering/complex.ts'
import { parseComplex } from '../engineering/complex-number.ts'

const { IMARGUMENT, IMCONJUGATE, ...others } = complexFunctions
const { call: getAngle } = IMARGUMENT!
const { call: conjugate } = IMCONJUGATE!

/** Functions that go by the angle of a number. */
const byAngle = new Set(['IMLN', 'IMLOG10', 'IMLOG2', 'IMPOWER', 'IMSQRT'])

/** The angle of a negative number is pi, and so the root of -4 is 2i. "-i" is written without a 1. */
export const fileComplex: FunctionFamily = {
  IMARGUMENT: {
    ...IMARGUMENT!,
    call(text) {
      const angle = getAngle.apply(this, [text])
      return angle === -Math.PI ? Math.PI : angle
    },
  },
  IMCONJUGATE: withShortUnit(IMCONJUGATE!),
  ...Object.fromEntries(
    Object.entries(others).map(([name, target]) => [
      name,
      withShortUnit(byAngle.has(name) ? withPositiveAngle(target) : target),
    ]),
  ),
}

/** With the opposite angle, a negative number gives the conjugate. */
function withPositiveAngle(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(text, ...values) {
      const result = target.call.apply(this, [text, ...values])
      const z = parseComplex(text as string)
      const isNegative = !isError(z) && z.imaginary === 0 && z.real < 0
      return isNegative && typeof result === 'string' ? conjugate.apply(this, [result]) : result
    },
  }
}

function withShortUnit(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const result = target.call.apply(this, values)
      return typeof result === 'string' ? result.replace(/-1(?=[ij]$)/, '-') : result
    },
  }
}
