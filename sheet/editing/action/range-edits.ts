/*
 * Turns edits of cell blocks (moving, pasting, filling and emptying) into lists of records without
 * running them. Each builder first demands that the sheet and the cells may be changed, then sorts
 * out merged cells and pivot tables, and returns its records at the end. A refusal therefore
 * leaves the workbook untouched. Pivot tables are either wholly inside a block, and are moved or
 * deleted with it, or the edit is refused.
 */
import { isDefined } from '#common/is-defined.ts'
import type { FillData, FillDirection } from '../../model/plugin/editing-plugins.ts'
import { Message } from '../../model/workbook/message.ts'
import type { PivotTableJsons } from '../../pivot/pivot-json.ts'
import type { Coord } from '../../range/coord.ts'
import { subtractRanges } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import {
  createAutofillDataCommand,
  createPasteAutofillDataCommand,
  createValueCommand,
} from '../commands/cell-commands.ts'
import type { CellEntry } from '../commands/command-record.ts'
import { createRemoveInternalLinkCommand } from '../commands/drawing-commands.ts'
import { createPivotTableCommand } from '../commands/pivot-commands.ts'
import {
  type BlockMove,
  createMoveSteps,
  deletePivotTables,
  movePivotTables,
  readMovedBlock,
} from './block-move.ts'
import { type EditContext, listAreas } from './edit-context.ts'
import { createMissingLines, demandRoom } from './missing-lines.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { readVisibleCells } from './visible-cells.ts'

/** Gives the merged cells that a fill would make, if it may. */
async function demandMergesOfFill(
  context: EditContext,
  id: string,
  mergeRanges: FillData['mergeRanges'] = [],
): Promise<readonly SheetRange[]> {
  const ranges = mergeRanges.map(([range]) => SheetRange.fromArray([...range]))
  await context.demandMergeable(id, ranges)
  return ranges
}

/** Asks before values are lost that nobody moves. Unticked boxes and zeros count as nothing. */
export async function confirmOverwriting(
  context: EditContext,
  id: string,
  areas: readonly SheetRange[],
): Promise<void> {
  for (const { from, to } of areas) {
    const values = await context.dataBridge.getRangeData(id, from, to)
    // `every` is also true for an area without cells, which is passed over as well.
    if (values.flat().every(value => !value)) continue
    await context.confirm(Message.MOVE_OVERWRITE_CELL)
    // One question covers all areas, so the person isn't asked again for the next.
    return
  }
}

/**
 * Moves a block within a sheet or to another one. With `confirm` the person is asked before values
 * at the target are overwritten.
 */
export async function buildMovedRange(
  context: EditContext,
  move: BlockMove,
  confirm: boolean,
): Promise<Records> {
  const { id, source, targetId, target } = move
  await context.demandSheet(id)
  await context.demandSheet(targetId)
  await context.demandAllowed([
    await context.checkRanges(id, [source]),
    await context.checkRanges(targetId, [target]),
  ])
  demandRoom(context.workbook, targetId, [target])
  const data = await readMovedBlock(context, move)
  await demandMergesOfFill(context, targetId, data.mergeRanges)
  const moving = await context.demandNoPartOfPivot(id, [source], Message.PIVOT_TABLE_MOVE_PARTIAL)
  // On one sheet the overlap of source and target belongs to the moving block, so it is neither
  // asked about nor searched for tables to delete. Moving rows 9–15, columns 0–2 to rows 12–18,
  // columns 1–3 leaves 13 of the 21 target cells as foreign, as rows 12–15, columns 1–2 are its
  // own.
  const own = id === targetId ? [source] : []
  const foreign = subtractRanges([target], own)
  if (confirm) await confirmOverwriting(context, targetId, foreign)
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const deleted = await context.demandNoPartOfPivot(targetId, foreign, gone)

  const [from, to] = [source.getTopLeftCorner(), target.getTopLeftCorner()]
  // In the same example 12 - 9 = 3 rows and 1 - 0 = 1 column, by which each table in the source
  // moves.
  const distance = { row: to.row - from.row, col: to.col - from.col }
  // Source cells that needn't be emptied: pivot tables take theirs along, and the target's are overwritten.
  const staying = [...listAreas(moving), ...(id === targetId ? [target] : [])]
  const steps = createMoveSteps(move, data, subtractRanges([source], staying))
  const moved = moving.map(table => ({ table, distance }))
  const tables = movePivotTables(context, moved, move)
  const { clear, fillData, moveFormula } = steps
  // Tables that are overwritten go first, so that their deletion can't touch what the later
  // records put in the same cells.
  return [...deletePivotTables(deleted), ...clear, ...tables, ...fillData, ...moveFormula]
}

