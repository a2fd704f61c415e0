/*
 * Renders a status region holding the text and, unless `showIcon` is false, an icon. Default slot
 * content goes before `tip`, and an `icon` slot before the built-in SpinIcon.
 */
import { defineComponent } from 'vue'
import { SpinIcon } from './spin-icon.tsx'

/** The spinner itself, with a text beside it. */
export const SpinInner = defineComponent({
  name: 'SpinInner',
  props: {
    prefix: { type: String, default: 'v-spin' },
    tip: String,
    showIcon: { type: Boolean, default: true },
  },
  render() {
    return (
      <div class={this.prefix} role="status">
        <div class={[`${this.prefix}-text`, { 'has-icon': this.showIcon }]}>
          {this.$slots.default?.() ?? this.tip}
        </div>
        {this.showIcon && (this.$slots.icon?.() ?? <SpinIcon />)}
      </div>
    )
  },
})
