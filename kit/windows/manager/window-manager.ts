import type { App, Component } from 'vue'
import { isMadeFrom } from '#kit/core/field/is-made-from.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { getHostToolkit, getORLI } from '#kit/services/host/host-desktop.ts'
import type { MessageBox } from '../message-box/message-box.ts'
import { roomOf } from '../window/window-room.ts'
import { AccessClock } from './access-clock.ts'
import { cascadeStart, cascadeStep, placeInCascade } from './cascade.ts'
import { type ContainerMaskRecord, ContainerMasks, type MaskOptions } from './container-masks.ts'
import { createWindow } from './create-window.ts'
import { isWindowHidden, type ManagedWindow, type WindowRecord } from './managed-window.ts'
import {
  type OpenedModal,
  type OpenModalOptions,
  openMessageBox,
  openModalWindow,
} from './open-modal-window.ts'
import { compareWindows, lastAccessOf } from './stacking-order.ts'
import './window-manager.css'

interface WindowManagerOptions {
  /** px that windows keep free at their sides on screens of medium width */
  readonly densePadding?: number
  /** px by which each centred window stands aside of the last one */
  readonly centerOffsets?: readonly [x: number, y: number]
}

/** between the stacking levels of two windows, with room for a mask */
const levelStep = 10

/** Keeps the windows of an app in one stacking order, and says which of them is the active one. */
export class WindowManager {
  /** Stacking level of the lowest window */
  zseed = 9000
  /** Grows with every window that is centred, with an offset or without, and never starts anew. */
  centeredWindowCount = 0
  /** px; where the next window stands that nobody places */
  offsetX = cascadeStart
  offsetY = cascadeStart
  readonly windowsMap = new Map<string, WindowRecord>()
  /** The lowest first */
  windowList: readonly WindowRecord[] = []
  /** What the last `toggleAllWin` has hidden */
  minimizedComps: readonly ManagedWindow[] = []
  front: WindowRecord | undefined
  readonly densePadding: number
  readonly centerOffsets: readonly [x: number, y: number]
  readonly #masks = new ContainerMasks()
  readonly #access = new AccessClock()
  #desktopEl: HTMLElement | string | undefined

  constructor(
    readonly app: App | undefined,
    desktopEl?: HTMLElement | string,
    { densePadding = 20, centerOffsets = [20, 20] }: WindowManagerOptions = {},
  ) {
    this.#desktopEl = desktopEl
    this.densePadding = densePadding
    this.centerOffsets = centerOffsets
  }

  get maskList(): readonly ContainerMaskRecord[] {
    return this.#masks.list
  }

  /** The record of the window with this id. Anything but an id is given back as it is. */
  get(window: string): WindowRecord | undefined
  get<T>(window: T): T
  get(window: unknown): unknown {
    return typeof window === 'string' ? this.windowsMap.get(window) : window
  }

  register(window: ManagedWindow): void {
    if (this.windowsMap.has(window.id)) this.unregister(window)
    const record = { id: window.id, component: window, lastClick: 0, lastAccess: 0 }
    this.windowsMap.set(window.id, record)
    this.windowList = [...this.windowList, record]
    if (window.ovc) window.setMinimizedCallback?.(this.activateLast)
    else {
      Object.assign(window, { manager: this })
      window.on?.('hide', this.activateLast)
    }
    const isPlaced = window.fromRestore || window.isModalized?.() || window.defaultMaximized
    if (!isPlaced || this.#hasLostItsPlace(window)) this.cascadeOverlap(window)
  }

  /**
   * An app that starts maximized, and has no place to go back to. Only a host's own windows are maximized
   * before they register, so these are the names in a host's records, and not `left` and `top`.
   */
  #hasLostItsPlace({ autoStart, maximized, appInstance }: ManagedWindow): boolean {
    if (!autoStart || !maximized || !appInstance) return false
    const place = appInstance.getRestoreSizePos?.() ?? {}
    return !['x', 'y', 'pageX', 'pageY'].some(name => name in place)
  }

  unregister(window: ManagedWindow): void {
    if (!window.ovc) {
      window.un?.('hide', this.activateLast)
      Reflect.deleteProperty(window, 'manager')
    }
    if (this.front?.id === window.id) this.front = undefined
    this.windowsMap.delete(window.id)
    this.windowList = this.windowList.filter(({ id }) => id !== window.id)
    this.minimizedComps = this.minimizedComps.filter(({ id }) => id !== window.id)
  }

