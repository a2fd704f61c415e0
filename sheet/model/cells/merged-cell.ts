import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Sheet } from './sheet.ts'

/** Whether the range, whose `from` is its upper left corner, shows as one cell. */
export function isOneCell(sheet: Sheet | null, range: SheetRange): boolean {
  return range.isSingle() || !(sheet?.getMergePlugin()?.isMultipleCells(range) ?? true)
}

/** The merged cells that the place belongs to, or the cell alone. */
export function toCellRange(sheet: Sheet | null, { row, col }: Coord): SheetRange {
  return (
    sheet?.getMergePlugin()?.getMergedRange(row, col)?.clone() ?? new SheetRange(row, col, row, col)
  )
}
