/*
 * Calculates loans and savings plans with equal payments. The functions solve one balance for
 * different unknowns: the present value and the payments, each with the interest they gather, and
 * the future value add up to 0. Interest per period is derived from the payment and the balance
 * before it, and the sums over several periods repeat that step. The rate can't be isolated in the
 * balance, so it is searched for.
 */
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'
import { searchRate } from './search-rate.ts'

/*
 * Equal payments in equal periods. Money received is positive, money paid negative. `type` is 1 when
 * payments come at the beginning of their periods, and 0 when they come at the end. Only the sums of
 * loans refuse other types. By convention, PV, NPER and RATE multiply by these, and the others take them for 0.
 */

/** Steps that the search for a rate may take from each guess */
const mostSteps = 100
/** The search ends when a step changes the rate by less. */
const precision = 1e-7

export const annuityFunctions: FunctionFamily = {
  PMT: defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    hint: FormatHint.CURRENCY,
    call: getPayment,
  }),
  FV: defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    hint: FormatHint.CURRENCY,
    call: getFutureValue,
  }),
  PV: defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    hint: FormatHint.CURRENCY,
    call(rate, periods, payment, future = 0, type = 0) {
      // The general formula divides by the rate, so without interest the payments are simply added
      // up.
      if (rate === 0) return -payment * periods - future
      const growth = (1 + rate) ** periods
      // The balance solved for the present value: what the payments and the future value amount to
      // at the end, divided by the growth over all periods.
      return (((1 - growth) / rate) * payment * (1 + rate * type) - future) / growth
    },
  }),
  NPER: defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    call(rate, payment, present, future = 0, type = 0) {
      if (rate === 0) return -(present + future) / payment
      const due = payment * (1 + rate * type)
      // The quotient is the growth needed, and the logarithms turn it into periods. For
      // NPER(0.01,-100,1000) it is -100 / -90 = 1.111, which takes 10.589 periods at 1%. Where no
      // number of periods fits, the quotient can be negative and its logarithm NaN.
      return Math.log((due - future * rate) / (present * rate + due)) / Math.log(1 + rate)
    },
  }),
  RATE: defineFunction({
    args: [integer, number, number, optional(number), optional(number), optional(number)],
    hint: FormatHint.PERCENTAGE,
    call: findRate,
  }),

  IPMT: defineFunction({
    args: [number, number, number, number, optional(number), optional(number)],
    hint: FormatHint.CURRENCY,
    call: getInterest,
  }),
  PPMT: defineFunction({
    args: [number, number, number, number, optional(number), optional(number)],
    hint: FormatHint.CURRENCY,
    call: (rate, period, periods, present, future, type) =>
      getPayment(rate, periods, present, future, type) -
      getInterest(rate, period, periods, present, future, type),
  }),
  ISPMT: defineFunction({
    args: [number, number, number, number],
    // The part paid off grows evenly here, instead of the payment staying equal: after 1 of 3
    // periods, 10% of two thirds of 1000 is owed as -66.67.
    call: (rate, period, periods, value) => value * rate * (period / periods - 1),
  }),
  CUMIPMT: defineLoanSum(interest => interest),
  CUMPRINC: defineLoanSum((interest, payment) => payment - interest),

  PDURATION: defineFunction({
    args: [number, number, number],
    // A rate of 0 has no growth and would mean dividing by the logarithm of 1, which is 0.
    call: (rate, present, future) =>
      rate <= 0 ? errors.num : (Math.log(future) - Math.log(present)) / Math.log(1 + rate),
  }),
  RRI: defineFunction({
    args: [number, number, number],
    call: (periods, present, future) =>
      periods === 0 || present === 0 ? errors.num : (future / present) ** (1 / periods) - 1,
  }),
}

function getPayment(rate: number, periods: number, present: number, future = 0, type = 0): number {
  // At a rate of 0 the growth is 1, and both quotients below would become 0 / 0.
  if (rate === 0) return -(present + future) / periods
  const growth = (1 + rate) ** periods
  // The first part saves up the future value, the second pays off the present one. For 1000 over 3
  // periods at 10%, the growth is 1.331 and the payment 100 / (1 - 1 / 1.331) = 402.11, returned
  // as negative.
  const payment = (future * rate) / (growth - 1) + (present * rate) / (1 - 1 / growth)
  // A payment at the beginning gathers interest for one period more, so it can be smaller by that
  // factor.
  return type === 1 ? -payment / (1 + rate) : -payment
}

