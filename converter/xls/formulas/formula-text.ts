import { viewOf } from '#common/view-of.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { quoteFormulaString } from '#sheet/syntax/string-literal.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import type { RecordReader } from '../record-reader.ts'
import { colCount, rowCount } from '../sheet-size.ts'
import type { NameRecord, WorkbookGlobals } from '../workbook-globals.ts'
import { functionTable, namedFunction } from './function-table.ts'

interface StoredFormula {
  /** bytes of its tokens; the values of constant arrays follow them */
  readonly size: number
  readonly record: RecordReader
}

export const errorTexts: ReadonlyMap<number, string> = new Map([
  [0x00, '#NULL!'],
  [0x07, '#DIV/0!'],
  [0x0f, '#VALUE!'],
  [0x17, '#REF!'],
  [0x1d, '#NAME?'],
  [0x24, '#NUM!'],
  [0x2a, '#N/A'],
])

/** Letters of a formula, and values of an array in it. Spreadsheet programs take no more than 8192 letters. */
const longestText = 100_000

/**
 * Writes a formula as modern files do, without "=". Shared ones count from `place`, the cell whose formula it
 * is. Throws for what can't be written: the stored result must do then.
 */
export function writeFormula(
  { size, record }: StoredFormula,
  place: CellPlace,
  globals: WorkbookGlobals,
): string {
  const text = new TokenWriter(record.bytes(size), place, globals).write()
  return text.replaceAll(arrayMark, () => readArray(record))
}

/** Stands for a constant array until its values are read. Never part of a formula. */
const arrayMark = '\u0000'

/**
 * Writes the tokens of a formula, which stand in the order in which they are computed: "1 + 2" is stored as 1, 2, +.
 */
class TokenWriter {
  readonly place: CellPlace
  readonly globals: WorkbookGlobals
  readonly #view: DataView
  readonly #stack: string[] = []
  #at = 0

  constructor(bytes: Uint8Array, place: CellPlace, globals: WorkbookGlobals) {
    this.place = place
    this.globals = globals
    this.#view = viewOf(bytes)
  }

  write(): string {
    while (this.#at < this.#view.byteLength) {
      const code = this.u8()
      // Operands come in three classes, which differ only in what the program does with them.
      const kind = code >= 0x40 ? (code & 0x1f) | 0x20 : code
      const write = tokenWriters.get(kind)
      if (!write) throw new Error(`The token ${kind} is unknown.`)
      write(this)
    }
    if (this.#stack.length !== 1) throw new Error('A formula has no end.')
    return this.#stack[0]!
  }

  u8(): number {
    return this.#view.getUint8(this.#at++)
  }

  u16(): number {
    this.#at += 2
    return this.#view.getUint16(this.#at - 2, true)
  }

  f64(): number {
    this.#at += 8
    return this.#view.getFloat64(this.#at - 8, true)
  }

  skip(count: number): void {
    this.#at += count
  }

  push(text: string): void {
    if (text.length > longestText) throw new Error('A formula is too long.')
    this.#stack.push(text)
  }

  pop(): string {
    const top = this.#stack.pop()
    if (top === undefined) throw new Error('An operand is missing.')
    return top
  }

  popAll(count: number): string[] {
    return Array.from({ length: count }, () => this.pop()).reverse()
  }

  call(name: string, args: readonly string[]): void {
    this.push(`${name}(${args.join(',')})`)
  }
}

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

type WriteToken = (formula: TokenWriter) => void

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
  [token.error, formula => formula.push(errorTexts.get(formula.u8()) ?? '#N/A')],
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

function writeText(formula: TokenWriter): void {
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
function writeHint(formula: TokenWriter): void {
  const kind = formula.u8()
  const count = formula.u16()
  if (kind & hintFlag.choice) formula.skip(2 * (count + 1))
  if (kind & hintFlag.sum) formula.call('SUM', [formula.pop()])
}

function writeCall(formula: TokenWriter, id: number, count?: number): void {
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

function writeCell(formula: TokenWriter, place?: CellPlace): string {
  const row = formula.u16()
  return labelOf(row, formula.u16(), place)
}

function writeArea(formula: TokenWriter, place?: CellPlace): string {
  const [top, bottom] = [formula.u16(), formula.u16()]
  const [left, right] = [formula.u16(), formula.u16()]
  const [from, to] = [labelOf(top, left, place), labelOf(bottom, right, place)]
  if (top === 0 && bottom === rowCount - 1) {
    return `${from.replace(/\$?\d+$/, '')}:${to.replace(/\$?\d+$/, '')}`
  }
  if ((left & 0xff) === 0 && (right & 0xff) === colCount - 1) {
    return `${from.replace(/^\$?[A-Z]+/, '')}:${to.replace(/^\$?[A-Z]+/, '')}`
  }
  return `${from}:${to}`
}

/** The kinds of values in a constant array; all others are empty. */
const itemType = { number: 1, text: 2, boolean: 4, error: 16 } as const

function readArray(record: RecordReader): string {
  const cols = record.u8() + 1
  const rows = record.u16() + 1
  if (cols * rows > longestText) throw new Error('An array is too large.')
  const readItem = (): string => {
    const type = record.u8()
    if (type === itemType.number) return String(record.f64())
    if (type === itemType.text) return quoteFormulaString(record.text(record.u16()))
    const value = record.u8()
    // unused
    record.skip(7)
    if (type === itemType.boolean) return value ? 'TRUE' : 'FALSE'
    return type === itemType.error ? (errorTexts.get(value) ?? '#N/A') : '""'
  }
  const lines = Array.from({ length: rows }, () => Array.from({ length: cols }, readItem).join(','))
  return `{${lines.join(';')}}`
}

const relativeRowFlag = 0x8000
const relativeColFlag = 0x4000

/** With a place, what is relative counts from there, around the edges of the sheet. */
function labelOf(row: number, colBits: number, place: CellPlace | undefined): string {
  const isRowAbs = (colBits & relativeRowFlag) === 0
  const isColAbs = (colBits & relativeColFlag) === 0
  const col = colBits & 0xff
  return coordToLabel({
    row: place && !isRowAbs ? (row + place.row) % rowCount : row,
    col: place && !isColAbs ? (col + place.col) % colCount : col,
    isRowAbs,
    isColAbs,
  })
}

/** Throws for cells of another workbook: they aren't here. */
function writeSheet(formula: TokenWriter): string {
  const { external, sheets } = formula.globals
  const reference = external.references[formula.u16()]
  const first = reference && sheets[reference.first]?.name
  const last = reference && sheets[reference.last]?.name
  if (!first || !last || !external.books[reference.book]?.isOwn) {
    throw new Error('A sheet is missing.')
  }
  const name = first === last ? first : `${first}:${last}`
  return `'${name.replaceAll("'", "''")}'!`
}
