import { Gesture } from './gesture.ts'

/** A finger held still: "contextmenu", then "long-press", at most once a touch. */
export class LongPressGesture extends Gesture {
  /** ms */
  readonly duration = 500
  /** The touch has been reported, or can't become a long press any more. */
  #isDecided = false
  #startTime = 0
  #timer: ReturnType<typeof setTimeout> | undefined

  override onTouchStart(event: TouchEvent): void {
    // A second finger makes it a pinch.
    if (event.touches.length > 1) {
      this.#giveUp()
      return
    }
    super.onTouchStart(event)
    clearTimeout(this.#timer)
    this.#isDecided = false
    this.#startTime = event.timeStamp
    this.#timer = setTimeout(() => this.#report(), this.duration)
  }

  override onTouchMove(_event: TouchEvent): void {
    this.#giveUp()
  }

  override onTouchEnd(event: TouchEvent): void {
    super.onTouchEnd(event)
    // The timer of a busy page may come later than the end of the touch.
    if (!this.#isDecided && event.timeStamp - this.#startTime > this.duration) this.#report()
    // The next touch may begin unheard, where an element keeps its start to itself.
    this.#giveUp()
  }

  override onTouchCancel(_event: TouchEvent): void {
    this.#giveUp()
  }

  #report(): void {
    this.#isDecided = true
    this.dispatchEvent('contextmenu')
    this.dispatchEvent('long-press')
  }

  #giveUp(): void {
    clearTimeout(this.#timer)
    this.#isDecided = true
  }
}
