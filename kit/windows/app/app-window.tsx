/*
 * Runs the main window of an application between its `AppInstance` and the host desktop. The
 * window reports itself to the instance when it is created; the instance later calls `setParams`,
 * which runs `start` once. `start` gathers configuration, icon, task button and title, shows the
 * window, and leaves size and place to `applySizeAndPos`, which finishes later. From then on
 * changes of state are passed to the task button, and closing takes the window off the instance's
 * items, which ends the application if it was the last.
 */
import { defineComponent, nextTick, type PropType } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { getHostSetting, getORLI } from '#kit/services/host/host-desktop.ts'
import { type AvailableVersions, fetchAvailableVersions } from '../about/available-versions.ts'
import { type MaskOptions, maskOptionsOf } from '../manager/container-masks.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { Window } from '../window/window.ts'
import { windowClosing } from '../window/window-closing.ts'
import { windowStates } from '../window/window-states.ts'
import { type AppConfig, copyrightYearOf } from './app-config.ts'
import type { AppInstance, OpenParams, TaskButton } from './app-instance.ts'
import { AppWindowHeader } from './app-window-header.tsx'
import { RememberedWindow } from './remembered-window.ts'

type App = InstanceType<typeof AppInstance>

export const AppWindowName = 'AppWindow'

