import * as errors from '../../../syntax/error-values.ts'
import { isError } from '../../../syntax/error-values.ts'
import { anything, reference, withErrors } from '../../evaluate/argument.ts'
import { callFunction } from '../../evaluate/call-function.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import { defineFunction, type FormulaFunction } from '../../evaluate/formula-function.ts'
import type { ReadingOptions, VisibleReadingOptions } from '../../evaluate/reading-options.ts'
import { RefValue, type VisibleRefValue } from '../../evaluate/ref-value.ts'

/** By the number that a formula gives for them, from 1 on; 100 more leaves out rows hidden by hand. */
export const subtotalSummaries: readonly string[] = [
  'AVERAGE',
  'COUNT',
  'COUNTA',
  'MAX',
  'MIN',
  'PRODUCT',
  'STDEV.S',
  'STDEV.P',
  'SUM',
  'VAR.S',
  'VAR.P',
]

/** Calls one of the `subtotalSummaries` for the cells that can be seen and are no subtotals themselves. */
export function defineSubtotal(
  getFunction: (name: string) => FormulaFunction | undefined,
): FormulaFunction {
  return defineFunction({
    args: [anything, withErrors(reference)],
    repeat: [withErrors(reference)],
    call(code, ...areas) {
      const number = parseNumber(code)
      if (isError(number)) return number
      const skipsHidden = number > 100
      const summarize = getFunction(
        subtotalSummaries[(skipsHidden ? number - 100 : number) - 1] ?? '',
      )
      if (!summarize) return errors.value
      const hidden = { skipFiltered: true, skipSubtotal: true, skipHiddenRow: skipsHidden }
      const visible = areas.map(area =>
        area instanceof RefValue ? new VisibleArea(area.toVisibleRefExpr(), hidden) : area,
      )
      // Without its hint: the result is shown as the cells are, even where the function itself says otherwise.
      return callFunction({ ...summarize, hint: undefined }, visible, this)
    },
    result(result, { item }) {
      item?.markSubtotal()
      return result
    },
  })
}

/** Hides the same cells from every reader. */
class VisibleArea extends EvalValue {
  readonly #area: VisibleRefValue
  readonly #hidden: VisibleReadingOptions

  constructor(area: VisibleRefValue, hidden: VisibleReadingOptions) {
    super(area.kind, area.value)
    this.#area = area
    this.#hidden = hidden
  }

  override resolve(context: EvalContext, options?: ReadingOptions): unknown {
    return this.#area.resolve(context, { ...options, ...this.#hidden })
  }
}
