/*
 * Builds the commands that insert, remove and move whole rows or columns. Each edit first makes
 * all its demands, on ranges, places of insertion, pivot tables and the lines left over, and only
 * then returns records. Every command for the lines has a partner that adjusts the drawings and
 * stands right before it. Places are counted in the sheet as it was before the edit, which is why
 * insertions and removals run from the last place to the first.
 */
import { getLineOverlapKind } from '../../model/control/sheet/pivot-overlaps.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { mergeAxisSpans } from '../../shared/line-runs.ts'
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
import { deletePivotTables } from './block-move.ts'
import type { EditContext } from './edit-context.ts'
import { toLineRange, toRuns } from './line-spans.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { createUnmarking, leavesVisible } from './shown-lines.ts'

/** One for each insertion, or the same for all */
type OneOrMore = number | readonly number[]

/** Rows or columns to insert before `index` */
interface Insertion {
  /**
   * Counted in the sheet before any of the insertions, even if others come earlier in it.
   */
  readonly index: number
  readonly amount: number
  /** the line whose look the new ones take */
  readonly refIndex: number
}

/**
 * Sorted, with insertions at the same place joined, all in the look of the first. Empty where the lists differ in length.
 */
export function getInsertRowColChanges(
  indexes: OneOrMore,
  amounts: OneOrMore,
  refIndexes: OneOrMore,
): Insertion[] {
  // A single number becomes a list of one, which then serves each insertion.
  const lists = [indexes, amounts, refIndexes].map(one => [one].flat() as number[])
  const length = Math.max(...lists.map(list => list.length))
  // An empty list next to a filled one counts as a difference in length, too.
  if (lists.some(list => list.length !== length && list.length !== 1)) return []
  const read = (list: readonly number[] | undefined, at: number) =>
    (list?.length === 1 ? list[0] : list?.[at]) ?? 0
  const merged = new Map<number, Insertion>()
  for (let at = 0; at < length; at += 1) {
    const [index, amount, refIndex] = lists.map(list => read(list, at)) as [number, number, number]
    const known = merged.get(index)
    // The spread of the known entry comes after refIndex, so the first look wins while the amounts
    // add up. Indexes [5, 2, 5] with amount 1 and looks [4, 1, 9] give 1 line at 2 with look 1,
    // and 2 lines at 5 with look 4.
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
  // Lists that do not fit together arrive here as an empty result and are refused.
  demand(insertions.length > 0)
  const { workbook } = context
  const available =
    axis === 'row' ? workbook.getAvailableRowCount(id) : workbook.getAvailableColCount(id)
  // The insertions share one quota, so their sum is checked, not each amount.
  const wanted = insertions.reduce((sum, { amount }) => sum + amount, 0)
  demand(wanted <= available, Message.EXCEED_CELL_QUOTA)
  const results = await Promise.all(
    insertions.map(({ index }) => context.checkInsertable(id, axis, index)),
  )
  await context.demandAllowed(results)
  for (const { index } of insertions) {
    // Nothing lies before the first line, so an insertion there can split no table.
    if (index <= 0) continue
    // A table across the place of insertion has just a part of itself in these lines, while one
    // wholly before or behind it does not.
    const before = toLineRange(sheet, axis, { from: 0, to: index - 1 })
    await context.demandNoPartOfPivot(id, [before], Message.PIVOT_TABLE_INSERT_AMONG)
  }
  // From the last one on, so that those before it keep their places.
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
  // A filtered row splits the run: removing rows 2 to 6 with row 4 filtered gives 2 to 3 and 5 to
  // 6.
  const runs = toRuns(mergeAxisSpans(ranges, axis), index => !filtered[index])
  const lines = await context.getLineInfo(id, axis)
  const reason = axis === 'row' ? Message.REMOVE_ALL_ROW : Message.REMOVE_ALL_COL
  // Judged by the runs, so by what is really removed, not by the ranges asked for.
  demand(leavesVisible(lines, runs), reason)
  const areas = runs.map(run => toLineRange(sheet, axis, run))
  const gone = Message.PIVOT_TABLE_REMOVE_PARTIAL
  const tables = await context.demandNoPartOfPivot(id, areas, gone, getLineOverlapKind)
  // From the last one on, so that those before it keep their places.
  const removals = runs
    .toReversed()
    .flatMap(({ from, to }) => [
      createModifyDrawingsByRemoveCommand(id, axis, from, to - from + 1),
      createRemoveRowColCommand(id, axis, from, to - from + 1),
    ])
  // The tables and marks come first, while the indexes of the runs still fit the sheet. The
  // removals shift the lines.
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
  // The check and both commands get the same arguments, so they cannot differ about the move.
  const move = [start, amount1, amount2, isBackward] as const
  const reason = await context.dataBridge.checkMoveEnable(id, axis, ...move)
  // No reason means that the move is possible; otherwise the reason becomes the message of the
  // refusal.
  demand(reason === undefined, reason)
  // With start 2 and amounts 3 and 2, the first block is 2 to 4, the second 5 to 6, and the place
  // behind both is 7.
  const middle = start + amount1
  const toBlock = (span: Span) => toLineRange(sheet, axis, span)
  const first = toBlock({ from: start, to: middle - 1 })
  const second = toBlock({ from: middle, to: middle + amount2 - 1 })
  // Whichever was moved, it comes to the same as the first block moving behind the second.
  await context.demandAllowed([
    await context.checkRanges(id, [first]),
    await context.checkInsertable(id, axis, middle + amount2),
  ])
  // Each block is checked by itself, as a table across both would be torn although the two
  // together hold all of it.
  for (const block of [first, second]) {
    await context.demandNoPartOfPivot(id, [block], Message.PIVOT_TABLE_MOVE_PARTIAL)
  }
  return [
    createModifyDrawingsByMoveCommand(id, axis, ...move),
    createMoveCommand(id, axis, ...move),
  ]
}
