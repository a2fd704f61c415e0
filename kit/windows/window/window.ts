import {
  type App,
  type Component,
  type ComponentPublicInstance,
  defineComponent,
  markRaw,
  nextTick,
  type Raw,
} from 'vue'
import { isSafari } from '#common/browser.ts'
import { isDefined } from '#common/is-defined.ts'
import { own } from '#common/own.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import { orliIdMixin, partId } from '#kit/core/directives/orli-id.ts'
import { emitter } from '#kit/core/events/emitter.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { getAppProperties } from '#kit/core/plugin.ts'
import { provide } from '#kit/core/provide.ts'
import { WINDOW_INJECT_SYMBOL } from '#kit/core/render/child-app.ts'
import { removeItems } from '#kit/core/values.ts'
import { getHostSetting, getHostToolkit, getORLI } from '#kit/services/host/host-desktop.ts'
import { openToast, type ToastProps } from '#kit/services/toast/open-toast.ts'
import type { ToastAlignment } from '#kit/services/toast/toast.tsx'
import type { AppConfig } from '../app/app-config.ts'
import type { MaskOptions } from '../manager/container-masks.ts'
import {
  type ClosePayload,
  type CreateWindowOptions,
  createWindow,
  type DestroyReport,
  type WindowHolder,
} from '../manager/create-window.ts'
import type { ManagedWindow, WindowApp } from '../manager/managed-window.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import type { MessageBox } from '../message-box/message-box.ts'
import { type ChildWindow, type CloseOptions, extWindowAdapter } from './ext-window-adapter.ts'
import { windowMasks } from './window-masks.ts'

export const WindowName = 'Window'
export const toastOffset = [0, 16] as const

/** Refuses a step by answering with false. */
type StepGuard = () => unknown

export interface OpenedChild {
  readonly window?: ChildWindow
  readonly component?: ComponentPublicInstance
  readonly app?: App
  readonly type: 'host-window' | 'kit-window'
}

interface AboutOptions {
  readonly className?: string
  readonly desc?: string
  readonly isBeta?: boolean
  readonly swapNameAndDesc?: boolean
}

const guard = { type: Function as unknown as () => StepGuard, default: () => {} }
/** ms that a window blinks for each time */
const blinkTime = 200
/** How often it does, to be noticed */
const blinkNumber = 3

/**
 * What all windows share: their state, their masks and children, their place and their order. It
 * draws nothing; the windows made from it draw the frame.
 */
