import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { clearSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { continueElement, moveUntil } from './continue-element.ts'
import { type BlockCut, type Cut, FillResult, type Fit, fits } from './fit.ts'
import type { SpaceFiller } from './space-filler.ts'

/** Fits and cuts one kind of element. */
export interface Filler<C extends Cut = Cut> {
  /** Changes nothing. When forced, something stays even where nothing fits. */
  measure(element: Element, space: number, forced: boolean): Fit
  /** Gives the new segment, which has no place in the page yet. Without a cut it is empty. */
  cut(element: Element, cut: C): Element
}

/** Everything that stacks its children: paragraphs their lines, cells and others their blocks. */
export class BlockFiller implements Filler<BlockCut> {
  protected readonly fillers: SpaceFiller

  constructor(fillers: SpaceFiller) {
    this.fillers = fillers
  }

  measure(element: Element, space: number, forced: boolean): Fit {
    if (fits(heightOf(element), space)) return FillResult.ALL
    const node = peekRecord(element)?.node
    if (!node || node.isLeaf) return forced ? FillResult.ALL : FillResult.NONE
    const room = space - PmElement.fly(element)!.getPaddingHeight()
    return forced || fits(0, room) ? this.measureChildren(element, room, forced) : FillResult.NONE
  }

  protected measureChildren(element: Element, space: number, forced: boolean): Fit {
    let room = space
    const first = findChildContainer(element)?.firstElementChild
    for (let child = first; child; child = child.nextElementSibling) {
      const isFirst = child === first
      const fit = this.fillers.measure(child, room, forced && isFirst)
      if (fit === FillResult.NONE) return isFirst ? fit : { child }
      if (fit !== FillResult.ALL) return { child, inner: fit }
      room -= heightOf(child)
    }
    return FillResult.ALL
  }

  cut(element: Element, { child, inner }: BlockCut): Element {
    let height = PmElement.fly(element)!.getContentHeight()
    let rest = child
    if (inner) {
      height -= heightOf(child)
      rest = this.fillers.cut(child, inner)
      child.after(rest)
      height += heightOf(child) + heightOf(rest)
    }
    const next = continueElement(element, rest)
    const front = new PmElement(element)
    front.updateContentSize()
    // By difference: the rest may be long, and is cut again on every page that it covers.
    new PmElement(next)._setContentHeight(Math.max(height - front.getContentHeight(), 0))
    return next
  }

  /** Takes back what went on in the next segment, and notes the elements that grew, inner ones first. */
  joinNext(element: Element, next: Element, grown: Set<Element>): void {
    const container = findChildContainer(element)!
    const rest = findChildContainer(next)!
    const last = container.lastElementChild
    const first = rest.firstElementChild
    if (last && first && previousSegment(first) === last) this.fillers.joinNext(last, first, grown)
    moveUntil(rest, null, container)
    clearSegment(next)
    noteGrown(grown, element)
  }
}

/** What holds others has to come after them. */
export function noteGrown(grown: Set<Element>, element: Element): void {
  grown.delete(element)
  grown.add(element)
}
