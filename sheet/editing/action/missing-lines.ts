import type { Workbook } from '../../model/workbook/workbook.ts'
import { axes } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createInsertRowColCommand } from '../commands/line-commands.ts'

/** The lines that a sheet lacks for the ranges */
export function createMissingLines(
  workbook: Workbook,
  sheetId: string,
  ranges: readonly SheetRange[],
): CommandRecord[] {
  const { rowCount: row, colCount: col } = workbook.getSheetDimension(sheetId)
  const counts = { row, col }
  const corners = ranges.map(range => range.getBottomRightCorner())
  return axes.flatMap(axis => {
    const count = counts[axis]
    const missing = Math.max(...corners.map(corner => corner[axis] + 1)) - count
    return missing > 0 ? createInsertRowColCommand(sheetId, axis, count, missing, count - 1) : []
  })
}
