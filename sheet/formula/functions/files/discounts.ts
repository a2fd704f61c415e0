/*
 * Works out prices, yields and interest of papers that pay everything at maturity. Two helpers
 * turn a bare formula into a spreadsheet function: they count the years between the dates with
 * countYears, check the input and only then call the formula. One serves papers without interest,
 * the other those that pay interest at the end and so need the time since issue too. ACCRINTM does
 * the same steps by itself, as its dates are issue and settlement.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { countYears } from './dates.ts'

/** What is earned in a year, as a share of the price, without interest on the interest */
const simpleYield = defineForTime(
  (price, redemption, years) => (redemption - price) / price / years,
)

/** Papers that pay once, at maturity. Prices are for 100 of what is lent. */
export const fileDiscounts: FunctionFamily = {
  DISC: defineForTime((price, redemption, years) => (redemption - price) / redemption / years),
  YIELDDISC: simpleYield,
  INTRATE: simpleYield,
  PRICEDISC: defineForTime((rate, redemption, years) => redemption * (1 - rate * years)),
  RECEIVED: defineForTime((price, rate, years) => {
    // Paying 95 at a rate of 0.1 for half a year leaves a share of 0.95, so 100 comes back. At 10
    // years the share would be 0, and nothing could be divided by it.
    const share = 1 - rate * years
    return share > 0 ? price / share : errors.num
  }),

  ACCRINTM: defineFunction({
    args: [integer, integer, number, number, optional(integer)],
    hint: 'none',
    call(issue, settlement, rate, par, basis) {
      const years = countYears(issue, settlement, basis)
      if (isError(years)) return years
      return issue < settlement && rate > 0 && par > 0 ? par * rate * years : errors.num
    },
  }),

  PRICEMAT: defineWithInterest((rate, yearlyYield, { whole, passed, left }) => {
    return yearlyYield < 0
      ? errors.num
      : 100 * ((1 + whole * rate) / (1 + left * yearlyYield) - passed * rate)
  }),
  YIELDMAT: defineWithInterest((rate, price, { whole, passed, left }) => {
    // PRICEMAT solved for the yield. The price is for 100, but the interest is for 1, hence the
    // division.
    return price <= 0 ? errors.num : ((1 + whole * rate) / (price / 100 + passed * rate) - 1) / left
  }),
}

/** Of the two numbers, which are prices, rates or what is paid back, both must be above 0. */
function defineForTime(
  calculate: (one: number, other: number, years: number) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [integer, integer, number, number, optional(integer)],
    hint: 'none',
    call(settlement, maturity, one, other, basis) {
      const years = countYears(settlement, maturity, basis)
      if (isError(years)) return years
      return settlement < maturity && one > 0 && other > 0
        ? calculate(one, other, years)
        : errors.num
    },
  })
}

/** In years, before and after the paper is bought. */
interface Term {
  readonly whole: number
  readonly passed: number
  readonly left: number
}

function defineWithInterest(
  calculate: (rate: number, yieldOrPrice: number, term: Term) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [integer, integer, integer, number, number, optional(integer)],
    hint: 'none',
    call(settlement, maturity, issue, rate, yieldOrPrice, basis) {
      const whole = countYears(issue, maturity, basis)
      const passed = countYears(issue, settlement, basis)
      // Unlike in defineForTime, an error of the day count isn't passed on but becomes #NUM!.
      if (isError(whole) || isError(passed)) return errors.num
      if (settlement >= maturity || issue > settlement || rate < 0) return errors.num
      // Taken as a difference, not counted again, so that both parts make up the whole in every
      // basis.
      return calculate(rate, yieldOrPrice, { whole, passed, left: whole - passed })
    },
  })
}
