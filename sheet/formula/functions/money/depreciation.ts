/*
 * Works out how much value an asset loses in one period, by four methods. SLN and SYD use a closed
 * formula, while DDB and DB go through the periods from the first, as each amount depends on the
 * total written off before it. These two charge the period to the calculation's budget before they
 * loop, so that a huge period can end in an error instead of a long run.
 */
import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'

/** What a thing loses of its cost, down to its salvage value at the end of its life. */
export const depreciationFunctions: FunctionFamily = {
  SLN: defineFunction({
    args: [number, number, number],
    hint: FormatHint.CURRENCY,
    call: (cost, salvage, life) => (life === 0 ? errors.num : (cost - salvage) / life),
  }),
  SYD: defineFunction({
    args: [number, number, number, number],
    call(cost, salvage, life, period) {
      if (life === 0 || period < 1 || period > life) return errors.num
      // The first period weighs as much as the life, the last one 1: for 1000, 100 and 5 years,
      // period 1 gives 900 * 5 * 2 / 30 = 300.
      return ((cost - salvage) * (life - Math.floor(period) + 1) * 2) / (life * (life + 1))
    },
  }),
  DDB: defineFunction({
    args: [number, number, number, number, optional(number)],
    hint: FormatHint.CURRENCY,
    call(cost, salvage, life, period, factor = 2) {
      if (Math.min(cost, salvage, life, period) < 0 || factor <= 0 || period > life)
        return errors.num
      if (salvage >= cost) return 0
      this.budget.spend(period)
      let total = 0
      let amount = 0
      for (let one = 1; one <= period; one++) {
        // The second limit keeps the value from falling below salvage. For 1000, 100 and 5 years,
        // 870.4 is gone after four periods, so the fifth takes 29.6 rather than 51.84.
        amount = Math.min((factor / life) * (cost - total), cost - salvage - total)
        total += amount
      }
      return amount
    },
  }),
  DB: defineFunction({
    args: [number, number, number, number, optional(integer)],
    hint: FormatHint.CURRENCY,
    call(cost, salvage, life, period, firstMonths = 12) {
      if (Math.min(cost, salvage, life, period) < 0) return errors.num
      if (firstMonths < 1 || firstMonths > 12) return errors.num
      // The months that the first year lacks come after the last one.
      const lastPeriod = firstMonths === 12 ? life : life + 1
      if (period > lastPeriod) return errors.num
      this.budget.spend(period)
      // By convention the rate has three decimals.
      const rate = Math.round((1 - (salvage / cost) ** (1 / life)) * 1000) / 1000
      let amount = (cost * rate * firstMonths) / 12
      let total = amount
      for (let one = 2; one <= period; one++) {
        amount = (cost - total) * rate
        total += amount
      }
      // With seven first months, a sixth period over five years covers the other five, so its
      // amount is multiplied by 5/12.
      const isShort = period === lastPeriod && lastPeriod > life
      return isShort ? (amount * (12 - firstMonths)) / 12 : amount
    },
  }),
}
