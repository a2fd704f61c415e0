import type { FilledCells } from '#sheet/model/workbook/snapshot.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { emptyText, plainResult } from './cell-values.ts'
import type { SettledCell } from './settled-cell.ts'
import { centered, withOwnFormat } from './style-by-value.ts'

/** Stands for an error of which the file doesn't say the kind. */
export const someError = '#VALUE!'

/**
 * Puts a formula, as the engine reads it, in the place of its stored result, which is shown until the engine has
 * its own. The result `stands` where it is right until a cell that the formula reads changes. `block` is what the
 * formula fills, if more than its cell.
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
  // The file says that there was an error, but not which. It is shown even where the engine finds none.
  if (stands && isError && !hasResult) {
    entry.v = `=LET(found_,${formula},IF(ISERROR(found_),found_,${someError}))`
  }
  if (block) entry.b = block
  if (v === undefined || typeof v === 'object') return
  entry.r = v === emptyText ? '' : plainResult(v, isError)
  if (stands && hasResult) entry.k = true
}

/** Puts an error in the place of a formula that can't be computed. */
export function showError({ entry }: SettledCell, error: string, styles: CellStyles): void {
  entry.s = centered(styles, entry.s)
  entry.v = `=${error}`
}
