import { useConfigStore } from '../stores/config.ts'
import type { EventBus } from '../viewer/event-bus.ts'

/** px that a pointer may move between press and release of a click */
const clickTolerance = 5

/**
 * Closes the viewer on a click on `element` itself, that is, beside what it holds. The host's
 * settings are read at the click, because panels are mounted before there are any.
 */
export function bindBackgroundClose(element: HTMLElement, eventBus: EventBus | null): void {
  /** where the last press was, if on the background; the event itself would hold a closed document */
  let press: { readonly x: number; readonly y: number } | null = null
  element.addEventListener('pointerdown', event => {
    press = isOnBackground(event, element) ? { x: event.clientX, y: event.clientY } : null
  })
  element.addEventListener('click', event => {
    // A text selection that ends on the background is a click on it, too, for the browser.
    if (!press || !isOnBackground(event, element)) return
    const distance = Math.hypot(event.clientX - press.x, event.clientY - press.y)
    if (distance > clickTolerance || useConfigStore().preventClickBackgroundClose) return
    eventBus?.emit('close')
  })
}

/** The element's own scroll bars lie outside its client area. */
function isOnBackground(event: MouseEvent, element: HTMLElement): boolean {
  return (
    event.target === element &&
    event.button === 0 &&
    event.offsetX < element.clientWidth &&
    event.offsetY < element.clientHeight
  )
}
