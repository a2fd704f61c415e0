import type { Sheet } from '../model/cells/sheet.ts'
import type { ComputingWorkbook, Workbook } from '../model/workbook/workbook.ts'
import type { FormulaDepManager } from './depend/dependency-manager.ts'

/*
 * For what formulas bring along, and for what changes workbooks, which all compute. Whoever else needs formulas has to
 * ask `canCompute`: they may not be loaded yet.
 */

export function asComputing(workbook: Workbook): ComputingWorkbook {
  return workbook as ComputingWorkbook
}

export function dependenciesOf(sheet: Sheet): FormulaDepManager {
  return sheet.getFormulaDepManager()!
}
