import { defineComponent, nextTick, type PropType } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { getHostSetting, getORLI } from '#kit/services/host/host-desktop.ts'
import { type AvailableVersions, fetchAvailableVersions } from '../about/available-versions.ts'
import { FramedWindow } from '../frame/window-frame.tsx'
import { type MaskOptions, maskOptionsOf } from '../manager/container-masks.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { Window } from '../window/window.ts'
import { type WindowPlace, windowGeometry } from '../window/window-geometry.ts'
import { roomOf } from '../window/window-room.ts'
import { type AppConfig, copyrightYearOf } from './app-config.ts'
import type { AppInstance, OpenParams, TaskButton } from './app-instance.ts'
import { AppWindowHeader } from './app-window-header.tsx'
import { nextRecord, type RestoreRecord, restoreKey } from './restore-record.ts'

type App = InstanceType<typeof AppInstance>

export const AppWindowName = 'AppWindow'

/** The main window of an application on a host desktop, which remembers its place. */
export const AppWindow = defineComponent({
  name: AppWindowName,
  extends: FramedWindow,
  mixins: [inject<'app-instance', Provided<App>>('app-instance')],
  props: {
    /** Opens maximized where nothing is stored. */
    defaultMaximized: Boolean,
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
    /** The person has moved or resized the window, and the host doesn't know its new place yet. */
    moveDirty: false,
    resizeDirty: false,
    autoStart: false,
    fromRestore: false,
    /** What the host says of the device; `inFitBreakpoint` and its like go by the width of the page. */
    isMobile: false,
    jsConfig: undefined as AppConfig | undefined,
    taskButton: undefined as TaskButton | undefined,
    /** Set by the instance that takes the window for one of its items */
    instance: undefined as App | undefined,
  }),
  created() {
    this['app-instance']?.instance.setAppWindow(this)
  },
  beforeUnmount() {
    this.taskButton?.destroy?.()
    this.leaveManager()
  },
  methods: {
    app(): App | undefined {
      return this['app-instance']?.instance
    },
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
      this.currentTitle = texts?.GetLocalizedString?.(title, config.jsID ?? '') || title
      this.hidden = false
      Window.methods?.init.call(this, manager, this.app())
      if (!this.isComponentType) void this.applySizeAndPos(params, config)
      if (this.maskContainer) this.doMaskContainer(maskOptionsOf(this.maskContainer))
    },

    async applySizeAndPos(params: OpenParams, config: AppConfig): Promise<void> {
      await nextTick()
      const wantsRestore =
        !params.fromRestore &&
        params.autoRestoreSizePos !== false &&
        config.autoRestoreSizePos !== false
      const canRestore = !this.isStandalone && this.app() && (params.autoStart || wantsRestore)
      if (this.isStandaloneMainWindow || this.isMobile) await this.onMaximize()
      else if (config.alwaysCenter) this.manager?.centerWindow(this, { withOffset: true })
      else if (canRestore) await this.applyRestoreSizePos()
      if (params.autoCenter === false) this.doConstrain()
      else this.centerItIfOutOfBound()
      await this.onWindowResize()
    },
    centerItIfOutOfBound(): void {
      if (this.isFit) return
      const { width, height } = roomOf(this.getContainer())
      const isInside =
        this.left >= 0 &&
        this.top >= 0 &&
        this.left + this.getCurrentWidth() <= width &&
        this.top + this.getCurrentHeight() <= height
      if (!isInside) this.manager?.centerWindow(this)
    },
    storedRecord(): RestoreRecord | undefined {
      return this.app()?.getRestoreSizePos()
    },
    async applyRestoreSizePos(): Promise<void> {
      const stored = this.storedRecord() ?? {}
      if (this.resizable) {
        const { width, height } = stored
        if (width) this.takeWidth(Math.max(width, Number(this.minWidth ?? 0)))
        if (height) this.takeHeight(Math.max(height, Number(this.minHeight ?? 0)))
      }
      if (this.app()?.fullsize) {
        await this.onFullsize()
        return
      }
      // A maximized window has a place, too, which it goes back to. One at the very edge, 0, counts as none.
      if (stored.top && stored.left) this.setPosition(stored.left, stored.top)
      else this.manager?.centerWindow(this, { withOffset: true })
      if (stored.maximized ?? this.defaultMaximized) await this.onMaximize()
    },
    /** A window that opens maximized goes back to where the person had it before. */
    storeSizeAndPos(): void {
      windowGeometry.methods?.storeSizeAndPos.call(this)
      const { width, height, top, pageY, left, pageX } = this.storedRecord() ?? {}
      const kept: WindowPlace | undefined = this.storedPlace
      if (!kept) return
      this.storedPlace = {
        width: (this.resizable && width) || kept.width,
        height: (this.resizable && height) || kept.height,
        top: top || pageY || kept.top,
        left: left || pageX || kept.left,
      }
    },
    getSizeAndPosition(): WindowPlace {
      const current = {
        left: this.left,
        top: this.top,
        width: this.getCurrentWidth(),
        height: this.getCurrentHeight(),
      }
      return this.maximized ? (this.getStoreSizeAndPos() ?? current) : current
    },
    saveRestoreData(): void {
      const stored = this.storedRecord()
      const changes = { isMoved: this.moveDirty, isResized: this.resizeDirty }
      const record = nextRecord(this.getSizeAndPosition(), this.maximized, stored, changes)
      this.app()?.setUserSettings(restoreKey, record)
      this.moveDirty = false
      this.resizeDirty = false
    },
    onDragEnd(place: { readonly top: number; readonly left: number }): void {
      // A mere click on the title bar ends here, too.
      if (place.top === this.top && place.left === this.left) return
      Window.methods?.onDragEnd.call(this, place)
      this.moveDirty = true
      this.saveRestoreData()
    },
    onResizeEnd(place: WindowPlace): void {
      windowGeometry.methods?.onResizeEnd.call(this, place)
      this.resizeDirty = true
      this.saveRestoreData()
    },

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
    async onMaximize(): Promise<boolean> {
      const isDone: boolean = (await Window.methods?.onMaximize.call(this)) ?? false
      if (isDone) this.updateTaskButton('maximize')
      return isDone
    },
    async onMinimize(): Promise<boolean> {
      const isDone: boolean = (await Window.methods?.onMinimize.call(this)) ?? false
      if (isDone) this.updateTaskButton('minimize')
      return isDone
    },
    async onRestore(): Promise<void> {
      await Window.methods?.onRestore.call(this)
      this.updateTaskButton('restore')
    },
    /** Saves the place that a tool of the title bar has given the window. */
    async doAndSave(act: () => Promise<unknown>): Promise<void> {
      await act()
      this.saveRestoreData()
    },
    async onClose(options?: object): Promise<boolean> {
      if (this.isStandalone) return false
      return (await Window.methods?.onClose.call(this, options)) ?? false
    },
    async doClose(options?: object): Promise<void> {
      await Window.methods?.doClose.call(this, options)
      this.instance?.removeItem(this)
    },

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
      for (const kind of ['small', 'medium', 'large'].map(size => `FavHeaderV7_${size}`)) {
        const size = host?.IconSizeManager?.getRes?.(kind)
        const url = this.getIcon(kind)
        if (size && url) host?.Utils?.addFavIconLink?.(url, 'image/png', `${size}x${size}`)
      }
    },
    getHelpParams(): string {
      return [this.getJsID(), this.helpParams].filter(Boolean).join(':')
    },
    _onHelp(): unknown {
      if (this.onHelp) return this.onHelp()
      const host = getORLI()?.KDX
      const browser = 'ORLI.KDX.HelpBrowser.Application'
      const options = { topic: this.getHelpParams() }
      if (this.isStandalone) host?.WindowLaunch?.(browser, options)
      else host?.AppLaunch?.(browser, options, false)
      return undefined
    },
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

    renderAppHeader(more: object = {}) {
      const header = {
        ...this.headerProps,
        inMobile: this.inMobileBreakpoint,
        showAppIcon: this.showAppIcon,
        showHamburgerIcon: this.showHamburgerIcon === true,
        isStandalone: this.isStandaloneMainWindow,
        orliId: partId(this, 'header'),
        ...this.headerListeners(),
        onMaximize: () => void this.doAndSave(this.doMaximize),
        onRestore: () => void this.doAndSave(this.doRestore),
        onMinimize: () => void this.doAndSave(this.doMinimize),
        onClickHamburgerIcon: () => $emit(this, 'click-hamburger-icon'),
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
