import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

/**
 * Has the element go on in a new segment, which takes the child and all that follow it; none without a child.
 * It has no place in the page yet, and the sizes of both are still to be set.
 */
export function continueElement(element: Element, child?: Element): Element {
  const container = findChildContainer(element)!
  const next = child ? cutContainer(element, container, child) : copyAround(element, container)
  const segment = new PmElement(next.element)
  segment.setClonedInfo(element)
  segment.setChildContainer(next.container)
  PmElement.fly(element)!.insertNextSegment(next.element)
  return next.element
}

interface Copy {
  readonly element: Element
  readonly container: Element
}

function cutContainer(element: Element, container: Element, child: Element): Copy {
  if (container === element) {
    const copy = copyAround(element, container)
    moveUntil(container, null, copy.container, child)
    return copy
  }
  // The rest may go over hundreds of pages, so it keeps its container and only what fits is moved.
  const front = container.cloneNode(false) as Element
  moveUntil(container, child, front)
  container.replaceWith(front)
  // By the shared handle, which may have remembered the old container.
  PmElement.fly(element)!.setChildContainer(front)
  return copyAround(element, front, container)
}

/** Copies the elements from the container up, and what stands beside the container. */
function copyAround(
  element: Element,
  container: Element,
  newContainer = container.cloneNode(false) as Element,
): Copy {
  let inner = newContainer
  for (let at = container; at !== element; at = at.parentElement!) {
    const outer = at.parentElement!
    const copy = outer.cloneNode(false) as Element
    for (const sibling of outer.childNodes) {
      copy.append(sibling === at ? inner : sibling.cloneNode(true))
    }
    inner = copy
  }
  return { element: inner, container: newContainer }
}

export function moveUntil(
  from: Element,
  end: ChildNode | null,
  to: Element,
  start: ChildNode | null = from.firstChild,
): void {
  for (let at = start; at && at !== end; ) {
    const next: ChildNode | null = at.nextSibling
    to.append(at)
    at = next
  }
}
