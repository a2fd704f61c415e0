import type { VisibilityEntry } from '../dom/observers.ts'
import type { TooltipBubble } from './tooltip-bubble.tsx'
import type { TooltipOptions, TooltipProps } from './tooltip-options.ts'

export type Settings = TooltipProps & Partial<TooltipOptions>
export type Bubble = InstanceType<typeof TooltipBubble>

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
