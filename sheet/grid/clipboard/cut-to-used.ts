import { runToEnd } from '#common/waiting/run-in-slices.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { seekUsedEnd } from '../../model/cells/used-cells.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

/** Along which axes the range has all lines of the sheet: "row" for whole columns. */
export function listWholeAxes(sheet: Sheet, range: SheetRange): Axis[] {
  return axes.filter(axis => range.getSize(axis) === sheet.countLines(axis))
}

/**
 * The range, but whole rows and columns end with the last cell of the sheet that has something to show. They keep
 * `least` lines, as far as they have them.
 */
export function cutToUsed(
  sheet: Sheet,
  range: SheetRange,
  least?: { readonly row: number; readonly col: number },
): SheetRange {
  return runToEnd(seekUsedPart(sheet, range, least))
}

/** As `cutToUsed`, row by row. */
export function* seekUsedPart(
  sheet: Sheet,
  range: SheetRange,
  least = { row: 1, col: 1 },
): Generator<undefined, SheetRange> {
  const whole = listWholeAxes(sheet, range)
  if (whole.length === 0) return range
  const cut = range.clone().normalize()
  const end = yield* seekUsedEnd(sheet)
  for (const axis of whole) {
    cut.to[axis] = Math.min(cut.to[axis], Math.max(end[axis], least[axis] - 1))
  }
  return cut
}
