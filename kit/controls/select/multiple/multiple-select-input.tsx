import {
  defineComponent,
  mergeProps,
  nextTick,
  type PropType,
  type VNodeChild,
  withDirectives,
} from 'vue'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { isEnter } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { oneOf } from '#kit/core/props.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { displayTextOf } from '../display-text.ts'
import type { OptionEntry, SelectOption } from '../select-option.ts'
import { widthOfText } from './editable-labels-input.ts'
import { KeyedLabelsInput } from './keyed-labels-input.ts'
import { labelChip } from './label-chip.tsx'
import './multiple-select.css'

/**
 * The field of a select of several options: a label each, which can be edited in its place, and behind
 * them the text that is typed. When a text or an edit is done, the field emits "commit": the select puts
 * it into its value, and calls `clearInput`, which also ends the edit.
 */
export const MultipleSelectInput = defineComponent({
  name: 'MultipleSelectInput',
  extends: KeyedLabelsInput,
  props: {
    getOptionTooltip: {
      type: Function as PropType<(option: OptionEntry) => TooltipValue>,
      required: true,
    },
    displayMode: {
      type: String,
      default: 'label',
      validator: oneOf(['label', 'text', 'html']),
    },
    /** Shown instead of the labels' texts */
    displayText: { type: [String, Boolean], default: false },
  },
  emits: eventNames('focus-in', 'focus-out'),
  computed: {
    showsLabels(): boolean {
      return this.displayMode === 'label'
    },
    showsClearIcon(): boolean {
      return this.showsLabels && this.allowClear && this.focused
    },
    display(): string {
      if (typeof this.displayText === 'string' && this.displayText) return this.displayText
      const { displayTextFormat: format, displayField, groupOptions } = this
      return this.selectedOptions
        .map(label => displayTextOf(label, format, displayField, groupOptions))
        .join(format.delimiter)
    },
  },
  watch: {
    modelValue: 'resizeInputSoon',
    selectedOptions: 'resizeInputSoon',
    placeholder: 'onResizeMultipleInput',
  },
  mounted() {
    this.onResizeMultipleInput()
  },
  methods: {
    focus(): void {
      if (!this.isEditing) this.getInputEl()?.focus()
    },
    clearInput(): void {
      this.editingOptionText = ''
      this.editingOption = undefined
      $emit(this, 'update:model-value', '')
    },

    onDoubleClickLabel(event: MouseEvent, label: SelectOption, index: number): void {
      this.onClickLabel(event, label, index)
      this.editLabel(this.getLabelValue(label))
    },
    /** The free room around the text belongs to it. */
    onClickBesideLabels({ target, currentTarget }: MouseEvent): void {
      if (target === currentTarget) this.focus()
    },
    onFocusIn(event: FocusEvent): void {
      this.focused = true
      $emit(this, 'focus-in', event)
    },
    onFocusOut(event: FocusEvent): void {
      const area = event.currentTarget as Element
      if (area.contains(getFocusElement(event))) return
      this.focused = false
      $emit(this, 'focus-out', event)
    },
    onLabelsFocus(): void {
      if (this.isEditing) this.commit({ selectFromDropdown: true })
    },

    ensureInputVisible(): void {
      const field = this.getInputEl()
      if (field) this.scrollbar()?.ensureVisible(field)
    },
    async resizeInputSoon(): Promise<void> {
      await nextTick()
      this.onResizeMultipleInput()
    },
    /** The text takes the rest of the line while it is empty, then no more room than it needs. */
    onResizeMultipleInput(): void {
      const field = this.getInputEl()
      if (!(field instanceof HTMLInputElement)) return
      const isAlone = this.selectedOptions.length === 0
      const isEmpty = field.value === ''
      field.style.width = isAlone ? '' : isEmpty ? '100%' : widthOfText(field)
      field.style.flex = !isAlone && isEmpty ? '1 1 0' : ''
    },
    /** The select passes all its slots on, and "suffix" is for the rows of its list. */
    renderSuffixSlot: (): VNodeChild => undefined,
    renderLabel(label: SelectOption, index: number): VNodeChild {
      const value = this.getLabelValue(label)
      const key = String(value)
      const text = this.textOf(label)
      if (this.isOptionEditing(label)) return this.renderEditor(key, text)
      return labelChip({
        label,
        text,
        textId: this.idOf(label),
        automationId: `${this.orliId}-selected-${value}`,
        isDisabled: this.isDisabled(label),
        isHighlighted: this.isSelected(label),
        tip: this.getOptionTooltip(label),
        removeName: `${this._i18n('common', 'delete')} ${text}`,
        onRemove: () => this.removeOption(label),
        root: {
          key,
          onClick: (event: MouseEvent) => this.onClickLabel(event, label, index),
          onDblclick: (event: MouseEvent) => this.onDoubleClickLabel(event, label, index),
        },
        prefix: this.$slots['pre-label']?.({ option: label }),
      })
    },
    renderEditor(key: string, name: string): VNodeChild {
      const editor = {
        ref: 'editor',
        key,
        class: 'v-multiselect-item-wrapper--editing',
        value: this.editingOptionText,
        'aria-label': name,
        onInput: this.onEditingInput,
        onKeydown: this.onKeyDownOnInput,
        onClick: this.onClickInput,
      }
      return <input {...editor} />
    },
    renderTextInput(): VNodeChild {
      const attributes = mergeProps(this.inputAttrs ?? {}, {
        class: 'v-multiselect-input',
        placeholder: this.placeholder,
        enterkeyhint: this.enterKeyHint,
        value: this.modelValue,
        onInput: this.onInput,
        onFocus: (event: FocusEvent) => $emit(this, 'focus', event),
        onBlur: (event: FocusEvent) => $emit(this, 'blur', event),
        onKeydown: this.onKeyDownOnInput,
        onClick: this.onClickInput,
      })
      return withDirectives(<input ref="field" {...attributes} />, [[tooltip, this.inputTooltip]])
    },
    renderLabels(): VNodeChild {
      const list = {
        ref: 'labels',
        class: 'v-select-ul-wrap',
        role: 'group',
        'aria-label': this._i18n('common', 'selected'),
        'aria-activedescendant': this.activeLabelId,
        tabindex: this.disabled ? undefined : -1,
        onClick: this.onClickBesideLabels,
        onKeydown: this.onLabelWrapperKeyDown,
        onFocusin: this.onFocusIn,
        onFocusout: this.onFocusOut,
        onFocus: this.onLabelsFocus,
        onBlur: this.onLabelsBlur,
      }
      return (
        <div {...list}>
          {this.selectedOptions.map(this.renderLabel)}
          {!this.isEditing && this.renderTextInput()}
        </div>
      )
    },
    renderDisplayText(): VNodeChild {
      return this.renderDisplay(this.display, {
        onKeydown: (event: KeyboardEvent) => {
          if (isEnter(event)) this.commit({ selectFromDropdown: true })
          this.onKeydown(event)
        },
        onFocus: this.onFocusIn,
        onBlur: this.onFocusOut,
      })
    },
  },
  render() {
    const { showsLabels, hideTrigger, disabled } = this
    return (
      <div class={['input-wrapper', { 'input-wrapper--display': !showsLabels }]}>
        {this.renderPrefix()}
        {showsLabels ? (
          <Scrollbar
            ref="scrollbar"
            class={['select-input v-multiselect-ct', { 'hide-trigger': hideTrigger }]}
            activeAdaptiveScrollbar={false}
            disabled={disabled}
          >
            {{ default: this.renderLabels }}
          </Scrollbar>
        ) : (
          this.renderDisplayText()
        )}
        {this.renderSuffix()}
      </div>
    )
  },
})
