/*
 * Tells what kind of value an argument is: empty, logical, number, text, error, odd or date. Many
 * entries are small predicates wrapped by `defineTest`, so that errors and empty cells reach them
 * as values. The error tests also accept the text of an error, while TYPE counts such a text as
 * text.
 */
import { getErrorText, isErrorLike, isErrorOf } from '../../../syntax/error-like.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { toNumber } from '../../../syntax/plain-values.ts'
import {
  anything,
  keepNull,
  type Plain,
  reference,
  whole,
  withErrors,
} from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { isDateValue } from './is-date-value.ts'

/**
 * The numbers follow the order of the list, from 1, so #DIV/0! gives 2. A text put in the middle
 * would shift all that come after it.
 */
const errorTypes: ReadonlyMap<string | undefined, number> = new Map(
  ['#NULL!', '#DIV/0!', '#VALUE!', '#REF!', '#NAME?', '#NUM!', '#N/A', '#GETTING_DATA'].map(
    (text, at) => [text, at + 1],
  ),
)

/** What TYPE gives for each kind of value. An empty cell counts as a number. */
const kinds = { number: 1, text: 2, boolean: 4, error: 16, array: 64 }

export const informationFunctions: FunctionFamily = {
  NA: defineFunction({ args: [], call: () => errors.na }),
  'ERROR.TYPE': defineFunction({
    args: [withErrors(anything)],
    // What is no error isn't in the map, so ERROR.TYPE(5) gives #N/A.
    call: value => errorTypes.get(getErrorText(value)) ?? errors.na,
  }),

  ISBLANK: defineTest(value => value === null),
  ISLOGICAL: defineTest(value => typeof value === 'boolean'),
  ISNUMBER: defineTest(value => typeof value === 'number' && Number.isFinite(value)),
  ISTEXT: defineTest(value => typeof value === 'string'),
  ISNONTEXT: defineTest(value => typeof value !== 'string'),

  ISERROR: defineTest(isErrorLike),
  ISERR: defineTest(value => isErrorLike(value) && !isErrorOf(value, errors.na)),
  ISNA: defineTest(value => isErrorOf(value, errors.na)),

  ISEVEN: defineFunction({ args: [keepNull(anything)], call: value => !isOdd(value) }),
  ISODD: defineFunction({ args: [keepNull(anything)], call: isOdd }),

  ISDATE: defineFunction({
    args: [withErrors(reference)],
    call(value) {
      return isDateValue(value, this)
    },
  }),

  N: defineFunction({
    args: [anything],
    call(value) {
      // Text counts as 0 even if it reads as a number: N("7") is 0.
      if (isErrorLike(value) || typeof value === 'number') return value
      return value === true ? 1 : 0
    },
  }),
  TYPE: defineFunction({
    args: [withErrors(keepNull(whole(anything)))],
    call(value) {
      // `whole` hands over a range as one array, so TYPE(A1:B2) gives 64 once and not a kind for
      // each cell.
      if (Array.isArray(value)) return kinds.array
      if (isError(value)) return kinds.error
      if (typeof value === 'number') return Number.isFinite(value) ? kinds.number : kinds.error
      if (typeof value === 'string') return kinds.text
      return typeof value === 'boolean' ? kinds.boolean : kinds.number
    },
  }),
}

/** The test gets null for an empty cell, which most other functions read as the empty text. */
function defineTest(holds: (value: Plain | ErrorValue) => boolean): FormulaFunction {
  return defineFunction({ args: [withErrors(keepNull(anything))], call: holds })
}

/** What is no number is even. */
function isOdd(value: Plain): boolean {
  // The sign goes before rounding down: -3.5 becomes 3, which is odd, where rounding first would
  // give -4. For NaN the comparison is false, so it counts as even.
  return Math.floor(Math.abs(toNumber(value))) % 2 === 1
}
