import { debounce, kebabCase } from 'es-toolkit'
import { defineComponent, nextTick, type PropType, type StyleValue } from 'vue'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { emitter } from '#kit/core/events/emitter.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import type { ValidateByField } from '#kit/core/field/form-component-mixin.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Popup } from '#kit/core/tooltip/popup.tsx'
import { isEqual } from '#kit/core/values.ts'
import { type Responsive, valueAtWidth } from '../grid/breakpoint-value.ts'
import { Col } from '../grid/col.tsx'
import { type FlexValue, flexProp, flexStyle } from '../grid/flex-style.ts'
import type { Form } from './form.tsx'
import './form-item.css'
import {
  checkRules,
  type FormRule,
  type FormRules,
  listOfRules,
  messageOf,
  runsFor,
  type ValidateStatus,
} from './validation.ts'

/** A control as its form item sees it. */
export interface WatchedControl extends ComponentInstance {
  readonly id?: string
  /** The name of its value, "modelValue" unless it says otherwise. */
  readonly valueKey?: string
  readonly disabledKey?: string
  readonly validateByField?: ValidateByField
  /** Told by the form item: the id of its label. */
  labelledBy?: string
  onLabelClick?(): void
  validate?(event?: unknown): unknown
}

/** Several form items under one label. */
interface MultipleItem {
  readonly inFlexForm?: boolean
}

interface ValidateOptions {
  readonly triggerByField?: boolean
  /** What the control's own event brought, for its own check. */
  readonly event?: unknown
}

interface DebouncedValidate {
  (trigger: string, options?: ValidateOptions): void
  cancel(): void
}

const statusClasses: Readonly<Record<ValidateStatus, string>> = {
  '': '',
  error: 'has-error',
  warning: 'has-warning',
  success: 'has-success',
  validating: 'is-validating',
}

