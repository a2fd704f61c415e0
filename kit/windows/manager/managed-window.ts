import type { ComponentPublicInstance } from 'vue'

/**
 * A window as its manager sees it: one of the kit's, or one of a host desktop's own. Whatever is
 * missing counts as false or empty.
 */
export interface ManagedWindow {
  readonly id: string
  /** True for the kit's own windows */
  readonly ovc?: boolean
  readonly owner?: ManagedWindow | null
  readonly $el?: HTMLElement
  readonly $?: ComponentPublicInstance['$']

  getTopWin?(): ManagedWindow
  hasOwnerWin?(window: ManagedWindow): boolean
  isModalized?(): boolean
  isAlwaysOnTop?(): boolean
  isAlwaysOnBottom?(): boolean
  /** May stand below its owner, if that was clicked later. */
  readonly sinkable?: boolean
  /** Never becomes the active window. */
  readonly isSkipActive?: boolean | (() => boolean)

  /** False while a window of the kit is hidden or dragged. */
  readonly showWindow?: boolean
  /** What windows of a host have instead of `showWindow` */
  readonly hidden?: boolean
  /** Written by a host's own manager; the kit's keeps its times in the records below. */
  readonly _lastAccess?: number
  /** Was hidden with its owner, and comes back with it. */
  hideForMinimize?: boolean
  readonly modalWin?: readonly ManagedWindow[]
  readonly siblingWin?: readonly ManagedWindow[]

  setActive?(isActive: boolean): void
  setZIndex?(zIndex: number): void
  getZIndex?(): number
  isVisible?(): boolean
  show?(target?: unknown, callback?: () => void, scope?: unknown): void
  hide?(): void
  minimize?(): unknown
  close?(): unknown
  readonly toggleMinimizable?: boolean
  setMinimizedCallback?(callback: () => void): void
  on?(event: string, handler: () => void): void
  un?(event: string, handler: () => void): void

  readonly maximized?: boolean
  readonly defaultMaximized?: boolean
  readonly autoStart?: boolean
  readonly fromRestore?: boolean
  readonly appInstance?: WindowApp | null
  getWidth?(): number
  getHeight?(): number
  setPosition?(left: number, top: number): void
  alignCenterToElement?(
    target: HTMLElement,
    container?: HTMLElement,
    offset?: readonly [x: number, y: number],
  ): unknown
  alignTo?(target: unknown, anchor: string, offset: readonly [x: number, y: number]): void
}

/** What a window asks of the app that it belongs to */
export interface WindowApp {
  /** The app has the page to itself. */
  readonly isFullsize?: boolean
  getRestoreSizePos?(): object | undefined
}

/** A window with what its manager remembers of it */
export interface WindowRecord {
  readonly id: string
  readonly component: ManagedWindow
  /** ms since 1970. The second of two clicks within one ms counts as a later one. */
  lastClick: number
  /** When this window or a modal one above it was last used: 0 for never, negative once sent to the back */
  lastAccess: number
}

export function isWindowHidden({ ovc, showWindow, hidden }: ManagedWindow): boolean {
  return ovc ? !showWindow : (hidden ?? false)
}
