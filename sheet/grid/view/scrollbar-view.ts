import type { Axis } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { createDiv } from '../../shared/create-div.ts'
import { isMobile } from '../../shared/platform.ts'
import type { ScrollState } from './scroll-state.ts'

/** What the scrollbars ask of the view that they stand in. */
export interface ScrolledView {
  readonly scroller: ScrollState
  isRtl(): boolean
  /** The sign of a horizontal distance as the sheet counts it. */
  reverseIfRtl(distance: number): number
  setViewPosition(element: HTMLElement, top: number, left: number): void
}

type PointerPress = MouseEvent | TouchEvent

/** px of the shortest thumb */
const minLength = 45
/** px */
const borderSize = isMobile ? 0 : 1
/** ms for which thumbs stay on a phone */
const fadeDelay = 1000

/** One bar: the vertical one scrolls rows, the horizontal one columns. */
interface Bar {
  readonly axis: Axis
  readonly container: HTMLElement
  readonly track: HTMLElement
  readonly thumb: HTMLElement
}

/** The canvas doesn't scroll by itself: these bars move the sheet, but not its frozen part. */
export class ScrollbarView {
  readonly #view: ScrolledView
  readonly #bars: readonly [Bar, Bar]
  readonly #corner: HTMLElement
  #fadeTimer: ReturnType<typeof setTimeout> | undefined

