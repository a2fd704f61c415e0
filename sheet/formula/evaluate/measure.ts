/*
 * Finds the height and width of a call's result. A function with a `size` method answers for
 * itself; otherwise the arguments taken element by element decide.
 */
import type { Size } from '#common/size.ts'
import { getArguments } from './call-function.ts'
import type { EvalContext } from './eval-context.ts'
import type { EvalValue } from './eval-value.ts'
import type { FormulaFunction } from './formula-function.ts'

/** The size of what comes of calling a function element by element. */
export function measureAll(values: readonly EvalValue[], context: EvalContext): Size {
  let height = 0
  let width = 0
  for (const value of values) {
    const size = value.resolveDimension(context)
    // The two sides grow apart: a 1 x 3 row with a 2 x 1 column gives 2 x 3.
    height = Math.max(height, size.height)
    width = Math.max(width, size.width)
  }
  return { height, width }
}

export function measureCall(
  target: FormulaFunction,
  args: readonly EvalValue[],
  context: EvalContext,
): Size {
  if (typeof target.size === 'function') return target.size(args, context)
  const takes = getArguments(target, args.length)
  // Arguments of another scope, such as a range taken as a whole, don't stretch the result.
  return measureAll(
    args.filter((_, at) => takes[at]!.scope === 'element'),
    context,
  )
}
