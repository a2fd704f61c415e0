/*
 * Draws a text field with an icon button beside it that copies or cuts the field's value. The
 * value belongs to the owner: `modelValue` goes down into the inner field, and edits come back as
 * `update:model-value`. A click on the button reaches the inner field through its ref, lets it do
 * the clipboard work, and tells the owner how that ended.
 */
import { defineComponent, type PropType } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconCopy, vIconCut } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Input } from './text-field.tsx'
import './copy-cut-field.css'

// Both icons are registered under the very values that the `type` prop takes, because the button's
// icon is looked up by `name={type}`.
registerIcon('copy', vIconCopy)
registerIcon('cut', vIconCut)

/** A value to take away, with a button that puts it on the clipboard. */
export const CopyCutField = defineComponent({
  name: 'CopyCutField',
  mixins: [iconify, stringKey],
  props: {
    modelValue: { type: String, default: '' },
    /** "cut" also empties the field. */
    type: { type: String as PropType<'copy' | 'cut'>, default: 'copy' },
    readonly: { type: Boolean, default: true },
    disabled: Boolean,
    inputType: { type: String, default: 'text' },
    autosize: { type: [Boolean, Object] as PropType<boolean | object>, default: false },
  },
  emits: eventNames('update:model-value', 'input-focused', 'action-success', 'action-failed'),
  computed: {
    innerDisabled(): boolean {
      // Holds for the button alone. The field gets the plain `disabled`, so an empty one that
      // isn't readonly can still be typed into, and the button wakes with the first character.
      return this.disabled || this.modelValue === ''
    },
  },
  methods: {
    handleClick(): void {
      const field = this.$refs.field as InstanceType<typeof Input>
      // Read first: an owner may pass the emptied value back at once.
      const value = this.modelValue
      // Only "cut" cuts; any other value copies. The result is read as a plain yes or no, and only
      // success carries the value.
      const isDone = this.type === 'cut' ? field.cutValue() : field.copyValue()
      if (isDone) $emit(this, 'action-success', value)
      else $emit(this, 'action-failed')
    },
  },
  render() {
    const { type, innerDisabled } = this
    const field = {
      orliId: 'v-copy-cut-field-input',
      class: 'v-copy-cut-field-input',
      readonly: this.readonly,
      disabled: this.disabled,
      type: this.inputType,
      autosize: this.autosize,
      modelValue: this.modelValue,
      'onUpdate:modelValue': (value: unknown) => $emit(this, 'update:model-value', value),
      onFocus: (input: unknown) => $emit(this, 'input-focused', input),
    }
    const icon = () => (
      <Icon
        name={type}
        class={['v-copy-cut-field-button', type]}
        svgIconSet="set01"
        type={this.iconType}
        disabled={innerDisabled}
      />
    )
    // The button shows nothing but an icon, so the same text serves as its tooltip and as its name
    // for screen readers.
    const tip = this._i18n('uicommon', type)
    return (
      <div class="v-copy-cut-field-wrapper">
        <Input ref="field" {...field} />
        <Button
          orliId="v-copy-cut-field-button"
          display="icon"
          activeFormItem={false}
          disabled={innerDisabled}
          tooltip={tip}
          aria-label={tip}
          onClick={this.handleClick}
        >
          {{ icon }}
        </Button>
      </div>
    )
  },
})
