import type { App } from 'vue'
import { isTouchEvent } from '../dom/events.ts'
import { $on } from '../events/registry.ts'
import { mountInstance } from '../render/mount-instance.ts'
import { TooltipBubble } from './tooltip-bubble.tsx'
import type { Bubble, Settings, TooltipHost } from './tooltip-host.ts'
import { defaultOptions, isWorthShowing, type TooltipOptions } from './tooltip-options.ts'

/** Shows the bubble of a host, which is made now if it has none. */
export function showBubble(
  host: TooltipHost,
  app: App | undefined,
  event: Event | undefined,
): void {
  const settings = host._ovc_tooltip_props_data
  if (!settings || settings.disabled || !isWorthShowing(settings.overflowOnly, host)) return
  const bubble = host._tooltip ?? (app && createBubble(host, app, settings))
  if (!bubble) return
  bubble.isActive = true
  bubble.mountOnContainer()
  bubble.show(...eventPoint(event))
}

function createBubble(host: TooltipHost, app: App, settings: Settings): Bubble {
  const { component, destroyFn } = mountInstance(app, TooltipBubble, settings)
  const bubble = component as Bubble
  host._tooltip = bubble
  host._tooltip_destroy_fn = destroyFn
  $on(bubble, 'trigger-show', event => host._ovc_tooltip_e_show_cb?.(event))
  $on(bubble, 'trigger-hide', () => host._ovc_tooltip_e_hide_cb?.())
  copyOptions(settings, bubble)
  return bubble
}

/** Only the options, which are the bubble's data: its props stay as they were when it was made. */
export function copyOptions(settings: Settings, bubble: Bubble): void {
  for (const key of Object.keys(defaultOptions) as (keyof TooltipOptions)[]) {
    Object.assign(bubble, { [key]: settings[key] ?? defaultOptions[key] })
  }
}

/** The bubble goes after a short while, in which the pointer may come back or enter the bubble. */
export function hideBubble(host: TooltipHost): void {
  const bubble = host._tooltip
  if (!bubble) return
  bubble.isActive = false
  // That of an earlier time would cut this one short.
  clearTimeout(host._tooltip_grace_timer)
  host._tooltip_grace_timer = setTimeout(() => {
    if (host._tooltip === bubble && !bubble.isActive) removeBubble(host)
  }, bubble.transitionTime[1])
}

/** At once for the host; what is drawn of it fades away. */
export function removeBubble(host: TooltipHost): void {
  const bubble = host._tooltip
  if (!bubble) return
  bubble.removeFromContainer()
  bubble.hide()
  host._tooltip_destroy_fn?.()
  host._tooltip = undefined
  host._tooltip_destroy_fn = undefined
}

/** In the viewport: of the first finger or the pointer, and 0 for events that have no place. */
export function eventPoint(event: Event | undefined): [x: number, y: number] {
  const point = isTouchEvent(event) ? event.touches[0] : event
  return point && 'clientX' in point ? [Number(point.clientX), Number(point.clientY)] : [0, 0]
}
