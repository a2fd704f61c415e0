import {
  defineComponent,
  mergeProps,
  nextTick,
  type PropType,
  type VNodeChild,
  withDirectives,
} from 'vue'
import { isList } from '#common/is-list.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { getFocusElement, measureText } from '#kit/core/dom/elements.ts'
import {
  isBackspace,
  isDelete,
  isEnter,
  isEsc,
  isLeftArrow,
  isRightArrow,
  isShift,
} from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { slugify } from '#kit/core/text/format.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { clampValue } from '#kit/core/values.ts'
import type { ForceOption, KeepOption } from '../../selection/selectable.ts'
import { selectable } from '../../selection/selectable.ts'
import { displayTextOf } from '../display-text.ts'
import { SelectInput } from '../select-input.tsx'
import { fieldText, type OptionEntry, type SelectOption } from '../select-option.ts'
import { labelChip } from './label-chip.tsx'
import './multiple-select.css'

/** What the field asks of its select when a text is done. */
export interface Commit {
  /** Takes the active row of the list, if there is one. */
  readonly selectFromDropdown?: boolean
  readonly autoHighlightLabel?: boolean
}

/** px: room for the caret behind a text */
const caretRoom = 5

/** The element id of a label's text, by which the field refers to it. */
export function labelId(selectId: unknown, value: unknown): string {
  return slugify(`${selectId}-selected-${value}`)
}

/**
 * The field of a select of several options: a label each, and behind them the text that is typed.
 * Labels are highlighted to be removed or edited. The select alone changes its value.
 */
