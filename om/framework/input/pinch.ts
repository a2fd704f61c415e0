import { type Handler, PinchGesture } from '@use-gesture/vanilla'
import type { Point } from '#common/point.ts'

/** What one step of a pinch leaves for the next. */
interface PinchMemo {
  /** px between the fingers at the start */
  readonly initialDistance: number
  readonly initialRatio: number
  /** px of the screen */
  readonly lastCenter: Point
}

export interface PinchZoom {
  /** Unbinds. */
  clean(): void
}

/** What fingers zoom. */
export interface PinchTarget {
  getRatio(): number
  /** Zooms around a point, which is where the fingers were. */
  setRatio(ratio: number, center: Point): void
  /** Fingers that leave the content smaller than this have it grow back, as photos do. */
  getLeastRatio(): number
  /** Scrolls the view by a distance: the content then follows the fingers. */
  pan?(x: number, y: number): void
}

/** ms */
const returnTime = 180

/** Zooms with two fingers on `element`. */
export function bindPinchZoom(element: HTMLElement, target: PinchTarget): PinchZoom {
  suppressBrowserPinch()
  let returning: AbortController | undefined

  const onPinch: Handler<'pinch'> = ({ da: [distance], origin: [x, y], memo, last: isEnd }) => {
    const last = memo as PinchMemo | undefined
    returning?.abort()
    if (isEnd) {
      returning = new AbortController()
      growBack(target, last?.lastCenter ?? { x, y }, returning.signal)
      return last
    }
    if (!last) return startPinch(distance, { x, y }, target.getRatio())
    const { initialRatio, initialDistance, lastCenter } = last
    target.setRatio((initialRatio * distance) / initialDistance, lastCenter)
    target.pan?.(lastCenter.x - x, lastCenter.y - y)
    return { ...last, lastCenter: { x, y } }
  }
  // Touch events where there are any: pointer events would also take every single press.
  const gesture = new PinchGesture(element, onPinch, {
    pinchOnWheel: false,
    pointer: { touch: true },
  })
  return {
    clean() {
      returning?.abort()
      gesture.destroy()
    },
  }
}

/** Until somebody else zooms. */
function growBack(target: PinchTarget, center: Point, signal: AbortSignal): void {
  const from = target.getRatio()
  const to = target.getLeastRatio()
  if (from >= to) return
  let start: number | undefined
  let shown = from
  const step = (now: number): void => {
    if (signal.aborted || target.getRatio() !== shown) return
    start ??= now
    const done = Math.min(1, (now - start) / returnTime)
    target.setRatio(done < 1 ? from * (to / from) ** done : to, center)
    shown = target.getRatio()
    if (done < 1) requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}

function startPinch(distance: number, center: Point, ratio: number): PinchMemo | undefined {
  // No ratio follows from two fingers on one point; the next event starts the pinch.
  if (distance <= 0) return undefined
  return { initialDistance: distance, initialRatio: ratio, lastCenter: center }
}

const cancel = (event: Event): void => event.preventDefault()

/** For the life of the page; adding the same listener again changes nothing. */
function suppressBrowserPinch(): void {
  document.addEventListener('gesturestart', cancel)
  document.addEventListener('gesturechange', cancel)
}
