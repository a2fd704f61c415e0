import { defineComponent, type PropType, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { $emit } from '#kit/core/events/registry.ts'
import '#kit/core/field/choice-icon.css'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import './choice.css'

interface ChoiceParts {
  readonly kind: 'checkbox' | 'radio'
  /** Classes by which the style sheet picks the icon's look */
  readonly states: Readonly<Record<string, boolean>>
  /** Attributes of the browser's own element */
  readonly input: Readonly<Record<string, unknown>>
  readonly labelId: string
  readonly onClick: (event: MouseEvent) => void
}

/**
 * What a checkbox and a radio button have in common: a drawn icon and a label in a wrapper, and an
 * unseen element of the browser's own that has the focus and answers to the keyboard.
 */
export const choiceField = defineComponent({
  mixins: [formComponentMixin],
  props: {
    id: { type: String, default: freshElementId },
    /** Of the browser's own element */
    name: String,
    labelColor: { type: String as PropType<'normal' | 'red'>, default: 'normal' },
    disabled: Boolean,
    /** The name for screen readers where nothing in the slot tells it */
    ariaLabel: String,
    /** Clicks do not reach what is around, such as a row that they would select. */
    stopPropagation: Boolean,
  },
  emits: ['focus'],
  data: () => ({ isFocused: false }),
  methods: {
    onFocus(): void {
      ;(this.$refs.input as HTMLInputElement).focus()
    },
    keepFocus(event: MouseEvent): void {
      // Otherwise the wrapper takes the focus for a moment, and the form item sees the field left.
      if (this.isFocused) event.preventDefault()
    },
    holdBack(event: Event): void {
      if (this.stopPropagation) event.stopPropagation()
    },
    onInputFocus(): void {
      this.isFocused = true
      $emit(this, 'focus', this)
    },
    onInputBlur(): void {
      this.isFocused = false
      $emit(this, 'blur', this)
    },
    renderChoice({ kind, states, input, labelId, onClick }: ChoiceParts) {
      const wrapper = {
        class: [`v-${kind}-wrapper`, states, { focused: this.isFocused }],
        tabindex: -1,
        onFocus: this.onFocus,
        onMousedown: this.keepFocus,
        onDblclick: this.holdBack,
        onClick,
      }
      const label = {
        id: labelId,
        class: [`v-${kind}-label`, `label-color-${this.labelColor}`],
      }
      return withDirectives(
        <div {...wrapper}>
          <Icon name={kind} class={`v-${kind}-icon`} sprite />
          <input
            ref="input"
            type={kind}
            class={`v-${kind}-input`}
            name={this.name}
            aria-label={this.ariaLabel}
            aria-labelledby={this.ariaLabel ? undefined : labelId}
            // A key clicks the input, whose change event chooses. On the wrapper, the click would choose again.
            onClick={event => event.stopPropagation()}
            onFocus={this.onInputFocus}
            onBlur={this.onInputBlur}
            {...input}
          />
          {/* biome-ignore lint/a11y/noLabelWithoutControl: the input names this label */}
          <label {...label}>{this.$slots.default?.()}</label>
        </div>,
        [[orliId]],
      )
    },
  },
})
