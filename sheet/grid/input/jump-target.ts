import type { Sheet } from '../../model/cells/sheet.ts'
import { findShownLine } from '../../model/cells/shown-lines.ts'
import type { Coord } from '../../range/coord.ts'

/**
 * Where Ctrl with an arrow leads: to the end of the filled cells, or over a gap to the next filled one, as far
 * as they show. `step` is one cell in the direction.
 */
export function findJumpTarget(sheet: Sheet, from: Coord, step: Coord): Coord {
  const axis = step.row === 0 ? 'col' : 'row'
  const beside = (cell: Coord): Coord | undefined => {
    const line = findShownLine(sheet, axis, cell[axis] + step[axis], step[axis])
    return line === undefined ? undefined : { ...cell, [axis]: line }
  }
  const isEmpty = ({ row, col }: Coord) => sheet.isEmptyCell(row, col)
  let cell = from
  let next = beside(cell)
  const isInGap = isEmpty(cell) || (next !== undefined && isEmpty(next))
  while (next && (isInGap || !isEmpty(next))) {
    cell = next
    if (isInGap && !isEmpty(cell)) break
    next = beside(cell)
  }
  return cell
}
