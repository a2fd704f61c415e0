/*
 * Draws one row of a form: a label, the control from the default slot inside a popup that can show
 * its error, and optional status and description slots. Layout and display settings are read from
 * the injected form and, for an item in a row with a shared label, from the injected
 * `form-multiple-item`. Once mounted, the item registers with both, and it leaves both before it
 * unmounts, so that the form can validate it and the shared row can tell whether all its items are
 * disabled. The control reaches the item through `field`, and `labelControl` then ties label and
 * control together in both directions.
 */
import { defineComponent, nextTick, type PropType } from 'vue'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { handsItselfOut, inject, type Provided, provide } from '#kit/core/provide.ts'
import { Popup } from '#kit/core/tooltip/popup.tsx'
import type { Responsive } from '../grid/breakpoint-value.ts'
import { Col } from '../grid/col.tsx'
import { type FlexValue, flexProp, laysOutParts } from '../grid/flex-style.ts'
import { fieldValidation, type WatchedControl } from './field-validation.ts'
import './form-item.css'
import type { ValidateStatus } from './validation.ts'

/** Several form items under one label. */
interface MultipleItem {
  /**
   * Optional because not every row with a shared label has it: the incremental row declares none,
   * so its items count as not being in a flex layout.
   */
  readonly inFlexForm?: boolean
}

/**
 * Typed over every `ValidateStatus`, so a status added to that type won't compile until it has a
 * class here.
 */
const statusClasses: Readonly<Record<ValidateStatus, string>> = {
  '': '',
  error: 'has-error',
  warning: 'has-warning',
  success: 'has-success',
  validating: 'is-validating',
}

