import type { Size } from '#common/size.ts'
import type { Bound } from '../../grid/geometry.ts'
import { SCROLLBAR_SIZE } from '../../grid/view/scroll-state.ts'
import { SheetConstants } from '../../shared/constants.ts'

/** Where the editor lies */
export interface EditorFrame {
  /** px of the grid */
  readonly top: number
  readonly left: number
  /** Its size: px before the zoom */
  readonly minWidth: number
  readonly maxWidth: number
  readonly minHeight: number
  readonly maxHeight: number
}

/** px that stay free between the largest editor and the edges of the view */
const margin = { right: 9, bottom: 2 } as const

/** Over the cell and its borders. The editor grows with its text as far as the view reaches. */
export function placeEditor(
  cell: Bound,
  view: Size,
  { zoom, isRtl }: { readonly zoom: number; readonly isRtl: boolean },
): EditorFrame {
  // In a sheet from the right `x` counts from there, and the scroll bar stands at the left.
  const left = isRtl ? view.width - cell.x - cell.width + SCROLLBAR_SIZE : cell.x - 1
  const top = cell.y - 1
  const room = view.height - top - margin.bottom
  const maxHeight = Math.max(room, SheetConstants.ROW_HEIGHT) / zoom
  const maxWidth = (view.width - left - margin.right) / zoom
  return {
    top,
    left,
    maxHeight,
    maxWidth,
    minHeight: Math.min((cell.height + 1) / zoom, maxHeight),
    minWidth: Math.min((cell.width + 1) / zoom, maxWidth),
  }
}
