import { isPressByKey } from '#kit/core/dom/click-by-key.ts'
import { once } from '#kit/core/dom/events.ts'

/**
 * Acts when the key is released: while it is held, keydown comes again and again. A key that was pressed
 * elsewhere doesn't count, such as one that has closed a dialog and so brought the focus back here.
 */
export function pressedOnRelease(press: () => void) {
  return {
    onKeydown: (event: KeyboardEvent) => {
      if (!isPressByKey(event)) return
      // Or the page would scroll.
      event.preventDefault()
      if (event.repeat) return
      once(document, 'keyup', release => {
        if (release.target === event.target) press()
      })
    },
  }
}
