import { getEventPageXY, isMouseEvent, isTouchEvent, on } from './events.ts'
import { raf } from './frame.ts'
import { lockSelection } from './selection-lock.ts'

export type Pointer = MouseEvent | TouchEvent

interface DragHandlers {
  /** px on the page since the press, at most once a frame */
  onMove(dx: number, dy: number): void
  onEnd(): void
}

/**
 * Whether a press can begin a drag: a finger's, or that of the main mouse button. The secondary one opens
 * a menu, and the page would never hear of its release.
 */
export function canDrag(press: Event): boolean {
  return !isMouseEvent(press) || press.button === 0
}

/** Follows the pointer from a press to its release. Nothing on the page is selected meanwhile. */
export function followDrag(press: Pointer, { onMove, onEnd }: DragHandlers): void {
  const page = document.documentElement
  const [startX, startY] = getEventPageXY(press)
  let latest: Pointer | undefined

  const unlockSelection = lockSelection()

  const stopMoves = on(
    page,
    ['touchmove', 'mousemove'],
    (event: Pointer) => {
      event.preventDefault()
      if (isOfOtherFinger(event, press)) return
      if (!latest) raf(move)
      latest = event
    },
    { passive: false },
  )
  function move(): void {
    if (!latest) return
    const [x, y] = getEventPageXY(latest)
    latest = undefined
    onMove(x - startX, y - startY)
  }

  const stopEnds = on(page, ['touchend', 'touchcancel', 'mouseup'], event => {
    if (isOfOtherFinger(event, press)) return
    event.stopPropagation()
    stopMoves()
    stopEnds()
    try {
      // The last way before the release counts, although no frame has shown it.
      move()
    } finally {
      unlockSelection()
      onEnd()
    }
  })
}

/**
 * The browser tells of each finger at the element that it has pressed. Once that has left the page, its
 * finger isn't heard of here any more, and any other ends the drag.
 */
function isOfOtherFinger(event: Event, press: Pointer): boolean {
  const { target } = press
  return (
    isTouchEvent(event) && event.target !== target && target instanceof Node && target.isConnected
  )
}
