import { defineComponent, type PropType, withDirectives } from 'vue'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { type FieldGroup, formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { provide } from '#kit/core/provide.ts'
import { Radio, type RadioValue, radioValue } from './radio.tsx'

interface RadioRecord {
  readonly value: RadioValue
  /** the label */
  readonly text?: string
  readonly disabled?: boolean
}

/** Radios of which one is chosen: those of `data`, or those in the slot. */
export const RadioGroup = defineComponent({
  name: 'RadioGroup',
  mixins: [formComponentMixin, provide('radio-group'), provide('form-controls-group')],
  props: {
    modelValue: radioValue,
    data: { type: Array as PropType<readonly RadioRecord[] | null>, default: () => [] },
    disabled: Boolean,
    /** Accepted, and without effect: radios have one size. */
    size: { type: String, default: '' },
    /** The `name` of the radios of `data`. Their ids begin with it. */
    name: { type: String, default: freshElementId },
    /** The group is the form's field; its radios are not. */
    deactiveChildrenFormItems: {
      type: Function as PropType<NonNullable<FieldGroup['deactiveChildrenFormItems']>>,
      default: () => Radio,
    },
  },
  emits: eventNames('update:model-value', 'change'),
  methods: {
    change(value: RadioValue): void {
      $emit(this, 'update:model-value', value)
      $emit(this, 'change', value)
    },
    /** The form item calls it when its label is clicked. */
    onLabelClick(): void {
      const group = this.$el as HTMLElement
      const radio =
        group.querySelector<HTMLElement>('input:checked') ?? group.querySelector('input')
      radio?.focus()
    },
    getRadioId(value: RadioValue): string {
      return `${this.name}-${value}`
    },
    getRadioOrliId(value: RadioValue): string | undefined {
      return partId(this, String(value))
    },
    renderRadio({ value, text, disabled }: RadioRecord) {
      const id = this.getRadioId(value)
      const radio = { id, name: this.name, value, disabled, orliId: this.getRadioOrliId(value) }
      return (
        // The name is the radio's own: from its label it would have none to give to the group.
        <Radio key={id} ariaLabel={text} {...radio}>
          {{ default: () => text }}
        </Radio>
      )
    },
  },
  render() {
    const { modelValue, $slots } = this
    const data = this.data ?? []
    const hasChoice = data.some(({ value }) => value === modelValue)
    const group = {
      class: 'v-radio-group',
      role: 'radiogroup',
      // Without a label, the group is named by what is chosen.
      'aria-labelledby': this.labelledBy || (hasChoice ? this.getRadioId(modelValue) : undefined),
      tabindex: -1,
      onBlur: this.onBlur,
    }
    return withDirectives(
      <div {...group}>{$slots.default?.() ?? data.map(this.renderRadio)}</div>,
      [[orliId]],
    )
  },
})
