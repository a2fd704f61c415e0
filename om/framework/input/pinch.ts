import { type Handler, PinchGesture } from '@use-gesture/vanilla'
import { useViewStore } from '#om/shell/stores/view.ts'

/** What one step of a pinch leaves for the next. */
interface PinchMemo {
  /** px between the fingers at the start */
  readonly initialDistance: number
  readonly initialRatio: number
  readonly lastCenter: readonly [x: number, y: number]
  /** how much further apart the fingers are than at the start, as a share of that distance */
  readonly lastDiff: number
}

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
    const diff = (distance - last.initialDistance) / last.initialDistance
    setRatio(last.initialRatio * (1 + diff))
    pan?.(...panDistance(last, origin, diff))
    return { ...last, lastCenter: [...origin], lastDiff: diff }
  }
  // Touch events where there are any: pointer events would also take every single press.
  const gesture = new PinchGesture(element, onPinch, {
    pinchOnWheel: false,
    pointer: { touch: true },
  })
  return { clean: () => gesture.destroy() }
}

function startPinch(
  distance: number,
  [x, y]: readonly [number, number],
  ratio: number,
): PinchMemo | undefined {
  // No ratio follows from two fingers on one point; the next event starts the pinch.
  if (distance <= 0) return undefined
  return { initialDistance: distance, initialRatio: ratio, lastCenter: [x, y], lastDiff: 0 }
}

function panDistance(
  last: PinchMemo,
  [x, y]: readonly [number, number],
  diff: number,
): [x: number, y: number] {
  const center = useViewStore().fitCenter
  const growth = diff - last.lastDiff
  return [
    last.lastCenter[0] - x + (x - center.x) * growth,
    last.lastCenter[1] - y + (y - center.y) * growth,
  ]
}

const cancel = (event: Event): void => event.preventDefault()

/** For the life of the page; adding the same listener again changes nothing. */
function suppressBrowserPinch(): void {
  document.addEventListener('gesturestart', cancel)
  document.addEventListener('gesturechange', cancel)
}
