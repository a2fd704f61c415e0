import { Message } from '../../model/workbook/message.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { axes, boundingCoords, type Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createInsertRowColCommand } from '../commands/line-commands.ts'
import { demand } from './refusal.ts'

/** The lowest row and the last column that the ranges reach */
const findLastCell = (ranges: readonly SheetRange[]): Coord =>
  boundingCoords(ranges.map(range => range.getBottomRightCorner())).to

/** Refuses what would make the sheet larger than it may be. */
export function demandRoom(
  workbook: Workbook,
  sheetId: string,
  ranges: readonly SheetRange[],
): void {
  const { row, col } = findLastCell(ranges)
  const isAvailable = workbook.isDimensionAvailable(sheetId, row + 1, col + 1)
  demand(isAvailable, Message.EXCEED_CELL_QUOTA)
}

/** The lines that a sheet lacks for the ranges */
export function createMissingLines(
  workbook: Workbook,
  sheetId: string,
  ranges: readonly SheetRange[],
): CommandRecord[] {
  const { rowCount: row, colCount: col } = workbook.getSheetDimension(sheetId)
  const counts = { row, col }
  const last = findLastCell(ranges)
  return axes.flatMap(axis => {
    const count = counts[axis]
    const missing = last[axis] + 1 - count
    return missing > 0 ? createInsertRowColCommand(sheetId, axis, count, missing, count - 1) : []
  })
}