export const MultipleSelectInput = defineComponent({
  name: 'MultipleSelectInput',
  extends: SelectInput,
  mixins: [
    orliIdMixin,
    selectable<'selectedLabels', SelectOption, unknown>({
      toggle: 'toggleLabel',
      selectRange: 'selectRange',
      select: 'selectLabel',
      getItemValue: 'getLabelValue',
      isItemDisabled: 'isDisabled',
      itemsKey: 'selectedLabels',
    }),
  ],
  props: {
    /** The labels, in their order */
    selectedOptions: { type: Array as PropType<readonly SelectOption[]>, default: () => [] },
    getOptionTooltip: {
      type: Function as PropType<(option: OptionEntry) => TooltipValue>,
      required: true,
    },
    displayMode: {
      type: String,
      default: 'label',
      validator: (mode: unknown) => ['label', 'text', 'html'].includes(String(mode)),
    },
    /** Shown instead of the labels' texts */
    displayText: { type: [String, Boolean], default: false },
    labelEditable: Boolean,
  },
  emits: eventNames(
    'is-editing',
    'item-removed',
    'commit',
    'focus-in',
    'focus-out',
    'editing-label-input',
    'reposition-menu',
  ),
  data: () => ({
    /** The value of the label that is being edited */
    editingOption: undefined as unknown,
    editingOptionText: '',
  }),
  computed: {
    isEditing(): boolean {
      return this.editingOption !== undefined
    },
    hasLabels(): boolean {
      return this.displayMode === 'label'
    },
    showsClearIcon(): boolean {
      return this.hasLabels && this.allowClear && this.focused
    },
    display(): string {
      if (typeof this.displayText === 'string' && this.displayText) return this.displayText
      const { displayTextFormat: format, displayField, groupOptions } = this
      return this.selectedOptions
        .map(label => displayTextOf(label, format, displayField, groupOptions))
        .join(format.delimiter)
    },
    activeLabelId(): string | undefined {
      const label = this.selectedOptions[this.lastSelectRangeIndex]
      return label && this.idOf(label)
    },
  },
  watch: {
    isEditing(isEditing: boolean) {
      $emit(this, 'is-editing', isEditing)
    },
    modelValue: 'resizeInputSoon',
    selectedOptions: 'resizeInputSoon',
    placeholder: 'onResizeMultipleInput',
  },
  mounted() {
    this.onResizeMultipleInput()
  },
  methods: {
    labelList(): HTMLElement | undefined {
      return this.$refs.labels as HTMLElement | undefined
    },
    editor(): HTMLInputElement | undefined {
      return this.$refs.editor as HTMLInputElement | undefined
    },
    idOf(label: SelectOption): string {
      return labelId(this.inputAttrs?.id, this.getLabelValue(label))
    },
    textOf(label: SelectOption): string {
      return fieldText(label, this.displayField)
    },
    getLabelValue(label: SelectOption): unknown {
      return label[this.valueField]
    },
    indexOfValue(value: unknown): number {
      return this.selectedOptions.findIndex(label => this.getLabelValue(label) === value)
    },
    isMultipleSelected: () => true,
    isDisabled(label: SelectOption): boolean {
      if (this.disabled) return true
      if (label.irremovable === undefined) return Boolean(label.disabled)
      deprecate('irremovable', 'disabled', this)
      return Boolean(label.irremovable)
    },
    isInvalid: (label: SelectOption) => label.type === 'invalid',
    isSearch: (label: SelectOption) => label.type === 'search',
    isSelected(label: SelectOption): boolean {
      return this.isItemSelected(label)
    },

    focus(): void {
      if (!this.isEditing) this.getInputEl()?.focus()
    },
    canOpenDropdown(): boolean {
      const least = this.autoOpenDropdownCharCount
      const text = this.isEditing ? this.editingOptionText : this.typedText()
      return least === -1 || text.length >= least
    },
    typedText(): string {
      const field = this.getInputEl()
      return field instanceof HTMLInputElement ? field.value : ''
    },
    clearInput(): void {
      this.editingOptionText = ''
      this.editingOption = undefined
      $emit(this, 'update:model-value', '')
    },

    // Highlighting

    toggleLabel(label: SelectOption, index: number, options?: ForceOption): boolean {
      return this.toggleItem(label, index, options)
    },
    selectLabel(label: SelectOption, index: number, options?: ForceOption & KeepOption): boolean {
      return this.selectItem(label, index, options)
    },
    selectRange(start: number, end: number, options?: KeepOption): boolean {
      return this.selectItemsRange(start, end, this.selectedOptions, options)
    },
    async onSelectLabel(label?: SelectOption): Promise<void> {
      if (!label) return
      const index = this.indexOfValue(this.getLabelValue(label))
      this.labelList()?.focus()
      this.selectLabel(label, index)
      await nextTick()
      this.ensureLabelVisible(index)
    },
    /** The nearest label before the anchor that isn't disabled, or the last one; -1 for none. */
    prevSelectable(): number {
      const end = this.lastSelectIndex === -1 ? Number.POSITIVE_INFINITY : this.lastSelectIndex
      return this.selectedOptions.findLastIndex((label, i) => i < end && !this.isDisabled(label))
    },
    nextSelectable(): number {
      const start = this.lastSelectIndex
      return this.selectedOptions.findIndex((label, i) => i > start && !this.isDisabled(label))
    },
    hasPrevSelectableLabel(): boolean {
      return this.prevSelectable() !== -1
    },
    hasNextSelectableLabel(): boolean {
      return this.nextSelectable() !== -1
    },
    async selectPrevLabel({ addSelect = false } = {}): Promise<void> {
      const index = this.prevSelectable()
      if (index === -1) return
      this.selectLabel(this.selectedOptions[index]!, index, { keepSelection: addSelect })
      await nextTick()
      this.ensureLabelVisible(index)
    },
    /** Past the last label comes the text. */
    async selectNextLabel({ addSelect = false } = {}): Promise<void> {
      const index = this.nextSelectable()
      if (index !== -1) {
        this.selectLabel(this.selectedOptions[index]!, index, { keepSelection: addSelect })
        this.ensureLabelVisible(index)
        return
      }
      // After an edit, the field is drawn again first.
      await nextTick()
      this.focus()
    },
    setAnchor(index: number): void {
      this.lastSelectIndex = index
      this.lastSelectRangeIndex = index
    },

    // Removing

    removeOption(label: SelectOption): void {
      this.remove(this.getLabelValue(label))
    },
    remove(values: unknown): void {
      const wanted = new Set(isList(values) ? values : [values])
      const isRemoved = (label: SelectOption) =>
        wanted.has(this.getLabelValue(label)) && !this.isDisabled(label)
      const removed = this.selectedOptions.filter(isRemoved).map(this.getLabelValue)
      const rest = this.selectedOptions.filter(label => !isRemoved(label))
      $emit(this, 'item-removed', removed, rest)
      $emit(this, 'reposition-menu')
    },
    async removeHighlighted(): Promise<void> {
      const values = [...this.selectedLabels]
      const goneBefore = this.selectedOptions.slice(0, this.lastSelectIndex).filter(this.isSelected)
      this.setAnchor(this.lastSelectIndex - goneBefore.length)
      this.clearSelection({ force: true })
      this.remove(values)
      // The labels are gone when their owner has passed the new value.
      await nextTick()
      void this.selectPrevLabel()
    },

    // Editing

    getEditingOption(): SelectOption | undefined {
      if (!this.isEditing) return undefined
      return this.selectedOptions[this.indexOfValue(this.editingOption)]
    },
    isOptionEditing(label: SelectOption): boolean {
      return this.isEditing && this.getLabelValue(label) === this.editingOption
    },
    editLabel(value: unknown): boolean {
      const label = this.selectedOptions[this.indexOfValue(value)]
      if (!this.labelEditable || !label || this.isDisabled(label)) return false
      this.editingOption = value
      this.editingOptionText = this.textOf(label)
      void this.focusEditor()
      return true
    },
    async focusEditor(): Promise<void> {
      await nextTick()
      this.onResizeLabelEditingInput()
      this.editor()?.focus()
    },
    selectWithEditingLabel(option: SelectOption): void {
      if (this.isEditing) this.editingOptionText = this.textOf(option)
    },
    async onEditingInput({ target }: Event): Promise<void> {
      this.editingOptionText = (target as HTMLInputElement).value
      if (this.canOpenDropdown()) this.openDropdown('keyword')
      else this.closeDropdown()
      $emit(this, 'editing-label-input', this.editingOptionText)
      await nextTick()
      this.onResizeLabelEditingInput()
    },

    // Keys

    /** These keys are for single labels. */
    canClearByKey: () => false,
    commit(commit: Commit): void {
      $emit(this, 'commit', commit)
    },
    /** Whether the key goes towards the first label (-1) or the last one (1); 0 for other keys. */
    directionOf(event: KeyboardEvent): -1 | 0 | 1 {
      return isLeftArrow(event) || isRightArrow(event) ? arrowStep(event, this.$el) : 0
    },
    onKeyDownOnInput(event: KeyboardEvent): void {
      const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement
      if (event.isComposing) {
        this.onKeydown(event)
        return
      }
      const direction =
        this.selectedOptions.length > 0 && selectionStart === selectionEnd
          ? this.directionOf(event)
          : 0
      if (isBackspace(event) && value === '') this.onBackspaceOnInput()
      else if (direction === -1 && selectionStart === 0) this.leaveTextBackwards()
      else if (direction === 1 && selectionEnd === value.length) this.leaveTextForwards()
      else if (isEnter(event)) {
        this.commit({ selectFromDropdown: true, autoHighlightLabel: this.isEditing })
      }
      this.onKeydown(event)
    },
    onBackspaceOnInput(): void {
      if (this.isEditing) {
        this.setAnchor(this.indexOfValue(this.editingOption))
        this.commit({ selectFromDropdown: false })
      }
      this.highlightPrevLabel()
    },
    leaveTextBackwards(): void {
      this.setAnchor(this.isEditing ? this.indexOfValue(this.editingOption) : -1)
      this.highlightPrevLabel()
    },
    leaveTextForwards(): void {
      if (!this.isEditing) {
        this.resetSelectIndex()
        return
      }
      this.setAnchor(this.indexOfValue(this.editingOption))
      this.labelList()?.focus()
      void this.selectNextLabel()
    },
    highlightPrevLabel(): void {
      if (!this.hasPrevSelectableLabel()) return
      this.labelList()?.focus()
      void this.selectPrevLabel()
    },
    /**
     * Keys of the text and the editor, which are inside, end there. Only Escape with a closed list is for
     * the page around.
     */
    onLabelWrapperKeyDown(event: KeyboardEvent): void {
      if (this.dropdownShown && closeByEscape(event, this.closeDropdown)) return
      if (!isEsc(event)) event.stopPropagation()
      if (event.target !== event.currentTarget) return
      const direction = this.directionOf(event)
      const [highlighted, ...others] = this.selectedLabels
      if (isBackspace(event) || isDelete(event)) {
        event.preventDefault()
        const last = this.selectedOptions.at(-1)
        if (this.selectedLabels.size > 0) void this.removeHighlighted()
        else if (isBackspace(event) && last && !this.isDisabled(last)) this.removeOption(last)
      } else if (isEnter(event)) {
        event.preventDefault()
        if (highlighted !== undefined && others.length === 0) this.editLabel(highlighted)
      } else if (direction !== 0) {
        event.preventDefault()
        this.onSelectLabelByKeyboard(direction, isShift(event))
      }
    },
    onSelectLabelByKeyboard(direction: 1 | -1, extendsRange: boolean): void {
      const last = this.selectedOptions.length - 1
      if (this.lastSelectIndex === -1 && last >= 0) {
        this.selectLabel(this.selectedOptions[last]!, last)
      } else if (extendsRange) {
        const end = clampValue(this.lastSelectRangeIndex + direction, 0, last)
        this.selectRange(this.lastSelectIndex, end)
        this.ensureLabelVisible(end)
      } else if (direction === -1) {
        void this.selectPrevLabel()
      } else {
        void this.selectNextLabel()
      }
    },

    // Pointer and focus

    onClickLabel(event: MouseEvent, label: SelectOption, index: number): void {
      event.stopPropagation()
      this.onClickItem(event, index, label)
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
    onLabelsBlur(): void {
      this.clearSelection()
      this.resetSelectIndex()
    },

    // Sizes

    ensureInputVisible(): void {
      const field = this.getInputEl()
      if (field) this.scrollbar()?.ensureVisible(field)
    },
    ensureLabelVisible(index: number): void {
      const label = this.selectedOptions[index]
      const element = label && this.labelList()?.querySelector(`#${this.idOf(label)}`)
      if (element) this.scrollbar()?.ensureVisible(element)
    },
    scrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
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
    onResizeLabelEditingInput(): void {
      const editor = this.editor()
      if (editor) editor.style.width = widthOfText(editor)
    },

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
    const { hasLabels, hideTrigger, disabled } = this
    return (
      <div class={['input-wrapper', { 'input-wrapper--display': !hasLabels }]}>
        {this.renderPrefix()}
        {hasLabels ? (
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

function widthOfText(field: HTMLInputElement): string {
  return `${(measureText(field)?.width ?? 0) + caretRoom}px`
}
