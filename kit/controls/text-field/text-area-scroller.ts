import { on } from '#kit/core/dom/events.ts'
import { canDrag } from '#kit/core/dom/pointer-drag.ts'

/** What the text area needs of the scrollbar that stands in for its own. */
export interface StandInScrollbar {
  getScrollEl(): HTMLElement | undefined
  setScroll(left: undefined, top: number): void
  update(): void
}

/** ms between two steps while the pointer is held beyond an edge */
const stepTime = 100

/**
 * Keeps a text area and the kit's scrollbar beside it together. The scrollbar's content is an empty
 * element as high as the text.
 */
export class TextAreaScroller {
  constructor(
    readonly area: HTMLTextAreaElement,
    readonly scrollbar: StandInScrollbar,
    readonly standIn: HTMLElement,
  ) {}

  /** After anything that may have changed the text's height. */
  refresh(): void {
    const { scrollTop, scrollHeight } = this.area
    this.standIn.style.height = `${scrollHeight}px`
    this.scrollbar.update()
    this.scrollbar.setScroll(undefined, scrollTop)
  }

  followScrollbar(): void {
    const view = this.scrollbar.getScrollEl()
    if (view) this.area.scrollTop = view.scrollTop
  }

  /** Fingers and the caret scroll the area itself. */
  followArea(): void {
    this.scrollbar.setScroll(undefined, this.area.scrollTop)
  }

  /** Where all of the text shows, the wheel scrolls the page. */
  turnWheel(event: WheelEvent): void {
    if (this.area.scrollHeight <= this.area.clientHeight) return
    event.stopPropagation()
    event.preventDefault()
    this.#scrollBy(event.deltaY)
  }

  /** A selection drawn beyond an edge scrolls on, the faster the further it goes. */
  startSelection(press: MouseEvent): void {
    if (!canDrag(press)) return
    const fromTop = press.clientY - this.area.getBoundingClientRect().top
    const fromBottom = this.area.clientHeight - fromTop
    let timer: ReturnType<typeof setInterval> | undefined

    const removeMove = on(document, 'mousemove', (event: Event) => {
      const moved = (event as MouseEvent).clientY - press.clientY
      const overshoot = moved >= fromBottom ? moved - fromBottom : Math.min(0, fromTop + moved)
      clearInterval(timer)
      this.#scrollBy(overshoot)
      timer = setInterval(() => this.#scrollBy(overshoot), stepTime)
    })
    const removeEnd = on(window, ['mouseup', 'blur'], () => {
      clearInterval(timer)
      removeMove()
      removeEnd()
    })
  }

  #scrollBy(distance: number): void {
    if (distance !== 0) this.area.scrollTop += distance
  }
}
