import { isTouchEvent } from '#kit/core/dom/events.ts'

/** px, on the page and in the viewport */
export interface PointerPosition {
  readonly pageX: number
  readonly pageY: number
  readonly clientX: number
  readonly clientY: number
}

/** Where a mouse or a finger is at an event; at a long press, where its touch began */
export function positionOf(event: Event): PointerPosition {
  const touch = isTouchEvent(event) ? (event.touches[0] ?? event.changedTouches[0]) : undefined
  const point: Partial<PointerPosition> = touch ?? (event as Event & Partial<PointerPosition>)
  const { pageX = 0, pageY = 0 } = point
  const { clientX = pageX - window.scrollX, clientY = pageY - window.scrollY } = point
  return { pageX, pageY, clientX, clientY }
}
