import type { GridInstance } from '../../grid/grid-instance.ts'
import type { CellEditorData } from './cell-editor-data.ts'
import type { CellInput } from './cell-input.ts'

/** Tells those who listen to the grid of keys and clicks in an input, before it deals with them. */
export function announceInput(hot: GridInstance, input: CellInput, data: CellEditorData): void {
  const { element } = input
  const options = { capture: true }
  element.addEventListener(
    'keydown',
    event => input.isActive && hot.runHooks('onInputKeyDown', input, event),
    options,
  )
  element.addEventListener('click', event => hot.runHooks('onInputClicked', input, event), options)
  element.addEventListener('focus', () => data.setFocusState(true))
  element.addEventListener('blur', () => data.setFocusState(false))
}

/** Tells them of a new text. */
export function announceText(hot: GridInstance, input: CellInput, data: CellEditorData): void {
  const { formula, textList } = input
  const text = textList.getPlainText()
  data.triggerAutoUpdateDir(text)
  if (formula) {
    hot.runHooks('afterFormatFormula', formula.tokens, input.getSelection()?.start ?? null)
  }
  hot.runHooks('afterRefreshTokens', formula?.tokens ?? null, input)
  announceFormulaMode(hot, formula !== null, data)
  hot.runHooks('inputTextChanged', text)
}

export function announceFormulaMode(
  hot: GridInstance,
  isFormulaMode: boolean,
  data: CellEditorData,
): void {
  if (data.isFormulaMode === isFormulaMode) return
  data.setFormulaMode(isFormulaMode)
  hot.runHooks('formulaModeChange', isFormulaMode)
}
