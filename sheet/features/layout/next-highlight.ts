import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

/** How Enter and Tab go through a selection, with Shift backwards. */
export type HighlightDirection = 'down' | 'up' | 'right' | 'left'

/** Along one axis, and at its end on to the next line of the other. */
const courses: Readonly<Record<HighlightDirection, { axis: Axis; across: Axis; step: 1 | -1 }>> = {
  down: { axis: 'row', across: 'col', step: 1 },
  up: { axis: 'row', across: 'col', step: -1 },
  right: { axis: 'col', across: 'row', step: 1 },
  left: { axis: 'col', across: 'row', step: -1 },
}

/**
 * The next cell of the selection that can be seen, from `current` on. Undefined at the end of the selection: the
 * caller then goes on to the next one.
 */
export function nextHighlight(
  sheet: Sheet,
  selection: SheetRange,
  current: Coord,
  direction: HighlightDirection,
): Coord | undefined {
  const merges = sheet.getMergePlugin()
  const { axis, across, step } = courses[direction]
  const first = selection.getTopLeftCorner()
  const last = selection.getBottomRightCorner()
  const start = step === 1 ? first : last
  const end = step === 1 ? last : first
  const cell = { row: current.row, col: current.col }
  const isBeforeEnd = (on: Axis) => (end[on] - cell[on]) * step > 0
  for (;;) {
    if (isBeforeEnd(axis)) {
      cell[axis] += step
    } else {
      // Hidden lines are passed over whole here: many files hide all that they don't use, thousands of columns with a
      // million cells each. Along the other axis they are met one by one, but only at the end of a line that is seen.
      do {
        if (!isBeforeEnd(across)) return undefined
        cell[across] += step
      } while (sheet.isHiddenLine(across, cell[across]))
      cell[axis] = start[axis]
    }
    const { row, col } = cell
    if (!sheet.isHiddenCell(row, col) && !merges?.isMergeHidden(row, col)) return cell
  }
}
