/*
 * Turns changes among the fingers into scroll and zoom events, and taps into mouse events on the
 * touched element. At most two fingers are tracked; whenever one of them joins or leaves, the
 * remaining ones begin a new gesture from where they are now. One finger emits `scrollTo` and
 * leaves its speed with the inertia, which emits `scroll` after the last finger is lifted. Two
 * fingers emit `zoomTo`. The protected methods are the entry points for a subclass.
 */
import mitt from 'mitt'
import type { ScrollPlace } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'
import { PinchZoomCalculator, type ZoomPlace } from './pinch-zoom-calculator.ts'
import { ScrollInertia } from './scroll-inertia.ts'
import { createMouseEvent, recordTouch, type TouchPoint } from './touch-point.ts'
import { TouchScrollCalculator } from './touch-scroll-calculator.ts'

/**
 * `scrollTo` and `zoomTo` carry places to go to, while `scroll` carries a distance from wherever
 * the sheet is.
 */
type GestureEvents = {
  scrollTo: ScrollPlace
  scroll: { readonly dx: number; readonly dy: number }
  zoomTo: ZoomPlace
}

/** What changed among the fingers. */
export interface TouchChange {
  readonly touches: Iterable<Touch>
  readonly changedTouches: Iterable<Touch>
  /** ms */
  readonly timeStamp: number
}

interface TrackedTouch {
  readonly target: EventTarget
  readonly start: TouchPoint
  current: TouchPoint
  /** Or was one of two fingers: either way its end is no tap. */
  hasMoved: boolean
}

/** px that a finger may tremble */
const tapDistance = 5
/** ms after which a held finger means the right button */
const longPressTime = 300

/** Scrolls with one finger and on after it, zooms with two, and makes clicks of taps. */
export class TouchGestureHandler {
  readonly events = mitt<GestureEvents>()
  readonly #scrolling: TouchScrollCalculator
  readonly #pinch: PinchZoomCalculator
  readonly #inertia = new ScrollInertia((dx, dy) => this.events.emit('scroll', { dx, dy }))
  /**
   * None, one or two, in the order in which they came down. The first one scrolls when it is
   * alone.
   */
  #tracked: readonly TrackedTouch[] = []
  #isPressing = false

  /** `limitZoom` gives the nearest zoom level that the grid can have. */
  constructor(view: SheetView, limitZoom: (level: number) => number) {
    this.#scrolling = new TouchScrollCalculator(view)
    this.#pinch = new PinchZoomCalculator(view, limitZoom)
  }

  /** Whether the mouse event that is under way comes from a tap. */
  get isPressing(): boolean {
    return this.#isPressing
  }

  destroy(): void {
    this.#inertia.stop()
    this.events.all.clear()
  }

  protected startTouches({ touches, changedTouches, timeStamp }: TouchChange): void {
    const present = new Set(Array.from(touches, touch => touch.identifier))
    const changed = new Set(Array.from(changedTouches, touch => touch.identifier))
    // A tracked finger that is no longer present is dropped, and one listed as changed is replaced
    // by its new start. With fingers 0 and 1 present and 1 changed, 0 is kept and 1 added.
    const isKept = ({ start: { identifier } }: TrackedTouch) =>
      present.has(identifier) && !changed.has(identifier)
    const started = Array.from(changedTouches, (touch): TrackedTouch => {
      const point = recordTouch(touch, timeStamp)
      return { target: touch.target, start: point, current: point, hasMoved: false }
    })
    this.#inertia.stop()
    this.#startGesture([...this.#tracked.filter(isKept), ...started].slice(0, 2))
  }

  protected moveTouches({ changedTouches, timeStamp }: TouchChange): void {
    const [tracked, second] = this.#tracked
    if (!tracked) return
    // Read before `#follow` puts a new point in its place. The same object afterwards means that
    // this finger did not move.
    const former = tracked.current
    for (const touch of changedTouches) this.#follow(recordTouch(touch, timeStamp))
    const { current } = tracked
    if (second) {
      this.events.emit('zoomTo', this.#pinch.calc([current, second.current]))
      return
    }
    if (current === former) return
    const place = this.#scrolling.calc(current)
    this.events.emit('scrollTo', place)
    const elapsed = current.timestamp - former.timestamp
    // Two moves with one timestamp give no speed to divide by, so the former speed stands.
    if (elapsed <= 0) return
    const before = this.#scrolling.calc(former)
    // Former place minus new one, so the sign is the finger's: scrolling from top 100 to 120 in 10
    // ms gives -2 px per ms. ScrollInertia turns the sign round again.
    this.#inertia.setSpeed((before.left - place.left) / elapsed, (before.top - place.top) / elapsed)
  }

  protected endTouches({ changedTouches, timeStamp }: TouchChange): void {
    const [ended, another] = this.#removeTouches(changedTouches)
    // Two fingers lifted at once make neither a tap nor inertia.
    if (!ended || another) return
    if (!ended.hasMoved) this.#press(ended, timeStamp)
    // The time since the last move lets the speed fade: after a rest of 50 ms about a third is
    // left (0.8 to the power of 5).
    if (this.#tracked.length === 0) this.#inertia.start(timeStamp - ended.current.timestamp)
  }

  protected cancelTouches({ changedTouches }: TouchChange): void {
    this.#removeTouches(changedTouches)
  }

  /**
   * With no finger left, the inertia is not stopped, because `endTouches` still needs its speed.
   */
  #startGesture(tracked: readonly TrackedTouch[]): void {
    this.#tracked = tracked
    const [first, second] = tracked
    if (first && second) {
      first.hasMoved = true
      second.hasMoved = true
      this.#pinch.start([first.current, second.current])
    } else if (first) {
      this.#inertia.stop()
      this.#scrolling.start(first.current)
    }
  }

  #follow(point: TouchPoint): void {
    const touch = this.#tracked.find(({ start }) => start.identifier === point.identifier)
    if (!touch) return
    touch.current = point
    const { clientX, clientY } = touch.start
    // Measured from the start and never taken back: 4 px on both axes is still a tap, 5 px on one
    // is not, even if the finger returns.
    touch.hasMoved ||=
      Math.abs(point.clientX - clientX) >= tapDistance ||
      Math.abs(point.clientY - clientY) >= tapDistance
  }

  /** What remains goes on as a gesture of its own: a pinch that loses a finger scrolls. */
  #removeTouches(touches: Iterable<Touch>): TrackedTouch[] {
    const removed = new Set(Array.from(touches, touch => touch.identifier))
    const isRemoved = ({ start }: TrackedTouch) => removed.has(start.identifier)
    const ended = this.#tracked.filter(isRemoved)
    // Lifting a finger that was not tracked must not restart the gesture of the others.
    if (ended.length > 0) this.#startGesture(this.#tracked.filter(touch => !isRemoved(touch)))
    return ended
  }

  #press({ start, target }: TrackedTouch, time: number): void {
    // Held for exactly 300 ms it is still the left button, from 301 ms the right one, which gets
    // no `click`.
    const button = time - start.timestamp > longPressTime ? 2 : 0
    // `dispatchEvent` runs the listeners before it returns, so they see the flag set; anything
    // they put off does not.
    this.#isPressing = true
    target.dispatchEvent(createMouseEvent(start, 'mousedown', { button }))
    target.dispatchEvent(createMouseEvent(start, 'mouseup', { button }))
    if (button === 0) target.dispatchEvent(createMouseEvent(start, 'click'))
    this.#isPressing = false
  }
}
