import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { interestFunctions } from '../money/interest.ts'
import { searchRate } from '../money/search-rate.ts'
import { findCouponPeriod } from './coupon-periods.ts'

const { call: getInterest } = interestFunctions.ACCRINT!

/** Steps in which a yield is searched for, and the change by a step that ends the search */
const mostSteps = 100
const precision = 1e-12

/** What a bond with a nominal value of 100 still pays. */
interface Bond {
  /** in each payment */
  readonly interest: number
  /** at maturity, beside the last interest */
  readonly redemption: number
  /** Payments of interest that are still to come */
  readonly count: number
  /** Until the next payment, as a share of the period */
  readonly wait: number
  /** The interest since the last payment, which belongs to the seller */
  readonly accrued: number
}

/** Bonds that pay interest at equal distances. */
export const fileBonds: FunctionFamily = {
  PRICE: defineFunction({
    args: [integer, integer, number, number, number, integer, optional(integer)],
    hint: 'none',
    call(settlement, maturity, rate, yearlyYield, redemption, frequency, basis) {
      const bond = readBond({ settlement, maturity, rate, redemption, frequency, basis })
      if (isError(bond)) return bond
      if (yearlyYield < 0 || redemption <= 0) return errors.num
      return getPrice(bond, yearlyYield / frequency, this)
    },
  }),
  YIELD: defineFunction({
    args: [integer, integer, number, number, number, integer, optional(integer)],
    hint: 'none',
    call(settlement, maturity, rate, price, redemption, frequency, basis) {
      const bond = readBond({ settlement, maturity, rate, redemption, frequency, basis })
      if (isError(bond)) return bond
      if (price <= 0 || redemption <= 0) return errors.num
      const found = findYield(bond, price, this)
      return isError(found) ? found : found * frequency
    },
  }),
  DURATION: defineDuration(duration => duration),
  MDURATION: defineDuration((duration, periodYield) => duration / (1 + periodYield)),

  /** Once the first payment is over, `countsAll` tells whether the interest before it counts, too. */
  ACCRINT: {
    ...interestFunctions.ACCRINT!,
    call(...values) {
      const [issue, firstPayment, settlement, rate, par, frequency, basis, countsAll = true] =
        values
      const isPaid = (settlement as number) > (firstPayment as number)
      const start = isPaid && !countsAll ? firstPayment : issue
      return getInterest.apply(this, [start, firstPayment, settlement, rate, par, frequency, basis])
    },
  },
}

function defineDuration(adapt: (years: number, periodYield: number) => number): FormulaFunction {
  return defineFunction({
    args: [integer, integer, number, number, integer, optional(integer)],
    hint: 'none',
    call(settlement, maturity, rate, yearlyYield, frequency, basis) {
      const bond = readBond({ settlement, maturity, rate, redemption: 100, frequency, basis })
      if (isError(bond)) return bond
      if (yearlyYield < 0) return errors.num
      const periodYield = yearlyYield / frequency
      const { value, moment } = discount(bond, periodYield, this)
      return adapt(moment / value / frequency, periodYield)
    },
  })
}

/** A bond as formulas give it. */
interface BondTerms {
  /** Serial numbers of the days on which it is bought and paid back */
  readonly settlement: number
  readonly maturity: number
  /** of interest, in a year */
  readonly rate: number
  readonly redemption: number
  /** Payments of interest in a year */
  readonly frequency: number
  /** as in `getYearFraction` */
  readonly basis: number | undefined
}

function readBond(terms: BondTerms): Bond | ErrorValue {
  const { settlement, maturity, rate, redemption, frequency, basis } = terms
  const period = findCouponPeriod(settlement, maturity, frequency, basis)
  if (isError(period)) return period
  if (rate < 0) return errors.num
  const { count, length, left, passed } = period
  const interest = (100 * rate) / frequency
  return { interest, redemption, count, wait: left / length, accrued: (interest * passed) / length }
}

/** The last period earns simple interest. */
function getPrice(bond: Bond, periodYield: number, context: EvalContext): number {
  const { interest, redemption, count, wait, accrued } = bond
  const value =
    count === 1
      ? (redemption + interest) / (1 + wait * periodYield)
      : discount(bond, periodYield, context).value
  return value - accrued
}

function findYield(bond: Bond, price: number, context: EvalContext): number | ErrorValue {
  const { interest, redemption, count, wait, accrued } = bond
  const paid = price + accrued
  if (count === 1) return ((redemption + interest) / paid - 1) / wait
  return searchRate(interest / 100, mostSteps, rate => {
    const { value, moment } = discount(bond, rate, context)
    // By Newton's method: the slope of the value is -moment / (1 + rate).
    const next = rate + ((value - paid) * (1 + rate)) / moment
    return { next, isFound: Math.abs(next - rate) < precision }
  })
}

/** What all payments are worth today, and the sum of their values, each times the periods until then. */
function discount(
  { interest, redemption, count, wait }: Bond,
  rate: number,
  context: EvalContext,
): { readonly value: number; readonly moment: number } {
  context.budget.spend(count)
  let value = 0
  let moment = 0
  for (let at = 0; at < count; at++) {
    const payment = at === count - 1 ? interest + redemption : interest
    const worth = payment / (1 + rate) ** (at + wait)
    value += worth
    moment += (at + wait) * worth
  }
  return { value, moment }
}
