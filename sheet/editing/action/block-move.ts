import type { FillData } from '../../model/plugin/editing-plugins.ts'
import type { PivotEntry } from '../../model/workbook/features.ts'
import { findTableCorner } from '../../pivot/table/table-location.ts'
import { type Coord, offsetCoord } from '../../range/coord.ts'
import { subtractRanges } from '../../range/range-sets.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveFormulaRangeCommand,
  createPasteAutofillDataCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createPivotCompoundCommand,
  deletePivotTableCommand,
  movePivotTableCommand,
} from '../commands/pivot-commands.ts'
import { type EditContext, listAreas } from './edit-context.ts'
import { createMissingLines } from './missing-lines.ts'
import { demand } from './refusal.ts'

/** Cells on their way to another place, perhaps of another sheet */
export interface BlockMove {
  readonly id: string
  readonly source: SheetRange
  readonly targetId: string
  readonly target: SheetRange
}

const movedParts = ['data', 'format', 'notes', 'validation', 'cf', 'hyperlink', 'comment'] as const

/** What the cells hold, and which cells it merges at its new place. */
export async function readMovedBlock(
  context: EditContext,
  { id, source, targetId, target }: BlockMove,
): Promise<FillData> {
  const { from, to } = source
  // Rows that a filter hides move along.
  const skipsFiltered = false
  const block = [from, to, movedParts, 'down', skipsFiltered, 'cut'] as const
  const data = await context.dataBridge.getAutofillObject(id, ...block)
  demand(data)
  const changes = await context.dataBridge.getMergedCellFormatChanges(targetId, target, data)
  const { mergedBorders, mergeRangeChanges: mergeRanges } = changes
  return { ...data, mergedBorders, mergeRanges }
}

/** Apart, so that of several moves all cells are cleared before the first are filled. */
export interface MoveSteps {
  readonly clear: readonly CommandRecord[]
  readonly fillData: readonly CommandRecord[]
  readonly moveFormula: readonly CommandRecord[]
}

/** The cells that don't come to the block's new place */
function listLeftCells({ id, source, targetId, target }: BlockMove): readonly SheetRange[] {
  return id === targetId ? subtractRanges([source], [target]) : []
}

/** `cleared` are the cells whose values are removed. */
export function createMoveSteps(
  move: BlockMove,
  data: FillData,
  cleared = listLeftCells(move),
): MoveSteps {
  const { id, source, targetId, target } = move
  // Moved cells don't join a filter that ends right above them.
  const expandFilter = false
  return {
    clear: [
      createClearRangeRelatedCommand(id, source),
      ...cleared.map(range => createClearRangeDataCommand(id, range)),
    ],
    fillData: [createPasteAutofillDataCommand(targetId, target, data, expandFilter, 'cut')],
    moveFormula: [createMoveFormulaRangeCommand(id, source, targetId, target)],
  }
}

export interface MovedTable {
  readonly table: PivotEntry
  readonly distance: Partial<Coord>
}

/** Moves tables along with the cells around them. */
export function movePivotTables(
  { workbook }: EditContext,
  tables: readonly MovedTable[],
  { id, targetId }: Pick<BlockMove, 'id' | 'targetId'>,
): CommandRecord[] {
  const old = listAreas(tables.map(({ table }) => table))
  const moves = tables.map(({ table, distance }) =>
    movePivotTableCommand(
      table.id,
      targetId,
      offsetCoord(findTableCorner(table.location), distance),
    ),
  )
  const covered = tables.flatMap(({ table, distance }) =>
    listAreas([table]).map(area => area.shiftOffset(distance)),
  )
  // Tables may be pushed beyond the sheet's end, where there are no rows and columns yet.
  const missing = createMissingLines(workbook, targetId, covered)
  // Where the tables stood already, there is nothing but their own values.
  const taken = subtractRanges(covered, id === targetId ? old : [])
  const cleared = taken.map(range => createClearRangeDataCommand(targetId, range))
  // As one command, because a table may move to where another one still is.
  const together = moves.length > 1 ? [createPivotCompoundCommand(moves)] : moves
  return [...missing, ...cleared, ...together]
}

export const deletePivotTables = (tables: readonly PivotEntry[]) =>
  tables.map(({ id }) => deletePivotTableCommand(id))
