import { lowerBound } from '../../../shared/sorted-search.ts'
import { anything, filled } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { pickNumbers, sortAscending } from '../statistics/numeric-values.ts'

export const fileClasses: FunctionFamily = {
  /** How many numbers are in each class, which ends with its limit, and how many are above all. */
  FREQUENCY: defineFunction({
    args: [filled(anything), filled(anything)],
    size: 'evaluate',
    call(data, limits) {
      const ends = pickNumbers([limits])
      const sorted = sortAscending(ends)
      const counts: number[] = new Array(ends.length + 1).fill(0)
      for (const one of pickNumbers([data])) counts[lowerBound(sorted, one)]! += 1
      const above = counts.pop()!
      // Where several classes have the same limit, the first has all numbers.
      const taken = new Set<number>()
      const inOrder = ends.map(end => {
        if (taken.has(end)) return 0
        taken.add(end)
        return counts[lowerBound(sorted, end)]!
      })
      return [...inOrder, above].map(count => [count])
    },
  }),
}
