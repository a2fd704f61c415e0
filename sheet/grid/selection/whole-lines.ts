import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import { RangeType } from '../../range/range-place.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'

/** Whole rows or columns, as if they were selected by their headers. */
export function toWholeLines(sheet: Sheet, axis: Axis, { from, to }: Span): SheetRange {
  const lines = sheet.getLineRange(axis, from, to)
  lines.type = RangeType[axis]
  return lines
}
