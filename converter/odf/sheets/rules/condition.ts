import { coordToLabel, labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { convertFormula } from '../formula.ts'

/** A test of cells, such as "between(1;5)" or "<500". */
export interface Condition {
  /** "compare" for a comparison with one value */
  readonly name: string
  /** Whether the length of the cell's text is compared, not what it holds. */
  readonly isOfLength: boolean
  readonly operator?: string
  /** formulas as modern files have them */
  readonly operands: readonly string[]
}

/** What modern files call comparisons */
export const operators: ReadonlyMap<string, string> = new Map([
  ['=', 'equal'],
  ['!=', 'notEqual'],
  ['<>', 'notEqual'],
  ['<', 'lessThan'],
  ['<=', 'lessThanOrEqual'],
  ['>', 'greaterThan'],
  ['>=', 'greaterThanOrEqual'],
])

/** How far the first cell that a rule holds for lies from the one that it is written for. */
export interface Shift {
  readonly rows: number
  readonly cols: number
}

export const noShift: Shift = { rows: 0, cols: 0 }

/** Undefined for a test that can't be read. "cell-content()<5" is the same as "<5": modern rules test their cell anyway. */
export function readCondition(text: string, shift: Shift): Condition | undefined {
  const isOfLength = /^\s*cell-content-text-length\b/.test(text)
  const test = text.trim().replace(/^cell-content(?:-text-length)?\(\)/, '')
  const comparison = /^(!=|<>|<=|>=|=|<|>)(.*)$/s.exec(test)
  const write = (formula: string) => convertFormula(shiftReferences(formula.trim(), shift))
  if (comparison) {
    const [, sign = '', operand = ''] = comparison
    const operands = [write(operand)]
    return { name: 'compare', isOfLength, operator: operators.get(sign), operands }
  }
  const [, name, inner = ''] = /^([a-z-]+)(?:\((.*)\))?$/s.exec(test) ?? []
  if (name === undefined) return undefined
  return {
    name: name.replace(/^cell-content-(?:is-|text-length-is-)?/, ''),
    isOfLength,
    operands: splitOperands(inner).map(write),
  }
}

/** Splits at ";" and ",", except within texts, references and parentheses. */
function splitOperands(text: string): string[] {
  const operands: string[] = []
  let [depth, start] = [0, 0]
  for (const { 0: token, index } of text.matchAll(/"(?:[^"]|"")*"|\[[^\]]*(?:\]|$)|[(){};,]/g)) {
    if (token === '(' || token === '{') depth += 1
    else if (token === ')' || token === '}') depth -= 1
    else if ((token === ';' || token === ',') && depth === 0) {
      operands.push(text.slice(start, index))
      start = index + 1
    }
  }
  const last = text.slice(start)
  return last.trim() === '' ? operands : [...operands, last]
}

/** Moves the references that aren't fixed: "[.A1]" two rows further down is "[.A3]". */
function shiftReferences(formula: string, { rows, cols }: Shift): string {
  if (rows === 0 && cols === 0) return formula
  return formula.replace(
    /"(?:[^"]|"")*"|\.(\$?[A-Z]{1,3}\$?\d+)(?=[:\]])/g,
    (whole, label?: string) => {
      if (label === undefined) return whole
      const cell = labelToCoord(label)
      const moved = (at: number | undefined, isFixed: boolean | undefined, by: number) =>
        at === undefined ? undefined : Math.max(0, at + (isFixed ? 0 : by))
      return `.${coordToLabel({
        ...cell,
        row: moved(cell.row, cell.isRowAbs, rows),
        col: moved(cell.col, cell.isColAbs, cols),
      })}`
    },
  )
}
