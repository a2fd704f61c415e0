/*
 * Finds the largest and smallest value of lists. MAX and MIN skip words and truth values in a
 * range, while MAXA and MINA turn them into numbers. Without any number the result is 0.
 */
import { anything, filled, keepFormat } from '../../evaluate/argument.ts'
import type { FunctionFamily } from '../../evaluate/formula-function.ts'
import { defineList } from '../define-list.ts'
import { getLargest, getSmallest, pickNumberLike, readFilled } from './numeric-values.ts'

const values = filled(anything)

export const extremeFunctions: FunctionFamily = {
  MAX: defineList(keepFormat(values), areas => getLargest(pickNumberLike(areas))),
  MIN: defineList(keepFormat(values), areas => getSmallest(pickNumberLike(areas))),
  MAXA: defineList(values, areas => getLargest(readFilled(areas))),
  MINA: defineList(values, areas => getSmallest(readFilled(areas))),
}
