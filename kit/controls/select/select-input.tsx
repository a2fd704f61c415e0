import { noop } from 'es-toolkit'
import { defineComponent, mergeProps, type PropType, type VNodeChild, withDirectives } from 'vue'
import {
  isBackspace,
  isDelete,
  isDownArrow,
  isEnter,
  isEsc,
  isUpArrow,
} from '#kit/core/dom/keys.ts'
import { html2Text } from '#kit/core/dom/markup.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { oneOf } from '#kit/core/props.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { type DisplayTextFormat, defaultDisplayTextFormat, displayTextOf } from './display-text.ts'
import { fieldIcons } from './field-icons.tsx'
import type { GroupHeaders, QueryKind, SelectOption } from './select-option.ts'
import '#kit/core/theme.css'
import './select.css'

type Attributes = Readonly<Record<string, unknown>>

/** Attributes for screen readers, which a block takes as well as a text field. */
const isSpoken = ([name]: [string, unknown]) =>
  name === 'id' || name === 'role' || name.startsWith('aria-')

/**
 * The field of a select: a text to type, or what is chosen as text or markup, among its icons. The
 * select hands in its own operations and listens to what happens here.
 */
export const SelectInput = defineComponent({
  name: 'SelectInput',
  mixins: [fieldIcons],
  props: {
    modelValue: { type: String, default: '' },
    placeholder: { type: String, default: '' },
    displayMode: {
      type: String,
      default: 'none',
      validator: oneOf(['none', 'text', 'html']),
    },
    selectedOption: { type: Object as PropType<SelectOption>, default: undefined },
    displayTextFormat: {
      type: Object as PropType<DisplayTextFormat>,
      default: () => defaultDisplayTextFormat,
    },
    /** The headers of the groups, by their keys */
    groupOptions: { type: Object as PropType<GroupHeaders>, default: () => ({}) },
    displayField: { type: String, default: 'label' },
    valueField: { type: String, default: 'value' },
    inputAttrs: { type: Object as PropType<Attributes>, default: undefined },
    inputTooltip: {
      type: [Object, String, Boolean] as PropType<TooltipValue>,
      default: () => ({ disabled: true }),
    },
    enterKeyHint: String,
    openDropdown: { type: Function as PropType<(kind: QueryKind) => void>, default: noop },
    toggleDropdown: { type: Function as PropType<(kind: QueryKind) => void>, default: noop },
    closeDropdown: { type: Function as PropType<() => void>, default: noop },
    /** What a click that opens the list asks for */
    triggerQueryAction: { type: String as PropType<QueryKind>, default: 'all' },
    toggleDropdownOnClick: { type: Boolean, default: true },
    /** Typing opens the list from this many characters on; -1 for always. */
    autoOpenDropdownCharCount: { type: Number, default: -1 },
    dropdownShown: Boolean,
    /** An advanced panel takes the place of the list: the keys are its own. */
    advanced: Boolean,
  },
  emits: eventNames(
    'update:model-value',
    'key-enter',
    'key-esc',
    'arrow-up',
    'arrow-down',
    'keydown',
    'focus',
    'blur',
  ),
  computed: {
    display(): string {
      const { selectedOption, displayTextFormat, displayField, groupOptions } = this
      return displayTextOf(selectedOption, displayTextFormat, displayField, groupOptions)
    },
  },
  methods: {
    focus(): void {
      this.getInputEl()?.focus()
    },
    selectInput(): void {
      const field = this.getInputEl()
      if (field instanceof HTMLInputElement) field.select()
    },
    getInputEl(): HTMLElement | undefined {
      return this.$refs.field as HTMLElement | undefined
    },
    /** Where the person types: where single labels can be edited, that is the one being edited. */
    activeInput(): HTMLElement | undefined {
      return this.getInputEl()
    },
    canOpenDropdown(): boolean {
      const least = this.autoOpenDropdownCharCount
      const field = this.activeInput()
      return least === -1 || (field instanceof HTMLInputElement && field.value.length >= least)
    },

    onInput({ target }: Event): void {
      if (this.canOpenDropdown()) this.openDropdown('keyword')
      else this.closeDropdown()
      $emit(this, 'update:model-value', (target as HTMLInputElement).value)
    },
    onClickInput(event: MouseEvent): void {
      event.stopPropagation()
      if (this.toggleDropdownOnClick) this.toggleDropdown(this.triggerQueryAction)
    },
    onFocus(event: FocusEvent): void {
      this.focused = true
      $emit(this, 'focus', event)
    },
    onBlur(event: FocusEvent): void {
      this.focused = false
      $emit(this, 'blur', event)
    },
    /** Keys don't leave the field, except Esc with a closed list: it may close the window around. */
    onKeydown(event: KeyboardEvent): void {
      if (this.advanced) return
      if (!isEsc(event) || this.dropdownShown) event.stopPropagation()
      // While an input method puts a character together, the keys are its own.
      if (event.isComposing) return
      if (isEnter(event)) {
        event.preventDefault()
        $emit(this, 'key-enter')
      } else if (isEsc(event)) {
        $emit(this, 'key-esc')
        if (this.dropdownShown) this.closeDropdown()
      } else if (isUpArrow(event) || isDownArrow(event)) {
        event.preventDefault()
        $emit(this, isUpArrow(event) ? 'arrow-up' : 'arrow-down')
      } else if (this.canClearByKey(event)) {
        this.clear(event)
      }
      $emit(this, 'keydown', event)
    },
    /** Where nothing can be typed there is no text to delete either. */
    canClearByKey(event: KeyboardEvent): boolean {
      if (!this.allowClear || !(isBackspace(event) || isDelete(event))) return false
      return !(event.target instanceof HTMLInputElement) || event.target.readOnly
    },

    /** What is chosen, in a block that the keyboard reaches as it does a text field. */
    renderDisplay(text: string, listeners: Attributes = {}): VNodeChild {
      const { placeholder, disabled } = this
      const block = {
        ...Object.fromEntries(Object.entries(this.inputAttrs ?? {}).filter(isSpoken)),
        class: [
          'v-select2-text-display v-select2-input select-input',
          { placeholder: text === '' },
        ],
        // Without a tabindex, a press doesn't give a disabled field the focus either.
        tabindex: disabled ? undefined : 0,
        'data-placeholder': placeholder,
        onKeydown: this.onKeydown,
        ...listeners,
      }
      const isMarkup = this.displayMode === 'html'
      const tip = { content: isMarkup ? html2Text(text) : text, overflowOnly: true }
      return withDirectives(
        <div ref="field" {...block}>
          {isMarkup ? <div innerHTML={sanitizeMarkup(text || placeholder)} /> : text || placeholder}
        </div>,
        [[tooltip, tip]],
      )
    },
    renderInput(): VNodeChild {
      const attributes = mergeProps(this.inputAttrs ?? {}, {
        class: 'v-select2-input select-input',
        placeholder: this.placeholder,
        enterkeyhint: this.enterKeyHint,
        value: this.modelValue,
        onInput: this.onInput,
        onFocus: this.onFocus,
        onBlur: this.onBlur,
        onKeydown: this.onKeydown,
        onClick: this.onClickInput,
      })
      return withDirectives(<input ref="field" {...attributes} />, [[tooltip, this.inputTooltip]])
    },
  },
  render() {
    const listeners = { onFocus: this.onFocus, onBlur: this.onBlur }
    return (
      <div class="input-wrapper">
        {this.renderPrefix()}
        <div class="v-select-ul-wrap">
          {this.displayMode === 'none'
            ? this.renderInput()
            : this.renderDisplay(this.display, listeners)}
        </div>
        {this.renderSuffix()}
      </div>
    )
  },
})
