import { isFocusable } from '../focus/focusable.ts'
import { defineDirective, directiveHooks } from '../hooks.ts'

/** Focuses its element once, soon after it is mounted. */
export const autoFocus = defineDirective({
  [directiveHooks.mounted](element: HTMLElement) {
    if (isFocusable(element)) setTimeout(() => element.focus(), 0)
  },
})