/** `getMergedCellFormatChanges` may empty the list of borders that it is given. What was copied keeps its own. */
function copyBorders(data: FillData): FillData {
  const border = data.format?.border?.map(row => [...row])
  // Copies the list and its rows, but not the single borders. Data without borders is passed on as
  // it is.
  return border ? { ...data, format: { ...data.format, border } } : data
}

/**
 * `pivotTables` are the copies that come with the cells, already prepared with their new places. A
 * table at the target is deleted if the paste covers it completely, and blocks the paste
 * otherwise.
 */
export async function buildPasted(
  context: EditContext,
  id: string,
  target: SheetRange,
  copied: FillData,
  pivotTables: readonly PivotTableJsons[] = [],
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, [target])
  demandRoom(context.workbook, id, [target])
  // Has to come before the format changes are worked out, so that the same copy can be pasted
  // again.
  const data = copyBorders(copied)
  const changes = await context.dataBridge.getMergedCellFormatChanges(id, target, data)
  const { mergedBorders, mergeRangeChanges: mergeRanges } = changes
  await demandMergesOfFill(context, id, mergeRanges)
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const deleted = await context.demandNoPartOfPivot(id, [target], gone)
  const block = { ...data, mergedBorders, mergeRanges }
  return [
    ...deletePivotTables(deleted),
    ...pivotTables.map(({ tableJson, cacheJson }) => createPivotTableCommand(tableJson, cacheJson)),
    createPasteAutofillDataCommand(id, target, block),
  ]
}

/** Notes and comments are about one cell. */
const filledParts = ['data', 'format', 'validation', 'cf', 'hyperlink'] as const

/** Continues the series that the source begins, such as 1, 2, 3. */
export async function buildFilled(
  context: EditContext,
  id: string,
  from: Coord,
  to: Coord,
  source: SheetRange,
  direction: FillDirection,
): Promise<Records> {
  const target = new SheetRange(from.row, from.col, to.row, to.col)
  await context.demandSheet(id)
  demandRoom(context.workbook, id, [target])
  // The far end is covered by the demand for room; the near end is checked here, as a fill may run
  // up or left past the first line.
  demand(from.row >= 0 && from.col >= 0)
  await context.demandRanges(id, [target])
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const deleted = await context.demandNoPartOfPivot(id, [target], gone)
  const skipsFiltered = true
  const block = [source.from, source.to, filledParts, direction, skipsFiltered, 'autofill'] as const
  const data = await context.dataBridge.getAutofillObject(id, ...block)
  // Without anything to continue there is nothing to fill, and the edit is refused.
  demand(data)
  const changes = await context.dataBridge.getMergedCellFormatChanges(id, target, data, direction)
  const merges = await demandMergesOfFill(context, id, changes.mergeRangeChanges)
  // The merged cells that the fill makes may not cut through ones that exist.
  await context.demandNoPartOfMerged(id, merges)
  const { mergedBorders, mergeRangeChanges: mergeRanges } = changes
  const filled = { ...data, mergedBorders, mergeRanges }
  // Lines that the target needs beyond the end of the sheet are made before anything is written to
  // them.
  return [
    ...createMissingLines(context.workbook, id, [target]),
    ...deletePivotTables(deleted),
    createAutofillDataCommand(id, target, filled, direction, 'autofill'),
  ]
}

/**
 * Empties values and removes links, while formats get no record here. Pivot tables that lie wholly
 * in the ranges are deleted.
 */
export async function buildEmptied(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const deleted = await context.demandNoPartOfPivot(id, ranges, gone)
  // Cells of deleted tables are left out, because the deletion takes care of them.
  const areas = subtractRanges(ranges, listAreas(deleted))
  for (const merged of await context.dataBridge.getMergedOverlap(id, areas)) {
    // Its first row has the value, and can't be emptied while a filter hides it.
    const { row } = merged.getTopLeftCorner()
    const [isFiltered] = await context.dataBridge.getFilteredRows(id, row, row)
    demand(!isFiltered, Message.CANNOT_ACTION_ON_MERGE_CELL)
  }
  const cells = await readVisibleCells(context, id, areas, ['v', 'link'])
  // Cells that have a link but no value get no entry here, yet their link is still removed below.
  const changes = cells
    .filter(({ v }) => isDefined(v))
    .map(({ row, col }): CellEntry => [row, col, null])
  return [
    ...deletePivotTables(deleted),
    createValueCommand(id, changes),
    ...cells.flatMap(({ link }) => (link ? [createRemoveInternalLinkCommand(id, link.id)] : [])),
  ]
}