  /** Whether the order changed */
  bringToFront(window: ManagedWindow): boolean {
    const record = this.windowsMap.get(window.id)
    if (!record) throw new Error(`window ${window.id} is not registered`)
    this.#access.stamp(record, this.windowsMap)
    if (record === this.front) return false
    this.orderWindows()
    return true
  }

  sendToBack({ id }: ManagedWindow): void {
    const record = this.windowsMap.get(id)
    if (!record) return
    // Below all that were ever used, and below those that were sent back before
    record.lastAccess = -this.#access.now()
    this.orderWindows()
  }

  isWindowHidden(window: WindowRecord | ManagedWindow): boolean {
    return isWindowHidden('component' in window ? window.component : window)
  }

  orderWindows({ autoActivateLast = true } = {}): void {
    this.windowList = [...this.windowList].sort((a, b) => compareWindows(a, b, this.windowsMap))
    for (const [position, { component }] of this.windowList.entries()) {
      if (!isWindowHidden(component)) component.setZIndex?.(this.zseed + levelStep * position)
    }
    this.#masks.order(this.windowList)
    if (autoActivateLast) this.activateLast()
  }

  /** Makes the topmost window the active one, of those that are shown and can be. */
  readonly activateLast = (): WindowRecord | undefined => {
    const record = this.windowList.findLast(({ component }) => {
      const { isSkipActive } = component
      const isSkipped = typeof isSkipActive === 'function' ? isSkipActive() : isSkipActive
      return !isWindowHidden(component) && !isSkipped
    })
    this.setActiveWin(record)
    return record
  }

  setActiveWin(record: WindowRecord | undefined): void {
    if (record === this.front) return
    this.front?.component.setActive?.(false)
    this.front = record
    if (!record) return
    const { component } = record
    for (const child of [...(component.modalWin ?? []), ...(component.siblingWin ?? [])]) {
      if (!child.hideForMinimize) continue
      child.hideForMinimize = false
      child.show?.()
    }
    this.#access.stamp(record, this.windowsMap)
    this.orderWindows({ autoActivateLast: false })
    component.setActive?.(true)
  }

  getLastAccess({ id }: ManagedWindow): number {
    return this.windowsMap.get(id)?.lastAccess ?? 0
  }

  getGroupWinAccessTime(window: ManagedWindow): number {
    return lastAccessOf(window, this.windowsMap)
  }

  readonly sortWindows = (a: ManagedWindow, b: ManagedWindow): number => {
    const [recordA, recordB] = [this.windowsMap.get(a.id), this.windowsMap.get(b.id)]
    if (!recordA || !recordB) return Number(Boolean(recordA)) - Number(Boolean(recordB))
    return compareWindows(recordA, recordB, this.windowsMap)
  }

  centerWindow(window: ManagedWindow, { withOffset = false } = {}): void {
    if (!this.windowsMap.has(window.id)) return
    const count = withOffset ? this.centeredWindowCount : 0
    const offset = [this.centerOffsets[0] * count, this.centerOffsets[1] * count] as const
    const desktop = this.getContainerEl()
    if (window.ovc) window.alignCenterToElement?.(desktop, desktop, offset)
    else window.alignTo?.(getHostToolkit()?.get?.(desktop.id) ?? desktop, 'c-c', offset)
    this.centeredWindowCount += 1
  }

  /** Each window stands a little lower and further than the last, until it would not fit. */
  cascadeOverlap(window: ManagedWindow): void {
    const size = { width: window.getWidth?.() ?? 0, height: window.getHeight?.() ?? 0 }
    const next = { x: this.offsetX, y: this.offsetY }
    const { x, y } = placeInCascade(next, size, roomOf(this.getContainerEl()))
    window.setPosition?.(x, y)
    this.offsetX = x + cascadeStep
    this.offsetY = y + cascadeStep
  }

  getOffsetDefault(): { x: number; y: number } {
    return { x: cascadeStart, y: cascadeStart }
  }

  getOffsetGap(): { x: number; y: number } {
    return { x: cascadeStep, y: cascadeStep }
  }

  /** Whether there is a page to hold windows, which a server has not */
  isActive(): boolean {
    return typeof document !== 'undefined' && Boolean(this.getContainerEl())
  }

  /** Of the lowest window; the windows follow when they are ordered next. */
  setZIndex(zIndex: number): void {
    this.zseed = zIndex
  }

  setContainerEl(element: HTMLElement | string): void {
    this.#desktopEl = element
  }

