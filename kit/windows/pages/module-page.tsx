import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import type { modulePages } from './module-pages.tsx'

export type PagesWindow = InstanceType<typeof modulePages>

const guard = { type: Function as PropType<() => unknown>, default: () => {} }

export const ModalListModuleProps = {
  /** The option that shows the page */
  modelValue: { type: String, required: true as const },
  /** False: there are changes that aren't saved. */
  canLeave: guard,
  /** Asks in its own way whether such changes may go, but only when the window closes. */
  customLeaveLostChangeDialog: Function as PropType<() => unknown>,
  /** Called when the person has chosen to save; an answer of false keeps them on the page. */
  confirmSave: guard,
  /** The same for when they have chosen not to save */
  confirmDontSave: guard,
  /** Accepted with the others; nothing calls it. */
  confirmCancel: guard,
}

/** One page of a window, drawn while it is chosen. The component says which window that is. */
export const modulePage = defineComponent({
  props: ModalListModuleProps,
  emits: eventNames('activated', 'deactivated', 'module-focus'),
  data: () => ({ activated: false, stopListening: undefined as (() => void) | undefined }),
  beforeUnmount() {
    this.stopListening?.()
  },
  methods: {
    listenTo(window: PagesWindow | undefined): void {
      if (!window) return
      const follow = (value: string | null | undefined, extra: unknown) => {
        const isChosen = value === this.modelValue
        if (isChosen && this.activated) $emit(this, 'module-focus', extra)
        if (isChosen === this.activated) return
        this.activated = isChosen
        if (isChosen) $emit(window, 'module.changed', this)
        $emit(this, isChosen ? 'activated' : 'deactivated', extra)
      }
      this.stopListening = $on(window, 'selected-module', follow)
      follow(window.selectedVal, {})
    },
    renderPage(className: string) {
      if (!this.activated) return undefined
      return <div class={className}>{this.$slots.default?.()}</div>
    },
  },
})
