/*
 * Maps a trigger to a function that puts its listeners on a host and returns the functions that
 * `on` and `addLongPressEvent` give back. The listeners only call the callbacks they are handed,
 * and read `_tooltip` from the host to learn the bubble's state.
 */
import { on } from '../dom/events.ts'
import { isSpace } from '../dom/keys.ts'
import { addLongPressEvent } from '../dom/long-press.ts'
import type { TooltipHost } from './tooltip-host.ts'
import { TriggerAction } from './tooltip-options.ts'

interface Callbacks {
  show(event: Event): void
  hide(): void
  move(event: Event): void
}

/** The listeners of each trigger; a trigger that isn't here has none. */
export const triggers = new Map<
  TriggerAction,
  (host: TooltipHost, callbacks: Callbacks) => (() => void)[]
>([
  [
    TriggerAction.HOVER,
    (host, { show, hide, move }) => [
      on(host, 'mouseenter', show),
      on(host, 'mouseleave', hide),
      on(host, 'mousemove', move),
    ],
  ],
  [
    TriggerAction.CLICK,
    (host, { show, hide }) => [
      on(host, 'click', show),
      on(host, 'keydown', event => {
        if (!isSpace(event)) return
        event.preventDefault()
        event.stopPropagation()
        // A click only shows; Space toggles. `isActive` turns false as soon as hiding starts, so
        // Space during the grace time shows the bubble again.
        if (host._tooltip?.isActive) hide()
        else show(event)
      }),
    ],
  ],
  [TriggerAction.LONG_PRESS, (host, { show }) => [addLongPressEvent(host, show)]],
  [
    TriggerAction.FOCUS,
    (host, { show, hide }) => [
      on(host, 'focus', show),
      // With the keyboard there is no press outside: the focus moves on to another element.
      on(host, 'blur', ({ relatedTarget }) => {
        const bubble: Node | undefined = host._tooltip?.$el
        // Without a `relatedTarget` no other element took the focus, and the bubble stays.
        if (relatedTarget instanceof Node && !bubble?.contains(relatedTarget)) hide()
      }),
    ],
  ],
])
