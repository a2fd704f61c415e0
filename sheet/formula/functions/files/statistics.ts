import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { getUpperT } from '../statistics/continuous-distributions.ts'
import { getBinomialCumulative } from '../statistics/discrete-distributions.ts'
import { definePercentRank } from '../statistics/ranks.ts'

/**
 * From several equal numbers it is as many places to the next larger one. So halfway between two numbers the rank is
 * halfway between theirs.
 */
const countSteps = (equal: number) => equal
const inclusive = definePercentRank(0, countSteps)

export const fileStatistics: FunctionFamily = {
  PERCENTRANK: inclusive,
  'PERCENTRANK.INC': inclusive,
  'PERCENTRANK.EXC': definePercentRank(1, countSteps),

  /** The probability of what is above `x`, also where that is below 0 */
  'T.DIST.RT': defineFunction({
    args: [number, integer],
    call(x, freedom) {
      const beyond = getUpperT(Math.abs(x), freedom, 1)
      return x < 0 && typeof beyond === 'number' ? 1 - beyond : beyond
    },
  }),

  /** The probability of so many hits, or of any number from one to another. */
  'BINOM.DIST.RANGE': defineFunction({
    args: [integer, number, integer, optional(integer)],
    call(trials, p, least, most = least) {
      if (p < 0 || p > 1 || least < 0 || least > most || most > trials) return errors.num
      const below = least === 0 ? 0 : getBinomialCumulative(least - 1, trials, p)
      return getBinomialCumulative(most, trials, p) - below
    },
  }),
}
