/*
 * Builds the family of functions that count, add up or compare cells by conditions. `findMatches`
 * turns pairs of a range and a condition into the places of the cells that pass, and the counting
 * functions need no more than the number of these. The others read the cells at the same places of
 * a second range, have `pick` choose what counts, and hand the numbers to a summary such as `sum`.
 * Errors are returned as values at each stage and end the call.
 */
import { boundingCoords } from '../../../range/coord.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, keepNull, optional, reference, withErrors } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { type Extent, getExtent, useArea } from '../cell-area.ts'
import { getLargest, getMean, getSmallest, sum } from '../statistics/numeric-values.ts'
import { type CreateCriterion, createCriterion } from './criterion.ts'
import { countFailing, findMatches, type Matches } from './find-matches.ts'

const range = withErrors(reference)
/** An empty cell comes as null, for which `createCriterion` matches nothing. */
const condition = keepNull(withErrors(anything))

export const conditionalFunctions = defineConditional(createCriterion)

/**
 * The functions that count, sum up or compare the cells which meet conditions. `create` reads a condition, and `pick`
 * the cells that are summed up.
 */
export function defineConditional(
  create: CreateCriterion,
  pick: PickNumber = pickNumber,
): FunctionFamily {
  return {
    COUNTIF: defineFunction({
      args: [range, condition],
      hint: 'none',
      call(source, wanted) {
        const criterion = create(wanted, this)
        // Where an empty cell passes, the cells that fail are counted and taken from the size of
        // the area, which includes what lies beyond the sheet. With three filled cells in
        // A1:A1000, the condition "" gives 1000 - 3 = 997.
        if (!criterion.test(null)) return countMatches(findMatches([source, wanted], create, this))
        return useArea(
          source,
          this,
          area => area.height * area.width - countFailing(criterion, area, this.budget),
        )
      },
    }),
    COUNTIFS: defineFunction({
      args: [range, condition],
      repeat: [range, condition],
      hint: 'none',
      call(...pairs) {
        return countMatches(findMatches(pairs, create, this))
      },
    }),

    SUMIF: defineForOne(sum, create, pick),
    AVERAGEIF: defineForOne(getMean, create, pick),

    SUMIFS: defineForAll(sum, create, pick),
    AVERAGEIFS: defineForAll(getMean, create, pick),
    MAXIFS: defineForAll(getLargest, create, pick),
    MINIFS: defineForAll(getSmallest, create, pick),
  }
}

type Summary = (numbers: readonly number[]) => number | ErrorValue
/** Undefined for a cell that doesn't count. An error becomes the result. */
type PickNumber = (value: unknown) => number | ErrorValue | undefined

function pickNumber(value: unknown): number | undefined {
  // Texts that spell a number are left out here, although a condition may match them.
  return typeof value === 'number' ? value : undefined
}

/** An empty cell as the condition matches empty cells. The numbers may stand in another range. */
function defineForOne(
  summarize: Summary,
  create: CreateCriterion,
  pick: PickNumber,
): FormulaFunction {
  return defineFunction({
    args: [range, withErrors(anything), optional(range)],
    hint: 'none',
    // Without a third argument, the tested cells are themselves added up.
    call(tested, wanted, source = tested) {
      const matches = findMatches([tested, wanted], create, this)
      if (isError(matches)) return matches
      // The matches carry the size of the tested range, so `stretch` can only follow them.
      const numbers = readNumbers(stretch(source, matches), matches, pick, this)
      return isError(numbers) ? numbers : summarize(numbers)
    },
  })
}

function defineForAll(
  summarize: Summary,
  create: CreateCriterion,
  pick: PickNumber,
): FormulaFunction {
  return defineFunction({
    args: [range, range, condition],
    repeat: [range, condition],
    hint: 'none',
    call(source, ...pairs) {
      // The extent goes to `findMatches` so that tested ranges of another size give an error:
      // C1:C5 with B1:B4 is #VALUE!. Unlike in `defineForOne`, the source is never stretched.
      const extent = getExtent(source, this)
      if (isError(extent)) return extent
      const matches = findMatches(pairs, create, this, extent)
      if (isError(matches)) return matches
      const numbers = readNumbers(source, matches, pick, this)
      return isError(numbers) ? numbers : summarize(numbers)
    },
  })
}

/**
 * Places count the cells of the tested range row by row from 0, so its width, not that of the
 * source, turns them back into a row and a column. In a width of 3, place 7 is row 2, column 1.
 * The first error that `pick` returns ends the reading.
 */
function readNumbers(
  source: EvalValue,
  { places, width }: Matches,
  pick: PickNumber,
  context: EvalContext,
): number[] | ErrorValue {
  return useArea(source, context, area => {
    const numbers: number[] = []
    for (const at of places) {
      const number = pick(area.getValue(Math.floor(at / width), at % width))
      if (isError(number)) return number
      if (number !== undefined) numbers.push(number)
    }
    return numbers
  })
}

/**
 * Makes a range as large as the tested one: =SUMIF(A1:A9,1,B1) adds up cells of B1:B9. The formula's text doesn't name
 * these, so the reference is implicit.
 */
function stretch(source: EvalValue, { height, width }: Extent): EvalValue {
  if (!(source instanceof RefValue) || !source.isCellRef()) return source
  const { from, to } = boundingCoords(source.getCells())
  const end = { row: from.row + height - 1, col: from.col + width - 1 }
  // A larger source may stay as it is, since places are counted from its first corner and never
  // reach past the tested size.
  if (end.row <= to.row && end.col <= to.col) return source
  return RefValue.fromRange({ from, to: end }, source.shName, true)
}

function countMatches(matches: Matches | ErrorValue): number | ErrorValue {
  return isError(matches) ? matches : matches.places.length
}
