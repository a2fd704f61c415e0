import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { getYearFraction } from '../dates/day-counts.ts'

/** Rates, prices in fractions of a dollar, bonds and treasury bills. */
export const interestFunctions: FunctionFamily = {
  EFFECT: defineConversion((rate, periods) => (1 + rate / periods) ** periods - 1),
  NOMINAL: defineConversion((rate, periods) => ((1 + rate) ** (1 / periods) - 1) * periods),

  DOLLARDE: defineFraction((whole, rest, fraction) => {
    // Prices in halves, eighths or sixteenths have no more decimals: 1/16 is 0.0625. Others, such as thirds, are cut as
    // short, and sheets keep the results that they have had.
    const places = Math.ceil(Math.log2(fraction)) + 1
    const value = whole + (rest * getDecimalScale(fraction)) / fraction
    return Math.round(value * 10 ** places) / 10 ** places
  }),
  DOLLARFR: defineFraction(
    (whole, rest, fraction) => whole + (rest * fraction) / getDecimalScale(fraction),
  ),

  ACCRINT: defineFunction({
    // The second, the first day on which interest is paid, and the last don't change the result.
    args: [integer, integer, integer, number, number, number, optional(number), optional(anything)],
    call(issue, _firstPayment, settlement, rate, par, frequency, basis = 0) {
      if (rate <= 0 || par <= 0 || settlement <= issue) return errors.num
      if (![1, 2, 4].includes(frequency)) return errors.num
      const years = getYearFraction(issue, settlement, basis)
      return isError(years) ? years : par * rate * years
    },
  }),

  TBILLPRICE: defineBill((discount, days) => {
    const price = 100 * (1 - (discount * days) / 360)
    return price < 0 ? errors.num : price
  }),
  TBILLYIELD: defineBill((price, days) => ((100 - price) * 360) / (price * days)),
  TBILLEQ: defineBill((discount, days) => {
    const paid = 360 - discount * days
    if (days <= 182) return (365 * discount) / paid
    // A bond would pay interest after half a year, so that the equal yield solves a quadratic equation.
    const years = days / 365
    const factor = (years - 0.5) / 2
    const root = Math.sqrt(years ** 2 + (4 * factor * discount * days) / paid)
    return (root - years) / (2 * factor)
  }),
}

function defineConversion(convert: (rate: number, periods: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, integer],
    call: (rate, periods) => (rate <= 0 || periods < 1 ? errors.num : convert(rate, periods)),
  })
}

/** Of a price such as 1.02, the 02 may stand for two sixteenths. */
function defineFraction(
  convert: (whole: number, rest: number, fraction: number) => number,
): FormulaFunction {
  return defineFunction({
    args: [number, integer],
    call(price, fraction) {
      if (fraction < 1) return fraction < 0 ? errors.num : errors.div0
      const whole = Math.trunc(price)
      return convert(whole, price - whole, fraction)
    },
  })
}

/** 100 for sixteenths, whose numerators take two digits. */
function getDecimalScale(fraction: number): number {
  return 10 ** Math.ceil(Math.log10(fraction))
}

/** Treasury bills last a year at most. */
function defineBill(
  calculate: (priceOrDiscount: number, days: number) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [integer, integer, number],
    call(settlement, maturity, priceOrDiscount) {
      const days = maturity - settlement
      return priceOrDiscount <= 0 || days < 0 || days > 365
        ? errors.num
        : calculate(priceOrDiscount, days)
    },
  })
}
