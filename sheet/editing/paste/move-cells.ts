import type { CopiedRange } from '../../grid/clipboard/copy-paste-plugin.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { whenDone } from '../grid/when-done.ts'

/**
 * Moves cells that were cut to where the selection begins, unless one merged cell takes the place of another. Gives
 * where they are now, null where the edit was refused.
 */
export async function moveCutCells(
  grid: GridInstance,
  sheet: Sheet,
  { sheetId, range }: CopiedRange,
  selected: SheetRange,
): Promise<SheetRange | null> {
  const source = grid.getDataBridge()?.getWorkbook().getSheetById(sheetId)
  const isMerged = (place: Sheet | undefined, one: SheetRange) =>
    place !== undefined && !one.isSingle() && isOneCell(place, one)
  const isKept = isMerged(source, range) && isMerged(sheet, selected)
  const target = isKept ? selected : resize(selected, range)
  const edit = grid.getAction()?.moveRange?.(sheetId, range, sheet.sheetId, target)
  return (await whenDone(grid, edit)) ? target : null
}

/** Moves cells that were dragged by the edge of their selection. Gives where they are now, as `moveCutCells` does. */
export async function moveDraggedCells(
  grid: GridInstance,
  sheet: Sheet,
  source: SheetRange,
  dropped: SheetRange,
): Promise<SheetRange | null> {
  const { row, col } = dropped.getTopLeftCorner()
  const merged = sheet.getMergePlugin()?.getMergedRange(row, col)
  const target = merged?.includesRange(dropped) && isOneCell(sheet, source) ? merged : dropped
  const { sheetId } = sheet
  const edit = grid.getAction()?.moveRange?.(sheetId, source, sheetId, target, true)
  return (await whenDone(grid, edit)) ? target : null
}

function resize(place: SheetRange, size: SheetRange): SheetRange {
  const { row, col } = place.getTopLeftCorner()
  return new SheetRange(row, col, row + size.getHeight() - 1, col + size.getWidth() - 1)
}
