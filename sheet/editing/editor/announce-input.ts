import type { GridInstance } from '../../grid/grid-instance.ts'
import type { CellEditorData } from './cell-editor-data.ts'
import type { CellInput } from './cell-input.ts'

/** Tells those who listen to the grid of keys and clicks in an input, before it deals with them, and notes its focus. */
export function announceInput(grid: GridInstance, input: CellInput, data: CellEditorData): void {
  const { element } = input
  const options = { capture: true }
  element.addEventListener(
    'keydown',
    event => input.isActive && grid.runHooks('onInputKeyDown', input, event),
    options,
  )
  element.addEventListener('click', event => grid.runHooks('onInputClicked', input, event), options)
  element.addEventListener('focus', () => data.setFocusState(true))
  element.addEventListener('blur', () => data.setFocusState(false))
}

/** Tells those who listen to the grid of a new text, which may also change the direction in `data`. */
export function announceText(grid: GridInstance, input: CellInput, data: CellEditorData): void {
  const { formula, textList } = input
  const text = textList.getPlainText()
  data.triggerAutoUpdateDir(text)
  if (formula) {
    grid.runHooks('afterFormatFormula', formula.tokens, input.getSelection()?.start ?? null)
  }
  grid.runHooks('afterRefreshTokens', formula?.tokens ?? null, input)
  announceFormulaMode(grid, formula !== null, data)
  grid.runHooks('inputTextChanged', text)
}

/** Notes in `data` that a text has become a formula, or is none any more, and tells those who listen to the grid. */
export function announceFormulaMode(
  grid: GridInstance,
  isFormulaMode: boolean,
  data: CellEditorData,
): void {
  if (data.isFormulaMode === isFormulaMode) return
  data.setFormulaMode(isFormulaMode)
  grid.runHooks('formulaModeChange', isFormulaMode)
}
