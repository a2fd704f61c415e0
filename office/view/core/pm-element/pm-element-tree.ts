import {
  findChildContainer,
  firstPmChild,
  lastPmChild,
  nextPmSibling,
  pmParent,
  previousPmSibling,
  setChildContainer,
} from './children.ts'
import {
  isContentElement,
  isLineElement,
  isNodeElement,
  isOffsetElement,
  isPageElement,
  isPmElement,
  isTextElement,
  readOffset,
  readSize,
} from './element-kinds.ts'
import { PmElementTextIterator } from './pm-element-iterator.ts'
import * as segments from './segments.ts'
import { stepsFrom, type Visitor, walk } from './walk.ts'

/** A child node's element and where the node stands among its siblings. */
export interface ElementInfo {
  readonly dom: Element
  readonly offset: number
  readonly size: number
  readonly index: number
}

/**
 * A drawn element in the tree that layout walks: what kind of element it is, what is around it and in it, and the other
 * elements of its node.
 */
export class PmElementTree {
  dom: Element
  #childContainer: Element | undefined

  constructor(dom: Element) {
    this.dom = dom
  }

  reset(element?: Element): void {
    if (element) this.dom = element
    this.#childContainer = undefined
  }

  // Kinds

  isPmElement(): boolean {
    return isPmElement(this.dom)
  }

  isPmContent(): boolean {
    return isContentElement(this.dom)
  }

  isOffsetElement(): boolean {
    return isOffsetElement(this.dom)
  }

  isNodeElement(): boolean {
    return isNodeElement(this.dom)
  }

  /** The same as `isPageElement`: apps know it by both names. */
  isPseudoElement(): boolean {
    return isPageElement(this.dom)
  }

  isPageElement(): boolean {
    return isPageElement(this.dom)
  }

  isLineElement(): boolean {
    return isLineElement(this.dom)
  }

  isTextElement(): boolean {
    return isTextElement(this.dom)
  }

  isInlineObjectElement(): boolean {
    return this.dom.getAttribute('data-orli-inline-wrapper') === 'non_text'
  }

  isUnwrappedInlineElement(): boolean {
    return this.dom.hasAttribute('data-orli-inline')
  }

  isFirstSegment(): boolean {
    return segments.isFirstSegment(this.dom)
  }

  isLastSegment(): boolean {
    return segments.nextSegment(this.dom) === undefined
  }

  // Around and inside this segment

  childContainer(): Element | undefined {
    this.#childContainer ??= findChildContainer(this.dom)
    return this.#childContainer
  }

  /** The same as `childContainer`: apps know it by both names. */
  getChildContainer(): Element | undefined {
    return this.childContainer()
  }

  setChildContainer(container: Element): void {
    setChildContainer(this.dom, container)
    this.#childContainer = container
  }

  parentNode(): Element | undefined {
    return pmParent(this.dom)
  }

  firstChild(): Element | undefined {
    const container = this.childContainer()
    return container && firstPmChild(container)
  }

  lastChild(): Element | undefined {
    const container = this.childContainer()
    return container && lastPmChild(container)
  }

  child(index: number): Element | undefined {
    return stepsFrom(this.firstChild(), index, nextPmSibling)
  }

  previousSibling(): Element | undefined {
    return previousPmSibling(this.dom)
  }

  nextSibling(): Element | undefined {
    return nextPmSibling(this.dom)
  }

  /** That many siblings on, or back when negative. */
  sibling(count: number): Element | undefined {
    return stepsFrom(this.dom, Math.abs(count), count < 0 ? previousPmSibling : nextPmSibling)
  }

  childCount(): number {
    let count = 0
    for (let at = this.firstChild(); at; at = nextPmSibling(at)) count++
    return count
  }

  /** The function may take the child out of the page. With `stopOnResult` the first result ends the walk. */
  forEach<R>(
    visit: Visitor<Element, R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    return walk(this.firstChild(), nextPmSibling, visit, receiver, stopOnResult)
  }

