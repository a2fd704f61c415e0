import { shallowReactive } from 'vue'
import { getTextDirection, type TextDirection } from '#common/text/characters/text-direction.ts'

/** What a host may follow of the editor, such as for its buttons. */
export class CellEditorData {
  /** The text itself tells its direction, and changes it while somebody types. */
  autoUpdateDir = true
  isFormulaMode = false
  isOpened = false
  isFocused = false
  /** Of a text that is no formula: as it was set, or last found out */
  lastDirection: TextDirection = 'ltr'

  static create(): CellEditorData {
    return shallowReactive(new CellEditorData())
  }

  /** Formulas read from left to right everywhere. */
  get direction(): TextDirection {
    return this.isFormulaMode ? 'ltr' : this.lastDirection
  }

  /** With `isAutomatic` the direction only holds until the text changes. */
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
