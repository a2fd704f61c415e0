import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'

/** Whether the range shows as one cell. */
export function isOneCell(sheet: Sheet, range: SheetRange): boolean {
  return range.isSingle() || !(sheet.getMergePlugin()?.isMultipleCells(range) ?? true)
}

/** What shows as one cell at the place. */
export function toCellRange(sheet: Sheet | null, { row, col }: Coord): SheetRange {
  return (
    sheet?.getMergePlugin()?.getMergedRange(row, col)?.clone() ?? new SheetRange(row, col, row, col)
  )
}
