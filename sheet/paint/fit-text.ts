import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { DrawnText } from './layout-cell.ts'
import { roundToNarrow, roundToWidth, shortenToWidth } from './narrow-numbers.ts'
import { gridLineWidth, inset } from './place-text.ts'

/**
 * Letters may be narrowed down to this part of their width. Columns are mostly as wide as their longest text was on the
 * author's device, and the fonts of another one need some more.
 */
export const leastSqueeze = 0.88
/** The same for wrapped lines, where the height of their row says that the text had one line less */
export const leastLineSqueeze = 0.8
/** The same for numbers that could have fewer decimals instead */
const leastNumberSqueeze = 0.97

/** px of a cell's width that its text may take up. The grid line, a margin and buttons need the rest. */
export function findRoom(cellWidth: number, fore: CellForeDesc): number {
  return cellWidth - gridLineWidth - inset - fore.rightPadding - pivotIndentWidth(fore)
}

/** Leaves out the arrow of a list of values where the text needs its room: only those who edit miss it. */
export function makeRoomForText(fore: CellForeDesc, cellWidth: number): void {
  if (!(fore.dropdown instanceof ValidationDropdownButton) || fore.rotation) return
  if (fore.text && fore.text.getWidth() > findRoom(cellWidth, fore)) fore.dropdown = null
}

/** Whether the text fits, if need be with narrower letters. */
export function squeezeInto(fore: CellForeDesc, room: number, least = leastSqueeze): boolean {
  const width = fore.text?.getWidth() ?? 0
  if (width <= room) return true
  if (room < least * width) return false
  fore.squeeze = room / width
  return true
}

/** Whether the number fits, if need be with fewer decimals or narrower digits. */
export function fitNumber(
  sheet: Sheet,
  number: DrawnText,
  fore: CellForeDesc,
  room: number,
): boolean {
  if (room <= 0) return false
  return (
    squeezeInto(fore, room, leastNumberSqueeze) ||
    showInstead(fore, roundToWidth(sheet, number, room)) ||
    squeezeInto(fore, room) ||
    (showInstead(fore, roundToNarrow(sheet, number, room / leastSqueeze)) &&
      squeezeInto(fore, room))
  )
}

/** For numbers that nothing else makes fit. */
export function replaceNumber(
  sheet: Sheet,
  number: DrawnText,
  fore: CellForeDesc,
  room: number,
): void {
  // Not even a number sign would show, and a sheet may have thousands of such cells in view.
  if (room <= 0) fore.text = null
  else showInstead(fore, shortenToWidth(sheet, number, room))
}

function showInstead(fore: CellForeDesc, text: TextBlock | null): boolean {
  if (!text) return false
  fore.text = text
  fore.fill = null
  return true
}
