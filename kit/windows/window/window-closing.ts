import { defineComponent, markRaw } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { ClosePayload, DestroyReport } from '../manager/create-window.ts'
import type { CloseOptions } from './ext-window-adapter.ts'
import { guard, hook } from './step-hooks.ts'
import { windowStates } from './window-states.ts'

/** Closes a window, once whoever has a say agrees. */
export const windowClosing = defineComponent({
  mixins: [windowStates],
  props: {
    closable: { type: Boolean, default: true },
    beforeClose: guard,
    closeHook: hook,
    closeByEscKey: { type: Boolean, default: true },
  },
  emits: eventNames('close'),
  data: () => ({
    /** A hook is still to say whether the window closes. */
    isClosing: false,
    onDestroy: undefined as ((report?: DestroyReport) => void) | undefined,
    closed: markRaw(new Deferred<ClosePayload>()),
  }),
  beforeUnmount() {
    // Whoever waits for the window to close goes on, even if it was destroyed without closing.
    this.closed.resolve({})
  },
  methods: {
    setDestroyCallback(callback: (report?: DestroyReport) => void): void {
      this.onDestroy = callback
    },
    /** Takes the window away without the hook and the event of closing. */
    destroy(): void {
      this.onDestroy?.()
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
  },
})
