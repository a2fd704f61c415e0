import * as errors from '../../syntax/error-values.ts'
import { fitsArray } from './limits.ts'
import { type Shaped, toMatrix } from './matrix.ts'
import type { WorkBudget } from './work-budget.ts'

interface CallTraits {
  /** What each call costs of the budget */
  readonly callSteps: number
  /** Calls with the same elements may differ, so none stands for another. */
  readonly isRandom: boolean
}

/**
 * Runs a function for each element of its arguments. One value is repeated for all, one row for each
 * row and one column for each column; where an argument has nothing, the result is #N/A.
 *
 * So =A1:A9*2 has nine results, which fill the cells below. Nowhere is a range cut down to the cell in the
 * formula's own row or column, also not for files from before results could fill cells.
 */
export function broadcast(
  args: readonly unknown[],
  budget: WorkBudget,
  { callSteps, isRandom }: CallTraits,
  call: (elements: readonly unknown[]) => unknown,
): unknown {
  const matrices = args.map(toMatrix)
  if (matrices.some(({ dimension }) => dimension > 2)) return errors.value
  const height = Math.max(...matrices.map(one => one.height))
  const width = Math.max(...matrices.map(one => one.width))
  if (!fitsArray(height, width)) return errors.value
  budget.spend(height * width)

  // The rows and columns that every argument has, or repeats. Beyond them the result is #N/A.
  const fullHeight = Math.min(...matrices.map(one => (one.height === 1 ? height : one.height)))
  const fullWidth = Math.min(...matrices.map(one => (one.width === 1 ? width : one.width)))
  const elements: unknown[] = new Array(args.length)
  const result: unknown[][] = new Array(height)
  const columns = matrices.filter(one => one.height > 1).map(({ value }) => value)
  budget.watch()
  for (let row = 0; row < height; row++) {
    if (!isRandom && row > 0 && row < fullHeight && isRepeated(columns, row)) {
      result[row] = result[row - 1]!
      continue
    }
    // Of this length at once: a list that grows takes room for many more values.
    const line: unknown[] = new Array(width)
    for (let col = 0; col < width; col++) {
      if (row >= fullHeight || col >= fullWidth) {
        line[col] = errors.na
        continue
      }
      budget.pass(callSteps)
      for (let at = 0; at < args.length; at++) elements[at] = pick(matrices[at]!, row, col)
      line[col] = call(elements)
    }
    result[row] = line
  }
  budget.keep(result)
  return result
}

/** Empty rows are read as one and the same list. Of whole columns there may be a million. */
function isRepeated(columns: readonly Shaped['value'][], row: number): boolean {
  for (let at = 0; at < columns.length; at++) {
    if (columns[at]![row] !== columns[at]![row - 1]) return false
  }
  return columns.length > 0
}

function pick({ value, height, width }: Shaped, row: number, col: number): unknown {
  return value[height === 1 ? 0 : row]![width === 1 ? 0 : col]
}
