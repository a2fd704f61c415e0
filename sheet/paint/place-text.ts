import type { HorizontalAlignment, VerticalAlignment } from '../cell/cell-fore-desc.ts'
import type { SheetBound } from './render-types.ts'

/** px between the cell's left and right edge and its text */
export const inset = 4
/** px above and below a text */
const topInset = 2
/** px that a row is higher than its text */
export const textMargin = 2 * topInset
/** px of the grid line, which lies inside the cell along its right and lower edge */
export const gridLineWidth = 1

/** The left edge of something `width` px wide in a room that begins at `x`. */
export function placeAcross(
  halign: HorizontalAlignment,
  width: number,
  x: number,
  roomWidth: number,
): number {
  if (halign === 'right') return x + roomWidth - gridLineWidth - inset - width
  if (halign === 'center') return x + Math.round((roomWidth - width) / 2)
  return x + inset
}

/** The upper edge of something `height` px high. */
export function placeDown(valign: VerticalAlignment, height: number, room: SheetBound): number {
  if (valign === 'top') return room.y + topInset
  if (valign === 'bottom') return room.y + room.height - gridLineWidth - topInset - height
  return room.y + Math.round((room.height - height) / 2)
}
