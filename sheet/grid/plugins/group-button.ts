import {
  GROUP_ICON_HALF_SIZE,
  type GroupLevel,
  outlineLanePosition,
} from '../../paint/outline-levels.ts'
import type { SheetBound } from '../../paint/render-types.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetPx } from '../geometry.ts'

export interface PressedGroup {
  /** from 1 */
  readonly level: number
  /** A line of the group. */
  readonly index: number
  readonly isFolded: boolean
}

/** The group whose button or line is at a point beside the header of the line `index`. */
export function findPressedGroup(
  axis: Axis,
  index: number,
  levels: readonly GroupLevel[],
  header: SheetBound,
  point: { readonly x: SheetPx; readonly y: SheetPx },
): PressedGroup | null {
  const isRow = axis === 'row'
  const [along, across] = isRow ? [point.y, point.x] : [point.x, point.y]
  const lane = levels.findIndex(
    (_, at) => Math.abs(across - outlineLanePosition(at + 1)) < GROUP_ICON_HALF_SIZE,
  )
  const shown = levels[lane]
  if (!shown) return null
  const start = isRow ? header.y : header.x
  const end = start + (isRow ? header.height : header.width)
  const middle = Math.floor((start + end) / 2)
  const isFolded = shown.icon?.isCollapse ?? false
  // A folded group has its button alone, another one also the line that goes on from it to the middle of the last header.
  const first = shown.icon ? middle - GROUP_ICON_HALF_SIZE : start
  const last = isFolded ? middle + GROUP_ICON_HALF_SIZE - 1 : shown.isLast ? middle : end
  if (along < first || along > last) return null
  // The button stands beside the line before the group.
  return { level: lane + 1, index: shown.icon ? index + 1 : index, isFolded }
}
