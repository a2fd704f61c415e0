import { pushTo } from '#common/push-to.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges, CrossOutput } from '../../model/plugin/cross-changes.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { changeFormula, moveFormula } from '../../syntax/change-formula.ts'
import { changeFormulaRange, removeFormulaRange } from '../../syntax/move-cells.ts'
import { CellRangeRef } from '../../syntax/references.ts'
import { renameSheetInFormula } from '../../syntax/rewrite-references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import { formulaPluginName } from '../evaluate/workbook-access.ts'
import type { DependentItem } from './dependent-item.ts'
import { FormulaItem } from './formula-item.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'
import { VectorItem } from './vector-item.ts'

export type CellPlace = readonly [row: number, col: number, ...unknown[]]

/** Who has the formulas of the sheet that changes. */
interface FormulaOwner {
  readonly sheet: Sheet
  /** those of its rules */
  readonly ruleUnits: ReadonlySet<FormulaUnitItem>
  updateFormula(sheet: Sheet, rows: readonly NewText[]): void
  /** by the ids of sheets */
  resetItemByChanges(changes: ReadonlyMap<string, readonly CellPlace[]>): void
}

type NewText = readonly [row: number, col: number, text: string]
type BySheet<T> = Map<Sheet, T[]>

/**
 * What becomes of the formulas that read the lines from `index` on when lines come there or, with a
 * negative delta, go. New lines take on the look of the `reference`. Rows of the result have the cell, the old and the
 * new text.
 */
export function rewriteForLines(
  owner: FormulaOwner,
  axis: Axis,
  index: number,
  delta: number,
  reference?: number,
): CrossChanges {
  const { sheet } = owner
  const dimensioner = asComputing(sheet.getWorkbook()).getAsyncCalculator().getFormulaDimensioner()
  const found = dependenciesOf(sheet).getRefItemsToRowCol(axis, index, lastLine(sheet, axis))
  const change = { delta, start: { [axis]: index } }
  const changes: CrossChanges = {}
  const unchanged: BySheet<CellPlace> = new Map()

  for (const item of listFormulas(found.deps)) {
    const { row, col, formula } = item
    const text = changeFormula(formula, change, sheet.getName(), item.sheet.getName())
    if (text !== formula) {
      const texts = [`=${formula}`, `=${text}`]
      pushNested<unknown>(changes, item.sheet.sheetId, formulaPluginName, [row, col, ...texts])
      continue
    }
    pushTo(unchanged, item.sheet, [row, col])
    const area = item.spillRange?.getRange()
    if (area && area.to[axis] >= lastLine(item.sheet, axis)) dimensioner.setNeedDimension(item)
  }
  if (delta > 0) {
    for (const item of tellReadersBeyond(sheet, axis, delta, found.deps)) {
      pushTo(unchanged, item.sheet, [item.row, item.col])
    }
  }
  // What stood in the way of their results may have gone, or have come there.
  for (const item of dropRemovedSpills(found.spills, axis, index, delta)) {
    dimensioner.setNeedDimension(item)
    pushTo(unchanged, item.sheet, [item.row, item.col])
  }
  resetItems(owner, unchanged)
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
  return listFormulas(deps.filter(item => !told.has(item)))
}

/** Writes the formulas that read moved rows or columns. Gives the old texts. */
export function rewriteForMovedLines(
  owner: FormulaOwner,
  axis: Axis,
  sections: MoveSections,
): CrossChanges {
  const { sheet } = owner
  const dimensioner = asComputing(sheet.getWorkbook()).getAsyncCalculator().getFormulaDimensioner()
  const [{ start }, { end }] = sections.sec
  const found = dependenciesOf(sheet).getRefItemsToRowCol(axis, start, end)
  const changes: CrossChanges = {}
  const texts: BySheet<NewText> = new Map()
  const unchanged: BySheet<CellPlace> = new Map()

  for (const item of listFormulas(found.deps)) {
    const { row, col, formula } = item
    const text = moveFormula(axis, formula, sections, sheet.getName(), item.sheet.getName())
    if (text === formula) pushTo(unchanged, item.sheet, [row, col])
    else noteRewrite(item, text, changes, texts)
  }
  for (const item of found.spills) {
    if (start <= item[axis] && item[axis] <= end) {
      dimensioner.setNeedDimension(item)
      continue
    }
    item.needCheckSpill = true
    pushTo(unchanged, item.sheet, [item.row, item.col])
  }
  resetItems(owner, unchanged)
  writeTexts(owner, texts)
  for (const cond of found.conds) cond.notifyUpdate()
  for (const unit of new Set([...found.units, ...owner.ruleUnits])) {
    unit.notifyMove(axis, sheet, sections, changes)
  }
  return changes
}

