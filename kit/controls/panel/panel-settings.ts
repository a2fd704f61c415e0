import type { PropType } from 'vue'
import { mobileBreakpointProp } from '#kit/services/breakpoint/breakpoint-manager.ts'
import type { OverflowToolbar, ToolbarItem } from '../overflow/overflow-toolbar.tsx'
import { statusTextProps } from './status-bar.tsx'

/** What stands above a panel's content */
export interface PanelToolbar {
  /** "basic" for the slot "tbar", "overflow" for `items` in a row that folds; anything else is no bar. */
  readonly type?: string
  readonly items?: readonly ToolbarItem[]
  readonly minVisibleItemsNum?: number
  readonly getMoreButtonText?: InstanceType<typeof OverflowToolbar>['getMoreButtonText']
  readonly moreMenu?: Record<string, unknown>
  /** False takes away the distance below the bar. */
  readonly defaultStyle?: boolean
  /** A line below the bar */
  readonly border?: boolean
  /** Lets the bar slide; by "scroll" it hides while the content is scrolled down. */
  readonly transition?: { readonly name?: string; readonly action?: string }
}

/** False hides a button; an object adds to its properties. */
export interface PanelFooter {
  readonly cancel?: boolean | object
  readonly confirm?: boolean | object
}

type ButtonDirection = 'row' | 'column-reverse'

export const panelProps = {
  tbar: { type: [Boolean, Object] as PropType<boolean | PanelToolbar>, default: false },
  fbar: { type: [Boolean, Object] as PropType<boolean | PanelFooter>, default: true },
  loading: Boolean,
  /** "spin", or "statusbar" for the line in the footer; anything else only masks the panel. */
  loadingType: { type: String, default: 'spin' },
  ...statusTextProps,
  showStatusBar: Boolean,
  statusBarState: { type: String, default: 'loading' },
  autoHideStatusBar: { type: Boolean, default: true },
  /** ms */
  autoHideTimer: { type: Number, default: 5000 },
  cancel: { type: Function as PropType<() => void>, default: () => {} },
  confirm: { type: Function as PropType<() => void>, default: () => {} },
  cancelBtnDisabled: Boolean,
  confirmBtnDisabled: Boolean,
  cancelText: String,
  confirmText: String,
  /** Gives the footer a class, for the style sheets of apps. */
  fluidFooter: { type: Boolean, default: true },
  footerDirection: {
    type: Object as PropType<{ mobile?: ButtonDirection; desktop?: ButtonDirection }>,
    default: () => ({ mobile: 'row', desktop: 'row' }),
  },
  /** The widest breakpoint at which the panel looks as on phones; false for none */
  mobileBreakpoint: mobileBreakpointProp,
  /** The layout manager knows the panel by this, with "panel." before it. */
  layoutType: { type: String, default: 'content' },
  /** Place among the layout nodes beside the panel */
  layoutOrder: { type: Number, default: 0 },
  /** Marks the panel while its content is scrolled to an end. */
  detectScroll: Boolean,
  scrollbarOption: { type: Object, default: () => ({}) },
  /** Deprecated, like the next three: use `tbar` and `fbar`. */
  hasTbar: Boolean,
  hasFbar: { type: Boolean, default: true },
  useDefaultTBar: { type: Boolean, default: true },
  tbarBorder: Boolean,
}
