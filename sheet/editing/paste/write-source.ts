/*
 * Carries out a paste: it shapes the source, finds the area to fill, places the block there,
 * copies any pivot tables and hands everything to the grid as one edit. The area is returned only
 * once that edit is done.
 */
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { whenDone } from '../grid/when-done.ts'
import { copyPivotTables } from './copied-pivot-tables.ts'
import { findPasteArea } from './paste-area.ts'
import { isOneCellSource, type PasteSource, transpose } from './paste-source.ts'
import { SourcePlacer } from './place-source.ts'
import type { PasteKind } from './read-clipboard.ts'

/** Writes a block into the sheet. Gives the cells that it fills there, null where the edit was refused. */
export async function writeSource(
  grid: GridInstance,
  sheet: Sheet,
  given: PasteSource,
  target: SheetRange,
  kind: PasteKind,
): Promise<SheetRange | null> {
  // Comes first because the area and the block are both worked out from the turned source.
  const source = kind === 'transpose' ? transpose(given) : given
  const isFormatOnly = kind === 'format'
  if (isFormatOnly && !source.format) return null
  const options = { isFormatOnly, isOneCell: isOneCellSource(source) }
  const area = findPasteArea(sheet, target, source, options)
  const block = new SourcePlacer(sheet, area, source).place(kind)
  const { pivotTables } = source
  // Waits for the copies, as the edit below takes them along with the cells.
  const tables = pivotTables && (await copyPivotTables(grid, pivotTables, sheet.sheetId))
  const edit = grid.getAction()?.pasteRange?.(sheet.sheetId, area, block, tables)
  return (await whenDone(grid, edit)) ? area : null
}
