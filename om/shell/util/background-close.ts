import { useConfigStore } from '../stores/config.ts'
import type { EventBus } from '../viewer/event-bus.ts'

/** px that a pointer may move between press and release of a click */
const clickTolerance = 5

/**
 * Closes the viewer on a click on `element` itself, that is, beside what it holds. The host's
 * settings are read at the click, because panels are mounted before there are any.
 */
export function bindBackgroundClose(element: HTMLElement, eventBus: EventBus | null): void {
  let press: PointerEvent | null = null
  element.addEventListener('pointerdown', event => {
    press = event
  })
  element.addEventListener('click', event => {
    if (!press || !isOnBackground(press, element) || !isOnBackground(event, element)) return
    // A text selection that ends on the background is a click on it, too, for the browser.
    const distance = Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY)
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