/**
 * Writes the formulas that read the moved cells, or cells whose place these took. With `keepMovingPart` a reference that
 * holds one edge of the source follows that edge, as `changeFormulaRange` does it.
 */
export function rewriteForMovedCells(
  owner: FormulaOwner,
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
  const changes: CrossChanges = {}
  const texts: BySheet<NewText> = new Map()
  for (const item of listFormulas(deps)) {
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
    if (text !== item.formula) noteRewrite(item, text, changes, texts)
  }
  writeTexts(owner, texts)
  for (const unit of units) unit.notifyMoveFormulaRange(source, target, keepMovingPart, changes)
  out.crossInfo = changes
  workbook.getController()?.nameController?.moveFormulaRange(source, target, keepMovingPart, out)
  workbook.getPivotTableManager().moveSourceRange?.(source, target, keepMovingPart, out)
}

export function rewriteForRemovedCells(
  owner: FormulaOwner,
  removed: SheetRange,
  out: CrossOutput,
): void {
  const { sheet } = owner
  const workbook = sheet.getWorkbook()
  const range = createCellRef(removed, sheet)
  const { deps, units } = gatherReaders([[sheet, range]])
  const changes: CrossChanges = {}
  const texts: BySheet<NewText> = new Map()
  for (const item of listFormulas(deps)) {
    const text = removeFormulaRange(item.formula, range, item.sheet.getName())
    if (text !== item.formula) noteRewrite(item, text, changes, texts)
  }
  writeTexts(owner, texts)
  for (const unit of units) unit.notifyRemoveFormulaRange(range, changes)
  out.crossInfo = changes
  workbook.getController()?.nameController?.removeFormulaRange(range, out)
  workbook.getPivotTableManager().removeSourceRange?.(range, out)
}

/** The values stay the same, so nothing is evaluated anew. Gives the new texts, under "cells", where others give old ones. */
export function rewriteForRename(
  owner: FormulaOwner,
  oldName: string,
  newName: string,
): CrossChanges {
  const { deps, units } = dependenciesOf(owner.sheet).getRenameRelatedItems()
  const changes: CrossChanges = {}
  const lost: BySheet<CellPlace> = new Map()
  for (const item of deps) {
    const text = renameSheetInFormula(item.formula, oldName, newName)
    if (text === item.formula) {
      // It has put the name together by itself, and doesn't find the sheet any more.
      if (item.hasImplicitDeps()) pushTo(lost, item.sheet, [item.row, item.col])
      continue
    }
    item.formula = text
    item.sheet.setDataAtCell(item.row, item.col, `=${text}`)
    pushNested<unknown>(changes, item.sheet.sheetId, 'cells', [item.row, item.col, `=${text}`])
  }
  resetItems(owner, lost)
  for (const unit of units) unit.notifyRename(oldName, newName, changes)
  return changes
}

/** The formulas among the readers. The shared values of ranges are dropped. */
function listFormulas(items: Iterable<DependentItem>): FormulaItem[] {
  const formulas: FormulaItem[] = []
  for (const item of items) {
    if (item instanceof VectorItem) item.clear()
    else if (item instanceof FormulaItem) formulas.push(item)
  }
  return formulas
}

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

function noteRewrite(
  { sheet, row, col, formula }: FormulaItem,
  text: string,
  changes: CrossChanges,
  texts: BySheet<NewText>,
): void {
  pushNested<unknown>(changes, sheet.sheetId, formulaPluginName, [row, col, `=${formula}`])
  pushTo(texts, sheet, [row, col, `=${text}`])
}

function writeTexts(owner: FormulaOwner, texts: BySheet<NewText>): void {
  for (const [sheet, rows] of texts) owner.updateFormula(sheet, rows)
}

function resetItems(owner: FormulaOwner, cells: BySheet<CellPlace>): void {
  owner.resetItemByChanges(new Map(Array.from(cells, ([sheet, places]) => [sheet.sheetId, places])))
}
