import { defineComponent } from 'vue'
import '#kit/core/theme.css'
import './info-mask.css'

/** Lays a message over some content: that comes in the slot `inner`, the message in the default one. */
export const InfoMask = defineComponent({
  name: 'InfoMask',
  props: { active: { type: Boolean, default: true } },
  render() {
    return (
      <div class="v-info-mask-wrapper">
        {this.$slots.inner?.()}
        {this.active && (
          <div class="v-info-mask">
            <div class="info-content-wrapper">
              <div class="info-content">{this.$slots.default?.()}</div>
            </div>
          </div>
        )}
      </div>
    )
  },
})
