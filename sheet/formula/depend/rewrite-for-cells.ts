import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { changeFormulaRange, removeFormulaRange } from '../../syntax/move-cells.ts'
import { CellRangeRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import type { DependentItem } from './dependent-item.ts'
import type { FormulaItem } from './formula-item.ts'
import { dropSharedValues, FormulaRewrites, type SheetFormulas } from './formula-rewrites.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'

/**
 * Writes the formulas that read the moved cells, or cells whose place these took. With `keepMovingPart` a reference that
 * holds one edge of the source follows that edge, as `changeFormulaRange` does it.
 */
export function rewriteForMovedCells(
  owner: SheetFormulas,
  sourceRange: SheetRange,
  targetSheet: Sheet,
  targetRange: SheetRange,
  keepMovingPart: boolean,
  out: CrossOutput,
): void {
  const { sheet } = owner
  const workbook = sheet.getWorkbook()
  const source = createCellRef(sourceRange, sheet)
  const target = createCellRef(targetRange, targetSheet)
  const isCrossing = targetSheet !== sheet
  const isMovedAlong = (item: FormulaItem) =>
    isCrossing && item.sheet === targetSheet && target.includes(item.row, item.col)

  // Cells that moved up or left to close a gap also took the place of those between.
  const gap = new CellRangeRef(target.from, source.to, sheet.getName())
  const { deps, units } = gatherReaders([
    [targetSheet, target],
    [sheet, source],
    ...(keepMovingPart && !isCrossing ? [[sheet, gap] as const] : []),
  ])
  // The formulas that moved, too, whatever they read.
  targetSheet.formula?.matrix.each(item => {
    if (target.includes(item.row, item.col)) deps.add(item)
  })
  const rewrites = new FormulaRewrites(owner)
  for (const item of dropSharedValues(deps)) {
    // A formula that came along to another sheet still reads what it read on its old one.
    const isMoved = isMovedAlong(item)
    const home = isMoved ? sheet : item.sheet
    const text = changeFormulaRange(
      item.formula,
      source,
      target,
      home.getName(),
      isMoved,
      keepMovingPart,
    )
    if (text !== item.formula) rewrites.addText(item, text)
  }
  rewrites.writeTexts()
  for (const unit of units)
    unit.notifyMoveFormulaRange(source, target, keepMovingPart, rewrites.changes)
  out.crossInfo = rewrites.changes
  workbook.getController()?.nameController?.moveFormulaRange(source, target, keepMovingPart, out)
  workbook.getPivotTableManager().moveSourceRange?.(source, target, keepMovingPart, out)
}

export function rewriteForRemovedCells(
  owner: SheetFormulas,
  removed: SheetRange,
  out: CrossOutput,
): void {
  const { sheet } = owner
  const workbook = sheet.getWorkbook()
  const range = createCellRef(removed, sheet)
  const { deps, units } = gatherReaders([[sheet, range]])
  const rewrites = new FormulaRewrites(owner)
  for (const item of dropSharedValues(deps)) {
    const text = removeFormulaRange(item.formula, range, item.sheet.getName())
    if (text !== item.formula) rewrites.addText(item, text)
  }
  rewrites.writeTexts()
  for (const unit of units) unit.notifyRemoveFormulaRange(range, rewrites.changes)
  out.crossInfo = rewrites.changes
  workbook.getController()?.nameController?.removeFormulaRange(range, out)
  workbook.getPivotTableManager().removeSourceRange?.(range, out)
}

/**
 * Rules and charts are here for their texts alone (`units`). Unlike where lines move, the command itself tells them that the
 * cells have other values.
 */
function gatherReaders(areas: readonly (readonly [Sheet, CellRangeRef])[]): {
  deps: Set<DependentItem>
  units: Set<FormulaUnitItem>
} {
  const deps = new Set<DependentItem>()
  const units = new Set<FormulaUnitItem>()
  for (const [sheet, area] of areas) {
    for (const range of dependenciesOf(sheet).getContainer().getAllFormulaRanges()) {
      const { from, to } = range.getRange()
      if (!area.isBetweenRow(from.row, to.row) || !area.isBetweenCol(from.col, to.col)) continue
      range.forEachItem(item => deps.add(item))
      for (const unit of range.getRegisteredUnits()) units.add(unit)
    }
  }
  return { deps, units }
}

function createCellRef(range: SheetRange, sheet: Sheet): CellRangeRef {
  return new CellRangeRef(range.getTopLeftCorner(), range.getBottomRightCorner(), sheet.getName())
}
