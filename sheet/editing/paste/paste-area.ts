import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { BlockSize } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'

interface PasteAreaOptions {
  /** A format without content fills all of a larger selection. */
  readonly isFormatOnly: boolean
  /** What is pasted is one cell, perhaps merged from several. */
  readonly isOneCell: boolean
}

/** Where the block goes: as often into the selection as it fits in wholly, at least once. */
export function findPasteArea(
  sheet: Sheet,
  selected: SheetRange,
  block: BlockSize,
  options: PasteAreaOptions,
): SheetRange {
  const [top, left, bottom, right] = selected.toArray()
  const area = new SheetRange(top, left, bottom, right)
  const isOneTarget = isOneCell(sheet, area)
  if (options.isOneCell && isOneTarget && !area.isSingle()) return area
  if (options.isFormatOnly && !isOneTarget) return area
  const repeat = (room: number, size: number) => Math.max(Math.floor(room / size), 1) * size
  const visible = area.listRows().filter(row => !sheet.isFilteredRow(row)).length
  let rowsLeft = repeat(visible, block.height)
  let row = top - 1
  while (rowsLeft > 0) {
    row += 1
    if (!sheet.isFilteredRow(row)) rowsLeft -= 1
  }
  return new SheetRange(top, left, row, left + repeat(right - left + 1, block.width) - 1)
}
