import type { FormulaLanguage } from '../../evaluate/formula-language.ts'
import { fileFunctionTable } from './file-function-table.ts'
import { fileOperators } from './operators.ts'
import { readFileDate } from './read-file-date.ts'

/** What formulas mean in workbooks that come from files */
export const fileLanguage: FormulaLanguage = {
  functions: fileFunctionTable,
  operators: fileOperators,
  emptyResult: 0,
  escapable: '*?~',
  readDate: readFileDate,
}
