import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { changeFormula, moveFormula } from '../../syntax/change-formula.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import { formulaPluginName } from '../evaluate/workbook-access.ts'
import type { DependentItem } from './dependent-item.ts'
import type { FormulaItem } from './formula-item.ts'
import { dropSharedValues, FormulaRewrites, type SheetFormulas } from './formula-rewrites.ts'

/**
 * What becomes of the formulas that read the lines from `index` on when lines come there or, with a
 * negative delta, go. New lines take on the look of the `reference`. Rows of the result have the cell, the old and the
 * new text.
 */
export function rewriteForLines(
  owner: SheetFormulas,
  axis: Axis,
  index: number,
  delta: number,
  reference?: number,
): CrossChanges {
  const { sheet } = owner
  const dimensioner = asComputing(sheet.getWorkbook()).getAsyncCalculator().getFormulaDimensioner()
  const found = dependenciesOf(sheet).getRefItemsToRowCol(axis, index, lastLine(sheet, axis))
  const change = { delta, start: { [axis]: index } }
  const rewrites = new FormulaRewrites(owner)
  const { changes } = rewrites

  for (const item of dropSharedValues(found.deps)) {
    const { row, col, formula } = item
    const text = changeFormula(formula, change, sheet.getName(), item.sheet.getName())
    if (text !== formula) {
      const texts = [`=${formula}`, `=${text}`]
      pushNested<unknown>(changes, item.sheet.sheetId, formulaPluginName, [row, col, ...texts])
      continue
    }
    rewrites.addOutdated(item)
    const area = item.spillRange?.getRange()
    if (area && area.to[axis] >= lastLine(item.sheet, axis)) dimensioner.setNeedDimension(item)
  }
  if (delta > 0) {
    for (const item of tellReadersBeyond(sheet, axis, delta, found.deps)) rewrites.addOutdated(item)
  }
  // What stood in the way of their results may have gone, or have come there.
  for (const item of dropRemovedSpills(found.spills, axis, index, delta)) {
    dimensioner.setNeedDimension(item)
    rewrites.addOutdated(item)
  }
  rewrites.resetOutdated()
  for (const cond of found.conds) cond.notifyUpdate()
  for (const unit of new Set([...found.units, ...owner.ruleUnits])) {
    unit.notifyAlterGrid(axis, sheet, index, delta, reference, changes)
  }
  return changes
}

const lastLine = (sheet: Sheet, axis: Axis) => sheet.countLines(axis) - 1

/** Gives the formulas that stay. The results of those in removed lines no longer fill any cells. */
function dropRemovedSpills(
  spills: Iterable<FormulaItem>,
  axis: Axis,
  index: number,
  delta: number,
): FormulaItem[] {
  const staying: FormulaItem[] = []
  for (const item of spills) {
    if (index <= item[axis] && item[axis] < index - delta) item.setSpillRange(null)
    else staying.push(item)
  }
  return staying
}

/**
 * New lines push the last ones beyond the former end of the sheet, where others may read. Tells the rules that do, and
 * gives the formulas that do, without the `known` ones, for the caller to reset.
 */
function tellReadersBeyond(
  sheet: Sheet,
  axis: Axis,
  delta: number,
  known: readonly DependentItem[],
): FormulaItem[] {
  const end = lastLine(sheet, axis)
  const { deps, conds } = dependenciesOf(sheet).getRefItemsToRowCol(axis, end + 1, end + delta)
  for (const cond of conds) cond.notifyUpdate()
  const told = new Set(known)
  return dropSharedValues(deps.filter(item => !told.has(item)))
}

/** Writes the formulas that read moved rows or columns. Gives the old texts. */
export function rewriteForMovedLines(
  owner: SheetFormulas,
  axis: Axis,
  sections: MoveSections,
): CrossChanges {
  const { sheet } = owner
  const dimensioner = asComputing(sheet.getWorkbook()).getAsyncCalculator().getFormulaDimensioner()
  const [{ start }, { end }] = sections.sec
  const found = dependenciesOf(sheet).getRefItemsToRowCol(axis, start, end)
  const rewrites = new FormulaRewrites(owner)

  for (const item of dropSharedValues(found.deps)) {
    const { formula } = item
    const text = moveFormula(axis, formula, sections, sheet.getName(), item.sheet.getName())
    if (text === formula) rewrites.addOutdated(item)
    else rewrites.addText(item, text)
  }
  for (const item of found.spills) {
    if (start <= item[axis] && item[axis] <= end) {
      dimensioner.setNeedDimension(item)
      continue
    }
    item.needCheckSpill = true
    rewrites.addOutdated(item)
  }
  rewrites.resetOutdated()
  rewrites.writeTexts()
  for (const cond of found.conds) cond.notifyUpdate()
  for (const unit of new Set([...found.units, ...owner.ruleUnits])) {
    unit.notifyMove(axis, sheet, sections, rewrites.changes)
  }
  return rewrites.changes
}
