import type { AlignManager, AlignResult, AlignTarget, ConstrainOptions } from './align-manager.ts'
import { formatAnchors, isBesideTarget, parseAnchors, toOtherSide } from './anchors.ts'
import { getView } from './container-view.ts'
import type { Placement } from './placement.ts'

/** px, about three rows: a list that may shrink stays on its side as long as this much of it shows. */
const readableHeight = 100

/**
 * Places the element as wished. Where it is too tall for that, it would cover its anchor or end out of
 * reach: then it goes to the side of the anchor with more room, and shrinks to fit.
 */
export function alignInView(
  manager: AlignManager,
  { el, anchor, containerEl }: { el: HTMLElement; anchor: AlignTarget; containerEl: HTMLElement },
  wish: Placement,
  constrain: boolean | ConstrainOptions,
): AlignResult {
  const alignAt = ({ pos, offset }: Placement, options: boolean | ConstrainOptions) =>
    manager.getAlignToXYv2(el, anchor, pos, { offset, containerEl, constrain: options })
  const aligned = alignAt(wish, constrain)
  if (constrain === false) return aligned

  const { scrollBeginPoint: viewTop, size: viewBottom } = getView(containerEl).y
  const { height } = el.getBoundingClientRect()
  const shownHeight = ({ y, constrainHeight = height }: AlignResult) =>
    Math.min(y + constrainHeight, viewBottom) - Math.max(y, viewTop)
  const mayShrink = aligned.constrainHeight !== undefined
  const enough = mayShrink ? Math.min(height, readableHeight) : height
  // Elements end between two pixels, which cuts off nothing.
  if (shownHeight(aligned) > enough - 1) return aligned

  const shrinking = { ...(constrain === true ? undefined : constrain), constrainHeight: true }
  const shrunk = alignAt(wish, shrinking)
  const otherSide = flipVertically(wish)
  const turned = otherSide && alignAt(otherSide, shrinking)
  return turned && shownHeight(turned) > shownHeight(shrunk) ? turned : shrunk
}

/** Above the target instead of below it, or the other way round; none for what stands beside it. */
function flipVertically({ pos, offset }: Placement): Placement | undefined {
  const anchors = parseAnchors(pos)
  if (!isBesideTarget(anchors, 'vertical')) return undefined
  return { pos: formatAnchors(toOtherSide(anchors, 'vertical')), offset: [offset[0], -offset[1]] }
}
