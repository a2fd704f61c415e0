import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import { colCount, rowCount } from '../sheet-size.ts'
import type { TokenStack } from './token-stack.ts'

/** The cell that comes next. `place` is given where relative cells count from there. */
export function writeCell(formula: TokenStack, place?: CellPlace): string {
  const row = formula.u16()
  return labelOf(row, formula.u16(), place)
}

/** The same for a range, which may be whole rows or columns. */
export function writeArea(formula: TokenStack, place?: CellPlace): string {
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
export function writeSheet(formula: TokenStack): string {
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
