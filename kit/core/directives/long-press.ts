import type { ObjectDirective } from 'vue'
import { addLongPressEvent } from '../dom/long-press.ts'

/** Where a pressed element keeps the function that ends its long press. */
export const LONG_PRESS_DISPOSE_FN = '__ovc_long_press__'

type PressedElement = HTMLElement & { [LONG_PRESS_DISPOSE_FN]?: () => void }

/** Calls the bound function when the element is held. The function bound at first stays. */
export const longPress: ObjectDirective<PressedElement, ((event: TouchEvent) => void) | undefined> =
  {
    mounted(el, { value }) {
      el[LONG_PRESS_DISPOSE_FN] = addLongPressEvent(
        el,
        typeof value === 'function' ? value : () => {},
      )
    },
    unmounted(el) {
      el[LONG_PRESS_DISPOSE_FN]?.()
    },
  }
