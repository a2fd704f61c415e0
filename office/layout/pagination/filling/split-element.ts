import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  isFirstSegment,
  linkSegment,
  previousSegment,
} from '#office/view/core/pm-element/segments.ts'

/** The two segments that stand where one stood. Their sizes are still to be set. */
export interface Split {
  readonly front: Element
  readonly rest: Element
}

/**
 * Puts the new segment, still empty, where it is to stay: the rest of a first one, or what stands before a
 * later one. Filled first, it would be moved with all that is in it once for each element around.
 */
export type PlaceAdded = (added: Element) => void

/**
 * Cuts the element before the child; without one, all of it stays in front. The first segment is the one
 * that the node knows, so it always is the front. Of a later one the rest stays where it is: it may go over
 * hundreds of pages, and moving it for each of them would take minutes.
 */
export function splitElement(
  element: Element,
  child?: ChildNode | null,
  place?: PlaceAdded,
): Split {
  const isFirst = isFirstSegment(element)
  if (child && !isFirst) {
    const front = addSegment(element, 'before', place)
    moveNodes(findChildContainer(element)!.firstChild, child, findChildContainer(front)!)
    return { front, rest: element }
  }
  const rest = addSegment(element, 'after', isFirst ? place : undefined)
  if (child) moveNodes(child, null, findChildContainer(rest)!)
  return { front: element, rest }
}

/** Makes an empty segment, which goes on after the element or comes before it. */
export function addSegment(
  element: Element,
  side: 'before' | 'after',
  place: PlaceAdded = added => element[side](added),
): Element {
  const { copy, container } = copyAround(element, findChildContainer(element)!)
  const added = new PmElement(copy)
  added.setClonedInfo(element)
  added.setChildContainer(container)
  if (side === 'after') {
    new PmElement(element).insertNextSegment(copy)
    place(copy)
    return copy
  }
  linkSegment(previousSegment(element), copy)
  linkSegment(copy, element)
  place(copy)
  return copy
}

/** Copies the elements from the container up, and what stands beside them. */
function copyAround(element: Element, container: Element) {
  const newContainer = container.cloneNode(false) as Element
  let copy = newContainer
  for (let at = container; at !== element; at = at.parentElement!) {
    const outer = at.parentElement!
    const outerCopy = outer.cloneNode(false) as Element
    for (const sibling of outer.childNodes) {
      outerCopy.append(sibling === at ? copy : sibling.cloneNode(true))
    }
    copy = outerCopy
  }
  return { copy, container: newContainer }
}

/** Moves the first node and those after it, up to the end. */
export function moveNodes(first: ChildNode | null, end: ChildNode | null, to: ParentNode): void {
  for (let at = first; at && at !== end; ) {
    const next: ChildNode | null = at.nextSibling
    to.append(at)
    at = next
  }
}
