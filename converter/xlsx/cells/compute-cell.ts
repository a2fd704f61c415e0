import type { FilledCells } from '#sheet/model/workbook/snapshot.ts'
import { namedErrors } from '#sheet/syntax/named-errors.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { emptyText } from './cell-values.ts'
import type { SettledCell } from './settled-cell.ts'
import { centered, withOwnFormat } from './style-by-value.ts'

/** For one whose kind nobody knows. */
export const someError = '#VALUE!'

/**
 * Puts a formula, as the engine reads it, in the place of its stored result, which is shown until the engine has
 * its own. It `stands` where it can only have changed with what the formula reads. The formula fills the `block`.
 */
export function computeCell(
  cell: SettledCell,
  formula: string,
  { stands, block }: { readonly stands: boolean; readonly block: FilledCells | undefined },
  styles: CellStyles,
): void {
  const { entry, hasResult, isError } = cell
  const { v } = entry
  entry.s = withOwnFormat(styles, entry.s)
  entry.v = `=${formula}`
  // Only the kind of the error is missing: where the engine finds none, there was one all the same.
  if (stands && isError && !hasResult) {
    entry.v = `=LET(found_,${formula},IF(ISERROR(found_),found_,${someError}))`
  }
  if (block) entry.b = block
  if (v === undefined || typeof v === 'object') return
  entry.r = readResult(v)
  if (stands && hasResult) entry.k = true
}

/** Of a formula that nobody can compute. */
export function showError({ entry }: SettledCell, error: string, styles: CellStyles): void {
  entry.s = centered(styles, entry.s)
  entry.v = `=${error}`
}

function readResult(value: string | number | boolean): string | number | boolean {
  if (value === emptyText) return ''
  // An error is read as a formula that gives it.
  const isError = typeof value === 'string' && namedErrors.includes(value.slice(1))
  return isError ? value.slice(1) : value
}
