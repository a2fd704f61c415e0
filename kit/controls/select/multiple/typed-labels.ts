import { defineComponent, type PropType } from 'vue'
import { deprecate } from '#kit/core/console.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { expects } from '#kit/core/mixin.ts'
import type { SelectOption } from '../select-option.ts'

interface AutoAddLabel {
  /** The keys that end a label; a blank by default */
  readonly addKey?: readonly string[]
  /** A text that it refuses becomes a label all the same, marked as invalid. */
  readonly validate?: (text: string) => unknown
}

/** The select as this mixin sees it */
interface SelectAround {
  readonly search?: unknown
  readonly displayField: string
  readonly valueField: string
}

/** Whether a select makes labels of typed text, which keys end one, and what such a label is. */
export const typedLabels = defineComponent({
  mixins: [expects<SelectAround>()],
  props: {
    /** Typed text becomes labels; by default with `search`. */
    autoAddLabel: {
      type: [Boolean, Object] as PropType<boolean | AutoAddLabel>,
      default: undefined,
    },
    /** Deprecated: use `autoAddLabel`. */
    allowInvalidLabel: Boolean,
  },
  computed: {
    innerAutoAddLabel(): boolean {
      if (this.allowInvalidLabel) {
        deprecate('allowInvalidLabel', 'autoAddLabel', this)
        return true
      }
      return this.autoAddLabel === undefined ? Boolean(this.search) : Boolean(this.autoAddLabel)
    },
    autoAddKey(): readonly string[] {
      return (typeof this.autoAddLabel === 'object' && this.autoAddLabel.addKey) || [' ']
    },
  },
  methods: {
    validateLabel(text: string): boolean {
      const validate = typeof this.autoAddLabel === 'object' && this.autoAddLabel.validate
      return !validate || Boolean(validate(text))
    },
    /** Only makes the label: the caller puts it into the value. */
    addLabel(text: string): SelectOption | undefined {
      if (text === '') return undefined
      const { displayField, valueField } = this
      return {
        type: this.validateLabel(text) ? 'normal' : 'invalid',
        [displayField]: text,
        // The text itself won't do: several labels may have the same.
        [valueField]: uuid(),
      }
    },
    addLabels(texts: readonly string[]): SelectOption[] {
      return texts.map(this.addLabel).filter(label => label !== undefined)
    },
  },
})
