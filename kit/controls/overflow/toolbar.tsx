import { defineComponent, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import '#kit/core/theme.css'
import './toolbar.css'

/** A bar with a main area and one at its end. */
export const Toolbar = defineComponent({
  name: 'Toolbar',
  render() {
    return withDirectives(
      <div class="v-toolbar" role="toolbar">
        <div class="main-wrapper">{this.$slots.default?.()}</div>
        <div class="right-wrapper">{this.$slots.right?.()}</div>
      </div>,
      [[orliId]],
    )
  },
})
