import { type Coord, offsetCoord } from '../../range/coord.ts'

/** What a jump needs of a sheet. */
export interface JumpGround {
  countRows(): number
  countCols(): number
  isEmptyCell(row: number, col: number): boolean
}

/**
 * Where Ctrl with an arrow leads: to the end of the filled cells, or over a gap to the next filled one. `step`
 * is one cell in the direction.
 */
export function findJumpTarget(sheet: JumpGround, from: Coord, step: Coord): Coord {
  const isInside = ({ row, col }: Coord) =>
    row >= 0 && col >= 0 && row < sheet.countRows() && col < sheet.countCols()
  const isEmpty = ({ row, col }: Coord) => sheet.isEmptyCell(row, col)
  let cell = from
  let next = offsetCoord(cell, step)
  const isInGap = isEmpty(cell) || (isInside(next) && isEmpty(next))
  while (isInside(next)) {
    if (!isInGap && isEmpty(next)) break
    cell = next
    if (isInGap && !isEmpty(cell)) break
    next = offsetCoord(cell, step)
  }
  return cell
}
