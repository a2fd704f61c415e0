import { na, value as valueError } from '../syntax/error-values.ts'
import { fitsArray } from './limits.ts'
import { findRepeated, type Shaped, toMatrix } from './matrix.ts'
import type { WorkBudget } from './work-budget.ts'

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
  callSteps: number,
  call: (elements: readonly unknown[]) => unknown,
): unknown {
  const matrices = args.map(toMatrix)
  if (matrices.some(({ dimension }) => dimension > 2)) return valueError
  const height = Math.max(...matrices.map(one => one.height))
  const width = Math.max(...matrices.map(one => one.width))
  if (!fitsArray(height, width)) return valueError
  budget.spend(height * width)

  const fullHeight = Math.min(...matrices.map(one => (one.height === 1 ? height : one.height)))
  const fullWidth = Math.min(...matrices.map(one => (one.width === 1 ? width : one.width)))
  const elements: unknown[] = new Array(args.length)
  const result: unknown[][] = new Array(height)
  const sameFrom = findSameRows(matrices, fullHeight)
  budget.watch()
  for (let row = 0; row < height; row++) {
    if (row > sameFrom && row < fullHeight) {
      // All at once: there may be a million.
      result.fill(result[sameFrom]!, row, fullHeight)
      row = fullHeight - 1
      continue
    }
    // Of this length at once: a list that grows takes room for many more values.
    const line: unknown[] = new Array(width)
    for (let col = 0; col < width; col++) {
      if (row >= fullHeight || col >= fullWidth) {
        line[col] = na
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

/** Below what a column holds come empty cells, which are read as one and the same row. */
function findSameRows(matrices: readonly Shaped[], fullHeight: number): number {
  let first = 0
  for (const { value, height } of matrices) {
    if (height === 1) continue
    first = Math.max(first, findRepeated(height > fullHeight ? value.slice(0, fullHeight) : value))
  }
  return first
}

function pick({ value, height, width }: Shaped, row: number, col: number): unknown {
  return value[height === 1 ? 0 : row]![width === 1 ? 0 : col]
}
