/*
 * Compares drawing positions member by member, with exact numbers and no tolerance. A position is
 * equal only to one of its own type, and the type decides which members are compared.
 */
import {
  type CellAnchor,
  type DrawingPosition,
  isAbsolute,
  isTwoAnchor,
} from './drawing-position.ts'

interface Box {
  readonly top: number
  readonly left: number
  readonly width: number
  readonly height: number
}

export function isSameAnchor(one: CellAnchor, other: CellAnchor): boolean {
  return (
    one.row === other.row &&
    one.col === other.col &&
    one.rowOffset === other.rowOffset &&
    one.colOffset === other.colOffset
  )
}

export function isSameBox(one: Box, other: Box): boolean {
  return one.top === other.top && one.left === other.left && isSameSize(one, other)
}

/** Two ways to say the same place are different. */
export function isSameDrawingPosition(one: DrawingPosition, other: DrawingPosition): boolean {
  if (isAbsolute(one)) return isAbsolute(other) && isSameBox(one, other)
  // From here on neither position is absolute, so both have a "from" cell to read.
  if (isAbsolute(other) || !isSameAnchor(one.from, other.from)) return false
  if (isTwoAnchor(one)) return isTwoAnchor(other) && isSameAnchor(one.to, other.to)
  // Only the type with one anchor is left for the first position, so the size decides.
  return !isTwoAnchor(other) && isSameSize(one, other)
}

function isSameSize(
  one: Pick<Box, 'width' | 'height'>,
  other: Pick<Box, 'width' | 'height'>,
): boolean {
  return one.width === other.width && one.height === other.height
}
