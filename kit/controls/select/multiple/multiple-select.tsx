import { defineComponent, nextTick, type PropType, type VNodeChild, withDirectives } from 'vue'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { isKeyInCharacters } from '#kit/core/dom/keys.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { filterOptions } from '../option-list.ts'
import { SelectDropdown } from '../select-dropdown.tsx'
import {
  type DefaultRow,
  isGroupHeader,
  isOption,
  type OptionEntry,
  type QueryKind,
  type SelectOption,
} from '../select-option.ts'
import { listPopup, listSettings } from '../select-popups.tsx'
import { ChosenValuesSelect } from './chosen-values.ts'
import type { Commit } from './keyed-labels-input.ts'
import { labelId } from './labelled-input.ts'
import { MultipleSelectInput } from './multiple-select-input.tsx'
import { splitAtKeys } from './split-at-keys.ts'
import { typedLabels } from './typed-labels.ts'

/** A select of several options. */
export const MultipleSelect = defineComponent({
  name: 'MultipleSelect',
  extends: ChosenValuesSelect,
  mixins: [typedLabels],
  props: {
    /** Chosen options leave the list. */
    hideSelected: Boolean,
    clearable: { type: Boolean, default: true },
    editable: { type: Boolean, default: true },
    closeOnSelect: Boolean,
    editLabel: Boolean,
    displayMode: { type: String as PropType<'label' | 'text' | 'html'>, default: 'label' },
    displayText: { type: [String, Boolean], default: false },
    defaultOption: {
      type: [Function, String] as PropType<DefaultRow>,
      default: 'check',
    },
  },
  data: () => ({
    isEditing: false,
    defaultChildOptionIndent: false,
  }),
  computed: {
    innerHideSelected(): boolean {
      return this.isEditing || this.hideSelected
    },
    innerDefaultOption(): DefaultRow {
      // Both leave the chosen options out of the list, and with them what a box would mark.
      return this.search || this.isEditing ? 'base' : this.defaultOption
    },
    allowClear(): boolean {
      if (!this.clearable || this.disabled) return false
      return this.display !== '' || !this.selectedOptions.every(isFixed)
    },
    _placeholder(): string {
      return this.entries.length > 0 ? '' : this.placeholder
    },
    wrapCls(): ClassValue {
      return [
        'v-select2-wrapper v-multiselect-wrapper',
        `v-multiselect-wrapper--display-${this.displayMode}`,
        {
          'v-multiselect-wrapper--full-width': this.entries.length === 0,
          'allow-clear': this.allowClear,
          'is-advanced': Boolean(this.advanced),
          disabled: this.disabled,
          focused: this.isFocused,
          pressed: this.isListShown,
          readonly: !this.allowEdit,
        },
      ]
    },
    textAttrs(): Readonly<Record<string, unknown>> {
      const labels = this.valueArray.map(value => labelId(this.id, value))
      return {
        ...this.inputAttrs,
        type: 'text',
        // The field itself comes first, or the chosen labels would take the place of its own name.
        'aria-labelledby': labels.length > 0 ? [this.id, ...labels].join(' ') : undefined,
      }
    },
  },
  watch: {
    modelValue() {
      if (!this.closeOnSelect) this.doQuery(this.currentQueryAction)
    },
    display(text: string) {
      this.doSearch(text)
      if (this.innerAutoAddLabel) void this.splitTypedText(text)
    },
  },
  methods: {
    labelInput(): InstanceType<typeof MultipleSelectInput> | undefined {
      return this.$refs.input as InstanceType<typeof MultipleSelectInput> | undefined
    },
    /** The label that is being edited in its place. The field keeps it until `clearInput`. */
    editedLabel(): SelectOption | undefined {
      return this.labelInput()?.getEditingOption()
    },
    clearInput(): void {
      this.labelInput()?.clearInput()
    },

    getVisibleOptions(kind: QueryKind = 'all'): readonly OptionEntry[] {
      const { currentOptions, display, valueField, innerHideSelected } = this
      const text = this.textAtHand()
      const edited = this.editedLabel()?.[valueField]
      const isEdited = (option: SelectOption) =>
        edited !== undefined && option[valueField] === edited
      // What a search has found is kept whole, and chosen options are only left out here: they come back
      // when their label is removed.
      const offered = this.search
        ? filterOptions(
            currentOptions,
            valueField,
            option => isGroupHeader(option) || isEdited(option) || !this.isOptionSelected(option),
          )
        : currentOptions
      if (this.filter) return this.filter(text, offered, kind)
      if (this.search) return offered
      const wanted = this.foldCase(text)
      return filterOptions(currentOptions, valueField, (option, shownBefore, index) => {
        if (isEdited(option)) return true
        if (innerHideSelected && this.isOptionSelected(option)) return false
        if (option.filter) return option.filter(display, option, shownBefore, { query: kind })
        return isGroupHeader(option) || this.matchTexts[index]!.includes(wanted)
      })
    },
    findOptions(text: string): SelectOption | undefined {
      return text === '' ? undefined : this.findByText(text)
    },

    selectOption(option: SelectOption): void {
      const edited = this.editedLabel()
      const value = option[this.valueField]
      const isSame = edited?.[this.valueField] === value
      // Each option stands in the value once: a label that is edited into another one joins it.
      const isTaken = this.isOptionSelected(option) && !isSame
      const entry = this.search ? { type: 'search', ...option } : value
      if (!isTaken || edited) this.setValue(this.getNewValue(isTaken ? undefined : entry, edited))
    },
    clear(): void {
      this.setValue(this.entries.filter((_, i) => isFixed(this.selectedOptions[i]!)))
      $emit(this, 'clear')
      this.clearInput()
    },

    select(index: number): void {
      const option = this.visibleOptions[index]
      if (!isOption(option) || option.disabled) return
      if (this.isOptionSelected(option) && !this.isEditing) {
        this.toggle(index, option)
        return
      }
      this.selectOption(option)
      this.reportChoice(index)
      void this.repositionMenu()
      this.clearInput()
    },
    toggle(index: number, option: SelectOption): void {
      if (option.disabled) return
      const position = this.valueArray.indexOf(option[this.valueField])
      if (position === -1) {
        this.select(index)
        return
      }
      this.removeSelect(position)
      this.clearInput()
    },
    canCloseOnSelect(option: OptionEntry): boolean {
      if (this.isEditing) return true
      const own = isOption(option) ? option.closeOnSelect : undefined
      return own ?? (Boolean(this.search) || this.closeOnSelect)
    },

    /**
     * Makes one label of the text. It takes the place of the label that is being edited, if there is one; an
     * empty text removes that label.
     */
    commitLabels(text: string): SelectOption | undefined {
      const label = this.addLabel(text)
      const edited = this.editedLabel()
      if (label || edited) this.setValue(this.getNewValue(label, edited))
      this.clearInput()
      return label
    },
    async splitTypedText(text: string): Promise<void> {
      const parts = splitAtKeys(text, this.autoAddKey)
      const rest = parts.pop() ?? ''
      if (parts.length === 0) return
      const labels = this.addLabels(parts)
      if (labels.length > 0) this.setValue([...this.entries, ...labels])
      this.display = rest
      await nextTick()
      this.labelInput()?.onResizeMultipleInput()
    },

    /** What is being typed, in a label or behind them */
    textAtHand(): string {
      return this.isEditing ? (this.labelInput()?.editingOptionText ?? '') : this.display
    },
    /** A text is done: takes the active row, the option of this text, or makes a label of it. */
    async onCommit(commit: Commit & { readonly text?: string } = {}): Promise<void> {
      const { text = this.textAtHand(), selectFromDropdown, autoHighlightLabel } = commit
      const edited = this.editedLabel()
      const row = selectFromDropdown ? (this.list()?.getActiveIndex() ?? -1) : -1
      const label = row === -1 ? this.commitText(text) : this.commitRow(row)
      if (!label && !autoHighlightLabel) return
      await nextTick()
      if (autoHighlightLabel) this.highlight(label ?? edited)
      else this.labelInput()?.ensureInputVisible()
    },
    /** Goes to the label, or back to the text: the label's editor had the focus, and is gone. */
    highlight(label?: SelectOption): void {
      if (label && this.isOptionSelected(label)) void this.labelInput()?.onSelectLabel(label)
      else this.focusInput()
    },
    commitRow(index: number): SelectOption | undefined {
      const option = this.visibleOptions[index]
      this.select(index)
      return isOption(option) ? option : undefined
    },
    commitText(text: string): SelectOption | undefined {
      const match = this.findOptions(text)
      if (!match && this.innerAutoAddLabel) return this.commitLabels(text)
      const edited = this.editedLabel()
      if (match) this.selectOption(match)
      // An edit that names no option is dropped; one that leaves no text removes the label.
      else if (edited && text === '') this.setValue(this.getNewValue(undefined, edited))
      this.clearInput()
      return match
    },

    onKeydown(event: KeyboardEvent): void {
      this.answerFormKeys(event)
      if (!this.innerAutoAddLabel || this.isEditing || this.display === '') return
      if (!isKeyInCharacters(event, this.autoAddKey)) return
      event.preventDefault()
      this.commitLabels(this.display)
    },
    onEditingLabel(isEditing: boolean): void {
      this.isEditing = isEditing
      if (isEditing) this.queryKeyword()
    },
    onEditingLabelInput(text: string): void {
      this.queryKeyword()
      this.doSearch(text)
      const [first, ...rest] = splitAtKeys(text, this.autoAddKey)
      if (this.innerAutoAddLabel && rest.length > 0) void this.onCommit({ text: first })
    },
    queryKeyword(): void {
      this.currentQueryAction = 'keyword'
      this.doQuery('keyword')
    },
    onBlur(event: FocusEvent): void {
      this.reportBlur(event)
      if (!this.list()?.$el.contains(getFocusElement(event))) void this.onCommit()
    },

    renderField(): VNodeChild {
      const field = {
        ...this.fieldSettings(),
        orliId: this.orliId,
        placeholder: this._placeholder,
        inputAttrs: this.textAttrs,
        getOptionTooltip: this.getOptionTooltip,
        displayText: this.displayText,
        selectedOptions: this.selectedOptions,
        labelEditable: this.editLabel,
        onIsEditing: this.onEditingLabel,
        onItemRemoved: this.onItemRemoved,
        onCommit: this.onCommit,
        onEditingLabelInput: this.onEditingLabelInput,
        onRepositionMenu: this.repositionMenu,
        onFocusIn: this.onFocus,
        onFocusOut: this.onBlur,
      }
      return <MultipleSelectInput {...field}>{{ ...this.$slots }}</MultipleSelectInput>
    },
    renderList(): VNodeChild {
      const list = {
        ref: 'dropdown',
        ...listSettings(this),
        value: this.valueArray,
        defaultOption: this.innerDefaultOption,
        onCloseDropdown: this.closeDropdown,
        onHoverIndex: this.onHoverIndexChanged,
        onSelect: this.select,
        onToggle: this.toggle,
        onScrollbarVisible: this.onScrollbarVisible,
        onBlur: this.onBlur,
      }
      return <SelectDropdown {...list}>{{ ...this.$slots }}</SelectDropdown>
    },
  },
  render() {
    const { hasPrefix, searchIconCls } = this
    const hasIcon = this.prefixIcon !== 'none'
    return withDirectives(
      // biome-ignore lint/a11y/noStaticElementInteractions: the field inside has the keys
      // biome-ignore lint/a11y/useKeyWithClickEvents: see above
      <div class={this.wrapCls} style={this.sizeStyle} onClick={this.onClick}>
        {this.$slots.input?.({ hasIcon, hasPrefix, searchIconCls }) ?? this.renderField()}
        {listPopup(this, this.renderList)}
      </div>,
      [[clickoutside, this.clickOutside, this.elementsInside, { children: true }], [orliId]],
    )
  },
})

/**
 * Whether the label stays when the others are cleared. One that is disabled does, even where an outdated
 * `irremovable: false` lets people remove it by itself.
 */
function isFixed(label: SelectOption): boolean {
  return Boolean(label.disabled || label.irremovable)
}
