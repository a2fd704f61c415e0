import { findChildContainer, firstPmChild, nextPmSibling } from './children.ts'
import { isPageElement, readOffset, readSize } from './element-kinds.ts'
import { peekRecord } from './element-record.ts'
import { firstSegment, isFirstSegment, nextSegment } from './segments.ts'

/** Walks the children of a node's element, through all segments of the node. */
export class PmElementIterator {
  /** where the walk starts: a segment, or the first of the pages that hold the children */
  root: Element
  /** the segment that the walk is in */
  parent: Element | undefined
  child_container: Element | undefined
  /** the current child; absent once the walk is over */
  dom: Element | undefined

  /** An exact walk starts at this very segment, not at the first one. */
  constructor(element: Element, exact = false) {
    this.root = exact ? element : firstSegment(element)
    this.enter(this.root)
    this.ensureDOM()
  }

  protected enter(segment: Element | undefined): void {
    this.parent = segment
    this.child_container = segment && findChildContainer(segment)
    this.dom = this.child_container && firstPmChild(this.child_container)
  }

  /** Which elements the walk stops at. The constructor asks, too: a subclass has no fields of its own by then. */
  checkDOM(_element: Element): boolean {
    return true
  }

  /** Moves to the next child to stop at, unless the current one is one. */
  ensureDOM(): Element | undefined {
    while (this.parent && !(this.dom && this.checkDOM(this.dom))) {
      if (this.dom) this.dom = nextPmSibling(this.dom)
      else this.enter(nextSegment(this.parent))
    }
    return this.dom
  }

  /** Gives the current child and moves on. */
  next(): Element | undefined {
    const { dom } = this
    if (dom) {
      this.dom = nextPmSibling(dom)
      this.ensureDOM()
    }
    return dom
  }

  /** Goes past all that is left and gives the last child. */
  end(): Element | undefined {
    let last: Element | undefined
    for (let at = this.next(); at; at = this.next()) last = at
    return last
  }

  /** With `stopOnResult` the first result that is there ends the walk. */
  forEach<R>(
    visit: (element: Element, iterator: this) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    for (let at = this.next(); at; at = this.next()) {
      const result = visit.call(receiver, at, this)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }
}

/**
 * Sees each child node once, by its first segment, but every piece of a text that was split. Of a node
 * whose content lies on pages it sees what is on them.
 */
export class PmElementTextIterator extends PmElementIterator {
  constructor(element: Element, exact = false) {
    super(element, exact)
    if (!this.dom || !isPageElement(this.dom)) return
    this.root = this.dom
    this.enter(this.root)
    this.ensureDOM()
  }

  override checkDOM(element: Element): boolean {
    return isFirstSegment(element) || peekRecord(element)?.node?.isText === true
  }

  /** Moves to the child that the offset lies in; with a negative bias one that ends there will do. */
  nextToOffset(offset: number, bias = 1): Element | undefined {
    for (let at = this.dom; at; at = this.dom) {
      const end = (readOffset(at) ?? 0) + (readSize(at) ?? 0)
      if (end > offset || (end === offset && bias < 0)) return at
      this.next()
    }
    return undefined
  }
}
