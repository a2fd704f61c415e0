import type { LabelCoord } from './coord-labels.ts'
import { isReferenceToken } from './range-group-token.ts'
import { getParts } from './rewrite-references.ts'
import { tokenizeFormula } from './token-list.ts'
import type { FormulaToken } from './tokens.ts'

/** The reference with its next combination of "$": A1, $A$1, A$1, $A1 and A1 again. */
export function changeRefMode(text: string): string {
  return text
    .split(':')
    .map(part => {
      const [, colMark, letters, rowMark, digits] =
        /^(?:(\$?)([A-Z]+))?(?:(\$?)(\d+))?$/i.exec(part) ?? []
      if (!letters && !digits) return part
      // The column's "$" changes at each step, the row's at every second one.
      const row = digits ? (colMark ? rowMark : toggle(rowMark)) + digits : ''
      return letters ? toggle(colMark) + letters + row : row
    })
    .join(':')
}

/** The token's text without the "$" of its reference. */
export function deabsoluteToken(token: FormulaToken): string {
  if (!isReferenceToken(token) || !token.isRange()) return token.getText()
  return token.getFullSheetName() + token.getValue().replaceAll('$', '')
}

/** Whether the formula means the same cells wherever it is copied. Names and constants do. */
export function isFormulaAbsolute(formula: string): boolean {
  return Array.from(tokenizeFormula(formula)).every(
    token => !isReferenceToken(token) || !token.isRange() || getParts(token).every(isAbsolute),
  )
}

/** Whether a formula in R1C1 form refers to no cell but the one that it stands in. */
export function isSelfRelativeFormula(formula: string): boolean {
  return Array.from(tokenizeFormula(formula, 'R1C1')).every(
    token => !token.isRange() || /^R\[0\]C\[0\](?::R\[0\]C\[0\])?$/.test(token.getText()),
  )
}

function toggle(mark: string | undefined): string {
  return mark ? '' : '$'
}

function isAbsolute({ row, col, isRowAbs, isColAbs }: LabelCoord): boolean {
  return (row === undefined || isRowAbs === true) && (col === undefined || isColAbs === true)
}
