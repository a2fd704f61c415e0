import { isEqual } from 'es-toolkit'
import { defineComponent, type PropType, withDirectives } from 'vue'
import { own } from '#common/own.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import { focusNeighbour, obtainFocusableElements } from '#kit/core/focus/focusable.ts'
import { handsItselfOut, provide } from '#kit/core/provide.ts'
import { removeItems } from '#kit/core/remove-items.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import type { Responsive } from '../grid/breakpoint-value.ts'
import './form.css'
import type { FormController, FormField } from './form-contract.ts'
import type { FormRules } from './validation.ts'

type Direction = 'horizontal' | 'vertical'

/** Holds form items, and validates, resets and commits them together. */
export const Form = defineComponent({
  name: 'Form',
  mixins: [provide('form')],
  props: {
    /** How form items inside multiple items are laid out; true is the same as "row". */
    flex: {
      type: [Boolean, String] as PropType<boolean | 'grid' | 'row'>,
      default: false,
    },
    layoutOrder: { type: Number, default: 0 },
    /** Taken for the sake of callers; the form reads its values from the controls. */
    model: { type: Object, default: () => ({}) },
    /** Rules by the `prop` of the form items. */
    rules: { type: Object as PropType<Readonly<Record<string, FormRules>>>, default: () => ({}) },
    direction: {
      type: [Object, String] as PropType<Responsive<Direction>>,
      default: () => ({ xxs: 'vertical', xxxl: 'horizontal' }),
    },
    validateMessageDisplayMode: { type: String as PropType<'popup' | 'text'>, default: 'popup' },
  },
  emits: ['submit', 'validated', 'form.addField', 'form.removeField'],
  data() {
    return {
      /** For apps; the form itself has its classes written out. */
      prefix: 'v-form',
      /** in the order in which they registered */
      fields: [] as FormField[],
      controllers: [] as FormController[],
    }
  },
  computed: {
    innerDirection(): Direction {
      if (typeof this.direction === 'string') return this.direction
      const breakpoints = findBreakpointManager(getAppProperties(this), this)
      return breakpoints?.getSuitableValue(this.direction) ?? 'horizontal'
    },
  },
  watch: {
    rules(rules: object, old: object) {
      if (!isEqual(rules, old)) void this.validate()
    },
  },
  created() {
    $on(this, 'form.addField', this.addField)
    $on(this, 'form.removeField', this.removeField)
  },
  methods: {
    ...handsItselfOut,
    /** The function that it gives removes the field again. */
    addField(field: FormField): () => void {
      this.fields.push(field)
      return () => this.removeField(field)
    },
    removeField(field: FormField): void {
      removeItems(this.fields, field)
    },
    addFormController(controller: FormController): () => void {
      this.controllers.push(controller)
      return () => removeItems(this.controllers, controller)
    },
    findField(prop?: string): FormField | undefined {
      return prop ? this.fields.find(field => field.prop === prop) : undefined
    },
    rulesOf(prop: string): FormRules | undefined {
      return own(this.rules, prop)
    },

    resetFields(): void {
      for (const controller of this.controllers) controller.resetField?.()
      for (const field of this.fields) {
        if (!field.inFormController?.()) field.resetField?.()
      }
    },
    commit(): void {
      for (const controller of this.controllers) controller.commit?.()
      // Those inside a controller leave it to that one by themselves.
      for (const field of this.fields) field.commit?.()
    },
    isDirty(): boolean {
      if (this.controllers.some(controller => controller.isDirty?.())) return true
      return this.fields.some(field => {
        if (field.isInTable?.()) return false
        return typeof field.isDirty === 'function' ? field.isDirty() : field.isDirty
      })
    },

    /** Checks all fields, and shows the first that fails. */
    async validate(trigger?: string | null, { autoScroll = true } = {}): Promise<boolean> {
      const errResults = await Promise.all(
        this.fields.map(async field => ({ error: await field.validate?.(trigger), field })),
      )
      const failure = errResults.find(({ error }) => error)?.field
      if (autoScroll && failure) {
        failure.ensureVisible?.()
        failure.showPopup?.()
      }
      const valid = !failure
      $emit(this, 'validated', { valid, errResults })
      return valid
    },
    async validateField(prop: string): Promise<void> {
      const field = this.findField(prop)
      if (!field) throw new Error('must call validateField with valid prop string!')
      await field.validate?.('')
    },

    focusNextField(): void {
      focusFieldBeside(this.$el, 1)
    },
    focusPrevField(): void {
      focusFieldBeside(this.$el, -1)
    },
    handleSubmit(event: Event): void {
      event.preventDefault()
      $emit(this, 'submit', event)
    },
  },
  render() {
    const listeners = { onSubmit: this.handleSubmit }
    const form = (
      <Layout
        tag="form"
        type="form"
        order={this.layoutOrder}
        class={['v-form', `v-form-${this.innerDirection}`]}
        {...listeners}
      >
        {{ default: () => this.$slots.default?.() }}
      </Layout>
    )
    return withDirectives(form, [[orliId]])
  },
})

/** The buttons inside a field, such as the one that clears it, belong to that field, which they follow. */
function focusFieldBeside(form: Element, step: 1 | -1): void {
  const elements = obtainFocusableElements(form)
  const isField = (element: Element) => !element.closest('.suffix-wrapper')
  const at = elements.indexOf(document.activeElement as Element)
  const current = elements.slice(0, at + 1).findLast(isField)
  focusNeighbour(elements.filter(isField), step, current ?? null)
}