/** A row of a form: a label, the control in its slot, and what is wrong with that. */
export const FormItem = defineComponent({
  name: 'FormItem',
  mixins: [
    fieldValidation,
    provide('form-item'),
    inject<'form-multiple-item', Provided<MultipleItem> & { readonly isComposite: boolean }>(
      'form-multiple-item',
    ),
  ],
  props: {
    label: String,
    disableLabel: Boolean,
    disableDescription: Boolean,
    hideValidateMessage: Boolean,
    hideValidateStatusCls: Boolean,
    hideLabel: Boolean,
    /** The control only shows text. */
    textonly: Boolean,
    indent: { type: [Number, String], default: 0 },
    validateMessageDisplayMode: {
      type: String as PropType<'popup' | 'text' | 'form'>,
      default: 'form',
    },
    wrapperFlex: flexProp,
    controlFlex: flexProp,
    labelFlex: flexProp,
  },
  data() {
    return {
      /** For apps; the item itself has its classes written out. */
      prefixCls: 'v-form-item',
      labelId: freshElementId(),
      labelFor: '',
      /** It is one of several under a label that they share, and has none itself. */
      isComposite: false,
    }
  },
  computed: {
    // The item's own mode wins unless it is 'form', which takes the form's. An item with the
    // default mode and no form gets undefined here, so its message goes to the popup.
    validateMessageTextMode(): boolean {
      const own = this.validateMessageDisplayMode
      const mode = own === 'form' ? this.form?.instance.validateMessageDisplayMode : own
      return mode === 'text'
    },
    /** Read by the control inside, for its `aria-invalid` */
    isInvalid(): boolean {
      // Hiding the status class hides the error from the control as well, so the two never
      // disagree.
      return this.innerValidateStatus === 'error' && !this.hideValidateStatusCls
    },
    // The popup and the text below the control exclude each other: in text mode the popup stays
    // disabled even when there is a message.
    isPopupDisabled(): boolean {
      return (
        !this.validateMessage ||
        this.hideValidateMessage ||
        !this.shouldValidate ||
        this.validateMessageTextMode
      )
    },
    // Without a form this is false, so a lone item is laid out like one in a horizontal form.
    isVertical(): boolean {
      return this.form?.instance.innerDirection === 'vertical'
    },
    // A vertical form drops the label box when there is neither a label nor a label slot. A
    // horizontal one still draws the empty box, unless `hideLabel` is set.
    innerHideLabel(): boolean {
      return this.hideLabel || (this.isVertical && !this.label && !this.$slots.label)
    },
    /** A label that the item itself draws, not a slot */
    hasOwnLabel(): boolean {
      // Only when this is true does an element with `labelId` exist, so only then may the control
      // point to it.
      return Boolean(this.label) && !this.$slots.label && !this.innerHideLabel && !this.isComposite
    },
    inFlexForm(): boolean {
      return Boolean(this.form?.instance.flex)
    },
    inFlexMultipleFormItem(): boolean {
      return Boolean(this['form-multiple-item']?.instance.inFlexForm)
    },
    // The flex of the label counts only in a horizontal form; false leaves the box without any.
    innerLabelFlex(): Responsive<FlexValue> | false {
      return (!this.isVertical && this.labelFlex) || false
    },
    // In a horizontal form an explicit `controlFlex` wins. Without one, the control gets 'auto'
    // inside a flex row of several items, and false elsewhere.
    innerControlFlex(): Responsive<FlexValue> | false {
      if (this.isVertical) return false
      return this.controlFlex ?? (this.inFlexMultipleFormItem && 'auto')
    },
  },
  watch: {
    // At once: the control is about to be drawn.
    field: { flush: 'sync', handler: 'labelControl' },
    // The label may be given later, or only show in a wider form.
    hasOwnLabel() {
      this.labelControl(this.field)
    },
  },
  created() {
    // Set before the first render, so a composite item never draws a label that would have to
    // vanish again. It is read once and doesn't follow later changes.
    this.isComposite = this['form-multiple-item']?.isComposite ?? false
  },
  mounted() {
    // The form starts to listen in its `created`, which comes before any child mounts. It keeps
    // fields in the order in which they register, so an item that appears later goes to the end,
    // and `Form.validate` picks its first failure in that order.
    this.dispatch('Form', 'form.addField', [this])
    this['form-multiple-item']?.register(this)
  },
  beforeUnmount() {
    // Otherwise the form would go on validating an item that is gone, and the shared label would
    // still count it when it asks whether all items are disabled.
    this.dispatch('Form', 'form.removeField', [this])
    this['form-multiple-item']?.unregister(this)
  },
  methods: {
    ...handsItselfOut,
    ...laysOutParts,

    // A control with an `id` is reached by the label's `for`. One without leaves `labelFor` empty,
    // and `onLabelClick` then hands the click to the control instead. `labelledBy` is emptied when
    // the item draws no label, or it would name an element that isn't there.
    labelControl(control: WatchedControl | null): void {
      if (!control) return
      this.labelFor = control.id ?? ''
      control.labelledBy = this.hasOwnLabel ? this.labelId : ''
    },
    onLabelClick(): void {
      // The browser itself answers where the label leads to an element.
      if (!this.labelFor && !this.isFieldDisabled) this.field?.onLabelClick?.()
    },

    // `Form.validate` calls this without a message on the first field that fails, right after
    // `ensureVisible`.
    async showPopup(message?: string): Promise<void> {
      // A validation that is still waiting could otherwise run later and replace the status set
      // here.
      this.validateDebounced?.cancel()
      this.setStatus('error', message)
      // The popup takes its content and `disable` from the last render, so the new status has to
      // be drawn before it can open.
      await nextTick()
      this.popup()?.showPopup()
    },
    hidePopup(): void {
      this.validateDebounced?.cancel()
      this.popup()?.hidePopup()
    },
    // Undefined until the item has been drawn, hence the optional calls above.
    popup(): InstanceType<typeof Popup> | undefined {
      return this.$refs.popup as InstanceType<typeof Popup> | undefined
    },

    ensureVisible(): void {
      scrollTo(this.$el, { scrollMode: 'if-needed' })
    },

    // A `label` slot replaces the text along with `label-before` and `label-after`. It is given
    // `for` but not `labelId`, which fits `hasOwnLabel` being false in that case.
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
    // A `status` slot replaces the message text and gets both the mode and the message, so it can
    // decide for itself what to show. Without the slot, the text appears only in text mode and
    // only when there is a message.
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
    // A function, because it is either called directly or handed to `Col` as its default slot.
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
    // In a flex row of several items each item is a column of the surrounding `Grid` or `Row`;
    // anywhere else a `Col` would have no such parent.
    if (!this.inFlexMultipleFormItem) return item()
    return <Col flex={this.wrapperFlex || undefined}>{{ default: item }}</Col>
  },
})