  constructor(root: HTMLElement, view: ScrolledView) {
    this.#view = view
    this.#bars = [this.#createBar('row', 'y'), this.#createBar('col', 'x')]
    this.#corner = createDiv('scroller-corner')
    this.#bars[1].container.append(this.#corner)
    root.append(...this.#bars.map(bar => bar.container))
    view.scroller.events.on('update', () => this.updateScroller())
  }

  updateScroller(): void {
    const { scroller } = this.#view
    const [vertical, horizontal] = this.#bars
    const rows = this.#measure(vertical)
    vertical.track.style.top = `${Math.ceil(scroller.getFrozenHeight() - borderSize)}px`
    vertical.track.style.height = `${Math.ceil(rows.track)}px`
    this.#placeThumb(vertical, rows, (length, offset) => {
      vertical.thumb.style.height = `${Math.ceil(length)}px`
      vertical.thumb.style.top = `${Math.ceil(offset)}px`
    })
    const cols = this.#measure(horizontal)
    this.#view.setViewPosition(horizontal.track, 0, scroller.getFrozenWidth() - borderSize)
    horizontal.track.style.width = `${Math.ceil(cols.track)}px`
    this.#placeThumb(horizontal, cols, (length, offset) => {
      horizontal.thumb.style.width = `${Math.ceil(length)}px`
      this.#view.setViewPosition(horizontal.thumb, 0, offset)
    })
    this.fadeOut()
  }

  updateRtl(isRtl: boolean): void {
    const [vertical, horizontal] = this.#bars
    for (const element of [this.#corner, horizontal.track, vertical.container]) {
      element.classList.toggle('rtl', isRtl)
    }
    this.updateScroller()
  }

  /** Shows the thumbs on a phone for a while. */
  fadeOut(): void {
    if (!isMobile) return
    const thumbs = this.#bars.map(bar => bar.thumb)
    for (const thumb of thumbs) thumb.classList.remove('fade')
    clearTimeout(this.#fadeTimer)
    this.#fadeTimer = setTimeout(() => {
      for (const thumb of thumbs) thumb.classList.add('fade')
    }, fadeDelay)
  }

  destroy(): void {
    clearTimeout(this.#fadeTimer)
  }

  #createBar(axis: Axis, letter: 'x' | 'y'): Bar {
    const container = createDiv(`scroller scroller-${letter}`)
    const track = createDiv(`scroller-track scroller-track-${letter}`)
    const thumb = createDiv(`scroller-thumb scroller-thumb-${letter}`)
    if (isMobile) container.classList.add('invisible')
    track.append(thumb)
    container.append(track)
    const bar = { axis, container, track, thumb }
    listenToPress(track, event => this.#jump(event, bar))
    listenToPress(thumb, event => this.#startDrag(event, bar))
    // Nothing behind the bar hears of a press on it.
    listenToPress(container, swallow)
    container.addEventListener('contextmenu', swallow)
    return bar
  }

  #measure({ axis }: Bar) {
    const { scroller } = this.#view
    return axis === 'row'
      ? {
          track: scroller.getClientHeight(),
          content: scroller.getScrollHeight(),
          offset: scroller.getScrollTop(),
        }
      : {
          track: scroller.getClientWidth(),
          content: scroller.getScrollWidth(),
          offset: scroller.getScrollLeft(),
        }
  }

  #placeThumb(
    { thumb }: Bar,
    { track, content, offset }: { track: number; content: number; offset: number },
    place: (length: number, offset: number) => void,
  ): void {
    const isNeeded = content > track && track > 0
    thumb.style.display = isNeeded ? '' : 'none'
    if (!isNeeded) return
    const length = Math.min(Math.max((track * track) / content, minLength), track)
    place(length, ((track - length) * offset) / (content - track))
  }

  #scrollTo({ axis }: Bar, offset: number): void {
    if (Number.isNaN(offset)) return
    if (axis === 'row') this.#view.scroller.setScrollTop(offset)
    else this.#view.scroller.setScrollLeft(offset)
  }

  #startDrag(event: PointerPress, bar: Bar): void {
    // The focus stays in the grid, so that keys work on after a drag.
    swallow(event)
    if (event instanceof MouseEvent && isContextClick(event)) return
    const { thumb, axis } = bar
    const isRow = axis === 'row'
    const start = pointOf(event)
    const { track, content, offset } = this.#measure(bar)
    const room = track - (isRow ? thumb.offsetHeight : thumb.offsetWidth)
    if (room <= 0) return
    const startOffset = (room * offset) / (content - track)
    const ended = new AbortController()
    const { signal } = ended
    let frame: number | undefined
    const move = (moved: PointerPress) => {
      moved.preventDefault()
      const point = pointOf(moved)
      const distance = isRow ? point.y - start.y : this.#view.reverseIfRtl(point.x - start.x)
      if (frame !== undefined) cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        // Rows that come into view may grow, and the thumb stays under the pointer.
        const now = this.#measure(bar)
        const share = (startOffset + distance) / room
        // Whoever drags the thumb to the end stays at the end of the sheet, however much its last rows grow.
        this.#scrollTo(
          bar,
          share < 1 ? share * (now.content - now.track) : Number.POSITIVE_INFINITY,
        )
      })
    }
    const end = () => ended.abort()
    document.addEventListener('mousemove', move, { signal })
    document.addEventListener('mouseup', end, { signal })
    thumb.addEventListener('touchmove', move, { signal, passive: false })
    thumb.addEventListener('touchend', end, { signal })
    thumb.addEventListener('touchcancel', end, { signal })
  }

  /**
   * Brings the middle of the thumb under the pointer, or near it where the sheet is too long for a
   * shorter thumb.
   */
  #jump(event: PointerPress, bar: Bar): void {
    swallow(event)
    if (isMobile || (event instanceof MouseEvent && isContextClick(event))) return
    const { x, y } = pointOf(event)
    const place = bar.track.getBoundingClientRect()
    const { track, content } = this.#measure(bar)
    const across = this.#view.isRtl() ? place.right - x : x - place.left
    const offset =
      bar.axis === 'row'
        ? y - place.top - bar.thumb.offsetHeight / 2
        : across - bar.thumb.offsetWidth / 2
    this.#scrollTo(bar, (offset * content) / track)
  }
}

function listenToPress(element: HTMLElement, listener: (event: PointerPress) => void): void {
  element.addEventListener('mousedown', listener)
  element.addEventListener('touchstart', listener, { passive: false })
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/** px of the window */
function pointOf(event: PointerPress): { x: number; y: number } {
  const { clientX: x, clientY: y } = event instanceof MouseEvent ? event : event.targetTouches[0]!
  return { x, y }
}
