/*
 * Paints the part of the group outline that lies beside a single header, so a group's line is
 * pieced together from header to header. Each level has its own lane, and within it the header
 * gets either a fold button or a stretch of line. The header's bound gives the extent along the
 * axis, the lane the position across it.
 */
import type { Axis } from '../range/coord.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawFoldIcon } from './fold-icon.ts'
import {
  GROUP_ICON_HALF_SIZE,
  type GroupLevel,
  groupIconSize,
  outlineLanePosition,
} from './outline-levels.ts'
import type { SheetBound } from './render-types.ts'

const lineColor = '#BABCBE'

/** The lines and buttons beside one header, a lane for each level. */
export function drawGroupInfoArray(
  painter: CanvasDrawer,
  axis: Axis,
  levels: readonly GroupLevel[],
  header: SheetBound,
  clip?: SheetBound | null,
): void {
  if (levels.length === 0) return
  painter.withClip(clip, () => {
    for (const [at, level] of levels.entries()) {
      drawLevel(painter, axis, level, outlineLanePosition(at + 1), header)
    }
  })
}

function drawLevel(
  painter: CanvasDrawer,
  axis: Axis,
  { isFirst, isLast, icon }: GroupLevel,
  lane: number,
  header: SheetBound,
): void {
  const isRow = axis === 'row'
  const end = isRow ? header.y + header.height : header.x + header.width
  const start = isRow ? header.y : header.x
  // Rounded down to a whole pixel: a row from 20 to 45 has its middle at 32, not 32.5.
  const middle = Math.floor((start + end) / 2)
  const drawLine = (from: number, to: number): void => {
    if (isRow) painter.drawVerticalLine(lane, from, to, lineColor)
    else painter.drawHorizontalLine(lane, from, to, lineColor)
  }

  if (icon) {
    const [x, y] = isRow ? [lane, middle] : [middle, lane]
    drawFoldIcon(painter, x, y, { size: groupIconSize, collapsed: icon.isCollapse })
    // An open group's line starts at the button's edge and runs to the header's end, where the
    // next header's piece goes on. A collapsed one has no line.
    if (!icon.isCollapse) drawLine(middle + GROUP_ICON_HALF_SIZE, end)
    return
  }
  if (isFirst || isLast) {
    const tickEnd = lane + GROUP_ICON_HALF_SIZE
    if (isRow) painter.drawHorizontalLine(middle, lane, tickEnd, lineColor)
    else painter.drawVerticalLine(middle, lane, tickEnd, lineColor)
  }
  // The last header's line stops at the middle, where its tick is.
  drawLine(start, isLast ? middle : end)
}
