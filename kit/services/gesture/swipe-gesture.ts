import { Gesture } from './gesture.ts'

/** "none": nothing is swiped; "n/a": the touch hasn't moved far enough yet to tell. */
export type SwipeAxis = 'none' | 'n/a' | 'vertical' | 'horizontal'
export type SwipeDirection = 'none' | 'up' | 'down' | 'left' | 'right'

/** A finger drawn along one axis: "swipe" when it is lifted. */
export class SwipeGesture extends Gesture {
  /** ms within which the finger moves */
  readonly duration = 1000
  /** px: up to the first the finger counts as resting, beyond the second it drags something */
  readonly distance: readonly [number, number] = [50, 1000]
  axis: SwipeAxis = 'none'
  /** Of the last swipe, until the next has an axis */
  direction: SwipeDirection = 'none'
  #failed = false
  #startTouch: Touch | undefined
  #startTime = 0

  override onTouchStart(event: TouchEvent): void {
    super.onTouchStart(event)
    // Two fingers pinch.
    if (event.touches.length > 1) {
      this.#fail()
      return
    }
    this.#failed = false
    this.#startTouch = event.touches[0]
    this.#startTime = event.timeStamp
    this.axis = 'n/a'
  }

  override onTouchMove(event: TouchEvent): void {
    const touch = event.touches[0]
    if (this.#failed || !touch || !this.#startTouch) return
    const right = touch.clientX - this.#startTouch.clientX
    const down = touch.clientY - this.#startTouch.clientY
    const [rest, limit] = this.distance
    const [dx, dy] = [Math.abs(right), Math.abs(down)]

    if (this.axis === 'n/a' && dy > rest && dy < limit) {
      this.axis = 'vertical'
      this.direction = down > 0 ? 'down' : 'up'
    } else if (this.axis === 'n/a' && dx > rest && dx < limit) {
      this.axis = 'horizontal'
      this.direction = right > 0 ? 'right' : 'left'
    }

    const strayed =
      (this.axis === 'horizontal' && dy > rest) || (this.axis === 'vertical' && dx > rest)
    const slow = event.timeStamp - this.#startTime > this.duration
    if (strayed || slow || dx > limit || dy > limit) this.#fail()
  }

  override onTouchEnd(event: TouchEvent): void {
    super.onTouchEnd(event)
    this.#startTouch = undefined
    const { axis, direction } = this
    if (axis !== 'vertical' && axis !== 'horizontal') return
    this.axis = 'none'
    this.dispatchEvent('swipe', { axis, direction })
  }

  override onTouchCancel(_event: TouchEvent): void {
    this.#fail()
  }

  #fail(): void {
    this.axis = 'none'
    this.#failed = true
  }
}
