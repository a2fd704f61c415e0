import { emptyArray } from '#office/model/values/empty.ts'
import type { MarkedObject, SortPoint } from './marked-object.ts'
import { MarkedRange } from './marked-range.ts'

/** Goes through the marked ranges while texts are drawn in order, and says which are open at each position. */
export class ActiveRangeTracker {
  readonly #points: readonly SortPoint[]
  /** the index of the first point that hasn't been passed, not a position */
  pos = 0
  /** the classes of the open ranges, in the order in which they opened */
  current: string[] = []
  /** what a range that begins exactly at the position shows there: `elementBefore`, or of an empty one `elementAfter` */
  element: Element | undefined
  /** like `pos`, for `getRangesAt`, which advances by itself */
  find_idx = 0

  constructor(points: readonly SortPoint[]) {
    this.#points = points
  }

  /** Begins anew for drawing. `getRangesAt` goes on where it was: it has a cursor of its own. */
  reset(): void {
    this.pos = 0
    this.current = []
  }

  advanceTo(pos: number): void {
    if (this.pos > 0 && this.#points[this.pos - 1]!.at > pos) this.reset()
    this.element = undefined
    for (let point = this.#points[this.pos]; point && point.at <= pos; ) {
      this.#pass(point, pos)
      point = this.#points[++this.pos]
    }
  }

  #pass({ type, at, range }: SortPoint, pos: number): void {
    if (!(range instanceof MarkedRange) || !isVisible(type, range)) return
    const { elementBefore, elementAfter } = range.options
    const className = hasClass(range) && range.options.className
    if (type === 'open') {
      if (className) this.current.push(className)
      if (at === pos && elementBefore) this.element = elementBefore
      return
    }
    const index = className ? this.current.indexOf(className) : -1
    if (index !== -1) this.current.splice(index, 1)
    if (at === pos && range.from === at && elementAfter) this.element = elementAfter
  }

  /** The `elementAfter` of each range that ends with the text before the position. Asked before `advanceTo` passes it. */
  elementsAfter(end: number): readonly Element[] {
    if (this.pos === this.#points.length) return emptyArray
    const found: Element[] = []
    for (let i = this.pos; this.#points[i] && this.#points[i]!.at <= end; i++) {
      const { type, range, at } = this.#points[i]!
      const isEnd = at === end && type === 'close' && range instanceof MarkedRange
      if (isEnd && range.from < at && range.options.elementAfter) {
        found.push(range.options.elementAfter)
      }
    }
    return found
  }

  /** Where classes or elements next change, or −1 if that isn't before the limit. Passes the points that show nothing. */
  nextChangeBefore(limit: number): number {
    for (let point = this.#points[this.pos]; point; point = this.#points[++this.pos]) {
      const { type, range, at } = point
      if (range instanceof MarkedRange && isVisible(type, range)) return at < limit ? at : -1
    }
    return -1
  }

  /** For apps: the objects that start or end at the position. Positions have to be asked for in rising order. */
  getRangesAt(pos: number): MarkedObject[] {
    const found: MarkedObject[] = []
    for (let point = this.#points[this.find_idx]; point && point.at <= pos; ) {
      if (point.at === pos) found.push(point.range)
      point = this.#points[++this.find_idx]
    }
    return found
  }
}

function isVisible(type: SortPoint['type'], range: MarkedRange): boolean {
  const { elementBefore, elementAfter } = range.options
  return hasClass(range) || Boolean(type === 'open' ? elementBefore : elementAfter)
}

/** An empty range has no text to style. */
function hasClass({ from, to, options }: MarkedRange): boolean {
  return Boolean(options.className) && from !== to
}
