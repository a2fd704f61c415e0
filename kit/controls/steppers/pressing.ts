import type { DirectiveBinding } from 'vue'
import { on } from '#kit/core/dom/events.ts'
import { defineDirective, directiveHooks } from '#kit/core/hooks.ts'

/** Called once for a short press, again and again while it lasts. False ends the press. */
type PressHandler = () => unknown

interface PressedElement extends HTMLElement {
  /** The newest one: templates that write a function in place pass another with each rendering. */
  _ovc_press_handler?: PressHandler
  /** Ends the press that is under way, and listens for no other. */
  _ovc_stop_pressing?: () => void
}

/** ms */
const repeatTime = 150

/** Repeats an action for as long as the element is pressed. */
export const pressing = defineDirective({
  [directiveHooks.mounted](element: PressedElement, { value }: DirectiveBinding) {
    element._ovc_press_handler = handlerOf(value)
    let endPress: (() => void) | undefined
    const stopListening = on(element, 'pointerdown', (press: PointerEvent) => {
      if (press.button !== 0) return
      endPress?.()
      // The focus stays where the person types.
      press.preventDefault()
      endPress = followPress(() => element._ovc_press_handler?.())
    })
    element._ovc_stop_pressing = () => {
      stopListening()
      endPress?.()
    }
  },
  [directiveHooks.updated](element: PressedElement, { value }: DirectiveBinding) {
    element._ovc_press_handler = handlerOf(value)
  },
  [directiveHooks.unmounted](element: PressedElement) {
    element._ovc_stop_pressing?.()
  },
})

/** Apps may bind anything: what is no function does nothing. */
function handlerOf(value: unknown): PressHandler | undefined {
  return typeof value === 'function' ? () => value() : undefined
}

/** Gives a function that breaks the press off. */
function followPress(handler: PressHandler): () => void {
  let hasFired = false
  const fire = () => {
    hasFired = true
    if (handler() === false) end()
  }
  const timer = setInterval(fire, repeatTime)
  const stops = [
    on(document, 'pointerup', () => {
      end()
      if (!hasFired) handler()
    }),
    // The release is then never heard of: the finger scrolls, or another window is in front.
    on(document, 'pointercancel', end),
    on(window, 'blur', end),
  ]
  function end(): void {
    clearInterval(timer)
    for (const stop of stops) stop()
  }
  return end
}
