import type { FunctionTable, OperatorTable } from './formula-function.ts'
import { operatorTable } from './operators.ts'

/** What formulas of a workbook may say, and what it means. */
export interface FormulaLanguage {
  readonly functions: FunctionTable
  readonly operators: OperatorTable
  /** What a cell holds whose formula hands on an empty one. */
  readonly emptyResult: null | 0
}

/** For as long as nobody can call any function. */
export const operatorsAlone: FormulaLanguage = {
  functions: new Map(),
  operators: operatorTable,
  emptyResult: null,
}
