import { defineComponent, markRaw, nextTick } from 'vue'
import { isSafari } from '#common/browser.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { emitter } from '#kit/core/events/emitter.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { definePropType } from '#kit/core/props.ts'
import { provide } from '#kit/core/provide.ts'
import { WINDOW_INJECT_SYMBOL } from '#kit/core/render/child-app.ts'
import { openToast, type ToastProps } from '#kit/services/toast/open-toast.ts'
import type { ToastAlignment } from '#kit/services/toast/toast.tsx'
import type { MaskOptions } from '../manager/container-masks.ts'
import type { ClosePayload, DestroyReport, WindowHolder } from '../manager/create-window.ts'
import type { ManagedWindow, WindowApp } from '../manager/managed-window.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { childWindows } from './child-windows.ts'
import type { CloseOptions } from './ext-window-adapter.ts'

export const WindowName = 'Window'
/** px from the top of the window to a toast in it */
export const toastOffset = [0, 16] as const

/** Refuses a step by answering with false. */
type StepGuard = () => unknown

const guard = { type: definePropType<StepGuard>(Function), default: () => {} }
/** Is told of a step that is taken, and can't refuse it. */
const hook = { type: definePropType<() => unknown>(Function), default: () => {} }
/** ms of one blink, as in `window-frame.css` */
const blinkTime = 200
const blinkCount = 3

/**
 * What all windows share: their state, their masks and children, their place and their order. It
 * draws nothing; the windows made from it draw the frame.
 */
export const Window = defineComponent({
  name: WindowName,
  mixins: [
    emitter,
    orliIdMixin,
    childWindows,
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
    closeHook: hook,
    minimizeHook: hook,
    maximizeHook: hook,
    restoreHook: hook,
    fullscreenHook: hook,
    onHelp: definePropType<() => unknown>(Function),
    helpParams: String,
    resizable: Boolean,
    draggable: { type: Boolean, default: true },
    /** The manager never makes it the active window. */
    isSkipActive: {
      type: definePropType<boolean | (() => boolean)>([Boolean, Function]),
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
      containerMasked: false,
      unregisterManager: undefined as (() => void) | undefined,
      /** Minimized with its owner */
      hideForMinimize: false,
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
      // Read from the page, unless the size was set meanwhile, as by a fit to the page.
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
    // Whoever waits for the window to close goes on, even if it was destroyed without closing.
    this.closed.resolve({})
    for (const child of [...this.modalWins]) {
      // `close` of the kit's windows asks first and may leave them open. Windows of a host have nothing else.
      if (child.ovc) child.doClose?.()
      else child.close?.()
    }
    this.modalWins = []
  },
  methods: {
    /** The manager is for windows made from this one: they register with it, then call this. */
    init(_manager?: WindowManager, appInstance?: WindowApp, _options?: object): void {
      this.constrainRect = this.getConstrainRect()
      this.initialized = true
      this.appInstance = appInstance && markRaw(appInstance)
    },
    /** Gives what ends it, as `leaveManager` does. */
    registerManager(manager?: WindowManager): () => void {
      const installed = getAppProperties(this).$windowManager
      const chosen = manager ?? (installed?.isActive() ? installed : undefined)
      this.manager = chosen && markRaw(chosen)
      chosen?.register(this)
      this.unregisterManager = () => chosen?.unregister(this)
      return this.unregisterManager
    },
    /** For windows that have registered, before they go */
    leaveManager(): void {
      if (this.containerMasked) this.doUnmaskContainer()
      this.unregisterManager?.()
    },
    getAdaptiveContainer(): HTMLElement | undefined {
      return this.appInstance?.isFullsize ? document.body : undefined
    },
    open(): void {
      this.show()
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
    /** Takes the window away without the hook and the event of closing. */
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
      // Unlike the other guards this one isn't waited for: only a plain false refuses.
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

    /** False where the key doesn't close the window. */
    onEsc(event: KeyboardEvent): false | undefined {
      if (!this.closeByEscKey) return false
      event.stopPropagation()
      event.preventDefault()
      void this.onClose()
      return undefined
    },
    /**
     * False where the window stays open. While a hook decides on closing, further calls are ignored. `forceClose` passes
     * over that hook, but doesn't close a window that isn't closable.
     */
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
      // Many hooks ask by a message box and return its answer.
      return answer !== false && answer !== 'cancel'
    },
    /** Closes without asking, unlike `onClose`. */
    async doClose({ payload = {} }: CloseOptions = {}): Promise<void> {
      // A hook may answer when the window is long gone.
      if (this.$.isUnmounted) return
      this.closeHook()
      // Hidden as by minimizing, with its guard and its hook, but whatever the guard answers.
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
        this.blinkShadow(blinkCount)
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