export const Window = defineComponent({
  name: WindowName,
  mixins: [
    emitter,
    orliIdMixin,
    windowMasks,
    extWindowAdapter,
    provide('window'),
    provide('adaptive-container-root'),
  ],
  inject: { windowHolder: { from: WINDOW_INJECT_SYMBOL, default: undefined } },
  props: {
    title: String,
    closable: { type: Boolean, default: true },
    minimizable: { type: Boolean, default: true },
    maximizable: { type: Boolean, default: true },
    showHelp: Boolean,
    showMinimize: { type: Boolean, default: true },
    showMaximize: { type: Boolean, default: true },
    showFullscreen: Boolean,
    showClose: { type: Boolean, default: true },
    beforeClose: guard,
    beforeMinimize: guard,
    beforeMaximize: guard,
    closeHook: guard,
    minimizeHook: guard,
    maximizeHook: guard,
    restoreHook: guard,
    fullscreenHook: guard,
    onHelp: Function as unknown as () => () => unknown,
    helpParams: String,
    resizable: Boolean,
    draggable: { type: Boolean, default: true },
    alwaysOnTop: {
      type: [Boolean, Function] as unknown as () => boolean | (() => boolean),
      default: false,
    },
    /** The manager never makes it the active window. */
    isSkipActive: {
      type: [Boolean, Function] as unknown as () => boolean | (() => boolean),
      default: false,
    },
    customCls: { type: String, default: '' },
    layoutType: { type: String, default: 'none' },
    layoutOrder: { type: Number, default: 0 },
    closeByEscKey: { type: Boolean, default: true },
  },
  emits: eventNames('show', 'hide', 'close', 'maximize', 'restore', 'zindex-changed'),
  data() {
    return {
      /** Tells the kit's windows from those of a host. */
      ovc: true,
      prefixCls: 'v-window',
      initialized: false,
      dragging: false,
      blink: false,
      currentTitle: this.title,
      iconUrl: undefined as string | undefined,
      isStandalone: false,
      isStandaloneMainWindow: false,
      forceAlwaysOnTop: false,
      containerMasked: false,
      /** Minimized with its owner */
      hideForMinimize: false,
      appInstance: undefined as Raw<WindowApp> | undefined,
      messageBox: undefined as Raw<MessageBox> | undefined,
      /** A hook is still to say whether the window closes. */
      isClosing: false,
      onDestroy: undefined as ((report?: DestroyReport) => void) | undefined,
      onMinimized: undefined as (() => void) | undefined,
      closed: markRaw(new Deferred<ClosePayload>()),
      blinkTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    }
  },
  computed: {
    /** The configuration may have settings for a window of this name. */
    innerConfigConsumerWindow(): string | undefined {
      return this.configConsumerWindow ?? nameOf(this)
    },
    innerDraggable(): boolean {
      return this.getWindowConfigValue('draggable')
    },
    showWindow(): boolean {
      return this.isComponentType || !(this.hidden || this.dragging)
    },
    canMinimize(): boolean {
      return this.minimizable
    },
    windowCls(): unknown[] {
      return [
        this.prefixCls,
        this.active ? 'active-win' : 'deactive-win',
        this.customCls,
        {
          blink: this.blink,
          'is-safari': isSafari,
          'auto-height': this.autoHeight,
          'mobile-fit': this.inFitBreakpoint,
        },
      ]
    },
    headerProps() {
      const { isStandaloneMainWindow, isStandalone, inFitBreakpoint } = this
      return {
        inMobile: inFitBreakpoint,
        showHelp: this.showHelp,
        showFullscreen: this.showFullscreen,
        showMaximize: this.showMaximize && !inFitBreakpoint && !isStandaloneMainWindow,
        showMinimize: this.showMinimize && !isStandalone,
        showClose: this.showClose && !isStandaloneMainWindow,
        draggable: this.innerDraggable,
        iconUrl: this.iconUrl,
        title: this.currentTitle,
        maximized: this.maximized,
      }
    },
  },
  watch: {
    title(title?: string) {
      this.currentTitle = title
    },
    async hidden(hidden: boolean) {
      this.setActive(!hidden)
      if (hidden) return
      this.toFront({ focus: this.defaultFocus ? 'default' : 'none' })
      if (!this.manager && this.defaultFocus) setTimeout(this.focus, 0)
      this.afterShow()
      const { currentWidth, currentHeight } = this
      await nextTick()
      // A window that comes back to its place has got another size meanwhile.
      const isSame = currentWidth === this.currentWidth && currentHeight === this.currentHeight
      if (isSame) this.setIntrinsicSize()
      if (this.hasMissedResize) await this.onWindowResize()
    },
  },
  created() {
    const holder = this.windowHolder as WindowHolder | undefined
    if (holder && !holder.window) holder.window = this as ManagedWindow as WindowHolder['window']
    if (this.isComponentType) this.init()
  },
  beforeUnmount() {
    clearTimeout(this.blinkTimer)
    // However it ends, nobody waits for it any longer.
    this.closed.resolve({})
    for (const child of [...this.modalWins]) {
      // The kit's windows would ask first, and might stay. A host's have no other way.
      if (child.ovc) child.doClose?.()
      else child.close?.()
    }
    this.modalWins = []
  },
  methods: {
    /** Windows that are made from this one register first. */
    init(_manager?: WindowManager, appInstance?: WindowApp, _options?: object): void {
      this.constrainRect = this.getConstrainRect()
      this.initialized = true
      this.appInstance = appInstance && markRaw(appInstance)
    },
    /** Gives what ends it. */
    registerManager(manager?: WindowManager): () => void {
      const installed = getAppProperties(this).$windowManager
      const chosen = manager ?? (installed?.isActive() ? installed : undefined)
      this.manager = chosen && markRaw(chosen)
      chosen?.register(this)
      return () => chosen?.unregister(this)
    },
    getAdaptiveContainer(): HTMLElement | undefined {
      return this.appInstance?.isFullsize ? document.body : undefined
    },
    open(): void {
      this.show()
    },
    isAlwaysOnTop(): boolean {
      if (this.forceAlwaysOnTop) return true
      return typeof this.alwaysOnTop === 'function' ? this.alwaysOnTop() : this.alwaysOnTop
    },
    setForceAlwaysOnTop(isOnTop: boolean): void {
      this.forceAlwaysOnTop = isOnTop
    },
    setZIndex(zIndex: number): void {
      this.getWindowEl().style.zIndex = String(zIndex)
      $emit(this, 'zindex-changed', zIndex)
    },
    getZIndex(): number {
      return Number(this.getWindowEl()?.style.zIndex) || 0
    },
    setDragging(isDragging: boolean): void {
      this.dragging = isDragging
    },
    onDragEnd({ top, left }: { readonly top: number; readonly left: number }): void {
      this.setPosition(left, top)
    },
    setDestroyCallback(callback: (report?: DestroyReport) => void): void {
      this.onDestroy = callback
    },
    setMinimizedCallback(callback: () => void): void {
      this.onMinimized = callback
    },
    destroy(): void {
      this.onDestroy?.()
    },
    getStateParam(): { maximized?: boolean; minimized?: boolean } {
      const { maximized, hidden } = this
      return maximized || hidden ? { maximized, minimized: hidden } : {}
    },

    async onMinimize(): Promise<boolean> {
      if (this.isStandalone || !this.canMinimize) return false
      if ((await this.beforeMinimize()) === false) return false
      this.minimizeHook()
      this.hideWithChildren()
      this.tellHost('windowMinimize')
      return true
    },
    hideWithChildren(): void {
      this.hidden = true
      $emit(this, 'hide')
      this.onMinimized?.()
      for (const child of this.modalWins) {
        child.hideForMinimize = true
        if (child.ovc) child.onMinimize?.()
        else child.minimize?.()
      }
    },
    async onMaximize(): Promise<boolean> {
      if (!this.maximizable || this.beforeMaximize() === false) return false
      this.maximizeHook()
      if (this.maximized) return true
      await this.fitContainerWithTaskbar()
      this.maximized = true
      this.tellHost('windowBeforeMaximize')
      $emit(this, 'maximize')
      await this.reportResize()
      return true
    },
    async onRestore(): Promise<void> {
      if (this.isStandalone) return
      this.restoreHook()
      this.restoreSizePos()
      this.maximized = false
      this.tellHost('windowRestore')
      $emit(this, 'restore')
      await this.reportResize()
    },
    async onFullsize(): Promise<void> {
      this.setPosition(0, 0)
      this.isFullsize = true
      await this.fitContainer()
    },
    onFullscreen(): void {
      this.fullscreenHook()
    },
    /* What the tools of the title bar do */
    async doMinimize(): Promise<void> {
      await this.onMinimize()
    },
    async doMaximize(): Promise<void> {
      if (!this.inFitBreakpoint && !this.isStandaloneMainWindow) await this.onMaximize()
    },
    async doRestore(): Promise<void> {
      if (!this.inFitBreakpoint && !this.isStandaloneMainWindow) await this.onRestore()
    },
    doFullscreen(): void {
      this.onFullscreen()
    },
    _onHelp(): unknown {
      return this.onHelp?.()
    },

    onEsc(event: KeyboardEvent): false | undefined {
      if (!this.closeByEscKey) return false
      event.stopPropagation()
      event.preventDefault()
      void this.onClose()
      return undefined
    },
    /** False where the window stays. A second wish while a hook thinks the first over changes nothing. */
    async onClose({ forceClose = false, payload = {} }: CloseOptions = {}): Promise<boolean> {
      if (!this.closable || this.isClosing) return false
      this.isClosing = true
      try {
        if (!(await this.mayClose(forceClose))) return false
        await this.doClose({ payload })
        return true
      } finally {
        this.isClosing = false
      }
    },
    async mayClose(isForced: boolean): Promise<boolean> {
      if (isForced) return true
      const answer = await this.beforeClose()
      // As a message box says it, which many hooks hand on.
      return answer !== false && answer !== 'cancel'
    },
    async doClose({ payload = {} }: CloseOptions = {}): Promise<void> {
      // A hook may answer when the window is long gone.
      if (this.$.isUnmounted) return
      this.closeHook()
      if (!(await this.onMinimize())) this.hideWithChildren()
      $emit(this, 'close', { payload })
      this.closed.resolve(payload)
      this.onDestroy?.({ payload })
    },
    whenClosed(): Promise<ClosePayload> {
      return this.closed.promise
    },

    doMaskContainer(options?: MaskOptions): void {
      this.manager?.maskContainer(this.id, options)
      this.containerMasked = true
    },
    doUnmaskContainer(): void {
      this.manager?.unmaskContainer(this.id)
      this.containerMasked = false
    },
    onMaskMouseDown(): void {
      if (this.isLastMaskByOwner) this.blinkModalChild()
    },
    /** Points to the window that has to be closed first. */
    blinkModalChild(): void {
      if (!this.manager) return
      const top = [...this.modalWins].sort(this.manager.sortWindows).at(-1)
      if (top) top.blinkModalChild?.()
      else if (this.isModalized()) {
        this.toFront({ focus: 'force' })
        this.blinkShadow(blinkNumber)
      }
    },
    blinkShadow(times: number): void {
      if (times <= 0) return
      clearTimeout(this.blinkTimer)
      this.blink = true
      this.blinkTimer = setTimeout(() => {
        this.blink = false
      }, blinkTime * times)
    },

    pushModalWindow(window: ChildWindow): void {
      if (!this.modalWins.includes(window)) this.modalWins.push(markRaw(window))
    },
    removeModalWindow(window: ChildWindow): void {
      removeItems(this.modalWins, window)
    },
    openWindow(
      component: Component | ChildWindow,
      props: Readonly<Record<string, unknown>> = {},
      options: CreateWindowOptions = {},
    ): OpenedChild {
      const HostWindow = getHostToolkit()?.Window
      if (HostWindow && component instanceof HostWindow) {
        Object.assign(component, { owner: this })
        return { type: 'host-window', ...this.openExtWindow(component as ChildWindow) }
      }
      const focused = document.activeElement
      const { app, rootComponent, win } = createWindow(component as Component, props, {
        ...options,
        parentApp: this.$.appContext.app,
        containerEl: this.getMountEl(),
        onDestroy(report) {
          giveFocusBack(focused)
          options.onDestroy?.(report)
        },
      })
      getORLI()?.KDX?.Desktop?.appendChild?.(rootComponent)
      const window = win as ChildWindow | undefined
      if (this.alwaysOnTop) window?.setForceAlwaysOnTop?.(true)
      window?.setOwner?.(this)
      window?.init?.(this.manager, this.appInstance)
      return { window, component: rootComponent, app, type: 'kit-window' }
    },
    openModalWindow(
      component: Component | ChildWindow,
      props?: Readonly<Record<string, unknown>>,
      options?: CreateWindowOptions,
    ): OpenedChild {
      const opened = this.openWindow(component, props, options)
      if (opened.type === 'kit-window' && opened.window) this.pushModalWindow(opened.window)
      return opened
    },
    /** A window of the host above this one */
    openExtWindow(window: ChildWindow): { window: ChildWindow } {
      const focused = document.activeElement
      const letGo = () => {
        if (this.modalWins.includes(window)) {
          this.removeModalWindow(window)
          this.unmask()
          Object.assign(window, { owner: undefined })
        }
        giveFocusBack(focused)
      }
      window.on?.('beforedestroy', letGo)
      window.on?.('show', () => this.onExtWindowShow(window))
      window.on?.('hide', () => {
        if (!window.hideForMinimize) letGo()
      })
      window.alignTo?.(this.getWindowEl(), 'c-c', [0, 0])
      return { window }
    },
    onExtWindowShow(window: ChildWindow): void {
      if (!window.owner) Object.assign(window, { owner: this })
      this.pushModalWindow(window)
      if (!this.isLastMaskByOwner) this.mask(0)
    },

    /** One box a window, until it is closed */
    getMsgBox(
      component?: Component,
      props: Readonly<Record<string, unknown>> = {},
      options: CreateWindowOptions = {},
    ): MessageBox | undefined {
      const box = component ?? getAppProperties(this).$messageWindow
      if (this.messageBox || !isDefined(box)) return this.messageBox
      const orliId = partId(this, 'msgbox')
      const { window } = this.openModalWindow(box, { orliId, ...props }, options)
      this.messageBox = window && markRaw(window as MessageBox)
      return this.messageBox
    },
    /** Presents the application of this window, or the one that has `className` on the host. */
    showAboutWindow({ className, ...options }: AboutOptions = {}): void {
      const config = this.findAppConfig(className)
      const icons = getORLI()?.KDX?.IconSizeManager
      const file = config.icon ?? config.icon_32
      if (!icons?.getIconPath) throw new Error('Failed to get icon path')
      const built = config.buildTime?.split('-')[0]
      const about = getAppProperties(this).$aboutWindow
      if (!about) return
      this.openModalWindow(about, {
        name: config.title,
        customName: Array.isArray(config.customAboutTitle) ? config.customAboutTitle : undefined,
        icon: icons.getIconPath(`${encodeURI(config.jsBaseURL ?? '')}/${file}`, 'desktop'),
        copyrightYear: built ?? String(getHostSetting('builddate') ?? '').split('/')[0],
        ...options,
      })
    },
    findAppConfig(className?: string): AppConfig {
      if (!className) {
        const config = Reflect.get(this, 'jsConfig')
        if (!config) throw new Error('Cannot find jsConfig')
        return config
      }
      const entry = own(getORLI()?.KDX?.Config?.FnMap ?? {}, className)
      if (!entry?.config) throw new Error(`Failed to get jsConfig of ${className}`)
      return entry.config as AppConfig
    },
    getToastBox(text: string, props: ToastProps = {}, alignment: ToastAlignment = {}) {
      const element = this.getWindowEl()
      return openToast(
        this.$.appContext.app,
        element,
        { ...props, text },
        {
          constrainMode: false,
          absoluteMode: true,
          anchorEl: element,
          containerEl: element,
          offset: toastOffset,
          align: 't->t',
          ...alignment,
          ...this.getWindowConfigValue('toastAlignConfig', {}),
        },
      )
    },
  },
})

/** Windows made from this one may have a name, as a property or as a member. */
function nameOf(window: object): string | undefined {
  const name: unknown = 'name' in window ? window.name : undefined
  return typeof name === 'string' ? name : undefined
}

/** The outer of two dialogs must not give it to an element of the inner one, which is gone. */
function giveFocusBack(element: Element | null): void {
  if (element instanceof HTMLElement && element.isConnected) element.focus()
}
