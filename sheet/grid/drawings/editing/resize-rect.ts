import type { LayoutPx } from '../../geometry.ts'
import type { Rect } from '../drawing-rect.ts'

/** The sides that each handle moves: two at a corner, else one. */
export const directions = ['nw', 'ne', 'se', 'sw', 'n', 'e', 's', 'w'] as const
export type Direction = (typeof directions)[number]

/** Where the sheet's cells begin and end in the unscrolled grid. */
export interface SheetBounds {
  readonly top: LayoutPx
  readonly left: LayoutPx
  readonly bottom: LayoutPx
  readonly right: LayoutPx
}

/** px that a drawing keeps in both directions */
const leastSize = 20
/** px that stay free before the sheet's end */
const margin = 5

/**
 * The drawing after one of its handles was dragged so far. A corner keeps the proportions, which a straight line, without a
 * width or height, doesn't have. The side that isn't dragged stays where it is.
 */
export function resizeRect(
  rect: Rect,
  direction: Direction,
  { dx, dy }: { readonly dx: number; readonly dy: number },
  bounds: SheetBounds,
): Rect {
  const isWest = direction.includes('w')
  const isNorth = direction.includes('n')
  const mostWidth = isWest
    ? rect.left + rect.width - bounds.left
    : bounds.right - rect.left - margin
  const mostHeight = isNorth
    ? rect.top + rect.height - bounds.top
    : bounds.bottom - rect.top - margin
  const movesAcross = isWest || direction.includes('e')
  const movesDown = isNorth || direction.includes('s')
  const grow = (size: number, by: number, most: number) =>
    Math.max(Math.min(size + by, most), leastSize)
  let width = movesAcross ? grow(rect.width, isWest ? -dx : dx, mostWidth) : rect.width
  let height = movesDown ? grow(rect.height, isNorth ? -dy : dy, mostHeight) : rect.height
  if (movesAcross && movesDown && rect.width > 0 && rect.height > 0) {
    const wanted = Math.max(width / rect.width, height / rect.height)
    const most = Math.min(mostWidth / rect.width, mostHeight / rect.height)
    const scale = Math.max(Math.min(wanted, most), leastSize / rect.width, leastSize / rect.height)
    width = rect.width * scale
    height = rect.height * scale
  }
  return {
    left: isWest ? rect.left + rect.width - width : rect.left,
    top: isNorth ? rect.top + rect.height - height : rect.top,
    width,
    height,
  }
}

/** Right-to-left sheets are mirrored, and so is the side that a handle moves. */
export function mirrorDirection(direction: Direction): Direction {
  const mirrored = direction.replace(/[ew]/, side => (side === 'e' ? 'w' : 'e'))
  return mirrored as Direction
}
