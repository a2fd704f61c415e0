/*
 * Draws the password dialog and reports what the user does, but neither tries a password nor
 * closes itself. Enter and the button both lead to `submit`, which emits the typed text. The
 * parent then sets `loading` during the trial, and calls the exposed `setInvalid` if the password
 * was wrong.
 */
import { defineComponent, shallowRef } from 'vue'
import { Input } from '#kit/controls/text-field/text-field.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { isEnter } from '#kit/core/dom/keys.ts'
import { Icon as OMIcon } from '#kit/core/icon/icon.tsx'
import { FormItem } from '#kit/forms/form/form-item.tsx'
import { OMIconButton } from '#om/shell/components/icon-button.tsx'
import { OMSpinner } from '#om/shell/components/spinner.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { i18nText } from '#om/strings/lookup.ts'
import './password-dialog.css'

/** The form item watches no field by this key: whether a password is right, only the file says. */
const noField = 'key-for-prevent-validate'

export const OMPasswordDialog = defineComponent({
  name: 'OMPasswordDialog',
  props: {
    showClose: { type: Boolean, default: false },
    labelText: { type: String, default: '' },
    /** a password is being tried */
    loading: { type: Boolean, default: false },
  },
  emits: { close: () => true, submit: (_password: string) => true },
  setup(props, { emit, expose }) {
    const field = shallowRef<InstanceType<typeof Input> | null>(null)
    const formItem = shallowRef<InstanceType<typeof FormItem> | null>(null)
    const password = shallowRef('')
    // Set by `setInvalid` and not reset by a new submit, so the error text stays while the dialog
    // is mounted.
    const invalid = shallowRef(false)

    const submit = (): void => {
      // One trial at a time: Enter and the button both pass through this check.
      if (!props.loading) emit('submit', password.value)
    }
    const onKeydown = (event: KeyboardEvent): void => {
      // While an input method is composing, Enter confirms its text and must not submit half a
      // password.
      if (!isEnter(event) || event.isComposing) return
      event.preventDefault()
      // Keeps Enter from key listeners further up the page, which could act on it as well.
      event.stopPropagation()
      submit()
    }
    const focus = (): void => field.value?.setFocus()
    // Marks the field as wrong and selects its text, so that typing replaces it. The field is
    // disabled while `loading` is set, and a disabled input takes no focus, so the parent has to
    // clear that first.
    const setInvalid = (): void => {
      invalid.value = true
      formItem.value?.setInvalid()
      focus()
      field.value?.selectText()
    }
    // The parent reaches these two through a ref; everything else stays private to the component.
    expose({ focus, setInvalid })

    // Passed to the form item as its slot. It reads `props` and `password` at each rendering, so
    // the field follows both.
    const renderField = () => (
      <Input
        ref={field}
        class="field"
        type="password"
        orliId="password-input"
        placeholder={i18nText('password', 'placeholder')}
        inputAttrs={{ 'aria-label': props.labelText }}
        disabled={props.loading}
        modelValue={password.value}
        {...{ 'onUpdate:modelValue': (text: string) => (password.value = text) }}
        onKeydown={onKeydown}
      />
    )
    return () => (
      <div
        class={['dialog', PanelClass.PASSWORD_DIALOG]}
        role="dialog"
        aria-label={props.labelText}
      >
        {props.showClose && (
          <OMIconButton
            class="close"
            icon="icn-search-close"
            // The viewer's languages have no text for closing; people know this key for it.
            aria-label="Esc"
            onClick={() => emit('close')}
          />
        )}
        <div class="label">
          <OMIcon class="label-lock" name="icn-lock" svgIconSet="set02" useOrliId={false} />
          <span class="label-text">{props.labelText}</span>
        </div>
        <FormItem ref={formItem} class="form-item" hideLabel registerKey={noField}>
          {{ default: renderField }}
        </FormItem>
        {invalid.value && (
          <div class="error" role="alert">
            {i18nText('password', 'message_wrong')}
          </div>
        )}
        {props.loading && (
          <div class="spinner-anchor">
            <OMSpinner />
          </div>
        )}
        <Button
          class="submit-button"
          orliId="submit-button"
          suffix="main"
          type="footbar"
          disabled={props.loading}
          onClick={submit}
        >
          {{ default: () => i18nText('password', 'submit') }}
        </Button>
      </div>
    )
  },
})
