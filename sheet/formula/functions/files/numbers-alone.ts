import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import {
  type Argument,
  anything,
  countConstants,
  filled,
  keepNull,
  type Plain,
  type Whole,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
  type FunctionTable,
} from '../../evaluate/formula-function.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { type Areas, defineList } from '../define-list.ts'
import { splitNames } from '../split-names.ts'
import { getLargest, pickNumbers } from '../statistics/numeric-values.ts'
import { readOperand } from './read-operand.ts'

/** Functions that leave out a cell with the text "12". In workbooks that are made here they take it for a number. */
const summaries = `
  DEVSQ GEOMEAN HARMEAN KURT LARGE MAX MEDIAN MIN PERCENTILE PERCENTILE.EXC PERCENTILE.INC
  PERCENTRANK PERCENTRANK.EXC PERCENTRANK.INC QUARTILE QUARTILE.EXC QUARTILE.INC RANK RANK.AVG RANK.EQ SKEW
  SKEW.P SMALL STDEV STDEV.P STDEV.S STDEVP TRIMMEAN VAR VAR.P VAR.S VARP
`
/** Functions that leave out such a cell in all workbooks. Only what the formula itself has is read in another way here. */
const sums = 'AVEDEV AVERAGE COUNT PRODUCT SUM SUMSQ'
/** Functions to which all texts are 0, also "12" */
const summariesOfAll = 'AVERAGEA MAXA MINA STDEVA STDEVPA VARA VARPA'
/** Functions of payments. An empty cell takes up no period, unlike a payment of 0. */
const flows = 'IRR MIRR NPV'
/** Functions of two lists, of which only pairs of two numbers count */
const pairs = `
  CORREL COVAR COVARIANCE.P COVARIANCE.S FORECAST INTERCEPT PEARSON RSQ SLOPE STEYX
`

/** Functions for which the cells of a range are numbers or nothing. */
export function countNumbersAlone(functions: FunctionTable): FunctionFamily {
  const change = (names: string, replace: (target: FormulaFunction) => FormulaFunction) =>
    splitNames(names).map(name => [name, replace(functions.get(name)!)] as const)
  const family = Object.fromEntries([
    ...change(sums, target => replaceArguments(target, countStrictly)),
    ...change(summaries, target => withTextsAs(null, target)),
    ...change(summariesOfAll, target => withTextsAs(0, target)),
    ...change(flows, target => withPrepared(target, values => values.map(listNumbers))),
    ...change(pairs, target => withPrepared(target, keepPairs)),
  ])
  return {
    ...family,
    MODE: mode,
    'MODE.SNGL': mode,
    'MODE.MULT': modes,
    'FORECAST.LINEAR': family.FORECAST!,
  }
}

const counted = countStrictly(filled(anything))
/** The first of the values that occur most often */
const mode = defineList(counted, areas => findModes(areas)[0] ?? errors.na)
const modes = defineFunction({
  args: [counted],
  repeat: [counted],
  size: 'evaluate',
  call(...areas) {
    const found = findModes(areas)
    return found.length > 0 ? found.map(one => [one]) : errors.na
  },
})

/** The values that occur most often, and more than once. */
function findModes(areas: Areas): readonly number[] {
  const counts = new Map<number, number>()
  for (const one of pickNumbers(areas)) counts.set(one, (counts.get(one) ?? 0) + 1)
  const most = getLargest([...counts.values()])
  if (most < 2) return []
  return [...counts].filter(([, count]) => count === most).map(([value]) => value)
}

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

function replaceArguments(
  target: FormulaFunction,
  replace: (argument: Argument<unknown>) => Argument<unknown>,
): FormulaFunction {
  return { ...target, args: target.args.map(replace), repeat: target.repeat.map(replace) }
}

/** A text that the formula itself has must be a number, and an argument that was left out between commas is 0. */
function countStrictly<Value>(argument: Argument<Value>): Argument<Value> {
  return countConstants(argument, readConstant)
}

function readConstant(constant: unknown, context: EvalContext): number | null | ErrorValue {
  if (constant === null) return null
  const number = readOperand(constant as Plain, context)
  return Number.isNaN(number) ? errors.value : number
}

/** Replaces the texts in cells and lists. A "5" that the formula itself has as an argument stays a number. */
function withTextsAs(instead: null | 0, target: FormulaFunction): FormulaFunction {
  const counting = replaceArguments(target, argument =>
    argument.scope === 'whole' ? countStrictly(keepNull(argument)) : argument,
  )
  // Formulas that ask for many places, as in =SMALL(A:A,ROW(1:9)), hand the same list over each time, and it is sorted once.
  const known = new WeakMap<object, unknown>()
  return withPrepared(counting, values =>
    values.map(one => {
      if (!Array.isArray(one)) return replaceTexts(one, instead)
      if (!known.has(one)) known.set(one, replaceTexts(one, instead))
      return known.get(one)
    }),
  )
}

/** Ranges without texts, as most are, stay the same object. */
function replaceTexts(area: unknown, instead: null | 0): unknown {
  const isText = (value: unknown) => typeof value === 'string'
  if (!Array.isArray(area)) return isText(area) ? instead : area
  if (!area.some((row: readonly unknown[]) => row.some(isText))) return area
  return area.map((row: readonly unknown[]) => row.map(one => (isText(one) ? instead : one)))
}

function listNumbers(area: unknown): unknown {
  if (!Array.isArray(area)) return area
  const numbers = pickNumbers([area as Whole<Plain>])
  // A range without payments is worth 0. An empty list would be an error.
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
