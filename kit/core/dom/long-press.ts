import { noop } from 'es-toolkit'
import { on } from './events.ts'

/** How long a finger has to rest, in ms. */
const pressTime = 500

/**
 * Calls back once for each touch that is held on the element without moving, with the event that
 * began it. A second finger or a touch that the browser takes over ends the press.
 */
export function addLongPressEvent(
  element: HTMLElement,
  callback: (start: TouchEvent) => void,
): () => void {
  let cancelPress = noop

  const stopWatching = on(
    element,
    'touchstart',
    start => {
      cancelPress()
      if (start.touches.length > 1) return

      const press = () => {
        cancelPress()
        callback(start)
      }
      const timer = setTimeout(press, pressTime)
      const removers = [
        on(element, ['touchmove', 'touchcancel'], () => cancelPress(), { passive: true }),
        on(element, 'touchend', end => {
          // The timer is late when the page is busy.
          if (end.timeStamp - start.timeStamp > pressTime) press()
          else cancelPress()
        }),
      ]
      cancelPress = () => {
        cancelPress = noop
        clearTimeout(timer)
        for (const remove of removers) remove()
      }
    },
    { passive: true },
  )

  return () => {
    stopWatching()
    cancelPress()
  }
}
