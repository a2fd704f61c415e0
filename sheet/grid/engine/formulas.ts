// What `viewer-features.ts` loads for a workbook that computes, in one piece.
export { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
export { WorkbookFormulas } from '../../formula/workbook-formulas.ts'
