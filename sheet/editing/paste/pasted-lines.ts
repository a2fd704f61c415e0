import { cutToUsed, listWholeAxes } from '../../grid/clipboard/cut-to-used.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { findUsedEnd } from '../../model/cells/used-cells.ts'
import type { BlockSize } from '../../model/workbook/snapshot.ts'
import { otherAxis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { PasteKind } from './read-clipboard.ts'

/** Whole rows or columns that are pasted */
interface PastedLines {
  /** What is read of them: as far as they, or the cells that they take the place of, hold anything */
  readonly range: SheetRange
  readonly size: BlockSize
  /**
   * The selected cells, cut to the first row where whole columns are pasted, and to the first column for whole
   * rows. Else these would be repeated to fill the selection.
   */
  readonly target: SheetRange
}

interface SheetCells {
  readonly sheet: Sheet
  readonly range: SheetRange
}

/** Undefined where the copied cells are no whole rows or columns of their sheet. */
export function findPastedLines(
  copied: SheetCells,
  selected: SheetCells,
  kind: PasteKind,
): PastedLines | undefined {
  const whole = listWholeAxes(copied.sheet, copied.range)
  if (whole.length === 0) return undefined
  const isTurned = kind === 'transpose'
  const target = selected.range.clone()
  for (const axis of whole) {
    const along = isTurned ? otherAxis(axis) : axis
    target.to[along] = target.from[along]
  }
  const end = findUsedEnd(selected.sheet)
  const room = { row: end.row - target.from.row + 1, col: end.col - target.from.col + 1 }
  const least = isTurned ? { row: room.col, col: room.row } : room
  const read = cutToUsed(copied.sheet, copied.range, least)
  return { range: read, size: { height: read.getHeight(), width: read.getWidth() }, target }
}
