import { defineComponent, nextTick } from 'vue'
import { measureText } from '#kit/core/dom/measure-text.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { SelectOption } from '../select-option.ts'
import { LabelledInput } from './labelled-input.ts'

/** px: room for the caret behind a text */
const caretRoom = 5

/** Adds to the labels that each can be edited in its place, one at a time. It draws nothing. */
export const EditableLabelsInput = defineComponent({
  extends: LabelledInput,
  props: { labelEditable: Boolean },
  emits: eventNames('is-editing', 'editing-label-input'),
  data: () => ({
    /** The value of the label that is being edited */
    editingOption: undefined as unknown,
    editingOptionText: '',
  }),
  computed: {
    isEditing(): boolean {
      return this.editingOption !== undefined
    },
  },
  watch: {
    isEditing(isEditing: boolean) {
      $emit(this, 'is-editing', isEditing)
    },
  },
  methods: {
    editor(): HTMLInputElement | undefined {
      return this.$refs.editor as HTMLInputElement | undefined
    },
    activeInput(): HTMLElement | undefined {
      return this.editor() ?? this.getInputEl()
    },

    /** The label itself, of which `editingOption` is only the value. */
    getEditingOption(): SelectOption | undefined {
      if (!this.isEditing) return undefined
      return this.selectedOptions[this.indexOfValue(this.editingOption)]
    },
    isOptionEditing(label: SelectOption): boolean {
      return this.isEditing && this.getLabelValue(label) === this.editingOption
    },
    /** False where there is no such label, or it can't be edited. */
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
    /** For apps: puts the option's text into the label that is being edited. */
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
    onResizeLabelEditingInput(): void {
      const editor = this.editor()
      if (editor) editor.style.width = widthOfText(editor)
    },
  },
})

/** The CSS width that makes a field as wide as its text. */
export function widthOfText(field: HTMLInputElement): string {
  return `${(measureText(field)?.width ?? 0) + caretRoom}px`
}
