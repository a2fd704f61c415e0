import { isEmptyValue } from '../../shared/empty-value.ts'
import { isFormulaInput } from '../../shared/input-text.ts'
import { errorsByText } from '../../syntax/error-values.ts'
import type { CellModel } from './cell-model.ts'

/** What a cell has until there are formulas: its value, or the result that its file stores. */
export function getStoredValue(cell: CellModel | undefined): unknown {
  if (!cell || isEmptyValue(cell.value)) return null
  const { value } = cell
  if (typeof value === 'object') return value.getText()
  return isFormulaInput(String(value), cell.getCellStyle()) ? getStoredResult(cell) : value
}

/** The result that the file stores for a cell with a formula */
export function getStoredResult(cell: CellModel): unknown {
  const stored = cell.getProperty('storedResult')
  // A formula that is nothing but an error, such as "=#REF!", comes without a result.
  return errorsByText.get(String(stored ?? String(cell.value).slice(1))) ?? stored
}
