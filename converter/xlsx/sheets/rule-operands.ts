import { columnIndexToLabel } from '#sheet/syntax/labels.ts'
import type { Area, Corner } from '../area.ts'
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
  #askForFormulas = false

  constructor(formulas: FormulaContext, sheetName: string) {
    this.#formulas = formulas
    this.#sheetName = sheetName
  }

  /** Whether some depend on where there are formulas, not just on what these give. */
  get askForFormulas(): boolean {
    return this.#askForFormulas
  }

  /** The file has the formula for one cell, the engine wants it for another. Undefined where it can't be computed. */
  read(text: string | undefined, { top, left }: Corner, wanted: Corner): Operand | undefined {
    if (text === undefined || text === '') return undefined
    const number = Number(text)
    if (text.trim() !== '' && !Number.isNaN(number)) return number
    this.#askForFormulas ||= formulaCall.test(text)
    const home = { sheetName: this.#sheetName, row: top, col: left }
    // Ranges stand as they are written: rules compute like array formulas.
    return FormulaTemplate.read(text, home, this.#formulas, anyBlock)?.write(
      wanted.top,
      wanted.left,
    )
  }
}

export function firstCellOf({ top, left }: Corner): string {
  return columnIndexToLabel(left) + (top + 1)
}

export function labelOf({ top, left, bottom, right }: Area, mark = ''): string {
  const cell = (row: number, col: number) => `${mark}${columnIndexToLabel(col)}${mark}${row + 1}`
  const first = cell(top, left)
  return top === bottom && left === right ? first : `${first}:${cell(bottom, right)}`
}

const signs: ReadonlyMap<string, string> = new Map([
  ['equal', '='],
  ['notEqual', '<>'],
  ['lessThan', '<'],
  ['lessThanOrEqual', '<='],
  ['greaterThan', '>'],
  ['greaterThanOrEqual', '>='],
])

/** The comparison as a formula. */
export function writeComparison(
  value: string,
  operator: string | undefined,
  f1: Operand,
  f2: Operand | undefined,
): string {
  const sign = signs.get(operator ?? '')
  if (sign) return `${value}${sign}(${f1})`
  const isBetween = `AND(${value}>=(${f1}),${value}<=(${f2 ?? f1}))`
  return operator === 'notBetween' ? `NOT(${isBetween})` : isBetween
}
