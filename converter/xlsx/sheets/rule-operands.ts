import { buildOperatorRuleFormula } from '#sheet/syntax/comparison-formula.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { Area, Corner } from '../area.ts'
import { numberOrText } from '../cells/number-or-text.ts'
import { anyBlock } from '../formulas/fit-block.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import { FormulaTemplate } from '../formulas/formula-template.ts'

/** A constant as it is, a text in quotes, or a formula without "=". */
export type Operand = number | string

const formulaCall = /\b(?:ISFORMULA|FORMULATEXT)\s*\(/i

/** Reads the operands of a sheet's rules. */
export class RuleOperands {
  readonly #formulas: FormulaContext
  readonly #sheetName: string
  #asksForFormulas = false

  constructor(formulas: FormulaContext, sheetName: string) {
    this.#formulas = formulas
    this.#sheetName = sheetName
  }

  /** Whether an operand that was read depends on which cells have formulas, not just on what these give. */
  get asksForFormulas(): boolean {
    return this.#asksForFormulas
  }

  /** The file has the formula for one cell, the engine wants it for another. Undefined where it can't be computed. */
  read(text: string | undefined, { top, left }: Corner, wanted: Corner): Operand | undefined {
    if (text === undefined || text === '') return undefined
    const constant = numberOrText(text)
    if (typeof constant === 'number') return constant
    this.#asksForFormulas ||= formulaCall.test(text)
    const home = { sheetName: this.#sheetName, row: top, col: left }
    // Ranges stand as they are written: rules compute like array formulas.
    return FormulaTemplate.read(text, home, this.#formulas, anyBlock)?.write(
      wanted.top,
      wanted.left,
    )
  }
}

export function firstCellOf({ top, left }: Corner): string {
  return coordToLabel({ row: top, col: left })
}

/** "B2:C5", or "$B$2:$C$5" with "$" as the mark */
export function labelOf({ top, left, bottom, right }: Area, mark: '' | '$' = ''): string {
  const marks = { isRowAbs: mark === '$', isColAbs: mark === '$' }
  const cell = (row: number, col: number) => coordToLabel({ row, col, ...marks })
  const first = cell(top, left)
  return top === bottom && left === right ? first : `${first}:${cell(bottom, right)}`
}

/** The comparison as a formula. Files may leave out the operator, and the second operand. */
export function writeComparison(
  value: string,
  operator: string | undefined,
  f1: Operand,
  f2: Operand = f1,
): string {
  return buildOperatorRuleFormula(operator ?? 'between', value, f1, f2)
}
