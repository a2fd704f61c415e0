import { type FormulaLanguage, operatorsAlone } from '../evaluate/formula-language.ts'
import { functionTable } from './function-table.ts'

/** That of workbooks that are made here. */
export const language: FormulaLanguage = { ...operatorsAlone, functions: functionTable }
