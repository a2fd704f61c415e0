import { type Handler, PinchGesture } from '@use-gesture/vanilla'
import type { Point } from '#common/point.ts'

/** What one step of a pinch leaves for the next. */
interface PinchMemo {
  /** px between the fingers at the start */
  readonly initialDistance: number
  readonly initialRatio: number
  readonly move: MoveContent
  /** px of the screen */
  readonly lastCenter: Point
}

export interface PinchZoom {
  /** Unbinds. */
  clean(): void
}

/**
 * Zooms to `ratio`, and moves what the fingers hold to `center`, a point of the screen. Where the content ends too early
 * to be scrolled so far, it is pulled beyond its end, by the share `pull` (0 to 1) of what is missing. Gives whether it
 * was pulled.
 */
export type MoveContent = (ratio: number, center: Point, pull: number) => boolean

/** What fingers zoom. */
export interface PinchTarget {
  getRatio(): number
  /** Fingers that leave the content smaller than this have it grow back, as photos do. */
  getLeastRatio(): number
  /** Takes hold of what is at a point of the screen. */
  hold(center: Point): MoveContent
}

/** ms in which the content returns to its bounds once the fingers have left */
const returnTime = 180

/** Zooms with two fingers on `element`. What is between them stays there. */
export function bindPinchZoom(element: HTMLElement, target: PinchTarget): PinchZoom {
  suppressBrowserPinch()
  let returning: AbortController | undefined

  const onPinch: Handler<'pinch'> = ({ da: [distance], origin: [x, y], memo, last: isEnd }) => {
    const last = memo as PinchMemo | undefined
    returning?.abort()
    if (isEnd) {
      returning = new AbortController()
      if (last) letGo(target, last, returning.signal)
      return last
    }
    // No ratio follows from two fingers on one point; the next event starts the pinch.
    if (!last) return distance > 0 ? startPinch(target, distance, { x, y }) : undefined
    last.move((last.initialRatio * distance) / last.initialDistance, { x, y }, 1)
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

function startPinch(target: PinchTarget, distance: number, center: Point): PinchMemo {
  return {
    initialDistance: distance,
    initialRatio: target.getRatio(),
    move: target.hold(center),
    lastCenter: center,
  }
}

/** What is too small grows back, and what was pulled beyond its end returns, until somebody else zooms. */
function letGo(target: PinchTarget, { move, lastCenter }: PinchMemo, signal: AbortSignal): void {
  const from = target.getRatio()
  const to = Math.max(from, target.getLeastRatio())
  const isPulled = move(from, lastCenter, 1)
  if (from === to && !isPulled) return
  let start: number | undefined
  let shown = from
  const step = (now: number): void => {
    if (signal.aborted || target.getRatio() !== shown) return
    start ??= now
    const done = Math.min(1, (now - start) / returnTime)
    move(done < 1 ? from * (to / from) ** done : to, lastCenter, 1 - done)
    shown = target.getRatio()
    if (done < 1) requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}

const cancel = (event: Event): void => event.preventDefault()

/** For the life of the page; adding the same listener again changes nothing. */
function suppressBrowserPinch(): void {
  document.addEventListener('gesturestart', cancel)
  document.addEventListener('gesturechange', cancel)
}