  /** Like `forEach`, over everything in the child container, texts and decorations too. */
  forEachDOM<R>(
    visit: Visitor<ChildNode, R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const first = this.childContainer()?.firstChild ?? undefined
    return walk(first, node => node.nextSibling ?? undefined, visit, receiver, stopOnResult)
  }

  // The elements of the child nodes, in all segments

  forEachElement<R>(
    visit: (element: Element, index: number, iterator: PmElementTextIterator) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    const iterator = new PmElementTextIterator(this.dom)
    let index = 0
    for (let at = iterator.next(); at; at = iterator.next()) {
      const result = visit.call(receiver, at, index++, iterator)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }

  elementChildCount(): number {
    let count = 0
    this.forEachElement(() => count++)
    return count
  }

  firstElementChild(): Element | undefined {
    return new PmElementTextIterator(this.dom).dom
  }

  lastElementChild(): Element | undefined {
    return new PmElementTextIterator(this.dom).end()
  }

  elementChild(index: number): Element | undefined {
    return this.elementInfoAtIndex(index)?.dom
  }

  /**
   * The child that the offset lies in, or with a negative bias the one that ends there. With `bound`, offsets behind the
   * last child give that one.
   */
  elementInfoAtOffset(
    offset: number,
    { bias = 1, bound = false }: { readonly bias?: number; readonly bound?: boolean } = {},
  ): ElementInfo | undefined {
    let last: ElementInfo | undefined
    const found = this.forEachElement(
      (dom, index) => {
        last = infoOf(dom, index)
        const end = last.offset + last.size
        return end > offset || (end === offset && bias < 0) ? last : undefined
      },
      undefined,
      true,
    )
    return found ?? (bound ? last : undefined)
  }

  elementInfoAtIndex(wanted: number): ElementInfo | undefined {
    return this.forEachElement(
      (dom, index) => (index === wanted ? infoOf(dom, index) : undefined),
      undefined,
      true,
    )
  }

  // Segments

  getPrevSegment(): Element | undefined {
    return segments.previousSegment(this.dom)
  }

  getNextSegment(): Element | undefined {
    return segments.nextSegment(this.dom)
  }

  /** That many segments on, or back when negative. */
  getSegment(count: number): Element | undefined {
    const next = count < 0 ? segments.previousSegment : segments.nextSegment
    return stepsFrom(this.dom, Math.abs(count), next)
  }

  getFirstSegment(): Element {
    return segments.firstSegment(this.dom)
  }

  getLastSegment(): Element {
    return segments.lastSegment(this.dom)
  }

  getAllSegments(): Element[] {
    return segments.allSegments(this.dom)
  }

  /** The segment of this node that the element is or lies in. */
  getContainingSegment(element: Element): Element | undefined {
    const chain = new Set(this.getAllSegments())
    let at: Element | null = element
    while (at && !chain.has(at)) at = at.parentElement
    return at ?? undefined
  }

  insertNextSegment(element: Element): void {
    const next = this.getNextSegment()
    segments.linkSegment(this.dom, element)
    segments.linkSegment(element, next)
  }

  removeNextSegment(): void {
    const next = this.getNextSegment()
    if (next) segments.clearSegment(next)
  }

  /** Takes this segment alone out of the page, with all that is in it. */
  clearSegment(): void {
    segments.clearSegment(this.dom)
  }

  /** Visits all segments of the node. With `stopOnResult` the first result ends the walk. */
  forAll<R>(
    visit: (segment: Element) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    return walk(this.getFirstSegment(), segments.nextSegment, visit, receiver, stopOnResult)
  }

  /** Takes out all segments and forgets them and what is in them. */
  removeAll(): void {
    segments.removeAll(this.dom)
  }
}

function infoOf(dom: Element, index: number): ElementInfo {
  return { dom, offset: readOffset(dom) ?? 0, size: readSize(dom) ?? 0, index }
}
