import { findChildContainer, pmParent } from '../pm-element/children.ts'
import { readOffset } from '../pm-element/element-kinds.ts'
import { peekRecord } from '../pm-element/element-record.ts'
import { PmElementTextIterator } from '../pm-element/pm-element-iterator.ts'
import { allSegments, lastSegment, removeAll } from '../pm-element/segments.ts'
import { widgetsBeside } from './range-widgets.ts'

/** Walks the drawn children of a node while its new ones are compared with them, and places the elements of new ones. */
export class DrawDomCursor extends PmElementTextIterator {
  /** the last element that was passed or placed */
  #last: Element | undefined
  readonly #removed: Element[] = []
  /** the segments or pages that hold the children */
  readonly #parents: ReadonlySet<Element> = new Set(allSegments(this.root))
  /** those of them in which something came or went */
  readonly #changed = new Set<Element>()

  /** Passes the current element. One that `isRemoved` stays in the page until `removeCollected`. */
  override next(isRemoved = false): Element | undefined {
    const passed = super.next()
    if (!passed) return undefined
    this.#last = passed
    if (isRemoved) this.collectRemoved(passed)
    return passed
  }

  override end(isRemoved = false): Element | undefined {
    let last: Element | undefined
    for (let at = this.next(isRemoved); at; at = this.next(isRemoved)) last = at
    return last
  }

  /** Goes to the element that was drawn at the offset, if there is one. Those before it are to be removed. */
  reach(offset: number): Element | undefined {
    while (this.dom && (readOffset(this.dom) ?? 0) < offset) this.next(true)
    return this.dom && readOffset(this.dom) === offset ? this.dom : undefined
  }

  /** Places a new element behind all that was passed, and so before the current one. */
  insertBefore(element: Element): void {
    if (this.#last) {
      const end = endOf(this.#last)
      ;(widgetsBeside(end, 'after').at(-1) ?? end).after(element)
    } else if (this.dom) (widgetsBeside(this.dom, 'before')[0] ?? this.dom).before(element)
    else findChildContainer(lastSegment(this.root))?.append(element)
    this.#last = element
    this.collectChanged(element)
  }

  /** Notes the segment or page of an element that was added, changed or is to be removed. */
  collectChanged(element: Element): void {
    const parent = this.findParent(element)
    if (parent) this.#changed.add(parent)
  }

  collectRemoved(element: Element): void {
    this.#removed.push(element)
    for (const segment of allSegments(element)) this.collectChanged(segment)
  }

  /** The segment or page that the element lies in, maybe deep inside. */
  findParent(element: Element): Element | undefined {
    let parent = pmParent(element)
    while (parent && !this.#parents.has(parent)) parent = pmParent(parent)
    return parent
  }

  getChangedArray(): Element[] {
    return [...this.#changed]
  }

  /** Ends the walk: what it hasn't come to is to be removed, too, and all of that goes. */
  removeRest(): void {
    this.end(true)
    this.removeCollected()
  }

  /** Takes the elements that are to be removed out of the page, with the widgets beside them. */
  removeCollected(): void {
    for (const element of this.#removed) {
      for (const side of ['before', 'after'] as const) {
        for (const widget of widgetsBeside(element, side)) widget.remove()
      }
    }
    for (const element of this.#removed) removeAll(element)
  }
}

/** The walk goes through the pieces of a text one by one, and past all segments of anything else at once. */
function endOf(element: Element): Element {
  return peekRecord(element)?.node?.isText ? element : lastSegment(element)
}
