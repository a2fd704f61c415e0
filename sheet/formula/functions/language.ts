import { type FormulaLanguage, operatorsAlone } from '../evaluate/formula-language.ts'
import { functionTable } from './function-table.ts'

/** What formulas mean in workbooks that are made here */
export const language: FormulaLanguage = { ...operatorsAlone, functions: functionTable }
