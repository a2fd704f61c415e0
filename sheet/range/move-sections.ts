/** A block of neighbouring rows or columns; `end` is its last one. */
export interface MoveSection {
  readonly start: number
  readonly end: number
  readonly amount: number
}

/** Rows or columns were moved: two neighbouring blocks change places. */
export interface MoveSections {
  /** The blocks where they were before, the upper or left one first */
  readonly sec: readonly [MoveSection, MoveSection]
  /** Whether the second block was moved before the first, not the first past the second. */
  readonly isBackward: boolean
  /** How far the moved block went. */
  readonly delta: number
}

export function createMoveSections(
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
): MoveSections {
  const second = start + amount1
  return {
    sec: [
      { start, end: second - 1, amount: amount1 },
      { start: second, end: second + amount2 - 1, amount: amount2 },
    ],
    isBackward,
    delta: isBackward ? -amount1 : amount2,
  }
}

/** Where a row or column stands after the move. */
export function lineAfterMove(line: number, { sec: [first, second] }: MoveSections): number {
  if (isInSection(line, first)) return line + second.amount
  return isInSection(line, second) ? line - first.amount : line
}

export function isInSection(index: number, { start, end }: MoveSection): boolean {
  return start <= index && index <= end
}
