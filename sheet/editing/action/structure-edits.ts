import { getLineOverlapKind } from '../../model/control/sheet/pivot-overlaps.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import { hasOverlappingRanges } from '../../range/range-tree.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveFormulaRangeCommand,
  createMoveRangeCommand,
  createRemoveFormulaRangeCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createModifyDrawingsByInsertCommand,
  createModifyDrawingsByMoveCommand,
  createModifyDrawingsByRemoveCommand,
} from '../commands/drawing-commands.ts'
import {
  createInsertRowColCommand,
  createMoveCommand,
  createRemoveRowColCommand,
} from '../commands/line-commands.ts'
import {
  createMoveSteps,
  deletePivotTables,
  type MoveSteps,
  movePivotTables,
  readMovedBlock,
} from './block-move.ts'
import type { EditableSheet, EditContext, PivotEntry } from './edit-context.ts'
import {
  countOf,
  createUnmarking,
  leavesVisible,
  toLineRange,
  toRuns,
  toSpans,
} from './layout-edits.ts'
import {
  getRangeMovementsOnInsertion,
  getRangeMovementsOnRemoval,
  makeRange,
  type RangeMovement,
  spanOf,
} from './moved-cells.ts'
import { demand, type Records } from './refusal.ts'

type OneOrMore = number | readonly number[]

/** Rows or columns to insert before `index` */
interface Insertion {
  readonly index: number
  readonly amount: number
  readonly refIndex: number
}

/** Sorted; those at one place are one. Empty where the lists don't fit together. */
export function getInsertRowColChanges(
  indexes: OneOrMore,
  amounts: OneOrMore,
  refIndexes: OneOrMore,
): Insertion[] {
  const lists = [indexes, amounts, refIndexes].map(one => [one].flat() as number[])
  const length = Math.max(...lists.map(list => list.length))
  if (lists.some(list => list.length !== length && list.length !== 1)) return []
  const read = (list: readonly number[] | undefined, at: number) =>
    (list?.length === 1 ? list[0] : list?.[at]) ?? 0
  const merged = new Map<number, Insertion>()
  for (let at = 0; at < length; at += 1) {
    const [index, amount, refIndex] = lists.map(list => read(list, at)) as [number, number, number]
    const known = merged.get(index)
    merged.set(index, { refIndex, ...known, index, amount: amount + (known?.amount ?? 0) })
  }
  return [...merged.values()].sort((a, b) => a.index - b.index)
}

export async function buildInserted(
  context: EditContext,
  id: string,
  cmd: 'insert_row' | 'insert_col',
  indexes: OneOrMore,
  amounts: OneOrMore,
  refIndexes: OneOrMore,
): Promise<Records> {
  const axis = cmd === 'insert_row' ? 'row' : 'col'
  const insertions = getInsertRowColChanges(indexes, amounts, refIndexes)
  const sheet = await context.demandSheet(id)
  demand(insertions.length > 0)
  const { workbook } = context
  const available =
    axis === 'row' ? workbook.getAvailableRowCount(id) : workbook.getAvailableColCount(id)
  const wanted = insertions.reduce((sum, { amount }) => sum + amount, 0)
  demand(wanted <= available, Message.EXCEED_CELL_QUOTA)
  const results = await Promise.all(
    insertions.map(({ index }) => context.checkInsertable(id, axis, index)),
  )
  await context.demandAllowed(results)
  for (const { index } of insertions) {
    if (index <= 0) continue
    const before = toLineRange(sheet, axis, { from: 0, to: index - 1 })
    await context.demandNoPartOfPivot(id, [before], Message.PIVOT_TABLE_INSERT_AMONG)
  }
  return insertions
    .toReversed()
    .flatMap(({ index, amount, refIndex }) => [
      createModifyDrawingsByInsertCommand(id, axis, index, amount),
      createInsertRowColCommand(id, axis, index, amount, refIndex),
    ])
}

/** Rows that a filter hides stay. */
export async function buildRemoved(
  context: EditContext,
  id: string,
  axis: Axis,
  ranges: readonly SheetRange[],
): Promise<Records> {
  demand(ranges.length > 0)
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const { dataBridge } = context
  const filtered = axis === 'row' ? await dataBridge.getFilteredRows(id, 0, sheet.rowCount - 1) : []
  const runs = toRuns(toSpans(ranges, axis), index => !filtered[index])
  const lines = await context.getLineInfo(id, axis)
  const reason = axis === 'row' ? Message.REMOVE_ALL_ROW : Message.REMOVE_ALL_COL
  demand(leavesVisible(lines, runs), reason)
  const areas = runs.map(run => toLineRange(sheet, axis, run))
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const tables = await context.demandNoPartOfPivot(id, areas, gone, getLineOverlapKind)
  const removals = runs
    .toReversed()
    .flatMap(({ from, to }) => [
      createModifyDrawingsByRemoveCommand(id, axis, from, to - from + 1),
      createRemoveRowColCommand(id, axis, from, to - from + 1),
    ])
  return [...deletePivotTables(tables), ...createUnmarking(id, axis, lines, runs), ...removals]
}

