import { defineComponent, type PropType } from 'vue'
import { $emit } from '../events/registry.ts'
import { elementOf } from '../render/element-of.ts'
import { focusFirstDescendant, focusLastDescendant } from './focusable.ts'
import './trap-focus.css'

/**
 * Keeps Tab and Shift+Tab inside its content: an unseen element at either end hands the focus to the
 * other end. The slot "alert-last" holds what Tab reaches after the content, such as the hint that a
 * window ends here.
 */
export const TrapFocus = defineComponent({
  name: 'TrapFocus',
  props: {
    /** The trap's own element may hold the focus. */
    selfFocusable: Boolean,
    /** The focus enters at the last focusable element instead of the first. */
    focusLast: Boolean,
    bodyClass: { type: Array as PropType<readonly string[]>, default: () => [] },
  },
  emits: { focus: () => true },
  computed: {
    innerBodyClass(): readonly string[] {
      return ['v-trap-focus-body', ...this.bodyClass]
    },
  },
  methods: {
    /** Where the focus should go; false while it is where it belongs. */
    shouldFocus(): 'self' | 'last' | 'first' | false {
      const trapper = elementOf(this.$refs.trapper)
      const active = document.activeElement
      if (active === trapper ? this.selfFocusable : trapper?.contains(active)) return false
      if (this.selfFocusable) return 'self'
      return this.focusLast ? 'last' : 'first'
    },
    focus() {
      const target = this.shouldFocus()
      if (!target) return
      if (target === 'self') this.focusTrapper()
      else if (target === 'last') this.focusLastDescendantInBody()
      else this.focusFirstDescendantInBody()
      $emit(this, 'focus')
    },
    focusTrapper() {
      elementOf(this.$refs.trapper)?.focus()
    },
    focusFirstDescendantInBody() {
      const body = elementOf(this.$refs.body)
      if (body) focusFirstDescendant(body)
    },
    focusLastDescendantInBody() {
      const body = elementOf(this.$refs.body)
      if (body) focusLastDescendant(body)
    },
  },
  render() {
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the role is that of what the trap stands for
      <div ref="trapper" tabindex="-1" onFocus={this.focus}>
        {sentinel(this.focusLastDescendantInBody)}
        <div ref="body" class={this.innerBodyClass}>
          {this.$slots.default?.()}
        </div>
        {this.$slots['alert-last']?.()}
        {sentinel(this.focusFirstDescendantInBody)}
      </div>
    )
  },
})

function sentinel(passFocus: () => void) {
  // biome-ignore lint/a11y/noStaticElementInteractions: nobody meets it, it passes the focus on at once
  return <div class="v-trap-focus-indicator" tabindex="0" onFocus={passFocus} />
}
