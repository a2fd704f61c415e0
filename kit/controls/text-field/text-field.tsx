/*
 * Draws a one-line input, a password or a text area, and handles its focus, clearing and
 * unmasking. Typed text goes through `onInput` of a mixin, which filters and emits it; the owner
 * passes it back, and the next drawing puts `currentValue` into the element. `render` chooses
 * between `renderLine` and `renderArea`, which both spread `fieldAttributes`, so the ref `field`
 * leads to whichever element is there. Methods that go through `field()` therefore need a mounted
 * component. The handlers change `isFocused` and `maskPassword`, and the drawing follows.
 */
import { defineComponent, mergeProps, nextTick, type PropType, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { on } from '#kit/core/dom/events.ts'
import { afterPress } from '#kit/core/dom/press.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconClear, vIconEye, vIconEyeSlash } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipHost } from '#kit/core/tooltip/tooltip-host.ts'
import { iconAsButton } from '../icon-as-button.ts'
import { passwordFeedback } from './password-feedback.tsx'
import { textArea } from './text-area.tsx'
import './text-field.css'
import { typedValue } from './typed-value.ts'

// Runs when the module is loaded, so the names are known before a field draws its icons by them.
registerIcon('input-clear', vIconClear)
registerIcon('input-eye', vIconEye)
registerIcon('input-eye-slash', vIconEyeSlash)

/** A line of text, a password, or a text area. */
export const Input = defineComponent({
  name: 'Input',
  mixins: [
    formComponentMixin,
    typedValue,
    iconify,
    stringKey,
    passwordFeedback,
    textArea,
    inject<'form-item', Provided<{ readonly isInvalid?: boolean }>>('form-item'),
  ],
  props: {
    id: { type: String, default: freshElementId },
    placeholder: [String, Number],
    disabled: Boolean,
    readonly: Boolean,
    maxlength: Number,
    autocomplete: { type: String, default: 'off' },
    showPasswordVisibilityIcon: { type: Boolean, default: true },
    clearable: Boolean,
    selectOnFocus: Boolean,
    focusClass: { type: [String, Boolean] as PropType<string | false>, default: 'focused' },
    disableHoverStyle: Boolean,
    fitContainer: { type: Boolean, default: true },
    /** Further attributes of the one-line element */
    inputAttrs: {
      type: Object as PropType<Readonly<Record<string, unknown>>>,
      // Vue takes the default of an object prop from a function, which gives each field an object
      // of its own.
      default: () => ({}),
    },
  },
  emits: eventNames('input', 'focus', 'blur', 'keydown', 'keyup', 'paste', 'clear', 'click'),
  data() {
    return {
      isFocused: false,
      /** The letters of a password don't show. The prop `mask` is another thing: it says what may be typed. */
      maskPassword: true,
    }
  },
  computed: {
    // With `focusClass` false the second entry is false even in a focused field, and Vue leaves
    // such entries out.
    wrapperClasses(): unknown[] {
      const { isFocused, focusClass, disableHoverStyle, disabled } = this
      return [
        'v-textfield-wrapper',
        isFocused && focusClass,
        { 'disabled-hover': disableHoverStyle, disabled },
      ]
    },
    /** The number 0 counts as empty, too. */
    showsClearIcon(): boolean {
      // The text "0" does get the icon, unlike the number. `disabled` has no say here: the icon
      // stays in place, and `clearValue` refuses.
      return this.clearable && this.currentValue !== '' && this.currentValue !== 0
    },
    showsVisibilityIcon(): boolean {
      return this.isPassword && this.showPasswordVisibilityIcon
    },
  },
  watch: {
    currentValue: { flush: 'post', handler: 'measureArea' },
  },
  methods: {
    setFocus(options: FocusOptions = {}): void {
      this.field().focus(options)
    },
    setBlur(): void {
      this.field().blur()
    },
    selectText(): void {
      this.field().select()
    },
    selectInput(): void {
      this.selectText()
    },
    // The command copies what is selected, so the selection has to come first, and it stays
    // afterwards. The result is the browser's answer, false where it refused.
    copyValue(): boolean {
      this.selectText()
      // The clipboard's newer interface asks the person first, or is missing in web views.
      return document.execCommand('Copy')
    },
    // Clears only after a copy that succeeded, so a refused one loses no text. The events of
    // `clearValue` go out before this returns, since they come before its first wait; the focus
    // follows a tick later.
    cutValue(): boolean {
      if (!this.copyValue()) return false
      void this.clearValue()
      return true
    },
    // Changes nothing by itself: it asks the owner for an empty text, and the old one stays if the
    // owner doesn't pass it back.
    async clearValue(event?: MouseEvent): Promise<void> {
      if (this.disabled) return
      $emit(this, 'update:model-value', '')
      $emit(this, 'clear', event)
      // The owner's new value is drawn in this tick. Measured earlier, the height would be that of
      // the old text.
      await nextTick()
      this.updateTextFieldHeight()
      // The icon that was pressed is gone once the field is empty, and the focus would go with it.
      this.setFocus()
    },
    // Stopped here, the press doesn't reach `handleClick` on the root, so the owner hears `clear`
    // and no `click`.
    handleClearClick(event: MouseEvent): void {
      event.stopPropagation()
      void this.clearValue(event)
    },
    // Changes just how the password is drawn, as `text` or `password`; the value stays and nothing
    // is emitted. The press is kept from the root even in a disabled field.
    toggleMask(event: MouseEvent): void {
      event.stopPropagation()
      if (!this.disabled) this.maskPassword = !this.maskPassword
    },

    handleKeydown(event: KeyboardEvent): void {
      // While a character is put together, Enter only accepts it.
      if (!event.isComposing) this.handleEnterKeyHint(event)
      // Goes out during a composition as well, so listeners have to look at `isComposing`
      // themselves.
      $emit(this, 'keydown', event)
    },
    handleKeyup(event: KeyboardEvent): void {
      this.followTyping()
      // For the owner's listeners only: the form item must not hear of every key.
      this.$emit('keyup', event)
    },
    handlePaste(event: ClipboardEvent): void {
      $emit(this, 'paste', event)
      this.followTyping()
    },
    // The text is selected before the event goes out, so a listener may still choose another
    // selection. It gets the component, not the browser's event; `onBlur` passes both.
    handleFocus(): void {
      this.showPasswordInfo(this.$refs.container as TooltipHost)
      this.isFocused = true
      if (this.selectOnFocus) this.selectText()
      $emit(this, 'focus', this)
    },
    onBlur(event: FocusEvent): void {
      this.isFocused = false
      // The information stands in the page: what is pressed below it would move away.
      afterPress(() => {
        // Asked again because the focus may have come back by the end of the press, as after one
        // on the field's frame. The information has to stay then.
        if (!this.isFocused) this.showPasswordInfoInMobile = false
      })
      $emit(this, 'blur', this, event)
    },
    handleClick(event: MouseEvent): void {
      // On touch screens the field's frame takes presses from a little further around.
      if (event.target === this.$refs.container) this.setFocus()
      // Sent for a press anywhere in the field, not just on the frame, except where an icon has
      // stopped it.
      $emit(this, 'click', event)
    },
    /** Called once for a field in a data table, which must not act on keys and presses meant for the text. */
    inDataTableBehavior(): void {
      // Needs the mounted root. The listeners sit on it, so the field's own handlers further
      // inside have already run when an event is stopped here on its way up.
      on(this.$el, ['mousedown', 'keydown'], event => event.stopPropagation())
    },

    // One label serves both as the name of the button and as its tooltip. A disabled field hands
    // `false` to the tooltip in place of the text.
    renderClearIcon() {
      const { iconType, disabled } = this
      const label = this._i18n('common', 'clean')
      const icon = (
        <Icon
          name="input-clear"
          useOrliId={false}
          class={{ 'clear-icon': !this.isTextArea }}
          svgIconSet="set25"
          type={iconType}
          disabled={disabled}
          {...iconAsButton(label, this.handleClearClick, { disabled })}
        />
      )
      return withDirectives(icon, [[tooltip, !disabled && label]])
    },
    renderSuffix() {
      const { $slots, iconType, disabled } = this
      const hasIcons =
        this.showsClearIcon || this.showsVisibilityIcon || Boolean($slots['suffix-icons'])
      // With nothing to show there is no wrapper at all, so styles can't leave room for an empty
      // one. The slot `suffix` counts here, but not for `hasIcons`, which only sets the class.
      if (!hasIcons && !$slots.suffix) return undefined
      return (
        <span class={['suffix-wrapper', { 'has-suffix-icons': hasIcons }]}>
          {this.showsClearIcon && this.renderClearIcon()}
          {this.showsVisibilityIcon && (
            <Icon
              name={this.maskPassword ? 'input-eye' : 'input-eye-slash'}
              useOrliId={false}
              class="password-icon"
              svgIconSet="set13"
              type={iconType}
              disabled={disabled}
              aria-pressed={!this.maskPassword}
              {...iconAsButton(this._i18n('common', 'password'), this.toggleMask, { disabled })}
            />
          )}
          {$slots['suffix-icons']?.()}
          {!this.isTextArea && $slots.suffix?.()}
        </span>
      )
    },
    /** What the one-line element and the text area have in common. */
    fieldAttributes() {
      // An attribute that is undefined is left off, so `isInvalid` false gives no `aria-invalid`
      // at all. A placeholder of 0 is kept as "0", because the test is for undefined. The value is
      // read from the element only while composing, so the first drawing, which has no element
      // yet, doesn't ask for it.
      return {
        ref: 'field',
        placeholder: this.placeholder === undefined ? undefined : String(this.placeholder),
        disabled: this.disabled,
        readonly: this.readonly,
        maxlength: this.maxlength,
        enterkeyhint: this.enterKey || undefined,
        'aria-invalid': this['form-item']?.instance.isInvalid || undefined,
        // Another value would break the character that an input method is putting together.
        value: this.composing ? this.field().value : this.currentValue,
        onInput: this.onInput,
        onCompositionstart: this.startComposing,
        onCompositionend: this.endComposing,
        onFocus: this.handleFocus,
        onBlur: this.onBlur,
        onKeydown: this.handleKeydown,
        onKeyup: this.handleKeyup,
        onPaste: this.handlePaste,
      }
    },
    /** The element of one line */
    renderInput() {
      const { isPassword, maskPassword } = this
      // They go before `inputAttrs`, but only where they are set.
      const ownAttributes = Object.entries({
        ...this.fieldAttributes(),
        type: isPassword && !maskPassword ? 'text' : this.type,
        autocomplete: this.autocomplete,
        'aria-describedby': this.strengthChecker ? `${this.id}-strength` : undefined,
      }).filter(([, value]) => value !== undefined)
      // The later object wins for plain attributes, while classes are joined and listeners of both
      // sides are called. With `maxlength: 5` in `inputAttrs`, an unset prop leaves 5 and a prop
      // of 10 gives 10. `disabled` and `readonly` are false when unset, not undefined, so
      // `inputAttrs` can't turn them on.
      const attributes = mergeProps(
        { id: this.id, class: ['v-textfield-input', { 'fit-container': this.fitContainer }] },
        this.inputAttrs,
        Object.fromEntries(ownAttributes),
      )
      return <input {...attributes} />
    },
    // The class `mask-password` stands on ordinary lines too, because `maskPassword` starts as
    // true; `password` is what tells a password line apart.
    renderLine() {
      const { $slots, isPassword, maskPassword } = this
      return (
        <div
          class={[
            'v-textfield-input-wrapper',
            { password: isPassword, 'mask-password': maskPassword },
          ]}
        >
          {$slots.prefix && <span class="prefix-wrapper">{$slots.prefix()}</span>}
          {this.renderInput()}
          {this.renderSuffix()}
        </div>
      )
    },
    // The scroller is looked up at each event instead of once at drawing, and where there is none
    // the handlers do nothing.
    renderArea() {
      const fit = { 'fit-container': this.fitContainer }
      return (
        <div class={['v-textfield-textarea-wrapper', fit, { 'auto-size': Boolean(this.autosize) }]}>
          <textarea
            {...this.fieldAttributes()}
            id={this.id}
            class={['v-textfield-textarea', fit]}
            {...this.areaLimits}
            onScroll={() => this.scroller()?.followArea()}
            onWheel={event => this.scroller()?.turnWheel(event)}
            onMousedown={event => this.scroller()?.startSelection(event)}
          />
          {this.renderSuffix()}
        </div>
      )
    },
  },
  render() {
    const { $slots, isTextArea } = this
    // Counts the field's own icons alone; those from the slot `suffix-icons` don't lead to the
    // class.
    const hasOwnIcons = this.showsClearIcon || this.showsVisibilityIcon
    const container = (
      <div
        ref="container"
        class={[
          'input-container',
          { textarea: isTextArea, 'only-suffix-icons': hasOwnIcons && !$slots.suffix },
        ]}
      >
        {this.renderPasswordTip()}
        {isTextArea ? this.renderArea() : this.renderLine()}
      </div>
    )
    // The tooltip with the password's tip hangs on the container, the same element that
    // `handleFocus` hands to `showPasswordInfo`.
    const root = (
      // biome-ignore lint/a11y/noStaticElementInteractions: the field inside acts, this only tells
      // biome-ignore lint/a11y/useKeyWithClickEvents: see above
      <div class={this.wrapperClasses} onClick={this.handleClick}>
        {withDirectives(container, [[tooltip, this.passwordTip]])}
        {isTextArea && this.renderAreaScrollbar()}
        {this.renderPasswordBox()}
      </div>
    )
    return withDirectives(root, [[orliId]])
  },
})
