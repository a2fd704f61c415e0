// Together: a workbook that computes needs both.
export { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
export { WorkbookFormulas } from '../../formula/workbook-formulas.ts'
