import { defineComponent, markRaw, nextTick } from 'vue'
import { isSafari } from '#common/browser.ts'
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
import type { WindowHolder } from '../manager/create-window.ts'
import type { ManagedWindow, WindowApp } from '../manager/managed-window.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { windowClosing } from './window-closing.ts'

export const WindowName = 'Window'
/** px from the top of the window to a toast in it */
export const toastOffset = [0, 16] as const

/**
 * What all windows share: their state, their masks and children, their place and their order. It
 * draws nothing; the windows made from it draw the frame.
 */
export const Window = defineComponent({
  name: WindowName,
  mixins: [
    emitter,
    orliIdMixin,
    windowClosing,
    provide('window'),
    provide('adaptive-container-root'),
  ],
  inject: { windowHolder: { from: WINDOW_INJECT_SYMBOL, default: undefined } },
  props: {
    title: String,
    showHelp: Boolean,
    showMinimize: { type: Boolean, default: true },
    showMaximize: { type: Boolean, default: true },
    showFullscreen: Boolean,
    showClose: { type: Boolean, default: true },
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
  },
  emits: eventNames('show', 'zindex-changed'),
  data() {
    return {
      /** Tells the kit's windows from those of a host. */
      ovc: true,
      prefixCls: 'v-window',
      initialized: false,
      dragging: false,
      currentTitle: this.title,
      iconUrl: undefined as string | undefined,
      containerMasked: false,
      unregisterManager: undefined as (() => void) | undefined,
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
    _onHelp(): unknown {
      return this.onHelp?.()
    },

    doMaskContainer(options?: MaskOptions): void {
      this.manager?.maskContainer(this.id, options)
      this.containerMasked = true
    },
    doUnmaskContainer(): void {
      this.manager?.unmaskContainer(this.id)
      this.containerMasked = false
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
