/*
 * Walks the tree of elements that layout knows, passing over others such as marks, decorations and
 * widgets. Going down takes two steps, first to the container of the children and then to a child
 * in it; the sibling functions stay among the direct children of one parent.
 */
import { isContentElement, isPmElement } from './element-kinds.ts'
import { ensureRecord, peekRecord } from './element-record.ts'

/** The element that holds the children, which may lie deep inside. */
export function findChildContainer(element: Element): Element | undefined {
  // Only `setChildContainer` fills this; a container found by the search below is looked up anew
  // each time.
  const known = peekRecord(element)?.childContainer
  if (known) return known
  if (element.hasAttribute('pm-container') || isContentElement(element)) return element
  return element.querySelector('[pm-container]') ?? undefined
}

export function setChildContainer(element: Element, container: Element): void {
  // The attribute lets the search find the container even without the record.
  container.setAttribute('pm-container', 'true')
  ensureRecord(element).childContainer = container
}

export function firstPmChild(container: Element): Element | undefined {
  return atOrAfter(container.firstElementChild)
}

export function lastPmChild(container: Element): Element | undefined {
  return atOrBefore(container.lastElementChild)
}

export function nextPmSibling(element: Element): Element | undefined {
  return atOrAfter(element.nextElementSibling)
}

export function previousPmSibling(element: Element): Element | undefined {
  return atOrBefore(element.previousElementSibling)
}

export function pmParent(element: Element): Element | undefined {
  // Starts at the parent, as `pmElementAround` would give the element itself.
  return pmElementAround(element.parentElement)
}

/** The element itself or the nearest one around it that layout knows. */
export function pmElementAround(element: Element | null): Element | undefined {
  let at = element
  while (at && !isPmElement(at)) at = at.parentElement
  return at ?? undefined
}

function atOrAfter(element: Element | null): Element | undefined {
  // The given element counts, too, which is why the sibling functions pass its neighbour. With two
  // widgets before a line, the line is returned.
  let at = element
  while (at && !isPmElement(at)) at = at.nextElementSibling
  return at ?? undefined
}

function atOrBefore(element: Element | null): Element | undefined {
  let at = element
  while (at && !isPmElement(at)) at = at.previousElementSibling
  return at ?? undefined
}