/** The main window of an application on a host desktop */
export const AppWindow = defineComponent({
  name: AppWindowName,
  extends: RememberedWindow,
  props: {
    showHelp: { type: Boolean, default: true },
    /** False: no icon and no task button, so that minimizing all windows closes this one */
    toggleMinimizable: { type: Boolean, default: true },
    hasTaskButton: { type: Boolean, default: true },
    layoutType: { type: String, default: 'app' },
    maskContainer: { type: [Boolean, Object] as PropType<boolean | MaskOptions>, default: false },
    /** "auto" counts as false here; windows with several pages decide by their width (`modulePages`). */
    showHamburgerIcon: { type: [Boolean, String] as PropType<boolean | 'auto'>, default: false },
    showAppIcon: { type: Boolean, default: true },
  },
  emits: eventNames('click-hamburger-icon'),
  data: () => ({
    autoStart: false,
    fromRestore: false,
    /** What the host says of the device; `inFitBreakpoint` and its like go by the width of the page. */
    isMobile: false,
    jsConfig: undefined as AppConfig | undefined,
    taskButton: undefined as TaskButton | undefined,
    /** Set by the instance that takes the window for one of its items */
    instance: undefined as App | undefined,
  }),
  // The instance has to know the window before it is opened, because its `init` passes parameters
  // only to a window that is already set.
  created() {
    this['app-instance']?.instance.setAppWindow(this)
  },
  beforeUnmount() {
    this.taskButton?.destroy?.()
    this.leaveManager()
  },
  methods: {
    getInstance(): App | undefined {
      return this.app()
    },
    getJsID(): string | undefined {
      return this.app()?.jsConfig?.jsID
    },
    /** Only the first call counts: it opens the window. */
    setParams(params: OpenParams, config?: AppConfig, manager?: WindowManager): void {
      if (!this.initialized) this.start(params, config, manager)
    },
    // The order matters. `getIcon` reads `jsConfig` and `isStandalone`, `initTaskButton` reads
    // both as well, and `isStandaloneMainWindow` relies on `isMainApp`, which the instance sets
    // just before it calls `setParams`.
    start(params: OpenParams, config: AppConfig = {}, manager?: WindowManager): void {
      this.autoStart = params.autoStart ?? false
      this.fromRestore = params.fromRestore ?? false
      this.jsConfig = config
      this.registerManager(manager)
      this.isStandalone = Boolean(getHostSetting('standalone'))
      this.isMobile = Boolean(getHostSetting('isMobile'))
      this.isStandaloneMainWindow = this.isStandalone && (this.app()?.isMainApp ?? false)
      if (this.toggleMinimizable) this.iconUrl = this.getIcon()
      if (this.isStandaloneMainWindow) this.applyFavIcon()
      this.initTaskButton()
      const title = params.title ?? config.title ?? this.title ?? ''
      const texts = getORLI()?.KDX?.UIString
      // An empty translation falls back to the untranslated title.
      this.currentTitle = texts?.GetLocalizedString?.(title, config.jsID ?? '') || title
      this.hidden = false
      Window.methods?.init.call(this, manager, this.app())
      // Not awaited, so callers of `setParams` get control back before the window has its final
      // size and place.
      if (!this.isComponentType) void this.applySizeAndPos(params, config)
      if (this.maskContainer) this.doMaskContainer(maskOptionsOf(this.maskContainer))
    },

    async applySizeAndPos(params: OpenParams, config: AppConfig): Promise<void> {
      // Lets Vue render the window that `start` has just shown, so that there is an element to
      // place.
      await nextTick()
      // A missing setting counts as yes; only an explicit `false` in the parameters or the
      // configuration turns restoring off.
      const wantsRestore =
        !params.fromRestore &&
        params.autoRestoreSizePos !== false &&
        config.autoRestoreSizePos !== false
      // `autoStart` outweighs those settings: with `autoStart: true` and `autoRestoreSizePos:
      // false` the remembered place is still applied. A standalone page never uses it.
      const canRestore = !this.isStandalone && this.app() && (params.autoStart || wantsRestore)
      // The first match wins: a maximized window isn't centered, and `alwaysCenter` beats a
      // remembered place.
      if (this.isStandaloneMainWindow || this.isMobile) await this.onMaximize()
      else if (config.alwaysCenter) this.manager?.centerWindow(this, { withOffset: true })
      else if (canRestore) await this.applyRestoreSizePos()
      // Runs after each of the branches above, since a remembered place may lie outside a desktop
      // that has become smaller. Leaving `autoCenter` out means centering.
      if (params.autoCenter === false) this.doConstrain()
      else this.centerItIfOutOfBound()
      await this.onWindowResize()
    },

    // The button belongs to the instance, which gets it from the host; here it is only taken over
    // and tied to this window. Where the instance has none, the later calls on `taskButton` do
    // nothing.
    initTaskButton(): void {
      const isHidden = this.jsConfig?.hideTaskBtn || this.isStandalone
      if (isHidden || !this.toggleMinimizable || !this.hasTaskButton) return
      this.taskButton = this.app()?.taskButton
      this.taskButton?.init?.(this)
      this.taskButton?.setState?.('deactive')
    },
    updateTaskButton(state: 'maximize' | 'minimize' | 'restore'): void {
      this.taskButton?.updateActionState?.(state)
    },
    // Overrides the method of `windowStates` and calls it through its options, as a component has
    // no `super`. The task button hears of the change only if it took place.
    async onMaximize(): Promise<boolean> {
      const isDone: boolean = (await windowStates.methods?.onMaximize.call(this)) ?? false
      if (isDone) this.updateTaskButton('maximize')
      return isDone
    },
    async onMinimize(): Promise<boolean> {
      const isDone: boolean = (await windowStates.methods?.onMinimize.call(this)) ?? false
      if (isDone) this.updateTaskButton('minimize')
      return isDone
    },
    // The underlying method reports no result here, so the button is told each time.
    async onRestore(): Promise<void> {
      await windowStates.methods?.onRestore.call(this)
      this.updateTaskButton('restore')
    },
    // A standalone window refuses to close and answers false, as a window does whose closing was
    // declined.
    async onClose(options?: object): Promise<boolean> {
      if (this.isStandalone) return false
      return (await windowClosing.methods?.onClose.call(this, options)) ?? false
    },
    // Leaves the instance only after closing is done, because `removeItem` may end the whole
    // application. A window that was never made an item has no `instance` and skips this.
    async doClose(options?: object): Promise<void> {
      await windowClosing.methods?.doClose.call(this, options)
      this.instance?.removeItem(this)
    },

    // Gives `undefined` if the configuration names no icon or the host can't resolve one. `icon`
    // is preferred to `icon_16`. With `jsBaseURL` "apps/files" and `icon` "files.png" the host is
    // asked for "apps/files/files.png" in the wanted kind.
    getIcon(wanted?: string): string | undefined {
      const kind = wanted ?? (this.isStandalone ? 'StandaloneHeader' : 'Header')
      const { icon, icon_16: smallIcon, jsBaseURL, version } = this.jsConfig ?? {}
      const file = icon ?? smallIcon
      const icons = getORLI()?.KDX?.IconSizeManager
      if (!file || !icons?.getIconPath) return undefined
      const url = icons.getIconPath(`${jsBaseURL}/${file}`, kind)
      // The host's addresses of icons have a query already.
      return version ? `${url}&app_version=${encodeURIComponent(version)}` : url
    },
    applyFavIcon(): void {
      const host = getORLI()?.KDX
      // A size that the host doesn't know is skipped. If it answers 32 for a kind, the link is
      // added with the sizes "32x32".
      for (const kind of ['small', 'medium', 'large'].map(size => `FavHeaderV7_${size}`)) {
        const size = host?.IconSizeManager?.getRes?.(kind)
        const url = this.getIcon(kind)
        if (size && url) host?.Utils?.addFavIconLink?.(url, 'image/png', `${size}x${size}`)
      }
    },
    // "files" and "search" give "files:search"; if one of them is missing, the other stands
    // without a colon.
    getHelpParams(): string {
      return [this.getJsID(), this.helpParams].filter(Boolean).join(':')
    },
    // A handler given to the window replaces the host's help browser altogether, and its result is
    // passed back.
    _onHelp(): unknown {
      if (this.onHelp) return this.onHelp()
      const host = getORLI()?.KDX
      const browser = 'ORLI.KDX.HelpBrowser.Application'
      const options = { topic: this.getHelpParams() }
      if (this.isStandalone) host?.WindowLaunch?.(browser, options)
      else host?.AppLaunch?.(browser, options, false)
      return undefined
    },
    // Does nothing unless the Vue application has an about window among its properties.
    // `fetchVersion` is handed over as a function, so nothing is fetched before the about window
    // calls it. `options` come last and can replace any of the values.
    showAboutWindowV2(options: object = {}): void {
      const about = getAppProperties(this).$aboutWindowV2
      if (!about) return
      this.openModalWindow(about, {
        title: this.currentTitle,
        icon: this.getIcon('About'),
        version: this.jsConfig?.version,
        copyrightYear: copyrightYearOf(this.jsConfig ?? {}),
        fetchVersion: this.fetchVersion,
        // Hosts look for it under this name, as it is spelled.
        orliId: `${this.getJsID()}-about-winodw-v2`,
        ...options,
      })
    },
    fetchVersion(): Promise<AvailableVersions> {
      return fetchAvailableVersions(this.getJsID())
    },

    // `more` is spread last so that a derived window can replace single entries, as
    // `PageListAppWindow` does with the hamburger icon and its handler.
    renderAppHeader(more: object = {}) {
      const header = {
        ...this.headerProps,
        inMobile: this.inMobileBreakpoint,
        showAppIcon: this.showAppIcon,
        showHamburgerIcon: this.showHamburgerIcon === true,
        isStandalone: this.isStandaloneMainWindow,
        orliId: partId(this, 'header'),
        ...this.headerListeners(),
        // These three follow `headerListeners()` and so replace its handlers of the same names.
        // Clicks go through `doAndSave`, whereas `applySizeAndPos` calls `onMaximize` without it.
        onMaximize: () => void this.doAndSave(this.doMaximize),
        onRestore: () => void this.doAndSave(this.doRestore),
        onMinimize: () => void this.doAndSave(this.doMinimize),
        onClickHamburgerIcon: () => $emit(this, 'click-hamburger-icon'),
        // Does nothing for a window without a task button.
        onTaskbarMenu: (event: MouseEvent) =>
          this.taskButton?.showMenuPortal?.(event.pageX, event.pageY, false),
        ...more,
      }
      return <AppWindowHeader ref="header" {...header} />
    },
  },
  render() {
    return this.renderFrame({
      header: this.renderAppHeader(),
      bodyClass: 'v-window-body',
      body: () => this.$slots.default?.(),
      last: this.$slots['wrapper-mask']?.(),
      role: 'dialog',
      label: this.currentTitle,
    })
  },
})
