import { defineComponent } from 'vue'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'

/** For fields whose owner may add a panel with finer settings. The field draws it while it is open. */
export const advancedPanel = defineComponent({
  props: { disabled: Boolean },
  data: () => ({ showAdvanced: false }),
  watch: { disabled: 'closeAdvancedPanel' },
  methods: {
    openAdvancedPanel(): void {
      this.showAdvanced = true
    },
    closeAdvancedPanel(): void {
      this.showAdvanced = false
    },
    toggleAdvancedPanel(): void {
      if (this.disabled) return
      if (this.showAdvanced) this.closeAdvancedPanel()
      else this.openAdvancedPanel()
    },
    /** For the keys that are pressed in the field, and those in its panel */
    handlePanelKeydown(event: KeyboardEvent): void {
      if (this.showAdvanced && closeByEscape(event, this.closeAdvancedPanel)) this.focusInput()
    },
    /** Does nothing here: each field has a method of its own in its place. */
    focusInput(): void {},
  },
})
