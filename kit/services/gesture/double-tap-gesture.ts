import { on } from '#kit/core/dom/events.ts'
import { Gesture } from './gesture.ts'

/** Two taps at one place: "dblclick", as the mouse gives it. */
export class DoubleTapGesture extends Gesture {
  /** ms from the first touch to the end of the second */
  readonly duration = 300
  /** px between the taps, on each axis */
  readonly threshold = 50
  #first: { touch: Touch; time: number } | undefined
  #hasSecond = false

  override onTouchStart(event: TouchEvent): void {
    super.onTouchStart(event)
    const [touch, secondFinger] = event.touches
    // Two fingers that touch almost at once would pass for two taps of the first.
    if (!touch || secondFinger) {
      this.#forget()
      return
    }
    this.#hasSecond = this.#continuesFirst(touch, event.timeStamp)
    if (!this.#hasSecond) this.#first = { touch, time: event.timeStamp }
  }

  override onTouchEnd(event: TouchEvent): void {
    super.onTouchEnd(event)
    const touch = event.changedTouches[0]
    if (!touch || !this.#hasSecond) return
    const isDoubleTap = this.#continuesFirst(touch, event.timeStamp)
    this.#forget()
    if (!isDoubleTap) return
    this.dispatchEvent('dblclick')
    dropNativeDoubleClick()
  }

  override onTouchCancel(_event: TouchEvent): void {
    this.#forget()
  }

  #continuesFirst(touch: Touch, time: number): boolean {
    if (!this.#first) return false
    const { touch: first, time: firstTime } = this.#first
    return (
      Math.abs(touch.clientX - first.clientX) < this.threshold &&
      Math.abs(touch.clientY - first.clientY) < this.threshold &&
      time - firstTime < this.duration
    )
  }

  #forget(): void {
    this.#first = undefined
    this.#hasSecond = false
  }
}

/** ms in which the browser's own double click follows the second tap */
const nativeDelay = 100

/** Where a page doesn't zoom, the browser makes a double click of the same taps a moment later. */
function dropNativeDoubleClick(): void {
  const drop = (event: Event) => {
    if (event.isTrusted) event.stopPropagation()
  }
  setTimeout(on(window, 'dblclick', drop, { capture: true }), nativeDelay)
}
