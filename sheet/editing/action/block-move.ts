import type { FillData } from '../../model/plugin/editing-plugins.ts'
import { type Coord, offsetCoord } from '../../range/coord.ts'
import { subtractRange } from '../../range/range-sets.ts'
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
import { type EditContext, getPivotCorner, listAreas, type PivotEntry } from './edit-context.ts'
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

/** What the cells hold, with the merged cells that it makes at its new place. */
export async function readMovedBlock(
  context: EditContext,
  { id, source, targetId, target }: BlockMove,
): Promise<FillData> {
  const { from, to } = source
  const block = [from, to, movedParts, 'down', false, 'cut'] as const
  const data = await context.dataBridge.getAutofillObject(id, ...block)
  demand(data)
  const changes = await context.dataBridge.getMergedCellFormatChanges(targetId, target, data)
  const { mergedBorders, mergeRangeChanges: mergeRanges } = changes
  return { ...data, mergedBorders, mergeRanges }
}

export interface MoveSteps {
  readonly clear: readonly CommandRecord[]
  readonly fillData: readonly CommandRecord[]
  readonly moveFormula: readonly CommandRecord[]
}

export function createMoveSteps(
  { id, source, targetId, target }: BlockMove,
  data: FillData,
  {
    cleared,
    keepMovingPart = false,
  }: { cleared?: readonly SheetRange[]; keepMovingPart?: boolean },
): MoveSteps {
  const left =
    id === targetId
      ? subtractRange([source.clone().normalize()], target.clone().normalize()).newRanges
      : []
  return {
    clear: [
      createClearRangeRelatedCommand(id, source),
      ...(cleared ?? left).map(range => createClearRangeDataCommand(id, range)),
    ],
    fillData: [createPasteAutofillDataCommand(targetId, target, data, false, 'cut')],
    moveFormula: [createMoveFormulaRangeCommand(id, source, targetId, target, keepMovingPart)],
  }
}

/** Moves tables along with the cells around them, each by its own distance. */
export function movePivotTables(
  { workbook }: EditContext,
  tables: readonly PivotEntry[],
  { id, targetId }: Pick<BlockMove, 'id' | 'targetId'>,
  distances: readonly Partial<Coord>[],
): CommandRecord[] {
  if (distances.length !== tables.length) {
    throw new Error('The length of shiftOffset should be equal to the length of tables')
  }
  const old = listAreas(tables)
  const moves = tables.map((table, at) => {
    const { row = 0, col = 0 } = distances[at] ?? {}
    return movePivotTableCommand(
      table.id,
      targetId,
      offsetCoord(getPivotCorner(table), { row, col }),
    )
  })
  let covered = tables.flatMap((table, at) => {
    const { row = 0, col = 0 } = distances[at] ?? {}
    return listAreas([table]).map(area => area.shiftOffset({ row, col }))
  })
  // Where the cells are pushed beyond the end, there is no place for a table yet.
  const missing = createMissingLines(workbook, targetId, covered)
  for (const area of id === targetId ? old : []) {
    covered = [...subtractRange(covered, area.clone().normalize()).newRanges]
  }
  const cleared = covered.map(range => createClearRangeDataCommand(targetId, range))
  // Together, as one may go where another still is.
  const together = moves.length > 1 ? [createPivotCompoundCommand(moves)] : moves
  return [...missing, ...cleared, ...together]
}

export const deletePivotTables = (tables: readonly PivotEntry[]) =>
  tables.map(({ id }) => deletePivotTableCommand(id))
