import { defineComponent, type PropType } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import '#kit/core/theme.css'
import './advance-panels.css'

interface FormField {
  /** The slots "NAME-label" and "NAME-value" hold what the line shows. */
  readonly name: string
  readonly multipleLine?: boolean
}

/** Labels and values to read, in two columns */
export const AdvancePanelForm = defineComponent({
  name: 'AdvancePanelForm',
  props: { fields: { type: Array as PropType<readonly FormField[]>, default: () => [] } },
  render() {
    const isMobile = findBreakpointManager(getAppProperties(this), this)?.mobile ?? false
    return (
      <div class={['adv-form', { mobile: isMobile }]}>
        {this.fields.flatMap(({ name, multipleLine }) => [
          <div key={`${name}-label`} class="adv-form-label">
            {this.$slots[`${name}-label`]?.()}
          </div>,
          <div key={`${name}-value`} class={['adv-form-value', { 'multiple-line': multipleLine }]}>
            {this.$slots[`${name}-value`]?.()}
          </div>,
        ])}
      </div>
    )
  },
})