function getFutureValue(
  rate: number,
  periods: number,
  payment: number,
  present = 0,
  type = 0,
): number {
  if (rate === 0) return -(present + payment * periods)
  const growth = (1 + rate) ** periods
  // Each payment made at the beginning of its period grows for one period more.
  const due = type === 1 ? payment * (1 + rate) : payment
  return -(present * growth + (due * (growth - 1)) / rate)
}

function getInterest(
  rate: number,
  period: number,
  periods: number,
  present: number,
  future = 0,
  type = 0,
): number {
  // The payment must come from the same type and future value as the interest, or PPMT and IPMT
  // wouldn't add up to PMT.
  const payment = getPayment(rate, periods, present, future, type)
  return getInterestOfPayment(rate, period, payment, present, type)
}

/** What is still owed when the period begins, times the rate. */
function getInterestOfPayment(
  rate: number,
  period: number,
  payment: number,
  present: number,
  type: number,
): number {
  // A first payment at the beginning comes before any interest has arisen. At the end of the
  // period, interest is due on the whole present value.
  if (period === 1) return type === 1 ? 0 : -present * rate
  // With payments at the beginning, interest has run since the previous one. So the balance is
  // taken two periods back and that payment is subtracted: for period 2 it is -1000 + 365.56 =
  // -634.44, times 10%. With payments at the end, the balance after the periods before is enough:
  // -697.89 for period 2.
  return type === 1
    ? (getFutureValue(rate, period - 2, payment, present, 1) - payment) * rate
    : getFutureValue(rate, period - 1, payment, present) * rate
}

/** Adds up a part of each payment, from one period of the loan to another. */
function defineLoanSum(getPart: (interest: number, payment: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, number, number, number, number, number],
    // A method and not an arrow function, since it needs `this` to reach the budget.
    call(rate, periods, present, start, end, type) {
      const isLoan = rate > 0 && periods > 0 && present > 0 && (type === 0 || type === 1)
      if (!isLoan || start < 1 || end < start) return errors.num
      // Charged before the loop starts, so that a huge span fails at once: CUMIPMT over 1E12
      // periods gives #CALC!.
      this.budget.spend(end - start)
      // Equal for all periods, so it is calculated once; what changes is the share of interest in
      // it.
      const payment = getPayment(rate, periods, present, 0, type)
      let sum = 0
      // Both ends count: from 1 to 3 there are three payments.
      for (let at = 0; at <= end - start; at++) {
        const interest = getInterestOfPayment(rate, start + at, payment, present, type)
        sum += getPart(interest, payment)
      }
      return sum
    },
  })
}

/** Newton's method. */
function findRate(
  periods: number,
  payment: number,
  present: number,
  future = 0,
  type = 0,
  guess = 0.01,
): number | ErrorValue {
  // The callback makes one step from a given rate, and searchRate repeats it. It divides by the
  // rate, so the default guess isn't 0.
  return searchRate(guess, mostSteps, rate => {
    const growth = (1 + rate) ** periods
    // The derivative of the growth by the rate.
    const slope = periods * (1 + rate) ** (periods - 1)
    const due = payment * (rate * type + 1)
    // The balance that has to become 0. It has the same terms as the future value, with the type
    // as a factor.
    const value = future + growth * present + (due * (growth - 1)) / rate
    // The rate appears in three places of the payments' term, in the divisor, the growth and the
    // due payment, so the product rule gives three addends besides that of the present value.
    const derivative =
      slope * present -
      (due * (growth - 1)) / rate ** 2 +
      (slope * due) / rate +
      (payment * (growth - 1) * type) / rate
    // Goes to where the tangent at the current rate crosses 0.
    const next = rate - value / derivative
    return { next, isFound: Math.abs(next - rate) < precision }
  })
}
