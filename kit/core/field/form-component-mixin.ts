import { defineComponent, type PropType } from 'vue'
import { isEnter } from '../dom/keys.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { emitter } from '../events/emitter.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { inject, type Provided } from '../provide.ts'
import { EnterHint } from './enter-hint.ts'
import { isMadeFrom } from './is-made-from.ts'

/** Which of its fields a group keeps out of the form: all, none, or those of one component. */
type KeptOut = boolean | object | null | undefined

/** A group of fields that may stand in the form as one, such as the radio group. */
export interface FieldGroup {
  deactiveChildrenFormItems?(): KeptOut | (() => KeptOut)
}

/** Set by fields that check themselves: the form item has them do so whenever they emit the event. */
export type ValidateByField = false | { readonly event: string }

/**
 * Makes a control a field of the form around it. It reports itself to the nearest form item, which
 * then watches its value. A field may also have `valueKey`, the name of its value where that is not
 * "modelValue", and `id`, the target of the form item's label.
 */
export const formComponentMixin = defineComponent({
  mixins: [
    emitter,
    inject('data-table'),
    inject<'form-controls-group', Provided<FieldGroup>>('form-controls-group'),
  ],
  props: {
    /** Only a form item with this `registerKey` takes the field. */
    subscribeField: String,
    /** False: no form item hears of the control, as where it is part of another field. */
    activeFormItem: { type: Boolean, default: true },
    enterKey: {
      type: String as PropType<EnterHint | ''>,
      default: EnterHint.Enter,
      validator: (hint: unknown) => hint === '' || Object.values<unknown>(EnterHint).includes(hint),
    },
    /** The search for a form item ends at a component of this name: a popup is no part of the item around it. */
    boundaryComponentName: { type: String, default: 'Portal' },
  },
  emits: eventNames('focus-next-field', 'focus-prev-field', 'blur'),
  data() {
    return {
      validateByField: false as ValidateByField,
      /** The member that says whether the field is disabled. */
      disabledKey: 'disabled',
      isRegisteredField: false,
      /** Id of the form item's label, which names a field that no `id` leads to. */
      labelledBy: '',
    }
  },
  mounted() {
    if (!this.activeFormItem || isKeptOut(this, this['form-controls-group']?.instance)) return
    // The table calls back at once. A field that names its form item behaves as outside a table.
    if (!this.subscribeField) {
      this['data-table']?.register(this, () => this.inDataTableBehavior())
    }
    this.isRegisteredField = true
    this.tellFormItem('form.register')
  },
  beforeUnmount() {
    if (this.isRegisteredField) this.tellFormItem('form.unregister')
  },
  methods: {
    tellFormItem(event: 'form.register' | 'form.unregister'): void {
      const key = this.subscribeField || undefined
      const filter = key ? { key: 'registerKey', value: key } : undefined
      this.dispatch('FormItem', event, [this, key], filter, this.boundaryComponentName)
    },
    handleEnterKeyHint(event: KeyboardEvent): void {
      if (!isEnter(event)) return
      if (this.enterKey === EnterHint.Next) $emit(this, 'focus-next-field')
      if (this.enterKey === EnterHint.Previous) $emit(this, 'focus-prev-field')
    },
    onBlur(event: FocusEvent): void {
      $emit(this, 'blur', event)
    },
    /** For fields without `id`: the person has clicked their label. */
    onLabelClick(): void {},
    /** For fields that check themselves: fails with an `AsyncValidatorError`. */
    validate(_event?: unknown): unknown {
      return undefined
    },
    /** For fields that must behave otherwise inside a data table. */
    inDataTableBehavior(): void {},
  },
})

function isKeptOut(field: ComponentInstance, group: FieldGroup | undefined): boolean {
  const answer = group?.deactiveChildrenFormItems?.()
  const keptOut = typeof answer === 'function' ? answer() : answer
  if (typeof keptOut === 'boolean') return keptOut
  return !!keptOut && isMadeFrom(field.$.type, keptOut)
}
