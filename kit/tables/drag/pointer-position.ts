import { isTouchEvent } from '#kit/core/dom/events.ts'

/** px on the page */
export interface PagePoint {
  readonly pageX: number
  readonly pageY: number
}

/** px, on the page and in the viewport */
export interface PointerPosition extends PagePoint {
  readonly clientX: number
  readonly clientY: number
}

/** Where a mouse or a finger is at an event. "long-press" tells where its touch began. */
export function positionOf(event: Event): PointerPosition {
  const touch = isTouchEvent(event) ? (event.touches[0] ?? event.changedTouches[0]) : undefined
  const point: Partial<PointerPosition> = touch ?? (event as Event & Partial<PointerPosition>)
  const { pageX = 0, pageY = 0 } = point
  const { clientX = pageX - window.scrollX, clientY = pageY - window.scrollY } = point
  return { pageX, pageY, clientX, clientY }
}
