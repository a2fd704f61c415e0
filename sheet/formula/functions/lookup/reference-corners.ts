import type { Coord, Corners } from '../../../range/coord.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { RefValue } from '../../evaluate/ref-value.ts'

/** First and last cell of a reference, as far as its sheet reaches. Undefined when there is none. */
export function getCorners(ref: RefValue, context: EvalContext): Corners | undefined {
  const cells = ref.toCellRef(context)?.getCells()
  return cells && { from: cells[0]!, to: cells[1]! }
}

/** A reference to the cells between two corners, on the same sheet as `ref`, which may lie elsewhere on it. */
export function withCorners(ref: RefValue, from: Coord, to: Coord = from): RefValue {
  const { shName, isImplicit } = ref
  if (from.row === to.row && from.col === to.col) return RefValue.fromCell(from, shName, isImplicit)
  return RefValue.fromRange({ from, to }, shName, isImplicit)
}
