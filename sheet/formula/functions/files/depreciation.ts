import * as errors from '../../../syntax/error-values.ts'
import { boolean, number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { FormatHint } from '../../evaluate/number-format-hint.ts'

export const fileDepreciation: FunctionFamily = {
  /**
   * What is lost from one moment to another. Each period takes the same share of what is left or, once that is more,
   * as much as all that follow. Periods count from the start: what was bought in the middle of a year has a short one
   * first.
   */
  VDB: defineFunction({
    args: [number, number, number, number, number, optional(number), optional(boolean)],
    hint: FormatHint.CURRENCY,
    call(cost, salvage, life, start, end, factor = 2, keepsShare = false) {
      if (Math.min(cost, salvage, start) < 0 || life <= 0 || factor <= 0) return errors.num
      if (start > end || end > life) return errors.num
      if (start === end) return 0
      this.budget.spend(end)
      const shortPeriod = start % 1
      const periodsBefore = Math.ceil(start)
      let lost = 0
      let lostBefore = 0
      for (let period = 0, at = 0; at < end; period++) {
        if (period === periodsBefore) lostBefore = lost
        const rest = Math.max(cost - salvage - lost, 0)
        const declining = Math.min(((cost - lost) * factor) / life, rest)
        const amount = keepsShare ? declining : Math.max(declining, rest / (life - at))
        const next = at + (period === 0 && shortPeriod > 0 ? shortPeriod : 1)
        lost += amount * (Math.min(next, end) - at)
        at = next
      }
      return lost - lostBefore
    },
  }),
}
