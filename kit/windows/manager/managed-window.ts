import type { ComponentPublicInstance } from 'vue'

/**
 * A window as its manager sees it: one of the kit's, or one of a host desktop's own. Whatever is
 * missing counts as false or empty.
 */
export interface ManagedWindow extends KitWindowPart, HostWindowPart, AppWindowPart {
  readonly id: string
  readonly owner?: ManagedWindow | null
  readonly $el?: HTMLElement
  readonly $?: ComponentPublicInstance['$']

  getTopWin?(): ManagedWindow
  hasOwnerWin?(window: ManagedWindow): boolean
  isModalized?(): boolean
  /** Never becomes the active window. */
  readonly isSkipActive?: boolean | (() => boolean)
  /** Was hidden with its owner, and comes back with it. */
  hideForMinimize?: boolean

  setActive?(isActive: boolean): void
  setZIndex?(zIndex: number): void
  getZIndex?(): number
  isVisible?(): boolean
  /** `callback` is called with `scope` as its `this` once the window shows. */
  show?(target?: unknown, callback?: () => void, scope?: unknown): void
  hide?(): void
  minimize?(): unknown
  close?(): unknown
  getWidth?(): number
  getHeight?(): number
  setPosition?(left: number, top: number): void
}

/** What only the kit's windows have */
interface KitWindowPart {
  /** True for all of them */
  readonly ovc?: boolean
  /** False while the window is hidden or dragged. */
  readonly showWindow?: boolean
  isAlwaysOnTop?(): boolean
  setMinimizedCallback?(callback: () => void): void
  alignCenterToElement?(
    target: HTMLElement,
    container?: HTMLElement,
    offset?: readonly [x: number, y: number],
  ): unknown
}

/** What only a host's own windows have */
interface HostWindowPart {
  readonly hidden?: boolean
  readonly el?: { readonly dom?: HTMLElement }
  /** Written by a host's own manager; the kit's keeps its times in the records below. */
  readonly _lastAccess?: number
  /** May stand below its owner, if that was clicked later. */
  readonly sinkable?: boolean
  isAlwaysOnBottom?(): boolean
  readonly modalWin?: readonly ManagedWindow[]
  readonly siblingWin?: readonly ManagedWindow[]
  on?(event: string, handler: () => void): void
  un?(event: string, handler: () => void): void
  alignTo?(target: unknown, anchor: string, offset: readonly [x: number, y: number]): void
}

/** What only the windows of apps have, the kit's and a host's */
interface AppWindowPart {
  readonly appInstance?: WindowApp | null
  readonly toggleMinimizable?: boolean
  readonly maximized?: boolean
  readonly defaultMaximized?: boolean
  /** The desktop has opened the app by itself. */
  readonly autoStart?: boolean
  /** The window opens where it was when the desktop was left, so it isn't moved clear of others. */
  readonly fromRestore?: boolean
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

/** The root element of the window */
export function windowElement({ $el, el }: ManagedWindow): HTMLElement | undefined {
  return $el ?? el?.dom
}

export function isWindowHidden({ ovc, showWindow, hidden }: ManagedWindow): boolean {
  return ovc ? !showWindow : (hidden ?? false)
}
