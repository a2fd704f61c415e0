import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { filterText, type Mask } from './typed-text.ts'

type TextElement = HTMLInputElement | HTMLTextAreaElement

/**
 * The value of a field as it is typed. The component made from it draws the element as `field`, and shows
 * `currentValue` in it.
 */
export const typedValue = defineComponent({
  props: {
    /** "textarea", "password" or a type of one-line input elements */
    type: { type: String, default: 'text' },
    modelValue: [String, Number],
    mask: [RegExp, Function] as PropType<Mask>,
    numberOnly: Boolean,
  },
  emits: eventNames('update:model-value'),
  data() {
    return {
      /** What the owner has passed; typing alone doesn't change it. */
      currentValue: this.modelValue ?? '',
      /** An input method is putting a character together. */
      composing: false,
    }
  },
  computed: {
    isTextArea(): boolean {
      return this.type === 'textarea'
    },
  },
  watch: {
    modelValue(value?: string | number) {
      this.currentValue = value ?? ''
    },
  },
  methods: {
    field(): TextElement {
      return this.$refs.field as TextElement
    },
    /** Only for one line. A text area keeps its text until the owner passes another one. */
    setInputValue(text: string): void {
      if (!this.isTextArea) this.field().value = text
    },
    filterMaskValue(text: string): string | number {
      return filterText(text, this)
    },

    onInput(): void {
      if (this.composing) return
      const { value: text } = this.field()
      const value = this.filterMaskValue(text)
      if (this.mask || this.numberOnly) this.setInputValue(String(value))
      $emit(this, 'update:model-value', value)
    },
    startComposing(): void {
      this.composing = true
    },
    endComposing(): void {
      this.composing = false
      this.onInput()
    },
  },
})
