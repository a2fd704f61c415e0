import type { DirectiveBinding } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { isServer } from '../build.ts'
import { isVisible } from '../dom/elements.ts'
import { addIntersectionListener, type VisibilityEntry } from '../dom/observers.ts'
import { defineDirective, directiveHooks } from '../hooks.ts'
import { getInstance } from '../render/instance.ts'
import { copyOptions, eventPoint, hideBubble, removeBubble, showBubble } from './shown-bubble.ts'
import type { Settings, TooltipHost } from './tooltip-host.ts'
import { type TooltipValue, TriggerAction } from './tooltip-options.ts'
import { triggers } from './tooltip-triggers.ts'

type TooltipBinding = DirectiveBinding<TooltipValue | undefined, 'html'>

/**
 * Shows a bubble beside its element. There is one only while a trigger holds it: thousands of hosts
 * cost no more than their listeners.
 */
export const tooltip = defineDirective({
  [directiveHooks.mounted](host: TooltipHost, binding: TooltipBinding) {
    host._ovc_tooltip_props_data = parseSettings(host, binding)
    bind(host, binding)
  },
  [directiveHooks.updated](host: TooltipHost, binding: TooltipBinding) {
    const old = host._ovc_tooltip_props_data
    const settings = parseSettings(host, binding)
    host._ovc_tooltip_props_data = settings
    // A bubble that fades away keeps its text meanwhile.
    if (host._tooltip && settings.disabled) host._tooltip.disabled = true
    else if (host._tooltip) copyOptions(settings, host._tooltip)
    if (old && old.triggerAction !== settings.triggerAction) {
      unbind(host)
      bind(host, binding)
    }
    if (host._tooltip && !isVisible(host)) hideBubble(host)
  },
  [directiveHooks.unmounted](host: TooltipHost) {
    unbind(host)
  },
})

/**
 * Beside the breakpoint, as a tablet or a phone on its side is as wide as a desktop. A tap there brings
 * "mouseenter" without "mouseleave", so a tooltip on hover would stay.
 */
const touchOnly = isServer ? undefined : window.matchMedia('(hover: none)')

function parseSettings(
  host: HTMLElement,
  { value, modifiers, instance }: TooltipBinding,
): Settings {
  const given = settingsOf(value)
  const component = getInstance({ instance })
  const breakpoints = component && getAppProperties(component).$breakpointManager
  const isTouched = breakpoints && (breakpoints.mobile || touchOnly?.matches)
  return {
    ...given,
    // `onActivate` may still bring the text.
    disabled: given.disabled || !(given.content || given.usePortal || given.onActivate),
    isHtml: given.isHtml ?? modifiers.html ?? false,
    triggerAction: given.triggerAction ?? (isTouched ? TriggerAction.LONG_PRESS : undefined),
    attachToElement: given.attachToElement === true ? host : given.attachToElement,
    extraElement: host,
  }
}

function settingsOf(value: TooltipValue | undefined): Settings {
  if (typeof value === 'string') return { content: value }
  if (value === false) return { disabled: true }
  return typeof value === 'object' && value !== null ? value : {}
}

function bind(host: TooltipHost, binding: TooltipBinding): void {
  const app = getInstance(binding)?.$.appContext.app
  const show = (event?: Event) => showBubble(host, app, event)
  const hide = () => hideBubble(host)
  const move = (event: Event) => {
    const bubble = host._tooltip
    // The usual case, many times a second, so it skips what `showBubble` reads of the layout.
    if (bubble?.isActive) bubble.show(...eventPoint(event))
    else show(event)
  }
  const leaveView = (entry: VisibilityEntry) => {
    if (entry.target === host && !entry.isVisible) hide()
  }
  host._ovc_tooltip_e_show_cb = show
  host._ovc_tooltip_e_hide_cb = hide
  host._ovc_tooltip_e_move_cb = move
  host._ovc_tooltip_e_intersection_cb = leaveView

  const trigger = host._ovc_tooltip_props_data?.triggerAction ?? TriggerAction.HOVER
  const stopWatching = addIntersectionListener(host, leaveView)
  host._tooltip_disposed_fns = [
    ...(triggers.get(trigger)?.(host, { show, hide, move }) ?? []),
    ...(stopWatching ? [stopWatching] : []),
  ]
}

function unbind(host: TooltipHost): void {
  for (const remove of host._tooltip_disposed_fns ?? []) remove()
  host._tooltip_disposed_fns = undefined
  removeBubble(host)
}
