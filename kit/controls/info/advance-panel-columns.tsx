import { defineComponent, type PropType } from 'vue'
import '#kit/core/theme.css'
import './advance-panels.css'

/** Columns of equal width side by side, one slot each */
export const AdvancePanelColumns = defineComponent({
  name: 'AdvancePanelColumns',
  props: {
    columns: { type: Array as PropType<readonly { readonly name: string }[]>, default: () => [] },
  },
  render() {
    return (
      <div class="adv-columns">
        {this.columns.map(({ name }) => (
          <div key={name} class="adv-column">
            {this.$slots[name]?.()}
          </div>
        ))}
      </div>
    )
  },
})
