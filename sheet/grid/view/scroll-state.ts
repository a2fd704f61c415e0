import mitt from 'mitt'
import { isMobile } from '../../shared/platform.ts'
import type { LayoutPx } from '../geometry.ts'

/**
 * px that the scrollbars take at the right and at the bottom, as `--sheet-scrollbar-room` in the style sheet. On
 * phones they lie over the cells.
 */
export const SCROLLBAR_SIZE = isMobile ? 0 : 15

/** One direction of the view. */
export interface ScrolledAxis {
  /** size of the view */
  readonly view: LayoutPx
  /** The part at the start that doesn't scroll. */
  readonly frozen: LayoutPx
  /** How far the rest is scrolled. */
  readonly offset: LayoutPx
}

/** Widths, or heights: the same rules hold for both. */
class AxisState implements ScrolledAxis {
  view: LayoutPx = 0
  frozen: LayoutPx = 0
  /** of the whole sheet, with some room after its end */
  total: LayoutPx = 0
  offset: LayoutPx = 0
  /** Where somebody wanted to go, perhaps beyond the end. */
  wanted: LayoutPx = 0

  /** Whole px inside the sheet, 0 for NaN. Answers whether that is another place. */
  moveTo(value: number): boolean {
    const offset = Math.ceil(Math.max(0, Math.min(this.total - this.view, value))) || 0
    if (offset === this.offset) return false
    this.offset = offset
    return true
  }
}

type ScrollEvents = {
  /** On the frame after the place changed, once however often it did. */
  scroll: undefined
  /** On the frame after anything changed, and after "scroll". */
  update: undefined
}

/**
 * How large the view and the sheet are, and which part of the sheet shows. `x` and `y` are for rules that hold in both
 * directions, the getters for whoever asks for one of them.
 */
export class ScrollState {
  readonly events = mitt<ScrollEvents>()
  readonly #x = new AxisState()
  readonly #y = new AxisState()
  #frame: number | undefined
  #hasScrolled = false

  get x(): ScrolledAxis {
    return this.#x
  }

  get y(): ScrolledAxis {
    return this.#y
  }

  updateViewSize({ offsetWidth, offsetHeight }: HTMLElement): void {
    this.#x.view = Math.max(0, Math.ceil(offsetWidth) - SCROLLBAR_SIZE)
    this.#y.view = Math.max(0, Math.ceil(offsetHeight) - SCROLLBAR_SIZE)
    // A larger view may reach beyond the end.
    this.#move(this.#x, this.#x.offset)
    this.#move(this.#y, this.#y.offset)
    this.scheduleUpdate()
  }

  setScrollTop(value: number): void {
    this.#scroll(this.#y, value)
  }

  setScrollLeft(value: number): void {
    this.#scroll(this.#x, value)
  }

  getScrollTop(): LayoutPx {
    return this.#y.offset
  }

  getScrollLeft(): LayoutPx {
    return this.#x.offset
  }

  /** Goes on to where somebody wanted to go, as far as a sheet that has grown since lets them. */
  resume(): void {
    for (const axis of [this.#x, this.#y]) {
      if (axis.wanted > axis.offset) this.#move(axis, axis.wanted)
    }
  }

  /** Where somebody wanted to go has moved by so many px. */
  shift(x: LayoutPx, y: LayoutPx): void {
    if (x !== 0) this.setScrollLeft(this.#x.wanted + x)
    if (y !== 0) this.setScrollTop(this.#y.wanted + y)
  }

  setFrozenHeight(size: LayoutPx): void {
    this.#y.frozen = size
    this.scheduleUpdate()
  }

  setFrozenWidth(size: LayoutPx): void {
    this.#x.frozen = size
    this.scheduleUpdate()
  }

  getFrozenHeight(): LayoutPx {
    return this.#y.frozen
  }

  getFrozenWidth(): LayoutPx {
    return this.#x.frozen
  }

  setTotalHeight(size: LayoutPx): void {
    this.#setTotal(this.#y, size)
  }

  setTotalWidth(size: LayoutPx): void {
    this.#setTotal(this.#x, size)
  }

  getViewWidth(): LayoutPx {
    return this.#x.view
  }

  getViewHeight(): LayoutPx {
    return this.#y.view
  }

  /** The part of the view that scrolls. */
  getClientWidth(): LayoutPx {
    return this.#x.view - this.#x.frozen
  }

  getClientHeight(): LayoutPx {
    return this.#y.view - this.#y.frozen
  }

  getScrollWidth(): LayoutPx {
    return this.#x.total - this.#x.frozen
  }

  getScrollHeight(): LayoutPx {
    return this.#y.total - this.#y.frozen
  }

  scheduleUpdate(): void {
    this.#frame ??= requestAnimationFrame(() => {
      try {
        if (this.#hasScrolled) {
          this.#hasScrolled = false
          this.events.emit('scroll')
        }
        this.events.emit('update')
      } finally {
        // Also when a cell can't be drawn: otherwise nothing would ever scroll again.
        this.#frame = undefined
      }
      // A listener scrolled on.
      if (this.#hasScrolled) this.scheduleUpdate()
    })
  }

  destroy(): void {
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.events.all.clear()
  }

  #setTotal(axis: AxisState, size: LayoutPx): void {
    if (size === axis.total) return
    axis.total = size
    this.#move(axis, axis.offset)
    this.scheduleUpdate()
  }

  #scroll(axis: AxisState, value: number): void {
    axis.wanted = value
    this.#move(axis, value)
  }

  #move(axis: AxisState, value: number): void {
    if (!axis.moveTo(value)) return
    this.#hasScrolled = true
    this.scheduleUpdate()
  }
}