  getContainerEl(): HTMLElement {
    if (typeof this.#desktopEl === 'string') {
      this.#desktopEl = document.querySelector<HTMLElement>(this.#desktopEl) ?? undefined
    }
    return this.#desktopEl ?? document.body
  }

  createWindow(...options: Parameters<typeof createWindow>): ReturnType<typeof createWindow> {
    return createWindow(...options)
  }

  openModalWindow(
    component: Component,
    props?: Readonly<Record<string, unknown>>,
    options?: OpenModalOptions,
  ): OpenedModal {
    return openModalWindow(this, component, props, options)
  }

  getMsgBox(
    component?: Component,
    props?: Readonly<Record<string, unknown>>,
    options?: OpenModalOptions,
  ): MessageBox | undefined {
    return openMessageBox(this, component, props, options)
  }

  maskContainer(windowId: string, options: MaskOptions = {}): void {
    this.#masks.add(windowId, options.containerEl ?? this.getContainerEl(), options)
    this.orderWindows()
  }

  unmaskContainer(windowId: string): void {
    this.#masks.remove(windowId)
    this.orderWindows()
  }

  getSameContainerMask(element: HTMLElement): ContainerMaskRecord | undefined {
    return this.#masks.find(element)
  }

  getActive(): ManagedWindow | undefined {
    return this.front?.component
  }

  /** From the top down, all for which the test doesn't answer with false */
  getBy(test: (window: ManagedWindow) => unknown, scope?: unknown): ManagedWindow[] {
    return this.windowList
      .map(({ component }) => component)
      .reverse()
      .filter(window => test.call(scope ?? window, window) !== false)
  }

  /** The main window of the app that the active window belongs to */
  getActiveAppWindow(): ManagedWindow | undefined {
    let window: ManagedWindow | null | undefined = this.getActive()
    while (window && !isAppWindow(window)) window = window.owner
    return window ?? undefined
  }

  hideAll(): void {
    for (const { component } of this.windowList) if (component.isVisible?.()) component.hide?.()
  }

  toggleAllWin(): void {
    this.toggleAllWinMinimize()
  }

  /**
   * Minimizes all visible windows, and closes those that take no part in this (`toggleMinimizable`). Where
   * there is none to minimize, it brings back those of the last time.
   */
  toggleAllWinMinimize(): void {
    const visible = this.windowList
      .map(({ component }) => component)
      .filter(component => component.isVisible?.())
    const kept = visible.filter(({ toggleMinimizable }) => toggleMinimizable !== false)
    for (const window of visible) if (!kept.includes(window)) window.close?.()
    if (kept.length > 0) {
      for (const window of kept) window.minimize?.()
      this.minimizedComps = kept
      return
    }
    void this.#showAgain(this.minimizedComps)
  }

  /** In the order that they had, above all others */
  async #showAgain(windows: readonly ManagedWindow[]): Promise<void> {
    if (windows.length === 0) return
    await Promise.all(
      windows.map(
        window =>
          new Promise<void>(done => {
            if (window.show) window.show(undefined, done, this)
            else done()
          }),
      ),
    )
    for (const { id } of windows) {
      const record = this.windowsMap.get(id)
      if (record) record.lastAccess = this.#access.now()
    }
    this.orderWindows()
  }

  /** Of the kit's windows it counts all that are maximized, not only the main windows of apps. */
  getMaximizeAppWindowCount(except?: ManagedWindow): number {
    return this.windowList.filter(({ id, component }) => {
      const counts = component.ovc || isAppWindow(component)
      return counts && id !== except?.id && component.isVisible?.() && component.maximized
    }).length
  }
}

function isAppWindow(window: ManagedWindow): boolean {
  const HostWindow = getORLI()?.KDX?.AppWindow
  if (typeof HostWindow === 'function' && window instanceof HostWindow) return true
  return isMadeFrom(window.$?.type, 'AppWindow')
}

export const windowSymbol = makeSymbol<WindowManager>('windowManager')

export let useWindowManager = notInstalled<WindowManager>('WindowManagerPlugin')

export const WindowManagerPlugin = makePlugin(
  {},
  (app, options: WindowManagerOptions & { readonly desktopEl?: HTMLElement | string } = {}) => {
    const manager = new WindowManager(app, options.desktopEl, options)
    useWindowManager = makeManager(app, '$windowManager', manager, windowSymbol)
  },
)

declare module 'vue' {
  interface ComponentCustomProperties {
    $windowManager?: WindowManager
    /** The component of message boxes */
    $messageWindow?: Component
    $aboutWindow?: Component
    $aboutWindowV2?: Component
  }
}
