import { debounce, isEqual, kebabCase } from 'es-toolkit'
import { defineComponent, nextTick, type PropType } from 'vue'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { emitter } from '#kit/core/events/emitter.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import type { ValidateByField } from '#kit/core/field/form-component-mixin.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { Form } from './form.tsx'
import type { FormController } from './form-contract.ts'
import {
  checkRules,
  type FormRule,
  type FormRules,
  listOfRules,
  messageOf,
  runsFor,
  type ValidateStatus,
} from './validation.ts'
import { validationStatus } from './validation-status.ts'

/** A control as its form item sees it. */
export interface WatchedControl extends ComponentInstance {
  readonly id?: string
  /** The name of its value, "modelValue" unless it says otherwise. */
  readonly valueKey?: string
  readonly disabledKey?: string
  readonly validateByField?: ValidateByField
  /** Set by the form item: the id of its label */
  labelledBy?: string
  onLabelClick?(): void
  validate?(event?: unknown): unknown
}

interface ValidateOptions {
  /** The value of the event `validateByField.event`, which goes to the control's `validate` */
  readonly event?: unknown
}

interface DebouncedValidate {
  (trigger: string, options?: ValidateOptions): void
  cancel(): void
}

/** Watches the control of a form item: its value, whether that has changed, and what is wrong with it. */
export const fieldValidation = defineComponent({
  mixins: [
    validationStatus,
    emitter,
    stringKey,
    inject<'form', Provided<InstanceType<typeof Form>>>('form'),
    inject<'form-controller', Provided<FormController>>('form-controller'),
  ],
  props: {
    /** The field's name in the form's rules. */
    prop: String,
    validateDisabledField: Boolean,
    disableValidation: Boolean,
    rules: [Object, Array] as PropType<FormRules>,
    /** The trigger of rules that name none */
    defaultValidateTrigger: { type: String, default: 'blur' },
    /** Also checks the value that the control comes with. */
    immediateValidate: Boolean,
    /** ms */
    validateDebouncedTimer: { type: Number, default: 250 },
    /** Only a control that registers with this key is watched. */
    registerKey: String,
    /** Counts as the initial value in place of what the control has at first. */
    fixInitialValue: String,
  },
  emits: ['validating', 'validated', 'form.register', 'form.unregister'],
  data() {
    return {
      field: null as WatchedControl | null,
      unwatchers: null as (() => void)[] | null,
      fieldValue: undefined as unknown,
      fieldDisabled: false,
      innerInitialValue: undefined as unknown,
      /**
       * One for all triggers. The last one within the waiting time counts: a "blur" right after a
       * "change" runs the rules for "blur" alone.
       */
      validateDebounced: undefined as DebouncedValidate | undefined,
    }
  },
  computed: {
    isFieldDisabled(): boolean {
      return this.fieldDisabled
    },
    shouldValidate(): boolean {
      return !this.disableValidation && (this.validateDisabledField || !this.isFieldDisabled)
    },
    isDirty(): boolean {
      return !isEqual(this.innerInitialValue, this.fieldValue)
    },
  },
  watch: {
    fixInitialValue: {
      immediate: true,
      handler(value?: string) {
        if (value !== undefined) this.innerInitialValue = value
      },
    },
  },
  created() {
    this.validateDebounced = debounce(
      (trigger: string, options?: ValidateOptions) => void this.validate(trigger, options),
      this.validateDebouncedTimer,
    )
    $on(this, 'form.register', this.onFieldRegister)
    $on(this, 'form.unregister', this.onFieldUnregister)
  },
  beforeUnmount() {
    this.validateDebounced?.cancel()
  },
  methods: {
    onFieldRegister(field: WatchedControl, key?: string): void {
      if (!this.acceptsKey(key)) return
      // A control that holds another one mounts after it, and stands for both.
      if (this.field) this.unwatchField()
      this.watchField(field)
    },
    onFieldUnregister(field: WatchedControl, key?: string): void {
      if (this.acceptsKey(key) && this.field?.$ === field.$) this.unwatchField()
    },
    acceptsKey(key?: string): boolean {
      return (key || undefined) === (this.registerKey || undefined)
    },
    watchField(field: WatchedControl): void {
      const readValue = () => Reflect.get(field, field.valueKey ?? 'modelValue')
      const readDisabled = () => Boolean(Reflect.get(field, field.disabledKey ?? 'disabled'))
      this.field = field
      if (this.fixInitialValue === undefined) this.innerInitialValue = readValue()

      const validate: DebouncedValidate | undefined = this.validateDebounced
      const ownEvent = field.validateByField ? field.validateByField.event : undefined
      this.unwatchers = [
        this.$watch(readValue, value => (this.fieldValue = value), { immediate: true }),
        this.$watch(readValue, () => validate?.('change'), { immediate: this.immediateValidate }),
        this.$watch(
          readDisabled,
          disabled => {
            this.fieldDisabled = disabled
            // A field that is now disabled loses its message by this.
            if (disabled || this.immediateValidate) validate?.(this.defaultValidateTrigger)
          },
          { immediate: true },
        ),
        $on(field, 'blur', () => validate?.('blur')),
        $on(field, 'focus-next-field', () => this.form?.instance.focusNextField()),
        $on(field, 'focus-prev-field', () => this.form?.instance.focusPrevField()),
      ]
      if (!ownEvent) return
      // An empty trigger, so every rule runs.
      this.unwatchers.push($on(field, ownEvent, event => validate?.('', { event })))
    },
    unwatchField(): void {
      for (const unwatch of this.unwatchers ?? []) unwatch()
      this.unwatchers = null
      this.field = null
    },
    /** The item's own rules, then those that the form has for it. */
    getRules(): FormRule[] {
      const ofForm = this.prop === undefined ? undefined : this.form?.instance.rulesOf(this.prop)
      return [...listOfRules(this.rules), ...listOfRules(ofForm)]
    },
    getFilteredRule(trigger?: string | null): FormRule[] {
      return this.getRules().filter(rule => runsFor(rule, trigger, this.defaultValidateTrigger))
    },
    /** Gives what is wrong, an empty text when all is well. Without a trigger every rule runs. */
    async validate(
      trigger?: string | null,
      options: ValidateOptions = {},
      extraRules: readonly FormRule[] = [],
    ): Promise<string> {
      this.validateDebounced?.cancel()
      const settle = this.startRun()
      const end = (status: ValidateStatus, message: string) => {
        settle(status, message)
        // Also for a run that a newer one has overtaken: whoever began it may wait for this event.
        $emit(this, 'validated', { message, status })
        return message
      }

      // Nobody can correct a disabled field, so it must not keep the form from being sent.
      if (!this.shouldValidate) return end('', '')
      const { field, prop } = this
      const rules = [...this.getFilteredRule(trigger), ...extraRules]
      const hasRules = prop !== undefined && rules.length > 0
      if (!field?.validateByField && !hasRules) return end('', '')

      this.innerValidateStatus = 'validating'
      $emit(this, 'validating')
      try {
        if (field?.validateByField) await field.validate?.(options.event)
        if (hasRules) {
          await checkRules(prop, this.fieldValue, rules, this._i18n('extlang', 'fieldblank'))
        }
      } catch (error) {
        const message = messageOf(error)
        if (message === undefined) {
          settle('', '')
          throw error
        }
        return end('error', message)
      }
      return end('success', '')
    },
    /** Asks the owner of the control to put its initial value back. */
    async resetField(): Promise<void> {
      this.resetInvalid()
      const { field } = this
      if (!field) return
      $emit(field, 'update:model-value', this.innerInitialValue)
      const { valueKey = 'modelValue' } = field
      if (valueKey !== 'modelValue') {
        $emit(field, `update:${kebabCase(valueKey)}`, this.innerInitialValue)
      }
      await nextTick()
      // This change must not be validated, or an emptied form would be full of errors.
      this.validateDebounced?.cancel()
    },
    commit(): void {
      // A form controller commits what stands inside it by itself.
      if (!this.inFormController()) this.innerInitialValue = this.fieldValue
    },
    inFormController(): boolean {
      return Boolean(this['form-controller'])
    },
    /** The form then asks that controller alone for changes, as `commit` doesn't end those of the item. */
    isInTable(): boolean {
      const controller = this['form-controller']?.instance
      return this.form?.instance.controllers.some(other => other === controller) ?? false
    },
  },
})
