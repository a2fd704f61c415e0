import type { DrawingPosition } from '../../model/plugin/drawing-record.ts'
import type { LayoutPx } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'

export interface Rect {
  readonly top: LayoutPx
  readonly left: LayoutPx
  readonly width: LayoutPx
  readonly height: LayoutPx
}

/** Where a drawing stands in the unscrolled grid, at the current zoom. */
export function getRenderPosition({ viewport }: SheetView, position: DrawingPosition): Rect {
  const { top, left, width, height } = viewport.drawingPositions.toAbsolutePosition(position)
  const zoom = viewport.getZoomLevel()
  return {
    top: Math.round(top * zoom) + viewport.getTopOffset(),
    left: Math.round(left * zoom) + viewport.getLeftOffset(),
    width: Math.round(width * zoom),
    height: Math.round(height * zoom),
  }
}

/** Drawings end with the sheet. One that is larger begins where the sheet begins. */
export function keepInSheet({ viewport }: SheetView, { top, left, width, height }: Rect): Rect {
  return {
    top: Math.max(Math.min(top, viewport.getBottomOffset() - height), viewport.getTopOffset()),
    left: Math.max(Math.min(left, viewport.getRightOffset() - width), viewport.getLeftOffset()),
    width,
    height,
  }
}
