import type { DrawingPosition } from '../../model/plugin/drawing-position.ts'
import type { DrawingPx, LayoutPx } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'

export interface Rect<Unit extends number = LayoutPx> {
  readonly top: Unit
  readonly left: Unit
  readonly width: Unit
  readonly height: Unit
}

/** Where a drawing stands in the unscrolled grid, at the current zoom. */
export function getRenderPosition({ viewport }: SheetView, position: DrawingPosition): Rect {
  const { top, left, width, height } = viewport.drawingPositions.toAbsolutePosition(position)
  const zoom = viewport.getZoomLevel()
  return {
    top: Math.round(top * zoom) + viewport.getTopOffset(),
    left: Math.round(left * zoom) + viewport.getLeftOffset(),
    width: zoomSize(width, zoom),
    height: zoomSize(height, zoom),
  }
}

/** A thin line still shows in a small sheet. What has no size, as among hidden rows, gets none. */
function zoomSize(size: DrawingPx, zoom: number): LayoutPx {
  return size > 0 ? Math.max(Math.round(size * zoom), 1) : 0
}

/** The other way round: px at zoom 1 from the first cell. */
export function getStoredRect({ viewport }: SheetView, rect: Rect): Rect<DrawingPx> {
  const zoom = viewport.getZoomLevel()
  return {
    top: Math.round((rect.top - viewport.getTopOffset()) / zoom),
    left: Math.round((rect.left - viewport.getLeftOffset()) / zoom),
    width: Math.round(rect.width / zoom),
    height: Math.round(rect.height / zoom),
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

/** Whether a place shows, or will after scrolling by half a view. What begins among frozen lines does. */
export function isNearView({ scroller }: SheetView, rect: Rect): boolean {
  const isNear = (start: number, end: number, scroll: number, size: number, frozen: number) =>
    start < frozen || (end > scroll - size / 2 && start < scroll + size * 1.5)
  return (
    isNear(
      rect.top,
      rect.top + rect.height,
      scroller.getScrollTop(),
      scroller.getViewHeight(),
      scroller.getFrozenHeight(),
    ) &&
    isNear(
      rect.left,
      rect.left + rect.width,
      scroller.getScrollLeft(),
      scroller.getViewWidth(),
      scroller.getFrozenWidth(),
    )
  )
}
