import * as errors from '../../../syntax/error-values.ts'
import { isError } from '../../../syntax/error-values.ts'
import { integer, reference, withErrors } from '../../evaluate/argument.ts'
import { callFunction } from '../../evaluate/call-function.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import { defineFunction, type FormulaFunction } from '../../evaluate/formula-function.ts'
import type { VisibleReadingOptions } from '../../evaluate/reading-options.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { subtotalSummaries } from '../math/subtotal.ts'
import { splitNames } from '../split-names.ts'

const ofLists = [...subtotalSummaries, 'MEDIAN', 'MODE.SNGL']
/** These take a single list, and a number. */
const ofListAndNumber = splitNames(
  'LARGE SMALL PERCENTILE.INC QUARTILE.INC PERCENTILE.EXC QUARTILE.EXC',
)
/** Functions by the number with which a formula asks for them: the first one is 1. */
const summaries = [...ofLists, ...ofListAndNumber]

/**
 * Calls one of the `summaries` for some of the cells. The option, from 0 to 7, says which: odd ones leave out
 * hidden rows; 2, 3, 6 and 7 leave out errors; those below 4 leave out other subtotals.
 */
export function defineAggregate(
  getFunction: (name: string) => FormulaFunction | undefined,
): FormulaFunction {
  const area = withErrors(reference)
  return defineFunction({
    args: [integer, integer, area],
    repeat: [area],
    call(number, option, ...areas) {
      const summarize = getFunction(summaries[number - 1] ?? '')
      if (!summarize || option < 0 || option > 7) return errors.value
      const skipHiddenRow = option % 2 === 1
      const skipErrors = option % 4 >= 2
      const reading = { skipHiddenRow, skipFiltered: skipHiddenRow, skipSubtotal: option < 4 }
      const lists = number <= ofLists.length ? areas : areas.slice(0, 1)
      const read = lists.map(one => {
        const values = readValues(one, reading, this)
        return skipErrors ? values.filter(value => !isError(value)) : values
      })
      const args = [
        ...read.map(values => EvalValue.fromValue([values])),
        ...areas.slice(lists.length),
      ]
      return callFunction(summarize, args, this)
    },
    result(result, { item }) {
      item?.markSubtotal()
      return result
    },
  })
}

function readValues(
  area: EvalValue,
  options: VisibleReadingOptions,
  context: EvalContext,
): readonly unknown[] {
  const reading = { ...options, keepNull: true, skipEmpty: true }
  const source = area instanceof RefValue ? area.toVisibleRefExpr() : area
  return flatten<unknown>([source.resolve(context, reading)]).filter(value => value !== null)
}
