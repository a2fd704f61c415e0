import { noop } from 'es-toolkit'
import { defineComponent, nextTick } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import { on } from '#kit/core/dom/events.ts'
import { $emit } from '#kit/core/events/registry.ts'

/** Holds a single child, which slides to its new height when `expand` changes what it shows. */
export const Expansion = defineComponent({
  name: 'Expansion',
  props: {
    expand: Boolean,
    /** Without it, heights change at once. */
    active: Boolean,
    /** ms */
    duration: { type: Number, default: 240 },
  },
  emits: ['expand', 'collapse'],
  data: () => ({ stopListening: noop }),
  watch: {
    /** Runs before the other content is drawn. */
    async expand() {
      const element: unknown = this.$el
      if (!this.active || !(element instanceof HTMLElement)) return
      const before = element.scrollHeight
      await nextTick()
      element.style.height = 'auto'
      const after = element.scrollHeight
      // Nothing moves then, so no end of a transition would free the height again.
      if (after === before) return
      element.style.transition = `height ${this.duration}ms ease`
      element.style.height = `${before}px`
      // Reading the height applies the style, so that the transition begins there.
      void element.offsetHeight
      element.style.height = `${after}px`
    },
  },
  mounted() {
    const element: unknown = this.$el
    if (!(element instanceof HTMLElement)) return
    this.stopListening = on(element, 'transitionend', event => {
      if (event.target !== element) return
      // The content may get another height later, such as in a narrower column.
      element.style.height = 'auto'
      $emit(this, this.expand ? 'expand' : 'collapse')
    })
  },
  beforeUnmount() {
    this.stopListening()
  },
  render() {
    const children = this.$slots.default?.() ?? []
    if (children.length <= 1) return children[0]
    consoleError('basic expansion component should only handle one child', this)
    return undefined
  },
})
