import { defineComponent } from 'vue'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { isBackspace, isDelete, isEnter, isEsc, isShift } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { EditableLabelsInput } from './editable-labels-input.ts'

/** What the field asks of its select when a text is done. */
export interface Commit {
  /** Takes the active row of the list, if there is one. */
  readonly selectFromDropdown?: boolean
  /** Then highlights the label that the text has become. */
  readonly autoHighlightLabel?: boolean
}

/**
 * Adds to the labels what keys do: they lead from the text behind the labels, or from the one that is being edited,
 * to other labels and back, and remove and edit what is highlighted. It draws nothing.
 */
export const KeyedLabelsInput = defineComponent({
  extends: EditableLabelsInput,
  emits: eventNames('commit'),
  methods: {
    /** Backspace and Delete remove single labels here. */
    canClearByKey: () => false,
    commit(commit: Commit): void {
      $emit(this, 'commit', commit)
    },
    /** For the text field and for the editor of a label, of which only one is there. */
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
        // The editor is empty, so this removes the label.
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
     * For the labels' own element. Keys that come up from the text or the editor inside only stop here,
     * except Escape with a closed list: it may close the window around.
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
  },
})
