import { isDefined } from '#common/is-defined.ts'
import type { Coord } from '../../../range/coord.ts'
import { subtractRange } from '../../../range/range-sets.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type { CrossOutput } from '../../plugin/cross-changes.ts'
import type { FillData } from '../../plugin/editing-plugins.ts'
import type { AppliedChanges } from '../../plugin/restore-data.ts'
import { canMovePlainCells, movePlainCells } from './move-plain-cells.ts'
import { cutsPivotTable } from './pivot-overlaps.ts'
import { repairCrossData } from './repair-cross-data.ts'

/** What moving cells asks of the controller of their sheet. */
interface CellMover {
  readonly sheet: Sheet
  ensureRowColExisted(cell: Coord): void
  clearRangeRelated(range: SheetRange, clearMerge: boolean): void
  clearRangeData(range: SheetRange): void
  pasteAutofillData(range: SheetRange, data: FillData, expandFilter: boolean): void
  moveFormulaRange(
    source: SheetRange,
    targetSheetId: string,
    target: SheetRange,
    keepMovingPart: boolean,
    applied: AppliedChanges | null | undefined,
  ): void
}

/** Moves cells with their notes, rules, links and merges, unless that would cut a pivot table. */
export function moveRange(
  controller: CellMover,
  source: SheetRange,
  target: SheetRange,
  clearMerge: boolean,
  applied: AppliedChanges | null | undefined,
): void {
  const { sheet } = controller
  const autofill = sheet.getPlugin('orliAutofill')
  const [from, to] = [source.clone().normalize(), target.clone().normalize()]
  const overwritten = subtractRange([to], from).newRanges
  const isRefused = cutsPivotTable(sheet, [source]) || cutsPivotTable(sheet, overwritten)
  // Without the plugin the cells would be cleared and go nowhere.
  if (isRefused || !autofill) return
  if (canMovePlainCells(sheet, from, to)) {
    moveAtOnce(controller, from, to, applied)
    return
  }

  const data = autofill.getAutofillData(source, () => false, 'cut')
  const { mergedBorders, mergeRangeChanges } = sheet.getMergedCellFormatChanges(target, data)
  data.mergedBorders = mergedBorders
  data.mergeRanges = mergeRangeChanges
  controller.clearRangeRelated(source, clearMerge)
  for (const piece of subtractRange([from], to).newRanges) controller.clearRangeData(piece)
  controller.pasteAutofillData(target, data, false)
  controller.moveFormulaRange(source, sheet.sheetId, target, false, applied)
}

/** Moves all cells with a single notification, however many there are. */
function moveAtOnce(
  controller: CellMover,
  source: SheetRange,
  target: SheetRange,
  applied: AppliedChanges | null | undefined,
): void {
  const { sheet } = controller
  controller.ensureRowColExisted(target.getBottomRightCorner())
  movePlainCells(sheet, source, target)
  const touched = source.clone()
  touched.expandByRange(target)
  sheet.notifyRangeChanges(touched)
  sheet.formula?.fireMoveEvent(touched)
  const outcome = followMovedCells(sheet, source, sheet.sheetId, target, false, applied)
  sheet.runHooks('afterMovePlainCells', source, target, applied, outcome)
}

/** An empty record says that another command adapts references and filters to the move, and undoes that, too. */
export function isFollowedElsewhere(applied: AppliedChanges | null | undefined): boolean {
  return isDefined(applied) && Object.keys(applied).length === 0
}

/**
 * What an undo gives back to filters. It is empty, not missing, where the change did nothing to them: without it, they
 * would follow the cells as in a new change.
 */
export function getSavedFilters(applied: AppliedChanges | null | undefined): unknown {
  return applied ? (applied.filter ?? {}) : undefined
}

/**
 * Has references and filters follow the cells; with `keepMovingPart` also those that hold only one edge of the source.
 * Gives what an undo needs, unless this is one.
 */
export function followMovedCells(
  sheet: Sheet,
  source: SheetRange,
  targetSheetId: string,
  target: SheetRange,
  keepMovingPart: boolean,
  applied: AppliedChanges | null | undefined,
): CrossOutput | undefined {
  if (isFollowedElsewhere(applied)) return undefined
  const collected: CrossOutput = {}
  if (applied) repairCrossData(sheet.getWorkbook(), applied)
  else sheet.formula?.moveFormulaRange(source, targetSheetId, target, keepMovingPart, collected)
  if (targetSheetId === sheet.sheetId) {
    const saved = getSavedFilters(applied)
    sheet.getFilterPlugin()?.notifyMoveRange(source, target, keepMovingPart, saved, collected)
  }
  return applied ? undefined : collected
}
