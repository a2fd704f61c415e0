import type { PivotEntry } from '../../model/workbook/features.ts'
import { Message } from '../../model/workbook/message.ts'
import { type Axis, otherAxis } from '../../range/coord.ts'
import { hasOverlappingRanges } from '../../range/range-tree.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createMoveSteps, type MoveSteps, movePivotTables, readMovedBlock } from './block-move.ts'
import type { EditContext } from './edit-context.ts'
import { countOf } from './line-spans.ts'
import { type RangeMovement, spanOf } from './range-movements.ts'
import { demand } from './refusal.ts'

/** Refuses ranges that overlap. `size` is the number of lines that the sheet has along the axis. */
export async function demandSeparate(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  axis: Axis,
) {
  const sheet = await context.demandSheet(id)
  const ranges = given.map(range => range.clone().normalize())
  demand(!hasOverlappingRanges(ranges))
  return { ranges, size: countOf(sheet, axis) }
}

export async function demandWholeMerges(
  { dataBridge }: EditContext,
  id: string,
  blocks: readonly SheetRange[],
): Promise<void> {
  for (const block of blocks) {
    demand(!(await dataBridge.checkIncompleteMergedCells(id, block)), Message.MOVE_MERGE_CELL)
  }
}

/** Moves blocks of cells with all that they hold, and empties those without a target. */
export async function createSteps(
  context: EditContext,
  id: string,
  movements: readonly RangeMovement[],
): Promise<MoveSteps[]> {
  const steps: MoveSteps[] = []
  for (const { srcRange: source, dstRange: target } of movements) {
    if (target) {
      const move = { id, source, targetId: id, target }
      steps.push(createMoveSteps(move, await readMovedBlock(context, move)))
    } else {
      const clear = [
        createClearRangeRelatedCommand(id, source, clearMerge),
        createClearRangeDataCommand(id, source),
      ]
      steps.push({ clear, fillData: [], moveFormula: [] })
    }
  }
  return steps
}

/** Merged cells among those that are removed are parted. */
export const clearMerge = true

/** Tables that lie behind several shifts move by their sum. */
export class ShiftedTables {
  readonly #distances = new Map<string, { readonly table: PivotEntry; distance: number }>()

  get isEmpty(): boolean {
    return this.#distances.size === 0
  }

  add(tables: readonly PivotEntry[], distance: number): void {
    for (const table of tables) {
      const known = this.#distances.get(table.id)
      this.#distances.set(table.id, { table, distance: (known?.distance ?? 0) + distance })
    }
  }

  toCommands(
    context: EditContext,
    id: string,
    axis: Axis,
    deleted: readonly PivotEntry[] = [],
  ): CommandRecord[] {
    const gone = new Set(deleted.map(table => table.id))
    const moved = [...this.#distances.values()]
      .filter(({ table }) => !gone.has(table.id))
      .map(({ table, distance }) => ({ table, distance: { [axis]: distance } }))
    return movePivotTables(context, moved, { id, targetId: id })
  }
}

/** The span of a block across the axis along which cells are shifted */
export const sideOf = (range: SheetRange, axis: Axis) => spanOf(range, otherAxis(axis))
