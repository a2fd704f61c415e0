import { shallowReactive } from 'vue'
import { getTextDirection, type TextDirection } from '#common/text/characters/text-direction.ts'

/** What a host may follow of the editor, such as for its buttons. */
export class CellEditorData {
  autoUpdateDir = true
  isFormulaMode = false
  isOpened = false
  isFocused = false
  lastDirection: TextDirection = 'ltr'

  static create(): CellEditorData {
    return shallowReactive(new CellEditorData())
  }

  /** Formulas read from left to right everywhere. */
  get direction(): TextDirection {
    return this.isFormulaMode ? 'ltr' : this.lastDirection
  }

  /** An automatic direction follows the text from then on. */
  setBidi(direction: TextDirection, isAutomatic = false): void {
    this.lastDirection = direction
    this.autoUpdateDir = isAutomatic
  }

  triggerAutoUpdateDir(text: string): void {
    if (this.autoUpdateDir) this.lastDirection = getTextDirection(text)
  }

  setFormulaMode(isFormulaMode: boolean): void {
    this.isFormulaMode = isFormulaMode
  }

  setFocusState(isFocused: boolean): void {
    this.isFocused = isFocused
  }

  setOpenState(isOpened: boolean): void {
    this.isOpened = isOpened
  }
}