/** A labelled row of a form. It watches the control in its slot and shows what is wrong with it. */
export const FormItem = defineComponent({
  name: 'FormItem',
  mixins: [
    emitter,
    stringKey,
    provide('form-item'),
    inject<'form', Provided<InstanceType<typeof Form>>>('form'),
    inject('form-controller'),
    inject<'form-multiple-item', Provided<MultipleItem> & { readonly isComposite: boolean }>(
      'form-multiple-item',
    ),
  ],
  props: {
    /** The field's name in the form's rules. */
    prop: String,
    label: String,
    disableLabel: Boolean,
    disableDescription: Boolean,
    validateDisabledField: Boolean,
    disableValidation: Boolean,
    hideValidateMessage: Boolean,
    hideValidateStatusCls: Boolean,
    rules: [Object, Array] as PropType<FormRules>,
    /** A message shown as if validation had failed. */
    help: String,
    validateStatus: String as PropType<ValidateStatus>,
    /** When those rules run that don't say it themselves. */
    defaultValidateTrigger: { type: String, default: 'blur' },
    immediateValidate: Boolean,
    hideLabel: Boolean,
    /** The control only shows text. */
    textonly: Boolean,
    indent: { type: [Number, String], default: 0 },
    /** ms */
    validateDebouncedTimer: { type: Number, default: 250 },
    /** Only a control that subscribes to this key is watched. */
    registerKey: String,
    validateMessageDisplayMode: {
      type: String as PropType<'popup' | 'text' | 'form'>,
      default: 'form',
    },
    fixInitialValue: String,
    wrapperFlex: flexProp,
    controlFlex: flexProp,
    labelFlex: flexProp,
  },
  emits: ['validating', 'validated', 'form.register', 'form.unregister'],
  data() {
    return {
      prefixCls: 'v-form-item',
      field: null as WatchedControl | null,
      unwatchers: null as (() => void)[] | null,
      fieldValue: undefined as unknown,
      fieldDisabled: false,
      innerInitialValue: undefined as unknown,
      labelId: `orli-${uuid()}`,
      labelFor: '',
      innerValidateStatus: this.validateStatus ?? ('' as ValidateStatus),
      validateMessage: this.help ?? '',
      /** Only the newest run may say how the field stands; an older one can end after it. */
      newestRun: 0,
      validateDebounced: undefined as DebouncedValidate | undefined,
      isComposite: false,
    }
  },
  computed: {
    isFieldDisabled(): boolean {
      return Boolean(this.fieldDisabled)
    },
    shouldValidate(): boolean {
      return !this.disableValidation && (this.validateDisabledField || !this.isFieldDisabled)
    },
    isDirty(): boolean {
      return !isEqual(this.innerInitialValue, this.fieldValue)
    },
    validateMessageTextMode(): boolean {
      const own = this.validateMessageDisplayMode
      const mode = own === 'form' ? this.form?.instance.validateMessageDisplayMode : own
      return mode === 'text'
    },
    /** Fields inside tell screen readers what others see. */
    isInvalid(): boolean {
      return this.innerValidateStatus === 'error' && !this.hideValidateStatusCls
    },
    isPopupDisabled(): boolean {
      return (
        !this.validateMessage ||
        this.hideValidateMessage ||
        !this.shouldValidate ||
        this.validateMessageTextMode
      )
    },
    isVertical(): boolean {
      return this.form?.instance.innerDirection === 'vertical'
    },
    innerHideLabel(): boolean {
      return this.hideLabel || (this.isVertical && !this.label && !this.$slots.label)
    },
    inFlexForm(): boolean {
      return Boolean(this.form?.instance.flex)
    },
    inFlexMultipleFormItem(): boolean {
      return Boolean(this['form-multiple-item']?.instance.inFlexForm)
    },
    innerLabelFlex(): Responsive<FlexValue> | false {
      return (!this.isVertical && this.labelFlex) || false
    },
    innerControlFlex(): Responsive<FlexValue> | false {
      if (this.isVertical) return false
      return this.controlFlex ?? (this.inFlexMultipleFormItem && 'auto')
    },
  },
  watch: {
    help(help?: string) {
      this.setStatus(help ? 'error' : '', help ?? '')
    },
    validateStatus(status?: ValidateStatus) {
      this.setStatus(status ?? '')
    },
    fixInitialValue: {
      immediate: true,
      handler(value?: string) {
        if (value !== undefined) this.innerInitialValue = value
      },
    },
  },
  created() {
    this.isComposite = this['form-multiple-item']?.isComposite ?? false
    this.validateDebounced = debounce(
      (trigger: string, options?: ValidateOptions) => void this.validate(trigger, options),
      this.validateDebouncedTimer,
    )
    $on(this, 'form.register', this.onFieldRegister)
    $on(this, 'form.unregister', this.onFieldUnregister)
  },
  mounted() {
    this.dispatch('Form', 'form.addField', [this])
    this['form-multiple-item']?.register(this)
  },
  beforeUnmount() {
    this.validateDebounced?.cancel()
    this.dispatch('Form', 'form.removeField', [this])
    this['form-multiple-item']?.unregister(this)
  },
  methods: {
    /** Descendants get hold of the form item by these. */
    register(_child: unknown, callback?: (item: unknown) => void): void {
      callback?.(this)
    },
    unregister(_child: unknown, callback?: (item: unknown) => void): void {
      callback?.(this)
    },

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
      this.labelFor = field.id ?? ''
      const hasLabel = this.label && !this.$slots.label && !this.innerHideLabel && !this.isComposite
      field.labelledBy = hasLabel ? this.labelId : ''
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
            if (disabled || this.immediateValidate) validate?.(this.defaultValidateTrigger)
          },
          { immediate: true },
        ),
        $on(field, 'blur', () => validate?.('blur')),
        $on(field, 'focus-next-field', () => this.form?.instance.focusNextField()),
        $on(field, 'focus-prev-field', () => this.form?.instance.focusPrevField()),
      ]
      if (!ownEvent) return
      this.unwatchers.push(
        $on(field, ownEvent, event => validate?.('', { triggerByField: true, event })),
      )
    },
    onLabelClick(): void {
      // The browser itself answers where the label leads to an element.
      if (!this.labelFor && !this.isFieldDisabled) this.field?.onLabelClick?.()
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
      this.setStatus('')
      const run = this.newestRun
      const end = (status: ValidateStatus, message: string) => {
        if (run === this.newestRun) {
          this.innerValidateStatus = status
          this.validateMessage = message
        }
        // Also of a run that a newer one has overtaken: its owner may wait for it.
        $emit(this, 'validated', { message, status })
        return message
      }

      const { field, prop } = this
      const rules = this.shouldValidate ? [...this.getFilteredRule(trigger), ...extraRules] : []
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
        if (message === undefined) throw error
        return end('error', message)
      }
      return end('success', '')
    },

    /** Also outdates the validation that may be under way. */
    setStatus(status: ValidateStatus, message?: string): void {
      this.newestRun += 1
      this.innerValidateStatus = status
      if (message !== undefined) this.validateMessage = message
    },
    setInvalid(message?: string, status: ValidateStatus = 'error'): void {
      this.setStatus(status, message)
    },
    resetInvalid(): void {
      this.setStatus('', '')
    },
    async showPopup(message?: string): Promise<void> {
      this.validateDebounced?.cancel()
      this.setStatus('error', message)
      await nextTick()
      this.popup()?.showPopup()
    },
    hidePopup(): void {
      this.validateDebounced?.cancel()
      this.popup()?.hidePopup()
    },
    popup(): InstanceType<typeof Popup> | undefined {
      return this.$refs.popup as InstanceType<typeof Popup> | undefined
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
      // The change that this was must not be validated: an emptied form would be full of errors.
      this.validateDebounced?.cancel()
    },
    commit(): void {
      // A form controller commits what stands inside it by itself.
      if (!this.inFormController()) this.innerInitialValue = this.fieldValue
    },
    inFormController(): boolean {
      return Boolean(this['form-controller'])
    },
    ensureVisible(): void {
      scrollTo(this.$el, { scrollMode: 'if-needed' })
    },
    getFlexStyle(flex: Responsive<FlexValue> | false | undefined): StyleValue {
      return flexStyle(flex !== false && valueAtWidth(this, flex))
    },

    renderLabel() {
      const { $slots, label, labelFor } = this
      // Takes no keys: the keyboard reaches the field itself.
      const ownLabel = { id: this.labelId, onClick: this.onLabelClick }
      return (
        <div
          class={['v-form-item-label', { disabled: this.isFieldDisabled || this.disableLabel }]}
          style={this.getFlexStyle(this.innerLabelFlex)}
        >
          {$slots.label?.({ label, for: labelFor }) ?? [
            $slots['label-before']?.(),
            label && (
              <label for={labelFor || undefined} {...ownLabel}>
                {label}
              </label>
            ),
            $slots['label-after']?.(),
          ]}
        </div>
      )
    },
    renderControl() {
      const { $slots, validateMessage, validateMessageTextMode } = this
      const status = this.hideValidateStatusCls ? '' : statusClasses[this.innerValidateStatus]
      return (
        <div class="v-form-item-input" style={this.getFlexStyle(this.innerControlFlex)}>
          <div class={['v-form-item-control', status, { 'v-form-displayfield': this.textonly }]}>
            <Popup
              ref="popup"
              type="error"
              content={validateMessage}
              disable={this.isPopupDisabled}
              // Or it would go on covering the field that the person turns to.
              tipOptions={{ hideWhenClickOutside: true }}
            >
              {{ default: () => $slots.default?.() }}
            </Popup>
          </div>
          {$slots.status?.({ validateMessageTextMode, validateMessage }) ??
            (validateMessageTextMode && validateMessage && (
              <div class="validate-message" role="alert">
                {validateMessage}
              </div>
            ))}
          {$slots.description && (
            <div
              class={[
                'item-description',
                { disabled: this.isFieldDisabled || this.disableDescription },
              ]}
            >
              {$slots.description()}
            </div>
          )}
        </div>
      )
    },
  },
  render() {
    const item = () => (
      <div
        class={[
          'v-form-item',
          {
            'is-composite': this.isComposite,
            'hide-label': this.hideLabel,
            'v-form-item-with-help': this.validateMessage,
          },
        ]}
        style={{ '--indent': Number(this.indent) }}
      >
        {this.$slots.before?.()}
        {!this.innerHideLabel && !this.isComposite && this.renderLabel()}
        {this.renderControl()}
        {this.$slots.after?.()}
      </div>
    )
    if (!this.inFlexMultipleFormItem) return item()
    return <Col flex={this.wrapperFlex || undefined}>{{ default: item }}</Col>
  },
})
