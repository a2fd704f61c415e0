import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'

/** The first line that isn't hidden, from `index` on: forwards for a `direction` of 1, backwards for -1. */
export function findShownLine(
  sheet: Sheet,
  axis: Axis,
  index: number,
  direction: number,
): number | undefined {
  const count = sheet.countLines(axis)
  let line = index
  while (line >= 0 && line < count && sheet.isHiddenLine(axis, line)) line += direction
  return line >= 0 && line < count ? line : undefined
}
