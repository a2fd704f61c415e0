import type { Axis } from '../range/coord.ts'
import { HEADER_SELECT_FILL, SIGN_COLOR } from '../shared/grid-look.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import type { SheetBound } from './render-types.ts'

/** px at zoom 1 of the box in which the arrow is. It shows while the pointer is over it. */
export const arrowBoxSize = 10
const boxBorder = '#D8DADC'
const hoveredArrow = '#2DB37B'

/**
 * The arrow on a header beside which lines are hidden: at its end where they follow, else at its start.
 */
export function drawArrowSpreader(
  painter: CanvasDrawer,
  axis: Axis,
  isAtEnd: boolean,
  header: SheetBound,
  clip: SheetBound | null,
  hover: boolean,
): void {
  const { x, y, width, height } = header
  const isRow = axis === 'row'
  const edge = (isRow ? y : x) + (isAtEnd ? (isRow ? height : width) : 0)
  const inward = isAtEnd ? -1 : 1
  /** A point by its distance from the edge, and from the header's corner. */
  const point = (depth: number, along: number): readonly [number, number] =>
    isRow ? [x + along, edge + inward * depth] : [edge + inward * depth, y + along]
  painter.withClip(clip, () => {
    if (hover) {
      const box = {
        x: isRow || !isAtEnd ? x : edge - arrowBoxSize,
        y: isRow && isAtEnd ? edge - arrowBoxSize : y,
        width: arrowBoxSize,
        height: arrowBoxSize,
      }
      painter.fillBound(box, boxBorder)
      painter.fillBound(
        { x: box.x + 1, y: box.y + 1, width: arrowBoxSize - 2, height: arrowBoxSize - 2 },
        HEADER_SELECT_FILL,
      )
    }
    painter.fillPolygon(hover ? hoveredArrow : SIGN_COLOR, point(4, 3), point(7, 6), point(4, 9))
  })
}
