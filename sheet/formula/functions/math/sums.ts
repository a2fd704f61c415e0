/*
 * Defines the functions that add or multiply lists of values. The simple ones pick the numbers
 * from their arguments and reduce them. The paired ones walk through two lists side by side, and
 * SUMPRODUCT through any count of areas of the same shape; a place where one of the values isn't a
 * number adds nothing.
 */
import * as errors from '../../../syntax/error-values.ts'
import {
  aligned,
  anything,
  countConstants,
  filled,
  keepFormat,
  number,
  type Plain,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { asMatrix, flatten } from '../../evaluate/value-lists.ts'
import { defineList } from '../define-list.ts'
import { pickNumbers, sum } from '../statistics/numeric-values.ts'

const values = aligned(anything)
/**
 * Lets constants written into the formula count even as text or booleans, unlike those in cells:
 * SUM(TRUE,"2",3) is 6.
 */
const counted = countConstants(filled(anything))

/** What isn't a number doesn't count for them. */
export const sumFunctions: FunctionFamily = {
  SUM: defineList(keepFormat(counted), areas => sum(pickNumbers(areas))),
  SUMSQ: defineList(counted, areas => sum(pickNumbers(areas).map(one => one * one))),
  PRODUCT: defineList(counted, areas => {
    const factors = pickNumbers(areas)
    // Without numbers the product is 0 and not 1. The check is also needed because reduce throws
    // for an empty list without a start value.
    return factors.length > 0 ? factors.reduce((product, one) => product * one) : 0
  }),

  SUMX2MY2: definePairSum((x, y) => x * x - y * y),
  SUMX2PY2: definePairSum((x, y) => x * x + y * y),
  SUMXMY2: definePairSum((x, y) => (x - y) ** 2),

  SUMPRODUCT: defineFunction({ args: [values], repeat: [values], call: sumProducts }),
  SERIESSUM: defineFunction({
    args: [number, number, number, whole(number)],
    // The exponent follows from the position: for x = 2, first = 1 and step = 2, the coefficients
    // 1, 2 and 3 are multiplied by 2, 8 and 32. An absent coefficient counts as 0 but keeps its
    // place.
    call: (x, first, step, coefficients) =>
      flatten([coefficients]).reduce<number>(
        (sum, one, at) => sum + (one ?? 0) * x ** (first + at * step),
        0,
      ),
  }),
}

function definePairSum(getAddend: (x: number, y: number) => number): FormulaFunction {
  return defineFunction({
    args: [values, values],
    call(left, right) {
      const xs = flatten<Plain>([left])
      const ys = flatten<Plain>([right])
      // Just the counts have to agree, not the shapes: a row of two pairs with a column of two.
      if (xs.length !== ys.length) return errors.na
      let sum = 0
      for (const [at, x] of xs.entries()) {
        const y = ys[at]
        // Both values are dropped if either isn't a number, so the pairs after them stay together.
        if (typeof x === 'number' && typeof y === 'number') sum += getAddend(x, y)
      }
      return sum
    },
  })
}

function sumProducts(...areas: readonly Whole<Plain>[]) {
  const factors = areas.map(asMatrix)
  // A range beyond the end of its sheet has no rows.
  const { length: height } = factors[0]!
  // Without rows there is no first row to measure, and the width is 0. Such areas match each
  // other, and the loops below add nothing.
  const width = factors[0]![0]?.length ?? 0
  // Compares both dimensions with the first area, so {1,2} and {3;4} don't match. The loops rely
  // on this when they read every area at the same row and column.
  const isAlike = (rows: (typeof factors)[number]) =>
    rows.length === height && rows.every(row => row.length === width)
  if (!factors.every(isAlike)) return errors.value

  let sum = 0
  for (let row = 0; row < height; row++) {
    for (let col = 0; col < width; col++) {
      let product = 1
      for (const rows of factors) {
        const factor = rows[row]![col]
        // Anything but a number makes the product NaN, which isn't added.
        product = typeof factor === 'number' ? product * factor : Number.NaN
      }
      // A NaN stays NaN however many factors follow, so one text or boolean is enough to drop the
      // place.
      if (!Number.isNaN(product)) sum += product
    }
  }
  return sum
}
