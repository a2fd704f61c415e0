import { toEffective } from '#common/number-format/effective-number.ts'
import { type ErrorValue, isError, na, num } from '../../../syntax/error-values.ts'
import {
  anything,
  countConstants,
  filled,
  keepFormat,
  keepNull,
  number,
  reference,
  withErrors,
} from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { type CellArea, useArea } from '../cell-area.ts'
import { defineList } from '../define-list.ts'
import { withOlderNames } from '../older-names.ts'
import {
  getLargest,
  getMean,
  getSmallest,
  pickNumbers,
  pickNumeric,
  readFilled,
  sortAscending,
  sum,
} from './numeric-values.ts'
import { statistics } from './statistics-library.ts'

const values = filled(anything)
const countedConstants = countConstants(values)

const family = {
  COUNT: defineList(withErrors(countedConstants), areas => pickNumbers(areas).length, 'none'),
  COUNTA: defineList(
    withErrors(keepNull(values)),
    areas => flatten(areas).filter(value => value !== null).length,
    'none',
  ),
  COUNTBLANK: defineFunction({
    args: [reference],
    hint: 'none',
    call(source) {
      return useArea(source, this, countBlank)
    },
  }),

  AVERAGE: defineList(keepFormat(countedConstants), areas => getMean(pickNumbers(areas))),
  AVERAGEA: defineList(values, areas => getMean(readFilled(areas))),
  AVEDEV: defineList(countedConstants, areas => {
    const numbers = pickNumbers(areas)
    const mean = getMean(numbers)
    return isError(mean) ? num : getMean(numbers.map(one => Math.abs(one - mean)))
  }),
  GEOMEAN: definePositiveMean(numbers => statistics.geomean(numbers)),
  HARMEAN: definePositiveMean(numbers => numbers.length / sum(numbers.map(one => 1 / one))),
  MEDIAN: defineList(values, areas => {
    const sorted = sortAscending(pickNumeric(areas))
    const { length } = sorted
    return length > 0 ? (sorted[(length - 1) >> 1]! + sorted[length >> 1]!) / 2 : num
  }),
  'MODE.SNGL': defineList(values, areas => getMode(pickNumeric(areas))),
  TRIMMEAN: defineFunction({
    args: [values, number],
    call(area, share) {
      const numbers = pickNumeric([area])
      if (share < 0 || share >= 1) return num
      const cut = Math.floor(toEffective((numbers.length * share) / 2))
      return getMean(sortAscending(numbers).slice(cut, numbers.length - cut))
    },
  }),

  MAX: defineList(keepFormat(values), areas => getLargest(pickNumeric(areas))),
  MIN: defineList(keepFormat(values), areas => getSmallest(pickNumeric(areas))),
  MAXA: defineList(values, areas => getLargest(readFilled(areas))),
  MINA: defineList(values, areas => getSmallest(readFilled(areas))),
} satisfies FunctionFamily

export const averageFunctions = withOlderNames(family, { MODE: 'MODE.SNGL' })

/** Empty cells and those that show nothing, also where the range reaches beyond the sheet. */
function countBlank(area: CellArea): number | ErrorValue {
  let count = area.height * area.width
  let failure: ErrorValue | undefined
  area.forEachHeld((row, col) => {
    const value = area.getValue(row, col)
    if (isError(value)) failure ??= value
    else if (value !== null && value !== '') count--
  })
  return failure ?? count
}

function definePositiveMean(calculate: (numbers: readonly number[]) => number): FormulaFunction {
  return defineList(values, areas => {
    const numbers = pickNumeric(areas)
    return numbers.some(one => one <= 0) ? num : calculate(numbers)
  })
}

/** The value that occurs most often, the smallest of several such. */
function getMode(numbers: readonly number[]): number | ErrorValue {
  const counts = new Map<number, number>()
  for (const one of numbers) counts.set(one, (counts.get(one) ?? 0) + 1)
  let mode: number | ErrorValue = na
  let most = 1
  for (const [one, count] of counts) {
    if (count < most || count === 1) continue
    if (count > most || isError(mode) || one < mode) mode = one
    most = count
  }
  return mode
}
