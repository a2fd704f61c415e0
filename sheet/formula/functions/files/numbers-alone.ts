import { na } from '../../../syntax/error-values.ts'
import {
  anything,
  countConstants,
  filled,
  type Plain,
  type Whole,
} from '../../evaluate/argument.ts'
import type {
  FormulaFunction,
  FunctionFamily,
  FunctionTable,
} from '../../evaluate/formula-function.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { defineList } from '../define-list.ts'
import { getLargest, pickNumbers } from '../statistics/numeric-values.ts'

/** In workbooks that are made here, a cell with the text "12" counts as a number for them. */
const summaries = `
  DEVSQ GEOMEAN HARMEAN KURT LARGE MAX MEDIAN MIN PERCENTILE PERCENTILE.EXC PERCENTILE.INC
  PERCENTRANK PERCENTRANK.EXC PERCENTRANK.INC QUARTILE QUARTILE.EXC QUARTILE.INC RANK RANK.AVG RANK.EQ SKEW
  SKEW.P SMALL STDEV STDEV.P STDEV.S STDEVP TRIMMEAN VAR VAR.P VAR.S VARP
`
/** An empty cell is no payment, and takes no time. One of 0 does. */
const flows = 'IRR MIRR NPV'
/** Of their two lists, only pairs of two numbers count. */
const pairs = `
  CORREL COVAR COVARIANCE.P COVARIANCE.S FORECAST INTERCEPT PEARSON RSQ SLOPE STEYX
`

/** Functions for which the cells of a range are numbers or nothing. */
export function countNumbersAlone(functions: FunctionTable): FunctionFamily {
  const change = (names: string, prepare: (values: unknown[]) => unknown[]) =>
    names
      .trim()
      .split(/\s+/)
      .map(name => [name, withPrepared(functions.get(name)!, prepare)] as const)
  const family = Object.fromEntries([
    ...change(summaries, values => values.map(dropTexts)),
    ...change(flows, values => values.map(listNumbers)),
    ...change(pairs, keepPairs),
  ])
  return { ...family, MODE: mode, 'MODE.SNGL': mode, 'FORECAST.LINEAR': family.FORECAST! }
}

/** The value that occurs most often, the first of several such. */
const mode = defineList(countConstants(filled(anything)), areas => {
  const counts = new Map<number, number>()
  for (const one of pickNumbers(areas)) counts.set(one, (counts.get(one) ?? 0) + 1)
  const most = getLargest([...counts.values()])
  return most > 1 ? [...counts].find(([, count]) => count === most)![0] : na
})

function withPrepared(
  target: FormulaFunction,
  prepare: (values: unknown[]) => unknown[],
): FormulaFunction {
  return {
    ...target,
    call(...values) {
      return target.call.apply(this, prepare(values))
    },
  }
}

/** Most ranges have none, and stay as they are. */
function dropTexts(area: unknown): unknown {
  if (!Array.isArray(area)) return area
  const isText = (value: unknown) => typeof value === 'string' && value !== ''
  if (!area.some((row: readonly unknown[]) => row.some(isText))) return area
  return area.map((row: readonly unknown[]) => row.map(one => (isText(one) ? null : one)))
}

function listNumbers(area: unknown): unknown {
  if (!Array.isArray(area)) return area
  const numbers = flatten<Plain>([area as Whole<Plain>]).filter(one => typeof one === 'number')
  return [numbers.length > 0 ? numbers : [0]]
}

/** The two lists come last. */
function keepPairs(values: unknown[]): unknown[] {
  const [left, right] = values.slice(-2).map(one => flatten<Plain>([one as Whole<Plain>]))
  if (!left || left.length !== right?.length) return values
  const isPair = left.map((one, at) => typeof one === 'number' && typeof right[at] === 'number')
  return [
    ...values.slice(0, -2),
    ...[left, right].map(list => [list.filter((_, at) => isPair[at])]),
  ]
}
