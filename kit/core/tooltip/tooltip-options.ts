import type { Point } from '../align/align-manager.ts'

export const TooltipType = {
  /** a small dark bubble */
  HINT: 'hint',
  /** a light one, for longer texts */
  INFO: 'info',
  ERROR: 'error',
  /** no look of its own */
  CUSTOM: 'custom',
} as const
export type TooltipType = (typeof TooltipType)[keyof typeof TooltipType]

export const TriggerAction = {
  HOVER: 'hover',
  CLICK: 'click',
  LONG_PRESS: 'long-press',
  FOCUS: 'focus',
  /** The owner calls the callbacks that the host element carries. */
  CUSTOM: 'custom',
} as const
export type TriggerAction = (typeof TriggerAction)[keyof typeof TriggerAction]

/** What a bubble is created with. */
export interface TooltipProps {
  /** the element to stand against; false for the place of the pointer, true for the host */
  attachToElement?: HTMLElement | boolean
  arrow?: boolean
  /** a press here does not count as outside */
  extraElement?: HTMLElement
  /** the element that receives the bubble */
  tipContainer?: () => HTMLElement | null | undefined
  /** shows what a portal sends to `portalName`, in place of `content` */
  usePortal?: boolean
  portalName?: string
  triggerAction?: TriggerAction
  /** The pointer may enter the bubble. */
  interactive?: boolean
  type?: TooltipType
}

/** What may change while the bubble shows. Times are ms. */
export interface TooltipOptions {
  content: string
  /** `content` is markup that the caller has composed. */
  isHtml: boolean
  delay: number
  /** class names of the bubble */
  cls: string
  /** px from where `align` puts the bubble */
  offset: Point
  /** the corner or side of the bubble, and that of the target on which it goes: "bl->tl" is above */
  align: string
  /** of the whole bubble, its text included */
  bgOpacity: number
  disabled: boolean
  onActivate: () => void
  onDeactivate: () => void
  /** to fade in; and how long the bubble outlives its trigger */
  transitionTime: readonly [fadeIn: number, grace: number]
  /** from the start of hiding until nothing is rendered and `onDeactivate` is called */
  dismissTime: number
  /** by default true for the triggers "click", "long-press" and "focus" */
  hideWhenClickOutside: boolean | undefined
  /** Shows only where the text of the host, or of the element that the function gives, is cut off. */
  overflowOnly: boolean | ((host: HTMLElement) => HTMLElement | null | undefined)
}

/** A text, options, or false for no tooltip. */
export type TooltipValue = string | false | (TooltipProps & Partial<TooltipOptions>)

export const defaultOptions: Readonly<TooltipOptions> = {
  content: '',
  isHtml: false,
  delay: 300,
  cls: '',
  offset: [20, 20],
  align: 'tl->tl',
  bgOpacity: 1,
  disabled: false,
  onActivate() {},
  onDeactivate() {},
  transitionTime: [500, 100],
  dismissTime: 500,
  hideWhenClickOutside: undefined,
  overflowOnly: false,
}

/** False where only a cut-off text should have a tooltip and this one shows in full. */
export function isWorthShowing(
  overflowOnly: TooltipOptions['overflowOnly'] | undefined,
  host: HTMLElement,
): boolean {
  if (!overflowOnly) return true
  const tested = (typeof overflowOnly === 'function' && overflowOnly(host)) || host
  return tested.offsetWidth < tested.scrollWidth || tested.offsetHeight < tested.scrollHeight
}
