/*
 * Takes a window through hiding, filling its container and going back, on top of the geometry and
 * child windows that it mixes in. A step that can be refused asks its guard first, then runs its
 * hook, changes the shared state (`hidden`, `maximized`, `isFit`) and only then tells the host or
 * emits. The `on…` methods do the work; the title bar's `do…` methods call them, some under
 * further conditions.
 */
import { defineComponent } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { childWindows } from './child-windows.ts'
import { guard, hook } from './step-hooks.ts'

/** Minimizes, maximizes and restores a window. */
export const windowStates = defineComponent({
  mixins: [childWindows],
  props: {
    minimizable: { type: Boolean, default: true },
    maximizable: { type: Boolean, default: true },
    beforeMinimize: guard,
    beforeMaximize: guard,
    minimizeHook: hook,
    maximizeHook: hook,
    restoreHook: hook,
    fullscreenHook: hook,
  },
  emits: eventNames('hide', 'maximize', 'restore'),
  data: () => ({
    /** The page shows this application alone, whose main window always fills it. */
    isStandalone: false,
    isStandaloneMainWindow: false,
    /** Minimized with its owner */
    hideForMinimize: false,
    onMinimized: undefined as (() => void) | undefined,
  }),
  computed: {
    canMinimize(): boolean {
      return this.minimizable
    },
  },
  methods: {
    setMinimizedCallback(callback: () => void): void {
      this.onMinimized = callback
    },
    // Empty for a window that is shown at its usual size. Hidden but not maximized gives `{
    // maximized: false, minimized: true }`.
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
        // Marked before it hides, so that `setActive(true)` on this window shows the child again
        // and clears the mark. The children's own guards aren't waited for.
        child.hideForMinimize = true
        if (child.ovc) child.onMinimize?.()
        else child.minimize?.()
      }
    },
    async onMaximize(): Promise<boolean> {
      // Unlike the other guards this one isn't waited for: only a plain false refuses.
      if (!this.maximizable || this.beforeMaximize() === false) return false
      this.maximizeHook()
      // A repeated call still runs guard and hook, but neither fits the window nor emits again.
      if (this.maximized) return true
      // Stores the earlier place, unless the window is fitted already, for `onRestore` to go back
      // to. With a task bar of 40 px in a container of 1000 x 700, the window gets top 40 and 1000
      // x 660.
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
      // Set before fitting: `onWindowResize` checks it ahead of `maximized`, and so fits without
      // room for the task bar.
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
      // At the fit breakpoint the window fills its container anyway, so the tool does nothing;
      // `maximize()` isn't held back by this.
      if (!this.inFitBreakpoint && !this.isStandaloneMainWindow) await this.onMaximize()
    },
    async doRestore(): Promise<void> {
      if (!this.inFitBreakpoint && !this.isStandaloneMainWindow) await this.onRestore()
    },
    doFullscreen(): void {
      this.onFullscreen()
    },
  },
})
