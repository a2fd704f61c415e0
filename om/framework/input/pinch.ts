import { type Handler, PinchGesture } from '@use-gesture/vanilla'

/** What one step of a pinch leaves for the next. */
interface PinchMemo {
  /** px between the fingers at the start */
  readonly initialDistance: number
  readonly initialRatio: number
  readonly lastCenter: Point
}

/** px of the screen */
interface Point {
  readonly x: number
  readonly y: number
}

export interface PinchZoom {
  /** Unbinds. */
  clean(): void
}

/**
 * Zooms with two fingers on `element`: around a point, which is where they were. With `pan`, which scrolls
 * the view by a distance, the content then follows them.
 */
export function bindPinchZoom(
  element: HTMLElement,
  getRatio: () => number,
  setRatio: (ratio: number, center: Point) => void,
  pan?: (x: number, y: number) => void,
): PinchZoom {
  suppressBrowserPinch()

  const onPinch: Handler<'pinch'> = ({ da: [distance], origin: [x, y], memo }) => {
    const last = memo as PinchMemo | undefined
    if (!last) return startPinch(distance, { x, y }, getRatio())
    const { initialRatio, initialDistance, lastCenter } = last
    setRatio((initialRatio * distance) / initialDistance, lastCenter)
    pan?.(lastCenter.x - x, lastCenter.y - y)
    return { ...last, lastCenter: { x, y } }
  }
  // Touch events where there are any: pointer events would also take every single press.
  const gesture = new PinchGesture(element, onPinch, {
    pinchOnWheel: false,
    pointer: { touch: true },
  })
  return { clean: () => gesture.destroy() }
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
