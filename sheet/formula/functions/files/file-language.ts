import type { FormulaLanguage } from '../../evaluate/formula-language.ts'
import { operatorTable } from '../../evaluate/operators.ts'
import { fileFunctionTable } from './file-function-table.ts'

/** That of workbooks whose formulas come from files. */
export const fileLanguage: FormulaLanguage = {
  functions: fileFunctionTable,
  operators: operatorTable,
  emptyResult: null,
}
