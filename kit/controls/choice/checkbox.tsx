import { defineComponent } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { choiceField } from './choice-field.tsx'

export const Checkbox = defineComponent({
  name: 'Checkbox',
  mixins: [choiceField],
  props: {
    modelValue: Boolean,
    /** Neither on nor off, whatever the value is; the next click turns it on. */
    indeterminate: Boolean,
  },
  emits: eventNames('update:model-value', 'change'),
  methods: {
    toggle(event: Event): void {
      const value = this.indeterminate || !this.modelValue
      $emit(this, 'update:model-value', value)
      $emit(this, 'change', value, event)
    },
    handleClick(event: MouseEvent): void {
      this.holdBack(event)
      if (!this.disabled) this.toggle(event)
    },
    handleChange(event: Event): void {
      // The browser has switched it already, but the owner decides: it looks as before until the value changes.
      const input = event.target as HTMLInputElement
      input.checked = this.modelValue
      this.toggle(event)
    },
  },
  render() {
    const { modelValue, indeterminate, disabled } = this
    return this.renderChoice({
      kind: 'checkbox',
      states: { checked: modelValue && !indeterminate, indeterminate, disabled },
      // Unlike that of a radio, the id of a checkbox is its label's: apps find it there.
      labelId: this.id,
      onClick: this.handleClick,
      input: {
        role: 'checkbox',
        checked: modelValue,
        disabled,
        // The value alone: that it is indeterminate isn't announced.
        'aria-checked': modelValue,
        onChange: this.handleChange,
      },
    })
  },
})
