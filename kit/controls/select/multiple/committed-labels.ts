import { defineComponent, nextTick } from 'vue'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { isKeyInCharacters } from '#kit/core/dom/keys.ts'
import { isOption, type SelectOption } from '../select-option.ts'
import { ChosenValuesSelect } from './chosen-values.ts'
import type { Commit } from './keyed-labels-input.ts'
import type { MultipleSelectInput } from './multiple-select-input.tsx'
import { splitAtKeys } from './split-at-keys.ts'
import { typedLabels } from './typed-labels.ts'

/**
 * What becomes of the options that people choose and the texts that they type: each goes into the value, in the place
 * of the label that is being edited, or behind the others. It draws nothing.
 */
export const CommittedLabelsSelect = defineComponent({
  extends: ChosenValuesSelect,
  mixins: [typedLabels],
  data: () => ({ isEditing: false }),
  watch: {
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
  },
})
