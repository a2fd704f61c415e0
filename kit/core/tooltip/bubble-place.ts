import type { AlignManager, AlignTarget, Point } from '../align/align-manager.ts'
import { getArrowPlacement } from '../align/anchors.ts'
import { inReadingDirection } from '../align/placement.ts'

/** Where a bubble stands, and its arrow on it. */
export interface BubblePlace {
  /** px in the container */
  x: number
  y: number
  arrowPlacement: string
  /** px by which the arrow is moved along its side, to point at the target still */
  arrowShift: number
}

interface PlacedElements {
  readonly bubble: HTMLElement
  readonly target: AlignTarget
  readonly containerEl: HTMLElement
}

interface PlaceWish {
  /** the corner or side of the bubble, and that of the target on which it goes */
  readonly align: string
  readonly offset: Point
  readonly hasArrow: boolean
}

/** px by which an arrow keeps the bubble away from its target */
const arrowRoom = 9

/** By the side of the bubble on which the arrow is: at its top, the bubble moves down. */
const arrowOffsets = new Map<string | undefined, Point>([
  ['top', [0, arrowRoom]],
  ['bottom', [0, -arrowRoom]],
  ['left', [arrowRoom, 0]],
  ['right', [-arrowRoom, 0]],
])

/** Works out the place of a bubble that is drawn at the container's corner. */
export function placeBubble(
  manager: AlignManager,
  { bubble, target, containerEl }: PlacedElements,
  { align, offset: wanted, hasArrow }: PlaceWish,
): BubblePlace {
  const { pos, offset } = inReadingDirection(
    { pos: align, offset: hasArrow ? clearOfArrow(align, wanted) : wanted },
    containerEl,
  )
  const aligned = manager.getAlignToXYv2(bubble, target, pos, { offset, containerEl })
  const { x, y, anchor, arrowPlacement } = aligned
  if (!hasArrow) return { x, y, arrowPlacement, arrowShift: 0 }
  const free = manager.getAlignToXYv2(bubble, target, anchor, {
    offset,
    containerEl,
    constrain: false,
  })
  // The opposite of how far the bubble was pushed back into view
  const arrowShift = /^(top|bottom)/.test(arrowPlacement) ? free.x - x : free.y - y
  return { x, y, arrowPlacement, arrowShift }
}

function clearOfArrow(align: string, [x, y]: Point): Point {
  const [side] = getArrowPlacement(align).split('-')
  const [moreX, moreY] = arrowOffsets.get(side) ?? [0, 0]
  return [x + moreX, y + moreY]
}
