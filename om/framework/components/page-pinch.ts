import type { Point } from '#common/point.ts'
import type { MoveContent } from '../input/pinch.ts'
import type { Scrollable, ScrollPosition } from './scrollable.ts'

/** What a pinch asks of the pages. Points are px of the screen, as in `PinchTarget`. */
export interface PinchedPages {
  getScrollable(): Scrollable
  getZoomRatio(): number
  /** the ratio at which a whole page is in view */
  calcWholeRatio(): number
  /**
   * Takes hold of what is shown at a point. The function given back zooms, and scrolls that below another point. It gives
   * where the view would then be scrolled to, even if the content ends before.
   */
  hold(point: Point): (ratio: number, point: Point) => ScrollPosition
}

const unmoved: Point = { x: 0, y: 0 }

/** Zooms pages with two fingers, which may pull them a little beyond the end of their content. */
export class PagePinch {
  /** How far fingers hold the content beyond its end, in px */
  #pulledBy = unmoved

  constructor(private readonly pages: PinchedPages) {}

  /**
   * The library for pinches loads once a page is shown, which would otherwise have to wait for it. Fingers may also lie
   * beside the pages, which leave much of a screen free when they are small.
   */
  async bind(): Promise<void> {
    const { scrollEl } = this.pages.getScrollable()
    const pinch = await import('../input/pinch.ts').catch(error =>
      console.warn("Two fingers can't zoom the pages yet.", error),
    )
    // A page that the browser has zoomed meanwhile couldn't be brought back.
    const isReady = pinch && !((visualViewport?.scale ?? 1) > 1)
    leavePinchToBrowser(!isReady)
    if (!isReady) {
      const tryAgain = () => void this.bind()
      scrollEl!.addEventListener('touchstart', tryAgain, { once: true, passive: true })
      return
    }
    pinch.bindPinchZoom(scrollEl!, {
      getRatio: () => this.pages.getZoomRatio(),
      getLeastRatio: () => this.pages.calcWholeRatio(),
      hold: center => this.#hold(center),
    })
  }

  #hold({ x, y }: Point): MoveContent {
    const moveTo = this.pages.hold({ x: x - this.#pulledBy.x, y: y - this.#pulledBy.y })
    return (ratio, center, pull) => {
      const wanted = moveTo(ratio, center)
      const { scrollLeft, scrollTop } = this.pages.getScrollable()
      this.#pullBy((scrollLeft - wanted.left) * pull, (scrollTop - wanted.top) * pull)
      return this.#pulledBy !== unmoved
    }
  }

  /** Puts content back that is held beyond its end. */
  release(): void {
    this.#pullBy(0, 0)
  }

  /** Moves the whole scrolled place: beyond the end of its content there is nothing to see. */
  #pullBy(x: number, y: number): void {
    const isPulled = Math.max(Math.abs(x), Math.abs(y)) >= 1
    if (!isPulled && this.#pulledBy === unmoved) return
    this.#pulledBy = isPulled ? { x, y } : unmoved
    const { scrollEl } = this.pages.getScrollable()
    if (scrollEl) scrollEl.style.translate = isPulled ? `${x}px ${y}px` : ''
  }
}

/** Two fingers then zoom the whole page, which is better than nothing. */
function leavePinchToBrowser(isLeft: boolean): void {
  const { style } = document.documentElement
  if (isLeft) style.setProperty('--om-touch-action', 'manipulation')
  else style.removeProperty('--om-touch-action')
}
