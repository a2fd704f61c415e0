import { createCivilDate } from '#common/number-format/civil-date.ts'
import { deserialize, serialize } from '#common/number-format/serial-date.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { integer, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { getCalendarDay, getLastDay } from '../dates/calendar.ts'
import { countDays360 } from '../dates/day-counts.ts'

/** The time between two payments of interest in which a bond is bought. */
export interface CouponPeriod {
  /** Serial numbers of the days on which interest is paid */
  readonly start: number
  readonly end: number
  /** Payments that are still to come; the last one is at maturity. */
  readonly count: number
  /** In days, as the basis counts them. `passed` are those before the bond is bought. */
  readonly length: number
  readonly passed: number
  readonly left: number
}

export const fileCoupons: FunctionFamily = {
  COUPNUM: defineCoupon(({ count }) => count),
  COUPPCD: defineCoupon(({ start }) => start),
  COUPNCD: defineCoupon(({ end }) => end),
  COUPDAYS: defineCoupon(({ length }) => length),
  COUPDAYBS: defineCoupon(({ passed }) => passed),
  COUPDAYSNC: defineCoupon(({ left }) => left),
}

function defineCoupon(read: (period: CouponPeriod) => number): FormulaFunction {
  return defineFunction({
    args: [integer, integer, integer, optional(integer)],
    hint: 'none',
    call(settlement, maturity, frequency, basis) {
      const period = findCouponPeriod(settlement, maturity, frequency, basis)
      return isError(period) ? period : read(period)
    },
  })
}

/** Interest is paid once, twice or four times a year. The basis is that of `getYearFraction`. */
export function findCouponPeriod(
  settlement: number,
  maturity: number,
  frequency: number,
  basis = 0,
): CouponPeriod | ErrorValue {
  const isBond = settlement >= 0 && settlement < maturity && [1, 2, 4].includes(frequency)
  if (!isBond || basis < 0 || basis > 4) return errors.num
  const months = 12 / frequency
  const from = getCalendarDay(deserialize(settlement))
  const to = getCalendarDay(deserialize(maturity))
  const apart = 12 * (to.year - from.year) + to.month - from.month
  let count = Math.floor(apart / months)
  while (goBack(maturity, count * months) > settlement) count++
  const start = goBack(maturity, count * months)
  const end = goBack(maturity, (count - 1) * months)

  const hasYear360 = basis === 0 || basis === 4
  const passed = hasYear360 ? countDays360(start, settlement, basis === 4) : settlement - start
  const length = basis === 1 ? end - start : (basis === 3 ? 365 : 360) / frequency
  return {
    start,
    end,
    count,
    length,
    passed,
    left: hasYear360 ? length - passed : end - settlement,
  }
}

/** The day so many months before another. From the last day of a month it leads to the last day of the earlier month. */
function goBack(serial: number, months: number): number {
  const { year, month, day } = getCalendarDay(deserialize(serial))
  const lastDay = getLastDay(year, month - months)
  const isLast = day === getLastDay(year, month)
  return serialize(
    createCivilDate(year, month - 1 - months, isLast ? lastDay : Math.min(day, lastDay)),
  )
}
