import { findChildContainer } from './children.ts'
import { dropRecord, ensureRecord, peekRecord } from './element-record.ts'

export function nextSegment(element: Element): Element | undefined {
  return peekRecord(element)?.nextSegment
}

export function previousSegment(element: Element): Element | undefined {
  return peekRecord(element)?.previousSegment
}

export function isFirstSegment(element: Element): boolean {
  return previousSegment(element) === undefined
}

export function firstSegment(element: Element): Element {
  let first = element
  for (let previous = previousSegment(first); previous; previous = previousSegment(first)) {
    first = previous
  }
  return first
}

export function lastSegment(element: Element): Element {
  let last = element
  for (let next = nextSegment(last); next; next = nextSegment(last)) last = next
  return last
}

export function allSegments(element: Element): Element[] {
  const segments: Element[] = []
  for (let at: Element | undefined = firstSegment(element); at; at = nextSegment(at)) {
    segments.push(at)
  }
  return segments
}

/** The element, and the segments behind it, one by one: there may be thousands. */
export function* segmentsFrom(element: Element): Generator<Element, void> {
  for (let at: Element | undefined = element; at; at = nextSegment(at)) yield at
}

/** Whether the element is all that its node has: it isn't cut. */
export function isWhole(element: Element): boolean {
  return !nextSegment(element) && !previousSegment(element)
}

/** An absent side ends the chain at the other one. */
export function linkSegment(first: Element | undefined, second: Element | undefined): void {
  if (first) ensureRecord(first).nextSegment = second
  if (second) ensureRecord(second).previousSegment = first
}

/** Takes one element out of the page and out of its chain. */
export function clearSegment(element: Element): void {
  element.remove()
  linkSegment(previousSegment(element), nextSegment(element))
  dropRecord(element)
}

/** Takes all segments out of the page and forgets them and everything in them. */
export function removeAll(element: Element): void {
  const chain = allSegments(element)
  for (const segment of chain) segment.remove()
  for (const segment of chain) {
    const container = findChildContainer(segment)
    for (let child = container?.firstElementChild; child; child = container?.firstElementChild) {
      if (isFirstSegment(child)) removeAll(child)
      // The rest of a node that begins elsewhere, as on the page before, where the node may stay
      else child.remove()
    }
    dropRecord(segment)
  }
}
