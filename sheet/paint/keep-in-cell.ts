import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { type CellTextDesc, CellValueKind } from '../cell/cell-text-desc.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { Coord } from '../range/coord.ts'
import {
  findRoom,
  fitNumber,
  leastLineSqueeze,
  leastSqueeze,
  replaceNumber,
  squeezeInto,
} from './fit-text.ts'
import type { DrawnText } from './layout-cell.ts'
import { getOverflowWidth, indentOf } from './overflow-width.ts'
import type { RenderScene } from './render-scene.ts'
import type { RowNeighbours } from './row-neighbours.ts'

/** For a text that can't run over other cells, as in merged ones. `width` is that of all that is merged. */
export function fitIntoCell(
  sheet: Sheet,
  width: number,
  drawn: DrawnText,
  fore: CellForeDesc,
): void {
  if (fore.shrinks || fore.rotation || fore.repeats) return
  const room = findRoom(width, fore)
  if (!drawn.desc.isNumber()) {
    const isWrapped = drawn.desc.laidOut?.width !== undefined
    squeezeInto(fore, room, isWrapped ? leastLineSqueeze : leastSqueeze)
  } else if (!fitNumber(sheet, drawn, fore, room)) replaceNumber(sheet, drawn, fore, room)
}

/**
 * For texts that may run over other cells. Does what can be done to read one whole in its own, narrower cell, and
 * answers whether it stays there. That depends on the sheet alone: while the sheet is scrolled, nothing changes.
 */
export function keepInCell(
  { sheet, cols }: RenderScene,
  neighbours: RowNeighbours,
  { row, col }: Coord,
  drawn: DrawnText,
  fore: CellForeDesc,
): boolean {
  const width = cols.sizeOf(col)
  const room = findRoom(width, fore)
  const { wrap } = sheet.getComputedCellStyle(row, col).getAlignment()
  const [toLeft, toRight] = sheet.isRtl() ? ([1, -1] as const) : ([-1, 1] as const)
  if (drawn.desc.isNumber()) {
    if (fitNumber(sheet, drawn, fore, room)) return true
    const { right } = getOverflowWidth(width, drawn.block, 'left', pivotIndentWidth(fore))
    if (wrap || neighbours.findFreeRoom(row, col, toRight, right) < right) {
      replaceNumber(sheet, drawn, fore, room)
      return true
    }
    // So that its first digits show. The room that a format stretches is gone.
    fore.beginAtLeft()
    fore.fill = null
    return false
  }
  if (beginsAtLeft(drawn.desc, fore)) fore.beginAtLeft()
  if (wrap) {
    squeezeInto(fore, room, leastLineSqueeze)
    return true
  }
  const { left, right } = getOverflowWidth(width, drawn.block, fore.halign, indentOf(fore))
  const isStopped =
    (left > 0 && neighbours.findFreeRoom(row, col, toLeft, 1) === 0) ||
    (right > 0 && neighbours.findFreeRoom(row, col, toRight, 1) === 0)
  return isStopped && squeezeInto(fore, room)
}

/** Whether a text that doesn't fit shows its first letters, whatever its alignment. */
function beginsAtLeft(desc: CellTextDesc, fore: CellForeDesc): boolean {
  return desc.t === CellValueKind.BOOL || pivotIndentWidth(fore) > 0
}
