import type { Sheet } from '../model/cells/sheet.ts'
import type { ComputingWorkbook, Workbook } from '../model/workbook/workbook.ts'
import type { FormulaDepManager } from './depend/dependency-manager.ts'

/*
 * For code that only runs where formulas are loaded: that of the formulas themselves, and that which changes workbooks.
 * Whoever else needs formulas has to ask `canCompute`.
 */

export function asComputing(workbook: Workbook): ComputingWorkbook {
  return workbook as ComputingWorkbook
}

export function dependenciesOf(sheet: Sheet): FormulaDepManager {
  return sheet.getFormulaDepManager()!
}
