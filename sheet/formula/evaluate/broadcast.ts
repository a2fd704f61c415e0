import { na, value as valueError } from '../syntax/error-values.ts'
import { fitsArray, type StepBudget } from './limits.ts'
import { type Shaped, toMatrix } from './matrix.ts'

/**
 * Runs a function for each element of its arguments. One value is repeated for all, one row for each
 * row and one column for each column; where an argument has nothing, the result is #N/A.
 *
 * So =A1:A9*2 has nine results, which fill the cells below. Nowhere is a range cut down to the cell in the
 * formula's own row or column, also not for files from before results could fill cells.
 */
export function broadcast(
  args: readonly unknown[],
  budget: StepBudget,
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
  const result: unknown[][] = []
  for (let row = 0; row < height; row++) {
    const line: unknown[] = []
    for (let col = 0; col < width; col++) {
      if (row >= fullHeight || col >= fullWidth) {
        line.push(na)
        continue
      }
      for (let at = 0; at < args.length; at++) elements[at] = pick(matrices[at]!, row, col)
      line.push(call(elements))
    }
    result.push(line)
  }
  return result
}

function pick({ value, height, width }: Shaped, row: number, col: number): unknown {
  return value[height === 1 ? 0 : row]![width === 1 ? 0 : col]
}
