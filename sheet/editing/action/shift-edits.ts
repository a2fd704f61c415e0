import type { PivotEntry } from '../../model/workbook/features.ts'
import { Message } from '../../model/workbook/message.ts'
import { type Axis, otherAxis } from '../../range/coord.ts'
import { hasOverlappingRanges } from '../../range/range-tree.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveFormulaRangeCommand,
  createMoveRangeCommand,
  createRemoveFormulaRangeCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createMoveSteps,
  deletePivotTables,
  type MoveSteps,
  movePivotTables,
  readMovedBlock,
} from './block-move.ts'
import type { EditContext } from './edit-context.ts'
import { countOf } from './line-spans.ts'
import { demandRoom } from './missing-lines.ts'
import {
  getRangeMovementsOnInsertion,
  getRangeMovementsOnRemoval,
  makeRange,
  type RangeMovement,
  spanOf,
} from './range-movements.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

/** Tables that lie behind several shifts move by their sum. */
class ShiftedTables {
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

/** Merged cells among those that are removed are parted. */
const clearMerge = true

async function createSteps(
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

async function demandWholeMerges(
  { dataBridge }: EditContext,
  id: string,
  blocks: readonly SheetRange[],
): Promise<void> {
  for (const block of blocks) {
    demand(!(await dataBridge.checkIncompleteMergedCells(id, block)), Message.MOVE_MERGE_CELL)
  }
}

const sideOf = (range: SheetRange, axis: Axis) => spanOf(range, otherAxis(axis))

/** Refuses ranges that overlap. `size` is the number of lines that the sheet has along the axis. */
async function demandSeparate(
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

interface InsertedBlock {
  /** its first line */
  readonly from: number
  readonly amount: number
  /** the cells from there on, which make room */
  readonly source: SheetRange
}

/** From the last block on: the cells of each include what blocks behind it have pushed beyond the sheet's former end. */
function createInsertionShifts(
  id: string,
  axis: Axis,
  blocks: readonly InsertedBlock[],
): CommandRecord[] {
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
    const source = makeRange(axis, [from, size - 1], sideOf(range, axis))
    return { from, amount: to - from + 1, source }
  })
  const sources = blocks.map(({ source }) => source)
  await context.demandRanges(id, sources)
  await demandWholeMerges(context, id, sources)
  const movements = getRangeMovementsOnInsertion(axis, ranges, size)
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
  return [
    ...steps.flatMap(({ clear }) => clear),
    ...tables.toCommands(context, id, axis),
    ...steps.flatMap(({ fillData }) => fillData),
    ...createInsertionShifts(id, axis, blocks),
  ]
}

interface RemovedBlock {
  readonly range: SheetRange
  /** its last line */
  readonly to: number
  readonly amount: number
  /** the cells behind, which take its place */
  readonly rest: SheetRange | undefined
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
