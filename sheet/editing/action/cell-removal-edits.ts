import type { PivotEntry } from '../../model/workbook/features.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveFormulaRangeCommand,
  createMoveRangeCommand,
  createRemoveFormulaRangeCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { deletePivotTables } from './block-move.ts'
import type { EditContext } from './edit-context.ts'
import { getRangeMovementsOnRemoval, makeRange, spanOf } from './range-movements.ts'
import type { Records } from './records.ts'
import {
  clearMerge,
  createSteps,
  demandSeparate,
  demandWholeMerges,
  ShiftedTables,
  sideOf,
} from './shifted-cells.ts'

interface RemovedBlock {
  readonly range: SheetRange
  /** its last line */
  readonly to: number
  readonly amount: number
  /** the cells behind, which take its place */
  readonly rest: SheetRange | undefined
}

/** The cells behind them take their place. */
export async function buildRemovedCells(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  direction: 'left' | 'up',
): Promise<Records> {
  const axis: Axis = direction === 'left' ? 'col' : 'row'
  const { ranges, size } = await demandSeparate(context, id, given, axis)
  const blocks = ranges.map((range): RemovedBlock => {
    const [from, to] = spanOf(range, axis)
    const rest =
      to < size - 1 ? makeRange(axis, [to + 1, size - 1], sideOf(range, axis)) : undefined
    return { range, to, amount: to - from + 1, rest }
  })
  const touched = blocks.flatMap(({ range, rest }) => (rest ? [range, rest] : [range]))
  await context.demandRanges(id, touched)
  await demandWholeMerges(context, id, touched)
  const { deleted, tables } = await demandWholePivots(context, id, blocks)
  const [only, ...others] = blocks
  if (only?.rest && others.length === 0 && tables.isEmpty) {
    const target = only.rest.clone().shiftOffset({ [axis]: -only.amount })
    return [
      ...deletePivotTables(deleted),
      createClearRangeRelatedCommand(id, only.range, clearMerge),
      createClearRangeDataCommand(id, only.range),
      // With `{}` it leaves references alone: the next command moves them, and breaks those to the removed cells.
      createMoveRangeCommand(id, only.rest, target, undefined, {}),
      ...createRemovalShifts(id, axis, blocks),
    ]
  }
  const movements = getRangeMovementsOnRemoval(axis, ranges, size)
  const steps = await createSteps(context, id, movements)
  return [
    ...deletePivotTables(deleted),
    ...steps.flatMap(({ clear }) => clear),
    ...tables.toCommands(context, id, axis, deleted),
    ...steps.flatMap(({ fillData }) => fillData),
    ...createRemovalShifts(id, axis, blocks),
  ]
}

/** The pivot tables that go with the blocks, and those that move. None may do so in part. */
async function demandWholePivots(
  context: EditContext,
  id: string,
  blocks: readonly RemovedBlock[],
) {
  const deleted: PivotEntry[] = []
  const tables = new ShiftedTables()
  for (const { range, rest, amount } of blocks) {
    const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
    deleted.push(...(await context.demandNoPartOfPivot(id, [range], gone)))
    if (!rest) continue
    const moved = await context.demandNoPartOfPivot(id, [rest], Message.PIVOT_TABLE_MOVE_PARTIAL)
    tables.add(moved, -amount)
  }
  return { deleted, tables }
}

/** Has formulas follow the cells behind each block, from the last block on. */
function createRemovalShifts(
  id: string,
  axis: Axis,
  blocks: readonly RemovedBlock[],
): CommandRecord[] {
  // A reference of which only one edge lies in the moved cells has that edge follow them.
  const keepMovingPart = true
  return blocks
    .toSorted((a, b) => b.to - a.to)
    .map(({ range, rest, amount }) => {
      if (!rest) return createRemoveFormulaRangeCommand(id, range)
      const target = rest.clone().shiftOffset({ [axis]: -amount })
      return createMoveFormulaRangeCommand(id, rest, id, target, keepMovingPart)
    })
}
