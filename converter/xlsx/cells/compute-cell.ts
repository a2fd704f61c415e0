import { namedErrors } from '#sheet/formula/syntax/named-errors.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { type CellEntry, emptyText } from './cell-values.ts'
import { emptyAsZero } from './empty-results.ts'
import { withOwnFormat } from './formula-style.ts'
import type { SettledCell, SettledSheet } from './unsettled-formulas.ts'

/** In a block with results, each cell works out the whole block for its own part. */
const mostCells = 100
/** Larger ones can't be kept to their cells. */
const mostKeptTogether = 10_000

/**
 * Puts a formula, as the engine reads it, in the place of its stored result, which is shown until the engine has
 * its own. It `stands` where it can only have changed with what the formula reads. Answers whether it did.
 */
export function computeCell(
  cell: SettledCell,
  formula: string,
  stands: boolean,
  sheet: SettledSheet,
  styles: CellStyles,
): boolean {
  const { block } = cell.formula
  if (!block || !cell.hasResult) {
    const text = cell.isZero && !block ? emptyAsZero(formula) : formula
    putFormula(cell.entry, text, stands && cell.hasResult, styles)
    return true
  }
  const height = block.bottom - block.top + 1
  const width = block.right - block.left + 1
  if (height * width > mostCells && stands) return false
  // A formula of one value has it for all cells.
  const isKept = height * width <= mostKeptTogether
  const whole = isKept ? `IF(SEQUENCE(${height},${width}),${formula})` : formula
  if (height * width > mostCells) {
    for (let row = block.top; row <= block.bottom; row++) {
      for (let col = block.left; col <= block.right; col++) {
        const entry = sheet.entryAt(row, col)
        if (entry && entry !== cell.entry) clear(entry)
      }
    }
    putFormula(cell.entry, whole, false, styles)
    return true
  }
  for (let row = 0; row < height; row++) {
    for (let col = 0; col < width; col++) {
      const entry = sheet.entryAt(block.top + row, block.left + col)
      if (entry) putFormula(entry, `INDEX(${whole},${row + 1},${col + 1})`, stands, styles)
    }
  }
  return true
}

/** The result of a formula elsewhere comes here. */
function clear(entry: CellEntry): void {
  delete entry.v
  delete entry.r
}

function putFormula(entry: CellEntry, text: string, stands: boolean, styles: CellStyles): void {
  const { v } = entry
  entry.s = withOwnFormat(styles, entry.s)
  entry.v = `=${text}`
  if (v === undefined || typeof v === 'object') return
  entry.r = readResult(v)
  if (stands) entry.k = true
}

function readResult(value: string | number | boolean): string | number | boolean {
  if (value === emptyText) return ''
  // An error is read as a formula that gives it.
  const isError = typeof value === 'string' && namedErrors.includes(value.slice(1))
  return isError ? value.slice(1) : value
}
