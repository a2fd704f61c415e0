import type { App, DirectiveBinding } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { isServer } from '../build.ts'
import { isVisible } from '../dom/elements.ts'
import { isTouchEvent, on } from '../dom/events.ts'
import { isSpace } from '../dom/keys.ts'
import { addLongPressEvent } from '../dom/long-press.ts'
import { addIntersectionListener, type VisibilityEntry } from '../dom/observers.ts'
import { $on } from '../events/registry.ts'
import { defineDirective, directiveHooks } from '../hooks.ts'
import { getInstance } from '../render/instance.ts'
import { mountInstance } from '../render/mount-instance.ts'
import { TooltipBubble } from './tooltip-bubble.tsx'
import {
  defaultOptions,
  isWorthShowing,
  type TooltipOptions,
  type TooltipProps,
  type TooltipValue,
  TriggerAction,
} from './tooltip-options.ts'

type TooltipBinding = DirectiveBinding<TooltipValue | undefined, 'html'>
type Settings = TooltipProps & Partial<TooltipOptions>
type Bubble = InstanceType<typeof TooltipBubble>

/**
 * What a host element carries. An owner with the trigger "custom" calls the show and hide callbacks
 * itself, and may count the element of `_tooltip` as inside. Nobody here reads the callbacks for moving
 * and intersection: they are there for apps.
 */
export interface TooltipHost extends HTMLElement {
  _ovc_tooltip_props_data?: Settings
  _ovc_tooltip_e_show_cb?: (event?: Event) => void
  _ovc_tooltip_e_hide_cb?: () => void
  _ovc_tooltip_e_move_cb?: (event: Event) => void
  _ovc_tooltip_e_intersection_cb?: (entry: VisibilityEntry) => void
  _tooltip?: Bubble
  _tooltip_destroy_fn?: () => void
  _tooltip_grace_timer?: ReturnType<typeof setTimeout>
  _tooltip_disposed_fns?: (() => void)[]
}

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
    if (host._tooltip && !isVisible(host)) deactivate(host)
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
    disabled: given.disabled || !(given.content || given.usePortal),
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
  const show = (event?: Event) => activate(host, app, event)
  const hide = () => deactivate(host)
  const move = (event: Event) => {
    const bubble = host._tooltip
    // The usual case, many times a second, so it skips what `activate` reads of the layout.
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

interface Callbacks {
  show(event: Event): void
  hide(): void
  move(event: Event): void
}

/** The listeners of each trigger; a trigger that isn't here has none. */
const triggers = new Map<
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
        if (relatedTarget instanceof Node && !bubble?.contains(relatedTarget)) hide()
      }),
    ],
  ],
])

function unbind(host: TooltipHost): void {
  for (const remove of host._tooltip_disposed_fns ?? []) remove()
  host._tooltip_disposed_fns = undefined
  dispose(host)
}

function activate(host: TooltipHost, app: App | undefined, event: Event | undefined): void {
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
function copyOptions(settings: Settings, bubble: Bubble): void {
  for (const key of Object.keys(defaultOptions) as (keyof TooltipOptions)[]) {
    Object.assign(bubble, { [key]: settings[key] ?? defaultOptions[key] })
  }
}

/** The bubble goes after a short while, in which the pointer may come back or enter the bubble. */
function deactivate(host: TooltipHost): void {
  const bubble = host._tooltip
  if (!bubble) return
  bubble.isActive = false
  // That of an earlier time would cut this one short.
  clearTimeout(host._tooltip_grace_timer)
  host._tooltip_grace_timer = setTimeout(() => {
    if (host._tooltip === bubble && !bubble.isActive) dispose(host)
  }, bubble.transitionTime[1])
}

function dispose(host: TooltipHost): void {
  const bubble = host._tooltip
  if (!bubble) return
  bubble.removeFromContainer()
  bubble.hide()
  host._tooltip_destroy_fn?.()
  host._tooltip = undefined
  host._tooltip_destroy_fn = undefined
}

/** In the viewport: of the first finger or the pointer, and 0 for events that have no place. */
function eventPoint(event: Event | undefined): [x: number, y: number] {
  const point = isTouchEvent(event) ? event.touches[0] : event
  return point && 'clientX' in point ? [Number(point.clientX), Number(point.clientY)] : [0, 0]
}
