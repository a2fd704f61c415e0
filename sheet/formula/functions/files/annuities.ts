import * as errors from '../../../syntax/error-values.ts'
import type { FormulaFunction, FunctionFamily } from '../../evaluate/formula-function.ts'
import { annuityFunctions } from '../money/annuities.ts'

export const fileAnnuities: FunctionFamily = {
  IPMT: withinLoan(annuityFunctions.IPMT!),
  PPMT: withinLoan(annuityFunctions.PPMT!),
}

/** A loan has no payments before its first period or after its last. */
function withinLoan(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const [, period, periods] = values as number[]
      return period! < 1 || period! >= periods! + 1 ? errors.num : target.call.apply(this, values)
    },
  }
}
