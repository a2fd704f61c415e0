import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { slugify } from '#kit/core/text/slugify.ts'
import { choiceField } from './choice-field.tsx'

export type RadioValue = string | number | boolean

/** What the radios of a group need of it. */
export interface RadioHolder {
  readonly modelValue: RadioValue
  readonly disabled: boolean
  change(value: RadioValue): void
}

export const radioValue = {
  type: [String, Number, Boolean] as PropType<RadioValue>,
  default: '',
}

/**
 * The id of the label beside the radio with this id. Those of a group end with their values, in which there may be blanks:
 * attributes that refer to elements would take such an id for several.
 */
function labelIdOf(radioId: string): string {
  return slugify(`${radioId}-label`)
}

/** One choice of several: of the group around it, or else of the radios that their owner binds to one value. */
export const Radio = defineComponent({
  name: 'Radio',
  mixins: [choiceField, inject<'radio-group', Provided<RadioHolder>>('radio-group')],
  props: {
    /** What the radio stands for */
    value: radioValue,
    /** What is chosen; in a group, the group's counts instead. */
    modelValue: radioValue,
  },
  emits: eventNames('update:model-value', 'click'),
  data: () => ({
    /** Tells the form item to ask `innerDisabled`, and not `disabled`. */
    disabledKey: 'innerDisabled',
  }),
  computed: {
    group(): RadioHolder | undefined {
      return this['radio-group']?.instance
    },
    isChecked(): boolean {
      return (this.group ? this.group.modelValue : this.modelValue) === this.value
    },
    innerDisabled(): boolean {
      return this.disabled || (this.group?.disabled ?? false)
    },
  },
  methods: {
    choose(): void {
      if (this.group) this.group.change(this.value)
      else $emit(this, 'update:model-value', this.value)
    },
    handleClick(event: MouseEvent): void {
      this.holdBack(event)
      if (this.innerDisabled) return
      $emit(this, 'click', event, this)
      if (!this.isChecked) this.choose()
    },
    handleChange(event: Event): void {
      // The browser has checked this one and unchecked another, but the owner decides: until the value
      // changes, all look as before.
      const input = event.target as HTMLInputElement
      input.checked = this.isChecked
      const radios = input.name ? document.getElementsByName(input.name) : []
      for (const radio of radios) {
        if (radio.matches('input[aria-checked="true"]')) (radio as HTMLInputElement).checked = true
      }
      this.choose()
    },
  },
  render() {
    const { id, value, isChecked, innerDisabled } = this
    return this.renderChoice({
      kind: 'radio',
      states: { checked: isChecked, disabled: innerDisabled },
      labelId: labelIdOf(id),
      onClick: this.handleClick,
      // Radios of one name are a single stop for the Tab key, which the browser sees to.
      input: {
        id,
        value,
        checked: isChecked,
        disabled: innerDisabled,
        'aria-checked': isChecked,
        onChange: this.handleChange,
      },
    })
  },
})
