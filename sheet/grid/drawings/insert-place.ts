import type { DrawingPosition } from '../../model/plugin/drawing-position.ts'
import type { DrawingRecord } from '../../model/plugin/drawing-record.ts'
import type { DrawingPx } from '../geometry.ts'
import type { GridInstance } from '../grid-instance.ts'
import { getStoredRect, type Rect } from './drawing-rect.ts'

type Place = Pick<Rect<DrawingPx>, 'top' | 'left'>

/** px between drawings that are put into the same place */
const cascade = 15

/** Where a new drawing goes: to the selected cell or drawing, beside others that lie there. */
export function findInsertPlace(
  grid: GridInstance,
  drawings: readonly DrawingRecord[],
  selected: DrawingPosition | null | undefined,
): Place {
  const { drawingPositions } = grid.view.viewport
  let { top, left } = findSelectedPlace(grid, selected)
  const taken = new Set(
    drawings.map(drawing => {
      const place = drawingPositions.toAbsolutePosition(drawing.getPosition())
      return `${place.top} ${place.left}`
    }),
  )
  while (taken.has(`${top} ${left}`)) {
    top += cascade
    left += cascade
  }
  return { top, left }
}

/** Of the selected cell or drawing, else of the first cell in view. */
function findSelectedPlace(grid: GridInstance, drawing: DrawingPosition | null | undefined): Place {
  const { viewport } = grid.view
  const cell = grid.getSelectedRange()?.from
  if (!cell && drawing) return viewport.drawingPositions.toAbsolutePosition(drawing)
  const { row, col } = cell ?? { row: grid.getFirstVisibleRow(), col: grid.getFirstVisibleCol() }
  const [top, left] = [viewport.getRowOffset(row)!, viewport.getColOffset(col)!]
  return getStoredRect(grid.view, { top, left, width: 0, height: 0 })
}
