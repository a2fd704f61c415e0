import type { Rect } from '../dom/geometry.ts'
import { isContainingBlock } from './offset-parent.ts'

/**
 * The part of an element's inside that is on the screen: less what the elements around it cut off,
 * and the window. The whole inside if none of it is on the screen.
 */
export function getVisiblePart(element: HTMLElement): Rect {
  const inside = paddingBox(element)
  let part = inside
  for (const clipping of clippingAncestors(element)) part = overlap(part, paddingBox(clipping))
  const { clientWidth, clientHeight } = document.documentElement
  part = overlap(part, { left: 0, top: 0, right: clientWidth, bottom: clientHeight })
  return part.left < part.right && part.top < part.bottom ? part : inside
}

/**
 * Innermost first. An element with an absolute or fixed position is only cut off by those that it is
 * placed in.
 */
function* clippingAncestors(element: HTMLElement): Generator<HTMLElement, void> {
  let { position } = getComputedStyle(element)
  for (
    let node = element.parentElement;
    node && node !== document.body;
    node = node.parentElement
  ) {
    const style = getComputedStyle(node)
    const isStatic = style.position === 'static'
    const isPlacedIn =
      (position !== 'fixed' && (position !== 'absolute' || !isStatic)) || isContainingBlock(style)
    if (!isPlacedIn) continue
    if (style.overflowX !== 'visible' || style.overflowY !== 'visible') yield node
    position = style.position
  }
}

/** In the viewport, without the frame. */
function paddingBox(element: HTMLElement): Rect {
  const { left, top, width, height } = element.getBoundingClientRect()
  const { clientLeft, clientTop, offsetWidth, offsetHeight, clientWidth, clientHeight } = element
  return {
    left: left + clientLeft,
    top: top + clientTop,
    right: left + clientLeft + width - (offsetWidth - clientWidth),
    bottom: top + clientTop + height - (offsetHeight - clientHeight),
  }
}

function overlap(a: Rect, b: Rect): Rect {
  return {
    left: Math.max(a.left, b.left),
    top: Math.max(a.top, b.top),
    right: Math.min(a.right, b.right),
    bottom: Math.min(a.bottom, b.bottom),
  }
}
