import type { PlacedRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import type { ChangedResults } from './changed-results.ts'
import type { DependentItem } from './dependent-item.ts'
import { FormulaItem } from './formula-item.ts'
import { VectorItem } from './vector-item.ts'

/** Numbers that differ by a smaller share are the same: programs differ in the last digits. */
const tolerance = 1e-12

/** Whether a formula gives what its file stores. Without a stored result it never does. */
export function isSameResult(stored: unknown, result: unknown): boolean {
  if (stored === undefined) return false
  if (Array.isArray(stored) && Array.isArray(result)) {
    return (
      stored.length === result.length && stored.every((one, at) => isSameResult(one, result[at]))
    )
  }
  if (typeof stored !== 'number' || typeof result !== 'number')
    return (stored ?? '') === (result ?? '')
  return Math.abs(stored - result) <= tolerance * Math.max(Math.abs(stored), Math.abs(result))
}

/** The formula gives something else than when the file was stored, so its readers may, too. */
export function tellReaders(item: FormulaItem): void {
  const { sheet } = item
  const tell = (reader: DependentItem) => {
    if (reader instanceof FormulaItem) reader.keepsResult = false
    else if (reader instanceof VectorItem) reader.formulaItems.forEach(tell)
  }
  for (const cell of item.listCells()) {
    sheet.formula?.changedResults.add(cell)
    dependenciesOf(sheet).forEachAt(cell.row, cell.col, sheet.getName(), range =>
      range.forEachItem(tell),
    )
  }
}

/**
 * Only the evaluation of some formulas shows which cells they read. Where one of these has changed before, the formula
 * missed `tellReaders`, and gets the news here.
 */
export function hearEarlierNews(
  item: DependentItem,
  ref: PlacedRef,
  changed: ChangedResults,
): void {
  if (!(item instanceof FormulaItem) || !item.keepsResult) return
  item.keepsResult = !changed.isAnyIn(ref)
}
