import type { ParsedDateTime } from '../../model/locale/parsed-date-time.ts'
import type { EvalContext } from './eval-context.ts'
import type { FunctionTable, OperatorTable } from './formula-function.ts'
import { operatorTable } from './operators.ts'
import { readDate } from './read-date.ts'

/** What formulas of a workbook may say, and what it means. */
export interface FormulaLanguage {
  readonly functions: FunctionTable
  readonly operators: OperatorTable
  /**
   * What a cell holds whose formula hands on an empty one. Where that is 0, empty cells are read as null up to the end
   * of the formula, which tells them from empty texts.
   */
  readonly emptyResult: null | 0
  /** What a "~" before it makes a plain character in conditions and searches */
  readonly escapable: string
  /** The date or time that a text spells */
  readDate(text: string, context: EvalContext): ParsedDateTime | null
}

/** The language of workbooks whose functions aren't loaded: formulas with operators alone can be worked out. */
export const operatorsAlone: FormulaLanguage = {
  functions: new Map(),
  operators: operatorTable,
  emptyResult: null,
  escapable: '*?',
  readDate: (text, context) => readDate(text, context.getLocale()),
}
