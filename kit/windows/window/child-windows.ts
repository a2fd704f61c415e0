/*
 * Opens windows above the one that mixes this in, both components of this kit and ready-made
 * windows of the host. `openWindow` tells the two apart; modal ones are entered in `modalWins`,
 * which the `modalBlink` mixin brings along. Kit windows are entered by `openModalWindow`, host
 * windows by their own "show" event, which also masks this window. The message box and the about
 * window are opened through the same path. Focus is remembered before a child opens and given back
 * when it goes.
 */
import {
  type App,
  type Component,
  type ComponentPublicInstance,
  defineComponent,
  markRaw,
  type Raw,
} from 'vue'
import { isDefined } from '#common/is-defined.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { rememberFocus } from '#kit/core/focus/remember-focus.ts'
import { removeItems } from '#kit/core/remove-items.ts'
import { getHostToolkit, getORLI } from '#kit/services/host/host-desktop.ts'
import { type AppConfig, copyrightYearOf, hostedAppConfig } from '../app/app-config.ts'
import { type CreateWindowOptions, createWindow } from '../manager/create-window.ts'
import type { WindowApp } from '../manager/managed-window.ts'
import type { MessageBox } from '../message-box/message-box.ts'
import type { ChildWindow } from './ext-window-adapter.ts'
import { modalBlink } from './modal-blink.ts'

/**
 * For a host window only `window` is set; `component` and `app` belong to windows of the kit.
 */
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

/** How a window opens others above itself. */
export const childWindows = defineComponent({
  mixins: [modalBlink],
  data: () => ({
    appInstance: undefined as Raw<WindowApp> | undefined,
    messageBox: undefined as Raw<MessageBox> | undefined,
  }),
  methods: {
    // A host window may report "show" more than once, so one that is already listed isn't added
    // again. `markRaw` keeps Vue from wrapping it in a reactive proxy.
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
        // The owner is set before the listeners are attached; `onExtWindowShow` sets it again if
        // the window was let go in between.
        Object.assign(component, { owner: this })
        return { type: 'host-window', ...this.openExtWindow(component as ChildWindow) }
      }
      // Has to come before `createWindow`, as the new window may take the focus.
      const returnFocus = rememberFocus()
      // The caller's options are spread first, so they can't replace the parent app, the container
      // or the handler here. Their `onDestroy` is still called, after the focus has gone back.
      const { app, rootComponent, win } = createWindow(component as Component, props, {
        ...options,
        parentApp: this.$.appContext.app,
        containerEl: this.getMountEl(),
        onDestroy(report) {
          returnFocus()
          options.onDestroy?.(report)
        },
      })
      getORLI()?.KDX?.Desktop?.appendChild?.(rootComponent)
      const window = win as ChildWindow | undefined
      // A function counts as true, whatever it answers now: the child must not lie below this window later.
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
      // A host window is left out here because it enters the list when it shows.
      if (opened.type === 'kit-window' && opened.window) this.pushModalWindow(opened.window)
      return opened
    },
    /** A window of the host above this one */
    openExtWindow(window: ChildWindow): { window: ChildWindow } {
      const returnFocus = rememberFocus()
      // May run twice for one window, on "hide" and again on "beforedestroy". The check of the
      // list makes sure that the mask is lifted and the owner cleared only the first time.
      const letGo = () => {
        if (this.modalWins.includes(window)) {
          this.removeModalWindow(window)
          this.unmask()
          Object.assign(window, { owner: undefined })
        }
        returnFocus()
      }
      window.on?.('beforedestroy', letGo)
      window.on?.('show', () => this.onExtWindowShow(window))
      window.on?.('hide', () => {
        // A minimised window is only out of sight: it stays in the list and keeps this window
        // masked.
        if (!window.hideForMinimize) letGo()
      })
      window.alignTo?.(this.getWindowEl(), 'c-c', [0, 0])
      return { window }
    },
    // Also covers a window that was hidden and is shown again, since hiding removed its owner and
    // its place in the list.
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
      // An open box is returned as it is, and the component, props and options of a later call are
      // ignored.
      if (this.messageBox || !isDefined(box)) return this.messageBox
      // `props` comes after this id when the box is opened, so a caller can give another one.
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
      // This and the search for the config throw even if no about window is registered, since that
      // is looked up only afterwards.
      if (!icons?.getIconPath) throw new Error('Failed to get icon path')
      const about = getAppProperties(this).$aboutWindow
      if (!about) return
      // What the caller passes is spread last and wins over the values from the config.
      // `className` was taken out above and isn't handed on.
      this.openModalWindow(about, {
        name: config.title,
        customName: Array.isArray(config.customAboutTitle) ? config.customAboutTitle : undefined,
        icon: icons.getIconPath(`${encodeURI(config.jsBaseURL ?? '')}/${file}`, 'desktop'),
        copyrightYear: copyrightYearOf(config),
        ...options,
      })
    },
    // Either returns a config or throws, so callers needn't check for undefined.
    findAppConfig(className?: string): AppConfig {
      if (!className) {
        // Only the main windows of applications (`AppWindow`) have it.
        const config = Reflect.get(this, 'jsConfig')
        if (!config) throw new Error('Cannot find jsConfig')
        return config
      }
      const config = hostedAppConfig(className)
      if (!config) throw new Error(`Failed to get jsConfig of ${className}`)
      return config
    },
  },
})
