import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  clearSegment,
  isFirstSegment,
  previousSegment,
} from '#office/view/core/pm-element/segments.ts'
import {
  type BlockCut,
  type BlockFit,
  type Cut,
  FillResult,
  type Fit,
  fits,
  Need,
  type NeedType,
} from './fit.ts'
import type { SpaceFiller } from './space-filler.ts'
import { moveNodes, type PlaceAdded, type Split, splitElement } from './split-element.ts'

/** Fits and cuts one kind of element. */
export interface Filler<C extends Cut = Cut> {
  /** Cuts and moves nothing, but has content made that the element still lacks. */
  measure(element: Element, space: number, need: NeedType): Fit
  /** Both parts have their sizes, and stand where the element stood, unless the new one is placed elsewhere. */
  cut(element: Element, cut: C, place?: PlaceAdded): Split
}

/** Everything that stacks its children, such as cells their blocks. */
export class BlockFiller implements Filler<BlockCut> {
  protected readonly spaceFiller: SpaceFiller

  constructor(spaceFiller: SpaceFiller) {
    this.spaceFiller = spaceFiller
  }

  measure(element: Element, space: number, need: NeedType): Fit {
    const isForced = need === Need.SOMETHING
    if (fits(heightOf(element), space)) return FillResult.ALL
    const node = peekRecord(element)?.node
    if (!node || node.isLeaf) return isForced ? FillResult.ALL : FillResult.NONE
    this.spaceFiller.provideContent(element)
    const room = space - PmElement.fly(element)!.getPaddingHeight()
    return isForced || fits(0, room) ? this.measureChildren(element, room, need) : FillResult.NONE
  }

  protected measureChildren(element: Element, space: number, need: NeedType): BlockFit {
    let room = space
    const first = findChildContainer(element)?.firstElementChild
    // What has no height, such as the line of drawings over the text, goes with what is below it.
    let start = first
    for (let child = first; child; child = child.nextElementSibling) {
      const isFirst = start === first
      const fit = this.spaceFiller.measure(child, room, isFirst ? need : Need.NOTHING)
      if (fit === FillResult.NONE) return isFirst ? fit : { child: start ?? child }
      if (fit !== FillResult.ALL) return { child, inner: fit }
      const height = heightOf(child)
      room -= height
      if (height > 0) start = child.nextElementSibling
    }
    return FillResult.ALL
  }

  cut(element: Element, { child, inner }: BlockCut, place?: PlaceAdded): Split {
    let height = PmElement.fly(element)!.getContentHeight()
    if (inner) height -= heightOf(child)
    const { split, parts } = this.cutAround(element, child, inner, place)
    if (parts) height += heightOf(parts.front) + heightOf(parts.rest)
    const front = new PmElement(split.front)
    front.updateContentSize()
    // By difference: the rest may be long, and is cut again on every page that it covers.
    const rest = new PmElement(split.rest)
    rest._setContentHeight(Math.max(height - front.getContentHeight(), 0))
    if (this.spaceFiller.cells.placeRest(split.rest)) rest.updateContentSize()
    return split
  }

  /** Cuts the element before the child, or through it. */
  protected cutAround(
    element: Element,
    child: Element,
    inner: Cut | undefined,
    place: PlaceAdded | undefined,
  ): { readonly split: Split; readonly parts?: Split } {
    if (!inner) return { split: splitElement(element, child, place) }
    const isFirst = isFirstSegment(element)
    const split = splitElement(element, isFirst ? child.nextSibling : child, place)
    const container = findChildContainer(isFirst ? split.rest : split.front)!
    const add = (part: Element) => (isFirst ? container.prepend(part) : container.append(part))
    // Of a first segment, cutting makes a new rest; of a later one, a new front (`splitElement`). Where element and child are
    // both first ones, or both later ones, the child's new part belongs into the element's new part, and is made there.
    const parts = this.spaceFiller.cut(
      child,
      inner,
      isFirstSegment(child) === isFirst ? add : undefined,
    )
    const moved = isFirst ? parts.rest : parts.front
    if (moved.parentElement !== container) add(moved)
    return { split, parts }
  }

  /** Takes back what went on in the next segment, and notes the elements that grew, inner ones first. */
  joinNext(element: Element, next: Element, grown: Set<Element>): void {
    const container = findChildContainer(element)!
    const rest = findChildContainer(next)!
    const last = container.lastElementChild
    const first = rest.firstElementChild
    if (last && first && previousSegment(first) === last)
      this.spaceFiller.joinNext(last, first, grown)
    moveNodes(rest.firstChild, null, container)
    clearSegment(next)
    noteGrown(grown, element)
  }
}

/** Sizes are summed up in the order of the set, so an element comes behind all that it holds, even if it was noted before. */
export function noteGrown(grown: Set<Element>, element: Element): void {
  grown.delete(element)
  grown.add(element)
}
