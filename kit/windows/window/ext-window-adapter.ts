import { defineComponent, nextTick, type Raw } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { definePropType } from '#kit/core/props.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { type ClosePayload, getContainerEl } from '../manager/create-window.ts'
import type { ManagedWindow, WindowApp } from '../manager/managed-window.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { windowGeometry } from './window-geometry.ts'

/** A window that another one has opened above itself, with what that one calls on it */
export interface ChildWindow extends ManagedWindow {
  setOwner?(owner: ManagedWindow): void
  init?(manager?: WindowManager, appInstance?: WindowApp, options?: object): void
  setForceAlwaysOnTop?(isOnTop: boolean): void
  blinkModalChild?(): void
  onMinimize?(): unknown
  doClose?(options?: object): unknown
}

export interface CloseOptions {
  readonly forceClose?: boolean
  readonly payload?: ClosePayload
}

/** Element id of the host's desktop */
const desktopId = 'kdx-desktop'

/** What a window does when it is asked by one of the names that a host's windows have */
interface WindowSteps {
  onMinimize(): Promise<boolean>
  onMaximize(): Promise<boolean>
  onRestore(): Promise<void>
  onClose(options?: CloseOptions): Promise<boolean>
}

const stepsOf = (window: unknown) => window as WindowSteps

/**
 * The members that a window of the host desktop has: by these the window manager, and the host's own,
 * treat both kinds alike. In names, "ext" stands for the host's windows.
 */
export const extWindowAdapter = defineComponent({
  mixins: [windowGeometry],
  props: {
    /** Key of the window in its manager */
    id: { type: String, default: freshElementId },
    /** Takes the focus when it is shown or comes to the front. */
    defaultFocus: { type: Boolean, default: true },
    alwaysOnTop: {
      type: definePropType<boolean | (() => boolean)>([Boolean, Function]),
      default: false,
    },
  },
  emits: eventNames('show'),
  data: () => ({
    active: false,
    /** Opened by a window that always is on top: this one must not lie below it. */
    forceAlwaysOnTop: false,
    modal: false,
    currentTitle: undefined as string | undefined,
    owner: undefined as Raw<ManagedWindow> | undefined,
    manager: undefined as Raw<WindowManager> | undefined,
    /** The windows that this one has opened above itself */
    modalWins: [] as Raw<ChildWindow>[],
  }),
  methods: {
    getTitle(): string | undefined {
      return this.currentTitle
    },
    getEl() {
      return { dom: this.getWindowEl(), getSize: this.getSize }
    },
    /** The window that the others of its group belong to: the lowest of them, whatever the name says */
    getTopWin(): ManagedWindow {
      let window = this as ManagedWindow
      while (window.owner) {
        window = window.owner
        if (!window.ovc) return window.getTopWin?.() ?? window
      }
      return window
    },
    /** Without `read`, by the times that a host's own manager has written into the windows */
    getGroupWinAccessTime(read?: (id: string) => number | undefined): number {
      const group: ManagedWindow[] = [this as ManagedWindow, ...this.modalWins]
      const times = group.map(window => (read ? read(window.id) : window._lastAccess))
      return Math.max(...times.map(time => time ?? 0))
    },
    getMountEl(): HTMLElement {
      const container = getContainerEl(this.getTopWin())
      return container ?? document.getElementById(desktopId) ?? document.body
    },

    /** Windows of a host move so. The kit's place themselves, whatever a host asks. */
    alignTo(): void {},
    isVisible(): boolean {
      return !this.hidden
    },
    async show(_target?: unknown, callback?: () => void, scope?: unknown): Promise<void> {
      this.hidden = false
      this.toFront({ focus: this.defaultFocus ? 'default' : 'none' })
      await nextTick()
      callback?.call(scope ?? this)
    },
    afterShow(): void {
      $emit(this, 'show')
    },
    focus(): void {
      ;(this.$refs.trapFocus as { focus?(): void } | undefined)?.focus?.()
      const window = this.getWindowEl()
      // Where nothing in it takes the focus, the window does: its keys would go to what is below it.
      if (!window.contains(document.activeElement)) window.focus()
    },
    /** Brings the window before the others. "default" gives it the focus only if it was behind one. */
    toFront({ focus = 'default' }: { focus?: 'default' | 'force' | 'none' } = {}): void {
      if (!this.manager) return
      const hasMoved = this.manager.bringToFront(this)
      if (focus === 'force' || (focus === 'default' && hasMoved)) setTimeout(this.focus, 0)
    },
    setActive(isActive: boolean): void {
      this.active = isActive
      const { taskButton } = this.getTopWin() as { taskButton?: { setState?(s: string): void } }
      taskButton?.setState?.(isActive ? 'active' : 'deactive')
      if (!isActive) return
      for (const child of this.modalWins) {
        if (!child.hideForMinimize) continue
        child.hideForMinimize = false
        child.show?.()
      }
      this.tellHost('windowActivate')
    },
    tellHost(event: string): void {
      getORLI()?.KDX?.StatusNotifier?.fireEvent?.(event, this)
    },
    isAlwaysOnTop(): boolean {
      if (this.forceAlwaysOnTop) return true
      return typeof this.alwaysOnTop === 'function' ? this.alwaysOnTop() : this.alwaysOnTop
    },
    setForceAlwaysOnTop(isOnTop: boolean): void {
      this.forceAlwaysOnTop = isOnTop
    },
    isModalized(): boolean {
      return this.modal
    },
    minimize(): Promise<boolean> {
      return stepsOf(this).onMinimize()
    },
    maximize(): Promise<boolean> {
      return stepsOf(this).onMaximize()
    },
    restore(): Promise<void> {
      return stepsOf(this).onRestore()
    },
    close(options?: CloseOptions): Promise<boolean> {
      return stepsOf(this).onClose(options)
    },
  },
})
