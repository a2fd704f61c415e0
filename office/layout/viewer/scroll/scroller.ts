import type { Point } from '#common/point.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { ScrollerInfo } from '#office/schema/containers/independent-scroller.ts'

/** px; further than any document goes */
const farthest = 1e9

/** An element that scrolls; the body stands for the window. */
export class Scroller {
  readonly dom: Element
  /** px inside its edge at which something still counts as out of sight */
  readonly threshold: number
  /** px from its edge at which something scrolled to comes to rest */
  readonly margin: number

  constructor({ dom, threshold = 0, margin = 5 }: ScrollerInfo) {
    this.dom = dom
    this.threshold = threshold
    this.margin = margin
  }

  get #window(): Window | null {
    const { ownerDocument } = this.dom
    return this.dom === ownerDocument.body ? ownerDocument.defaultView : null
  }

  /** What reports its scrolling. */
  get eventTarget(): EventTarget {
    return this.#window ?? this.dom
  }

  get offsets(): Point {
    const element = this.#window ? (this.dom.ownerDocument.scrollingElement ?? this.dom) : this.dom
    return { x: element.scrollLeft, y: element.scrollTop }
  }

  /** What it shows, on the screen: the whole window, or an element without its scroll bars. */
  getRect(): BoundingBox {
    const window = this.#window
    if (window) return { left: 0, top: 0, right: window.innerWidth, bottom: window.innerHeight }
    const { clientWidth, clientHeight } = this.dom
    const { offsetWidth = clientWidth, offsetHeight = clientHeight } = this.dom as HTMLElement
    const shown = this.dom.getBoundingClientRect()
    // A scaled element covers more or less of the screen than its own measures say: these count around its middle.
    const left = shown.left + (shown.width - offsetWidth) / 2
    const top = shown.top + (shown.height - offsetHeight) / 2
    return { left, top, right: left + clientWidth, bottom: top + clientHeight }
  }

  scrollBy(x: number, y: number): void {
    const [dx, dy] = [boundAmount(x), boundAmount(y)]
    if (dx === 0 && dy === 0) return
    const window = this.#window
    if (window) {
      window.scrollBy(dx, dy)
      return
    }
    this.dom.scrollLeft += dx
    this.dom.scrollTop += dy
  }
}

function boundAmount(amount: number): number {
  return Number.isNaN(amount) ? 0 : Math.min(Math.max(amount, -farthest), farthest)
}

/** By how many px the frames around the inner document move it in the document of the scroller. */
export function getFrameOffset(inner: Document, scroller: Element): Point {
  let x = 0
  let y = 0
  let document = inner
  while (document !== scroller.ownerDocument) {
    const frame = document.defaultView?.frameElement
    if (!frame) return { x: 0, y: 0 }
    const { left, top } = frame.getBoundingClientRect()
    x += left
    y += top
    document = frame.ownerDocument
  }
  return { x, y }
}
