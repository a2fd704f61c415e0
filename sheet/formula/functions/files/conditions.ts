import { isError } from '../../../syntax/error-values.ts'
import { keepNull, reference } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { useArea } from '../cell-area.ts'
import { defineConditional } from '../conditions/conditional.ts'
import { type CreateCriterion, createCriterion } from '../conditions/criterion.ts'

/** A text that spells a number is neither above nor below another number, and an empty cell as the condition means 0. */
export const createFileCriterion: CreateCriterion = (condition, context) => {
  const criterion = createCriterion(condition ?? 0, context)
  if (!criterion.isOrder) return criterion
  return { test: value => typeof value !== 'string' && criterion.test(value) }
}

/** An error in a cell that is summed up is the result. */
const { SUMIF, AVERAGEIF, ...others } = defineConditional(createFileCriterion, value =>
  typeof value === 'number' || isError(value) ? value : undefined,
)

export const fileConditions: FunctionFamily = {
  ...others,
  // The others tell an empty cell from an empty text already.
  SUMIF: { ...SUMIF!, args: SUMIF!.args.map(keepNull) },
  AVERAGEIF: { ...AVERAGEIF!, args: AVERAGEIF!.args.map(keepNull) },

  /** A cell with an error isn't blank. */
  COUNTBLANK: defineFunction({
    args: [reference],
    hint: 'none',
    call(source) {
      return useArea(source, this, area => {
        let count = area.height * area.width
        area.forEachHeld((row, col) => {
          const value = area.getValue(row, col)
          if (value !== null && value !== '') count--
        })
        return count
      })
    },
  }),
}
