import { msPerDay } from '#common/days.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  number,
  optional,
  type Plain,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { flatten, parseNumberList, toDateList } from '../../evaluate/value-lists.ts'
import { searchRate } from './search-rate.ts'

/** Money that comes (above 0) or goes (below 0). */
interface CashFlow {
  readonly amount: number
  /** periods of the rate until then, from the moment for which the present value is worked out */
  readonly time: number
}

const values = whole(anything)

/** Steps that the search for a rate may take from each guess */
const mostSteps = 1000
/** The search ends when a step changes the rate by no more, or the present value is no further from 0. */
const precision = 1e-10

export const cashFlowFunctions: FunctionFamily = {
  NPV: defineFunction({
    args: [number, values],
    repeat: [values],
    hint: FormatHint.CURRENCY,
    call(rate, ...areas) {
      const amounts = parseNumberList(flatten<Plain>(areas).map(one => (one === '' ? 0 : one)))
      if (isError(amounts)) return amounts
      // By convention, the first one comes after a whole period.
      return getPresentValue(
        rate,
        amounts.map((amount, at) => ({ amount, time: at + 1 })),
      )
    },
  }),
  XNPV: defineFunction({
    args: [number, values, values],
    // Dates without an amount are left out here, while XIRR refuses them.
    call(rate, amounts, dates) {
      const flows = readDatedFlows(this, amounts, dates)
      return isError(flows) ? flows : getPresentValue(rate, flows)
    },
  }),
  FVSCHEDULE: defineFunction({
    args: [number, values],
    hint: FormatHint.CURRENCY,
    call(principal, schedule) {
      const rates = parseNumberList(flatten([schedule]))
      return isError(rates) ? rates : rates.reduce((value, rate) => value * (1 + rate), principal)
    },
  }),

  IRR: defineFunction({
    args: [values, optional(number)],
    hint: FormatHint.PERCENTAGE,
    // XIRR begins at 0.1. Where several rates solve it, the beginning decides which is found, so both stay as they are.
    call(amounts, guess = 0) {
      const flows = parseNumberList(flatten([amounts]))
      if (isError(flows)) return flows
      return findReturn(
        this,
        flows.map((amount, time) => ({ amount, time })),
        guess,
      )
    },
  }),
  XIRR: defineFunction({
    args: [values, values, optional(number)],
    call(amounts, dates, guess) {
      if (flatten([amounts]).length !== flatten([dates]).length) return errors.num
      const flows = readDatedFlows(this, amounts, dates)
      // Here a guess of 0 counts as none.
      return isError(flows) ? flows : findReturn(this, flows, guess || 0.1)
    },
  }),
  MIRR: defineFunction({
    args: [values, number, number],
    hint: FormatHint.PERCENTAGE,
    call(amounts, financeRate, reinvestRate) {
      const numbers = parseNumberList(flatten([amounts]))
      if (isError(numbers)) return numbers
      const flows = numbers.map((amount, time) => ({ amount, time }))
      if (!goesBothWays(flows)) return errors.div0
      const earned = getPresentValue(
        reinvestRate,
        flows.filter(({ amount }) => amount > 0),
      )
      const spent = getPresentValue(
        financeRate,
        flows.filter(({ amount }) => amount < 0),
      )
      const last = flows.length - 1
      return ((-earned / spent) * (1 + reinvestRate) ** last) ** (1 / last) - 1
    },
  }),
}

function getPresentValue(rate: number, flows: readonly CashFlow[]): number {
  return flows.reduce((sum, { amount, time }) => sum + amount / (1 + rate) ** time, 0)
}

/** The times are years. */
function readDatedFlows(
  context: EvalContext,
  amounts: Whole<Plain>,
  dates: Whole<Plain>,
): CashFlow[] | ErrorValue {
  const numbers = parseNumberList(flatten([amounts]))
  if (isError(numbers)) return numbers
  const moments = toDateList(flatten([dates]), context)
  if (isError(moments)) return moments
  if (numbers.length > moments.length) return errors.num
  const year = 365 * msPerDay
  const start = moments[0]!.getTime()
  return numbers.map((amount, at) => ({ amount, time: (moments[at]!.getTime() - start) / year }))
}

function goesBothWays(flows: readonly CashFlow[]): boolean {
  return flows.some(({ amount }) => amount > 0) && flows.some(({ amount }) => amount < 0)
}

/** The rate at which nothing is won or lost, by Newton's method. It may never settle. */
function findReturn(
  context: EvalContext,
  flows: readonly CashFlow[],
  guess: number,
): number | ErrorValue {
  if (!goesBothWays(flows)) return errors.num
  return searchRate(guess, mostSteps, rate => {
    context.budget.spend(flows.length)
    const value = getPresentValue(rate, flows)
    const slope = flows.reduce(
      (sum, { amount, time }) => sum - (time * amount) / (1 + rate) ** (time + 1),
      0,
    )
    const next = rate - value / slope
    return { next, isFound: Math.min(Math.abs(next - rate), Math.abs(value)) <= precision }
  })
}
