import { defineComponent } from 'vue'
import './highlight-box.css'

/** A tinted box. */
export const HighlightBox = defineComponent({
  name: 'HighlightBox',
  props: {
    /** "blue" or "grey" */
    color: { type: String, default: 'blue' },
    /** Leaves out the room between the box and its content. */
    hideInnerCls: Boolean,
  },
  render() {
    return (
      <div class={['v-highlight-box', `v-highlight-box-${this.color}`]}>
        <div class={{ 'v-highlight-box-inner': !this.hideInnerCls }}>{this.$slots.default?.()}</div>
      </div>
    )
  },
})
