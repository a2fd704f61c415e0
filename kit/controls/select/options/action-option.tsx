import { defineComponent } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { SelectBaseOption } from './base-option.tsx'

/** A row that does something instead of choosing an option. Whoever places it listens to its click. */
export const SelectActionOption = defineComponent({
  name: 'SelectActionOption',
  extends: SelectBaseOption,
  props: {
    /** The highlight follows `activated` instead of the pointer. */
    customActiveBehavior: Boolean,
  },
  data: () => ({ isActive: false }),
  computed: {
    kindClass: (): ClassValue => 'action',
    isHighlighted(): boolean {
      return this.customActiveBehavior ? this.activated : this.isActive
    },
  },
  methods: {
    onClick(): void {
      $emit(this, 'click')
    },
    onHover(): void {
      this.isActive = true
    },
    onHoverOut(): void {
      this.isActive = false
    },
  },
  render() {
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard works the list, not its rows
      // biome-ignore lint/a11y/noStaticElementInteractions: see above
      <div
        class={this.rowClass}
        onClick={this.onClick}
        onMouseenter={this.onHover}
        onMouseleave={this.onHoverOut}
      >
        {this.renderTooltipPortal()}
        {this.$slots['inner-option']?.({ option: this.option }) ?? this.display}
      </div>
    )
  },
})