/** Two neighbouring blocks change places; `isBackward` tells that the second was moved. */
export async function buildMovedLines(
  context: EditContext,
  id: string,
  axis: Axis,
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  const move = [start, amount1, amount2, isBackward] as const
  const reason = await context.dataBridge.checkMoveEnable(id, axis, ...move)
  demand(reason === undefined, reason)
  const middle = start + amount1
  const toBlock = (span: Span) => toLineRange(sheet, axis, span)
  const first = toBlock({ from: start, to: middle - 1 })
  const second = toBlock({ from: middle, to: middle + amount2 - 1 })
  await context.demandAllowed([
    await context.checkRanges(id, [first]),
    await context.checkInsertable(id, axis, middle + amount2),
  ])
  for (const block of [first, second]) {
    await context.demandNoPartOfPivot(id, [block], Message.PIVOT_TABLE_MOVE_PARTIAL)
  }
  return [
    createModifyDrawingsByMoveCommand(id, axis, ...move),
    createMoveCommand(id, axis, ...move),
  ]
}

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
    const moved = [...this.#distances.values()].filter(({ table }) => !gone.has(table.id))
    const distances = moved.map(({ distance }) => ({ [axis]: distance }))
    return movePivotTables(
      context,
      moved.map(({ table }) => table),
      { id, targetId: id },
      distances,
    )
  }
}

async function createSteps(
  context: EditContext,
  id: string,
  movements: readonly RangeMovement[],
): Promise<MoveSteps[]> {
  const steps: MoveSteps[] = []
  for (const { srcRange: source, dstRange: target } of movements) {
    if (target) {
      const move = { id, source, targetId: id, target }
      steps.push(createMoveSteps(move, await readMovedBlock(context, move), {}))
    } else {
      const clear = [
        createClearRangeRelatedCommand(id, source, true),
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

async function demandRoom(
  { workbook }: EditContext,
  sheet: EditableSheet,
  targets: readonly SheetRange[],
): Promise<void> {
  const corners = targets.map(target => target.getBottomRightCorner())
  const rows = Math.max(sheet.rowCount, ...corners.map(({ row }) => row + 1))
  const cols = Math.max(sheet.colCount, ...corners.map(({ col }) => col + 1))
  demand(workbook.isDimensionAvailable(sheet.id, rows, cols), Message.EXCEED_CELL_QUOTA)
}

const sideOf = (range: SheetRange, axis: Axis) => spanOf(range, axis === 'row' ? 'col' : 'row')

/** Where cells come in or go. `size` is how many rows or columns the sheet has in the direction that others move. */
async function demandSeparate(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  axis: Axis,
) {
  const sheet = await context.demandSheet(id)
  const ranges = given.map(range => range.clone().normalize())
  demand(!hasOverlappingRanges(ranges))
  return { sheet, ranges, size: countOf(sheet, axis) }
}

/** Empty cells come in, and those behind them make room. */
export async function buildInsertedCells(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  direction: string,
): Promise<Records> {
  const axis: Axis = direction === 'right' ? 'col' : 'row'
  const { sheet, ranges, size } = await demandSeparate(context, id, given, axis)
  const blocks = ranges.map(range => {
    const [from, to] = spanOf(range, axis)
    const source = makeRange(axis, [from, size - 1], sideOf(range, axis))
    return { from, amount: to - from + 1, source }
  })
  const sources = blocks.map(({ source }) => source)
  await context.demandRanges(id, sources)
  await demandWholeMerges(context, id, sources)
  const movements = getRangeMovementsOnInsertion(axis, ranges, size)
  await demandRoom(
    context,
    sheet,
    movements.flatMap(({ dstRange }) => dstRange ?? []),
  )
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
  let grown = 0
  const formulas = blocks
    .toSorted((a, b) => b.from - a.from)
    .map(({ source, amount }) => {
      // With the cells that an insertion further down has pushed beyond the former end.
      const moved = source.clone()
      moved.to[axis] += grown
      grown += amount
      const target = moved.clone().shiftOffset({ [axis]: amount })
      return createMoveFormulaRangeCommand(id, moved, id, target, false)
    })
  return [
    ...steps.flatMap(({ clear }) => clear),
    ...tables.toCommands(context, id, axis),
    ...steps.flatMap(({ fillData }) => fillData),
    ...formulas,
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

/** The cells behind them take their place. */
export async function buildRemovedCells(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
  direction: string,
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
      createClearRangeRelatedCommand(id, only.range, true),
      createClearRangeDataCommand(id, only.range),
      // References follow in the end, as those to what is removed must, too.
      createMoveRangeCommand(id, only.rest, target, undefined, {}),
      createMoveFormulaRangeCommand(id, only.rest, id, target, true),
    ]
  }
  const movements = getRangeMovementsOnRemoval(axis, ranges, size)
  const steps = await createSteps(context, id, movements)
  const formulas = blocks
    .toSorted((a, b) => b.to - a.to)
    .map(({ range, rest, amount }) => {
      if (!rest) return createRemoveFormulaRangeCommand(id, range)
      const target = rest.clone().shiftOffset({ [axis]: -amount })
      return createMoveFormulaRangeCommand(id, rest, id, target, true)
    })
  return [
    ...deletePivotTables(deleted),
    ...steps.flatMap(({ clear }) => clear),
    ...tables.toCommands(context, id, axis, deleted),
    ...steps.flatMap(({ fillData }) => fillData),
    ...formulas,
  ]
}
