import type { Sheet } from '../../model/cells/sheet.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import * as errors from '../../syntax/error-values.ts'
import { dependenciesOf } from '../computing.ts'
import { FormulaErrorValue } from './formula-error-value.ts'
import type { FormulaItem } from './formula-item.ts'

/**
 * The formula whose list fills the cell: the cell's own, or else one with room for its list. Of several, it is the
 * highest, then leftmost.
 */
export function findSpillItem(sheet: Sheet, row: number, col: number): FormulaItem | undefined {
  const container = dependenciesOf(sheet).getSpillContainer()
  if (container.isEmpty) return undefined
  let own: FormulaItem | undefined
  let best: FormulaItem | undefined
  container.forEachAt(row, col, range => {
    const item = range.getSpillItem()
    if (!item) return
    if (item.row === row && item.col === col) own = item
    if (item.needCheckSpill) checkSpill(item)
    if (item.spillError) return
    const isBetter = !best || item.row < best.row || (item.row === best.row && item.col < best.col)
    if (isBetter) best = item
  })
  return own ?? best
}

/** A stored value in the way keeps the result from being shown. */
export function checkSpill(item: FormulaItem): void {
  if (!item.spillRange || !item.needCheckSpill) return
  const { from, to } = item.spillRange.getRange()
  // The formula moved, and will be measured at its new place. Until then nothing blocks its old cells.
  if (from.row !== item.row || from.col !== item.col) return
  const [top, left, bottom, right] = item.sheet.getRangeBound(from, to)
  if (top > bottom || left > right) {
    item.needCheckSpill = false
    return
  }
  const isBlocked = hasValueBeside(item, [top, left, bottom, right])
  item.setSpillResult(isBlocked ? new FormulaErrorValue(errors.spill) : null)
  item.notifySpillRange()
}

function hasValueBeside(
  item: FormulaItem,
  [top, left, bottom, right]: readonly [number, number, number, number],
): boolean {
  const worksheet = item.sheet.getDataModel()
  for (let row = top; row <= bottom; row++) {
    const cells = worksheet.getRow(row)
    if (!cells) continue
    for (let col = left; col <= right; col++) {
      const isOwn = row === item.row && col === item.col
      if (!isOwn && !isEmptyValue(cells.getCell(col)?.value)) return true
    }
  }
  return false
}
