import type { FormulaLanguage } from '../evaluate/formula-language.ts'
import { operatorTable } from '../evaluate/operators.ts'
import { functionTable } from './function-table.ts'

/** That of workbooks that are made here. */
export const language: FormulaLanguage = {
  functions: functionTable,
  operators: operatorTable,
  emptyResult: null,
}
