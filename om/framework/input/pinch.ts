import { type Handler, PinchGesture } from '@use-gesture/vanilla'
import { useViewStore } from '#om/shell/stores/view.ts'

/** What one step of a pinch leaves for the next. */
interface PinchMemo {
  /** px between the fingers at the start */
  readonly initialDistance: number
  readonly initialRatio: number
  readonly lastCenter: Point
}

type Point = readonly [x: number, y: number]

export interface PinchZoom {
  /** Unbinds. */
  clean(): void
}

/**
 * Zooms with two fingers on `element`. With `pan`, which scrolls the view by a distance, the content
 * stays under the fingers.
 */
export function bindPinchZoom(
  element: HTMLElement,
  getRatio: () => number,
  setRatio: (ratio: number) => void,
  pan?: (x: number, y: number) => void,
): PinchZoom {
  // One finger scrolls as ever; the browser leaves two fingers to the gesture.
  element.style.touchAction = 'pan-x pan-y'
  suppressBrowserPinch()

  const onPinch: Handler<'pinch'> = ({ da: [distance], origin, memo }) => {
    const last = memo as PinchMemo | undefined
    if (!last) return startPinch(distance, origin, getRatio())
    const oldRatio = getRatio()
    setRatio((last.initialRatio * distance) / last.initialDistance)
    // Asked for, because the zoom has limits.
    pan?.(...panDistance(last.lastCenter, origin, getRatio() / oldRatio))
    return { ...last, lastCenter: [...origin] }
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
  return { initialDistance: distance, initialRatio: ratio, lastCenter: [...center] }
}

/**
 * From where the zoom leaves what was between the fingers to where they are now. The zoom itself keeps
 * the middle of the view in place.
 */
function panDistance([oldX, oldY]: Point, [x, y]: Point, scale: number): Point {
  const center = useViewStore().fitCenter
  return [center.x + (oldX - center.x) * scale - x, center.y + (oldY - center.y) * scale - y]
}

const cancel = (event: Event): void => event.preventDefault()

/** For the life of the page; adding the same listener again changes nothing. */
function suppressBrowserPinch(): void {
  document.addEventListener('gesturestart', cancel)
  document.addEventListener('gesturechange', cancel)
}
