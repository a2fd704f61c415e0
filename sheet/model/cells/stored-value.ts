import { isEmptyValue } from '../../shared/empty-value.ts'
import { isFormulaInput } from '../../shared/input-text.ts'
import { errorsByText } from '../../syntax/error-values.ts'
import type { CellModel } from './cell-model.ts'

/** What a cell has until there are formulas: its value, or the result that its file stores. */
export function getStoredValue(cell: CellModel | undefined): unknown {
  const value = cell?.value
  if (isEmptyValue(value)) return null
  if (typeof value === 'object') return value.getText()
  return isFormulaInput(String(value), cell!.getCellStyle()) ? getStoredResult(cell!) : value
}

/** The result that the file stores for a cell with a formula */
export function getStoredResult(cell: CellModel): unknown {
  // An error that stands in a cell by itself is a formula, too.
  const result = cell.getProperty('storedResult') ?? String(cell.value).slice(1)
  return errorsByText.get(String(result)) ?? cell.getProperty('storedResult')
}
