/*
 * Turns the formula of one OpenDocument cell into the formula element of a modern sheet. The
 * stored text is converted first; a matrix formula also gets the range that it fills.
 */
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { type CellPlace, formulaXml } from '../../xlsx/sheet-xml.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { convertFormula, readsOtherFiles } from './formula.ts'
import { readCount } from './read-count.ts'

/** Empty for a cell without a formula, or with one that only its stored result can stand for. */
export function cellFormulaXml({ attributes }: XmlElement, { row, col }: CellPlace): string {
  const stored = attributes['table:formula']
  if (stored === undefined || readsOtherFiles(stored)) return ''
  const formula = convertFormula(stored)
  const filledCols = attributes['table:number-matrix-columns-spanned']
  if (filledCols === undefined) return formulaXml(formula)
  const rows = readCount(attributes['table:number-matrix-rows-spanned'], sheetLimits.rows - row)
  // The end belongs to the range, hence the 1 taken off: 2 rows from row 4 end at row 5.
  const end = { row: row + rows - 1, col: col + readCount(filledCols, sheetLimits.cols - col) - 1 }
  return formulaXml(formula, ` t="array" ref="${coordToLabel({ row, col })}:${coordToLabel(end)}"`)
}
