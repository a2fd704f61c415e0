import scrollIntoView, { type StandardBehaviorOptions } from 'scroll-into-view-if-needed'
import { isRightToLeft } from './is-right-to-left.ts'

const scrollableOverflow = new Set(['scroll', 'auto', 'overlay'])

/** Whether the element may scroll vertically, whatever the size of its content. */
export function isScroll(element: Element): boolean {
  return scrollableOverflow.has(getComputedStyle(element).overflowY)
}

/** The nearest scrolling element around this one, or itself; at last the page's root. */
export function getScrollContainer(element: Element): Element | undefined {
  for (const container of scrollContainers(element)) return container
  return undefined
}

/** All scrolling elements around this one, or itself, innermost first; the page's root is the last. */
export function getAllScrollContainer(element: Element): Element[] {
  return [...scrollContainers(element)]
}

function* scrollContainers(element: Element): Generator<Element, void> {
  for (let node: Element | null = element; node; node = node.parentElement) {
    if (node === document.documentElement || isScroll(node)) yield node
  }
}

/** Scrolls the element into view, by default no further than needed. */
export function scrollTo(element: Element, options?: StandardBehaviorOptions): void {
  scrollIntoView(element, { behavior: 'auto', inline: 'nearest', block: 'nearest', ...options })
}

/**
 * Scrolls the container alone, up or down, and no further than needed. `scrollTo` can fail here: in a
 * page that stands in a frame, its library takes content that is taller than the frame for a scroll area
 * of its own, and stops there.
 */
export function scrollWithin(container: Element, element: Element): void {
  const view = container.getBoundingClientRect()
  const { top, bottom } = element.getBoundingClientRect()
  const above = top - view.top
  const below = bottom - view.bottom
  if (above < 0) container.scrollTop += above
  else if (below > 0) container.scrollTop += Math.min(above, below)
}

/**
 * px to add to `scrollLeft` to have the position from the left end: on a right-to-left page it counts
 * from the right end and is negative. `width` is that of the view.
 */
export function hiddenAtLeft(view: HTMLElement, width: number): number {
  const hidden = view.scrollWidth - width
  return hidden > 0 && isRightToLeft(view) ? hidden : 0
}
