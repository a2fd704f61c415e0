import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { RecordReader } from '../record-reader.ts'
import type { NameRecord, WorkbookGlobals } from '../workbook-globals.ts'
import { functionTable, namedFunction } from './function-table.ts'

/** The cell whose formula it is: shared formulas count from there. */
export interface FormulaPlace {
  readonly row: number
  readonly col: number
}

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

/** Cells per side of a sheet in such files. */
const rowCount = 65_536
const colCount = 256
/** Letters, and values of an array in them. Spreadsheet programs take formulas of 8192. */
const longestText = 100_000

/**
 * Writes a formula as modern files do, without "=". Throws for what can't be written: the stored result must
 * do then.
 */
export function writeFormula(
  { size, record }: StoredFormula,
  place: FormulaPlace,
  globals: WorkbookGlobals,
): string {
  const text = new TokenWriter(record.bytes(size), place, globals).write()
  return text.replaceAll(arrayMark, () => readArray(record))
}

/** Stands for a constant array until its values are read. Never part of a formula. */
const arrayMark = '\u0000'

/** The file has operands and operators in the order in which they are computed. */
class TokenWriter {
  readonly place: FormulaPlace
  readonly globals: WorkbookGlobals
  readonly #view: DataView
  readonly #stack: string[] = []
  #at = 0

  constructor(bytes: Uint8Array, place: FormulaPlace, globals: WorkbookGlobals) {
    this.place = place
    this.globals = globals
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  }

  write(): string {
    while (this.#at < this.#view.byteLength) {
      const code = this.u8()
      // Operands come in three classes, which differ only in what the program does with them.
      const token = code >= 0x40 ? (code & 0x1f) | 0x20 : code
      const write = tokenWriters.get(token)
      if (!write) throw new Error(`The token ${token} is unknown.`)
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

export const errorToken = 0x1c

type WriteToken = (formula: TokenWriter) => void

const binary = (sign: string): WriteToken => {
  return formula => {
    const right = formula.pop()
    formula.push(formula.pop() + sign + right)
  }
}

const tokenWriters: ReadonlyMap<number, WriteToken> = new Map<number, WriteToken>([
  ...['+', '-', '*', '/', '^', '&', '<', '<=', '=', '>=', '>', '<>', ' ', ',', ':'].map(
    (sign, index): [number, WriteToken] => [index + 3, binary(sign)],
  ),
  [0x12, formula => formula.push(`+${formula.pop()}`)],
  [0x13, formula => formula.push(`-${formula.pop()}`)],
  [0x14, formula => formula.push(`${formula.pop()}%`)],
  [0x15, formula => formula.push(`(${formula.pop()})`)],
  // An argument that is left out.
  [0x16, formula => formula.push('')],
  [0x17, writeText],
  [0x19, writeHint],
  [errorToken, formula => formula.push(errorTexts.get(formula.u8()) ?? '#N/A')],
  [0x1d, formula => formula.push(formula.u8() ? 'TRUE' : 'FALSE')],
  [0x1e, formula => formula.push(String(formula.u16()))],
  [0x1f, formula => formula.push(String(formula.f64()))],
  [
    0x20,
    formula => {
      formula.skip(7)
      formula.push(arrayMark)
    },
  ],
  [0x21, formula => writeCall(formula, formula.u16())],
  [
    0x22,
    formula => {
      const count = formula.u8() & 0x7f
      writeCall(formula, formula.u16() & 0x7fff, count)
    },
  ],
  [
    0x23,
    formula => {
      const name = formula.globals.names[formula.u16() - 1]
      formula.skip(2)
      if (!name || name.isBuiltIn || isLost(name)) throw new Error('A name is unknown.')
      formula.push(name.name)
    },
  ],
  [0x24, formula => formula.push(writeCell(formula))],
  [0x25, formula => formula.push(writeArea(formula))],
  // The tokens after it find an area.
  [0x29, formula => formula.skip(2)],
  [0x2a, writeLostCells(4)],
  [0x2b, writeLostCells(8)],
  [0x2c, formula => formula.push(writeCell(formula, formula.place))],
  [0x2d, formula => formula.push(writeArea(formula, formula.place))],
  [
    0x39,
    formula => {
      const { references, books } = formula.globals.external
      const book = books[references[formula.u16()]?.book ?? -1]
      const name = book?.names[formula.u16() - 1]
      formula.skip(2)
      if (!name) throw new Error('A name is unknown.')
      formula.push(name)
    },
  ],
  [0x3a, formula => formula.push(writeSheet(formula) + writeCell(formula))],
  [0x3b, formula => formula.push(writeSheet(formula) + writeArea(formula))],
  [0x3c, writeLostCells(6)],
  [0x3d, writeLostCells(10)],
])

/**
 * Programs store an error for what such files can't say: only the results tell it. Newer functions, which are
 * names with an error, too, are all said by their names.
 */
function isLost({ name, formulaSize, openFormula }: NameRecord): boolean {
  return !name.startsWith('_xlfn.') && formulaSize > 0 && openFormula().u8() === errorToken
}

function writeText(formula: TokenWriter): void {
  const length = formula.u8()
  const isWide = (formula.u8() & 1) !== 0
  const codes = Array.from({ length }, () => (isWide ? formula.u16() : formula.u8()))
  formula.push(quote(String.fromCharCode(...codes)))
}

function quote(text: string): string {
  return `"${text.replaceAll('"', '""')}"`
}

/** Tells the program how to go on; only the sum of one operand is written this way. */
function writeHint(formula: TokenWriter): void {
  const kind = formula.u8()
  const data = formula.u16()
  if (kind & 0x04) formula.skip(2 * (data + 1))
  if (kind & 0x10) formula.call('SUM', [formula.pop()])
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

function writeLostCells(size: number): WriteToken {
  return formula => {
    formula.skip(size)
    formula.push('#REF!')
  }
}

function writeCell(formula: TokenWriter, place?: FormulaPlace): string {
  const row = formula.u16()
  return labelOf(row, formula.u16(), place)
}

function writeArea(formula: TokenWriter, place?: FormulaPlace): string {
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
    if (type === itemType.text) return quote(record.text(record.u16()))
    const value = record.u8()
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
function labelOf(row: number, colBits: number, place: FormulaPlace | undefined): string {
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
