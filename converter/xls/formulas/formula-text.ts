import { quoteFormulaString } from '#sheet/syntax/string-literal.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import type { RecordReader } from '../record-reader.ts'
import type { NameRecord, WorkbookGlobals } from '../workbook-globals.ts'
import { readArray } from './constant-array.ts'
import { errorText } from './error-texts.ts'
import { functionTable, namedFunction } from './function-table.ts'
import { writeArea, writeCell, writeSheet } from './references.ts'
import { TokenStack } from './token-stack.ts'

interface StoredFormula {
  /** bytes of its tokens; the values of constant arrays follow them */
  readonly size: number
  readonly record: RecordReader
}

/**
 * Writes a formula as modern files do, without "=". Shared ones count from `place`, the cell whose formula it
 * is. Throws for what can't be written: the stored result must do then.
 */
export function writeFormula(
  { size, record }: StoredFormula,
  place: CellPlace,
  globals: WorkbookGlobals,
): string {
  const formula = new TokenStack(record.bytes(size), place, globals)
  while (!formula.isAtEnd) writeToken(formula)
  return formula.text.replaceAll(arrayMark, () => readArray(record))
}

function writeToken(formula: TokenStack): void {
  const code = formula.u8()
  // Operands come in three classes, which differ only in what the program does with them.
  const kind = code >= 0x40 ? (code & 0x1f) | 0x20 : code
  const write = tokenWriters.get(kind)
  if (!write) throw new Error(`The token ${kind} is unknown.`)
  write(formula)
}

/** Stands for a constant array until its values are read. Never part of a formula. */
const arrayMark = '\u0000'

/** The numbers of tokens, in their first class. Operators follow each other. */
export const token = {
  firstOperator: 0x03,
  plus: 0x12,
  minus: 0x13,
  percent: 0x14,
  parentheses: 0x15,
  missingArgument: 0x16,
  text: 0x17,
  hint: 0x19,
  error: 0x1c,
  boolean: 0x1d,
  wholeNumber: 0x1e,
  number: 0x1f,
  array: 0x20,
  call: 0x21,
  /** of a function that takes more or fewer arguments: the token says how many */
  callOfSome: 0x22,
  name: 0x23,
  cell: 0x24,
  area: 0x25,
  foundArea: 0x29,
  lostCell: 0x2a,
  lostArea: 0x2b,
  /** in a shared formula: counted from the cell that uses it */
  movingCell: 0x2c,
  movingArea: 0x2d,
  otherName: 0x39,
  cellOfSheet: 0x3a,
  areaOfSheet: 0x3b,
  lostCellOfSheet: 0x3c,
  lostAreaOfSheet: 0x3d,
} as const

type WriteToken = (formula: TokenStack) => void

const binary = (sign: string): WriteToken => {
  return formula => {
    const right = formula.pop()
    formula.push(formula.pop() + sign + right)
  }
}

const tokenWriters: ReadonlyMap<number, WriteToken> = new Map<number, WriteToken>([
  ...['+', '-', '*', '/', '^', '&', '<', '<=', '=', '>=', '>', '<>', ' ', ',', ':'].map(
    (sign, index): [number, WriteToken] => [token.firstOperator + index, binary(sign)],
  ),
  [token.plus, formula => formula.push(`+${formula.pop()}`)],
  [token.minus, formula => formula.push(`-${formula.pop()}`)],
  [token.percent, formula => formula.push(`${formula.pop()}%`)],
  [token.parentheses, formula => formula.push(`(${formula.pop()})`)],
  // An argument that is left out.
  [token.missingArgument, formula => formula.push('')],
  [token.text, writeText],
  [token.hint, writeHint],
  [token.error, formula => formula.push(errorText(formula.u8()))],
  [token.boolean, formula => formula.push(formula.u8() ? 'TRUE' : 'FALSE')],
  [token.wholeNumber, formula => formula.push(String(formula.u16()))],
  [token.number, formula => formula.push(String(formula.f64()))],
  [
    token.array,
    formula => {
      // unused
      formula.skip(7)
      formula.push(arrayMark)
    },
  ],
  [token.call, formula => writeCall(formula, formula.u16())],
  [
    token.callOfSome,
    formula => {
      // The highest bits only mean something in macros.
      const count = formula.u8() & 0x7f
      writeCall(formula, formula.u16() & 0x7fff, count)
    },
  ],
  [
    token.name,
    formula => {
      const name = formula.globals.names[formula.u16() - 1]
      // unused
      formula.skip(2)
      if (!name || name.isBuiltIn || isLost(name)) throw new Error('A name is unknown.')
      formula.push(name.name)
    },
  ],
  [token.cell, formula => formula.push(writeCell(formula))],
  [token.area, formula => formula.push(writeArea(formula))],
  // An area that the tokens behind it work out; only their size is said here.
  [token.foundArea, formula => formula.skip(2)],
  [token.lostCell, writeLostCells(4)],
  [token.lostArea, writeLostCells(8)],
  [token.movingCell, formula => formula.push(writeCell(formula, formula.place))],
  [token.movingArea, formula => formula.push(writeArea(formula, formula.place))],
  [
    token.otherName,
    formula => {
      const { references, books } = formula.globals.external
      const book = books[references[formula.u16()]?.book ?? -1]
      const name = book?.names[formula.u16() - 1]
      // unused
      formula.skip(2)
      if (!name) throw new Error('A name is unknown.')
      formula.push(name)
    },
  ],
  [token.cellOfSheet, formula => formula.push(writeSheet(formula) + writeCell(formula))],
  [token.areaOfSheet, formula => formula.push(writeSheet(formula) + writeArea(formula))],
  [token.lostCellOfSheet, writeLostCells(6)],
  [token.lostAreaOfSheet, writeLostCells(10)],
])

/**
 * Whether a name stands for an error, which programs store for what such files can't say: only results tell what it
 * was. Newer functions are stored as such names, too, but their names say all.
 */
function isLost({ name, formulaSize, openFormula }: NameRecord): boolean {
  return !name.startsWith('_xlfn.') && formulaSize > 0 && openFormula().u8() === token.error
}

function writeText(formula: TokenStack): void {
  const length = formula.u8()
  const isWide = (formula.u8() & 1) !== 0
  const codes = Array.from({ length }, () => (isWide ? formula.u16() : formula.u8()))
  formula.push(quoteFormulaString(String.fromCharCode(...codes)))
}

/**
 * A choice among several operands has a list of their places behind it. The sum of one operand is written as a hint.
 */
const hintFlag = { choice: 0x04, sum: 0x10 } as const

/** Reads what helps programs to compute. */
function writeHint(formula: TokenStack): void {
  const kind = formula.u8()
  const count = formula.u16()
  if (kind & hintFlag.choice) formula.skip(2 * (count + 1))
  if (kind & hintFlag.sum) formula.call('SUM', [formula.pop()])
}

function writeCall(formula: TokenStack, id: number, count?: number): void {
  if (id === namedFunction && count) {
    const [name, ...args] = formula.popAll(count)
    formula.call(name!, args)
    return
  }
  const known = functionTable.get(id)
  const argumentCount = count ?? known?.argumentCount
  if (!known || argumentCount === undefined) throw new Error(`The function ${id} is unknown.`)
  formula.call(known.name, formula.popAll(argumentCount))
}

/** `size` is that of the reference, in bytes. */
function writeLostCells(size: number): WriteToken {
  return formula => {
    formula.skip(size)
    formula.push('#REF!')
  }
}
