/*
 * Builds the commands that let empty cells into a sheet by pushing what stands at and behind each
 * given range to the right or down. All checks come first, on separate ranges, protection, merged
 * cells, room at the sheet's end and pivot tables, so a refused edit yields no commands at all. A
 * lone movement without pivot tables becomes one plain move. Otherwise cells are cleared, pivot
 * tables shifted, data filled in and formulas shifted, in that order.
 */
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { createMoveFormulaRangeCommand, createMoveRangeCommand } from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { EditContext } from './edit-context.ts'
import { demandRoom } from './missing-lines.ts'
import { getRangeMovementsOnInsertion, makeRange, spanOf } from './range-movements.ts'
import type { Records } from './records.ts'
import {
  createSteps,
  demandSeparate,
  demandWholeMerges,
  ShiftedTables,
  sideOf,
} from './shifted-cells.ts'

interface InsertedBlock {
  /** its first line */
  readonly from: number
  readonly amount: number
  /** the cells from there on, which make room */
  readonly source: SheetRange
}

/** Empty cells come in, and those behind them make room. */
export async function buildInsertedCells(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  direction: 'right' | 'down',
): Promise<Records> {
  const axis: Axis = direction === 'right' ? 'col' : 'row'
  const { ranges, size } = await demandSeparate(context, id, given, axis)
  const blocks = ranges.map((range): InsertedBlock => {
    const [from, to] = spanOf(range, axis)
    // Both ends are inclusive. Inserting at columns 2 to 3 of a sheet with 10 columns gives from
    // 2, amount 2 and source columns 2 to 9.
    const source = makeRange(axis, [from, size - 1], sideOf(range, axis))
    return { from, amount: to - from + 1, source }
  })
  const sources = blocks.map(({ source }) => source)
  await context.demandRanges(id, sources)
  await demandWholeMerges(context, id, sources)
  const movements = getRangeMovementsOnInsertion(axis, ranges, size)
  // Movements without a destination drop out here, so room is demanded just for cells that land
  // somewhere.
  const targets = movements.flatMap(({ dstRange }) => dstRange ?? [])
  demandRoom(context.workbook, id, targets)
  const tables = new ShiftedTables()
  for (const { source, amount } of blocks) {
    const moved = await context.demandNoPartOfPivot(id, [source], Message.PIVOT_TABLE_MOVE_PARTIAL)
    tables.add(moved, amount)
  }
  const [only, ...others] = movements
  if (only?.dstRange && others.length === 0 && tables.isEmpty) {
    return [createMoveRangeCommand(id, only.srcRange, only.dstRange)]
  }
  const steps = await createSteps(context, id, movements)
  // All clears precede all fills, so no clear can empty cells that a fill has just written.
  return [
    ...steps.flatMap(({ clear }) => clear),
    ...tables.toCommands(context, id, axis),
    ...steps.flatMap(({ fillData }) => fillData),
    ...createInsertionShifts(id, axis, blocks),
  ]
}

/** From the last block on: the cells of each include what blocks behind it have pushed beyond the sheet's former end. */
function createInsertionShifts(
  id: string,
  axis: Axis,
  blocks: readonly InsertedBlock[],
): CommandRecord[] {
  // Carries over from block to block, so the map must run in sorted order. With 10 columns and
  // blocks at 2 (amount 1) and 5 (amount 2), columns 5 to 9 move to 7 to 11 first, then 2 to 11
  // move to 3 to 12.
  let grown = 0
  return blocks
    .toSorted((a, b) => b.from - a.from)
    .map(({ source, amount }) => {
      const moved = source.clone()
      moved.to[axis] += grown
      grown += amount
      const target = moved.clone().shiftOffset({ [axis]: amount })
      return createMoveFormulaRangeCommand(id, moved, id, target)
    })
}
