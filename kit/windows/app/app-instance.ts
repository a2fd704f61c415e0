import { defineComponent, markRaw, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { provide } from '#kit/core/provide.ts'
import { getUid } from '#kit/core/render/instance.ts'
import { getHostSetting, getHostToolkit, getORLI } from '#kit/services/host/host-desktop.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { type AppConfig, hostedAppConfig } from './app-config.ts'
import { type RestoreRecord, restoreKey } from './restore-record.ts'

export const APP_INSTANCE_INJECT_SYMBOL = 'app_instance_inject'

/** How an application is to be opened */
export interface OpenParams {
  readonly title?: string
  readonly windowState?: object
  readonly fromRestore?: boolean
  readonly autoStart?: boolean
  readonly autoCenter?: boolean
  readonly autoRestoreSizePos?: boolean
  readonly manager?: WindowManager
}

/** The host's button for an application in its task bar */
export interface TaskButton {
  init?(window: unknown): void
  setState?(state: string): void
  updateActionState?(state: string): void
  showMenuPortal?(x: number, y: number, keepsFocus: boolean): void
  destroy?(): void
}

/** A window, or an icon in the host's tray, that keeps the application alive */
export interface AppItem {
  instance?: unknown
  open?(params?: OpenParams): void
  destroy?(): void
  setParams?(params: object, config: AppConfig | undefined, manager?: WindowManager): void
  getStateParam?(): object
  readonly openConfig?: object
}

/** The unseen root of an application on a host desktop. It ends with the last of its items. */
export const AppInstance = defineComponent({
  name: 'AppInstance',
  mixins: [provide('app-instance')],
  inject: { holder: { from: APP_INSTANCE_INJECT_SYMBOL, default: undefined } },
  props: {
    /** Key of the application in the host's settings */
    className: { type: String, required: true },
    shouldLaunch: Function as PropType<() => unknown>,
    canOpen: { type: [Function, Boolean] as PropType<boolean | (() => unknown)>, default: true },
    /** The window fills the desktop. */
    fullsize: Boolean,
  },
  emits: eventNames('openparamchanged'),
  data: () => ({
    jsConfig: undefined as AppConfig | undefined,
    isMainApp: false,
    /** What the host is told when it calls `shouldNotifyMsg` */
    notifyMsg: true,
    initialized: false,
    /** Classes of the host, set by the host or by what is made from this component */
    appTrayItemName: undefined as string | undefined,
    appItemName: undefined as string | undefined,
    window: undefined as AppItem | undefined,
    trayItem: undefined as AppItem | undefined,
    appItem: undefined as AppItem | undefined,
    taskButton: undefined as TaskButton | undefined,
    items: [] as AppItem[],
    onDestroy: undefined as (() => void) | undefined,
  }),
  computed: {
    id(): number {
      return getUid(this)
    },
    isFullsize(): boolean {
      return this.fullsize
    },
  },
  created() {
    if (this.holder) Object.assign(this.holder, { app: this })
  },
  mounted() {
    const host = getORLI()?.KDX
    this.jsConfig = hostedAppConfig(this.className)
    host?.AppMgr?.register?.(this)
  },
  beforeUnmount() {
    const host = getORLI()?.KDX
    if (this.fullsize) host?.StatusNotifier?.fireEvent?.('fullsizeappdestroy')
    if (this.jsConfig?.upgradeApp) host?.StatusNotifier?.fireEvent?.('upgradeappdestroy')
    this.taskButton?.destroy?.()
    for (const item of this.items) item.destroy?.()
    this.taskButton = undefined
    this.window = undefined
    this.trayItem = undefined
    this.appItem = undefined
    this.items = []
    host?.AppMgr?.unregister?.(this)
  },
  methods: {
    setDestroyCallback(callback: () => void): void {
      this.onDestroy = callback
    },
    destroy(): void {
      this.onDestroy?.()
    },
    setAppWindow(window: AppItem): void {
      this.window = window
    },
    setTaskButton(button: TaskButton): void {
      this.taskButton = markRaw(button)
    },
    beforeInit({ taskButton }: { readonly taskButton?: TaskButton }): void {
      this.taskButton = taskButton && markRaw(taskButton)
    },
    async open(params: OpenParams = {}): Promise<void> {
      if (!this.initialized) {
        const answer = typeof this.canOpen === 'function' ? await this.canOpen() : this.canOpen
        // The host may have ended the application meanwhile: nobody would close what opens now.
        if (this.$.isUnmounted) return
        if (answer === false) {
          this.destroy()
          return
        }
        this.setParams(params)
      }
      // The first time, the host's items have just been opened with the parameters (`addHostItem`).
      for (const item of [...this.items]) item.open?.()
    },
    setParams(params: OpenParams): void {
      if (!this.initialized) this.init(params, this.jsConfig, params.manager)
    },
    init(params: OpenParams, config: AppConfig | undefined, manager?: WindowManager): void {
      if (this.initialized) return
      if (this.shouldLaunch?.() === false) {
        this.destroy()
        return
      }
      this.isMainApp = this.isStandaloneMainApp(config)
      if (this.window) {
        const { fromRestore, autoStart, autoCenter, windowState } = params
        this.addItem(this.window)
        const own = { appInstance: this, fromRestore, autoStart, autoCenter, ...windowState }
        this.window.setParams?.(own, config, manager)
      }
      this.trayItem ??= this.addHostItem(this.appTrayItemName, params)
      this.appItem ??= this.addHostItem(this.appItemName, params)
      this.initialized = true
    },
    /** Whether the page shows this application alone: the one that the host names, or which that launches */
    isStandaloneMainApp(config: AppConfig | undefined): boolean {
      if (!getHostSetting('standalone')) return false
      const name = String(getHostSetting('standaloneAppName'))
      const standalone = hostedAppConfig(name)
      return (
        config?.jsID === name || (standalone !== undefined && config?.jsID === standalone.launchApp)
      )
    },
    /** An item of a class that the host has */
    addHostItem(className: string | undefined, params: OpenParams): AppItem | undefined {
      const HostItem = className ? getHostToolkit()?.getClassByName?.(className) : undefined
      if (!HostItem) return undefined
      const item: AppItem = new HostItem({ appInstance: this })
      this.addItem(item)
      item.open?.(params)
      return item
    },
    addItem(item: AppItem): void {
      // Raw: the host hands its own object to `removeItem`, which a reactive copy wouldn't equal.
      markRaw(item).instance = this
      this.items.push(item)
    },
    removeItem(item: AppItem): void {
      item.instance = undefined
      this.items = this.items.filter(other => other !== item)
      this.checkAlive()
    },
    checkAlive(): void {
      if (this.items.length === 0) this.destroy()
    },

    getJsConfig(): AppConfig | undefined {
      return this.jsConfig
    },
    getUserSettings(key: string): unknown {
      const id = this.jsConfig?.jsID
      return id && getORLI()?.KDX?.UserSettings?.getProperty?.(id, key)
    },
    setUserSettings(key: string, value: unknown): void {
      const id = this.jsConfig?.jsID
      if (id) getORLI()?.KDX?.UserSettings?.setProperty?.(id, key, value)
    },
    getRestoreSizePos(): RestoreRecord | undefined {
      return this.getUserSettings(restoreKey) as RestoreRecord | undefined
    },
    getStateParam(): object {
      return { windowState: this.window?.getStateParam?.() ?? {}, ...this.window?.openConfig }
    },
    shouldNotifyMsg(): boolean {
      return this.notifyMsg
    },
    setOpenParam(param: unknown): void {
      $emit(this, 'openparamchanged', this, param)
    },
  },
  render() {
    return this.$slots.default?.()
  },
})
