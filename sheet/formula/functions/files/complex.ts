import * as errors from '../../../syntax/error-values.ts'
import { isError } from '../../../syntax/error-values.ts'
import type { FormulaFunction, FunctionFamily } from '../../evaluate/formula-function.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { complexFunctions } from '../engineering/complex.ts'
import { parseComplex } from '../engineering/complex-number.ts'

const { IMARGUMENT, IMCONJUGATE, ...others } = complexFunctions
const { call: getAngle } = IMARGUMENT!
const { call: conjugate } = IMCONJUGATE!

/** Functions that go by the angle of a number. */
const byAngle = new Set(['IMLN', 'IMLOG10', 'IMLOG2', 'IMPOWER', 'IMSQRT'])

/** Functions of several numbers, which must all be written with "i" or all with "j" */
const ofSeveral = new Set(['IMDIV', 'IMPRODUCT', 'IMSUB', 'IMSUM'])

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
    Object.entries(others).map(([name, target]) => {
      if (byAngle.has(name)) return [name, withShortUnit(withPositiveAngle(target))]
      return [name, withShortUnit(ofSeveral.has(name) ? withOneSuffix(target) : target)]
    }),
  ),
}

/** `complexFunctions` take -pi for the angle of a negative number, not pi: the result is the conjugate of the right one. */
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

function withOneSuffix(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const ends = flatten<unknown>(values).map(text => String(text).at(-1))
      const isJ = ends.includes('j')
      if (isJ && ends.includes('i')) return errors.value
      const result = target.call.apply(this, values)
      return isJ && typeof result === 'string' ? result.replace(/i$/, 'j') : result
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
