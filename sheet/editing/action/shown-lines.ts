import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import type { Span } from '../../range/span.ts'
import type { LineInfo } from '../bridge/line-queries.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createHiddenCommand, createSetCollapseCommand } from '../commands/line-commands.ts'
import { demand } from './refusal.ts'

const countVisible = (lines: readonly LineInfo[]) => lines.filter(({ hidden }) => !hidden).length

/** Whether anything can be seen once the runs, which don't overlap, are gone */
export function leavesVisible(lines: readonly LineInfo[], runs: readonly Span[]): boolean {
  const gone = runs.reduce((sum, { from, to }) => sum + countVisible(lines.slice(from, to + 1)), 0)
  return countVisible(lines) > gone
}

export function demandSomethingVisible(
  axis: Axis,
  lines: readonly LineInfo[],
  runs: readonly Span[],
): void {
  const reason = axis === 'row' ? Message.HIDE_ALL_ROW : Message.HIDE_ALL_COL
  demand(leavesVisible(lines, runs), reason)
}

/**
 * Lines that are shown or removed lose the mark that their group is folded. A record of its own takes the marks away,
 * so that an undo brings them back.
 */
export function createUnmarking(
  id: string,
  axis: Axis,
  lines: readonly LineInfo[],
  runs: readonly Span[],
): CommandRecord[] {
  const marks = runs.flatMap(({ from, to }) =>
    lines.slice(from, to + 1).flatMap(({ collapse }, at) => (collapse ? [from + at] : [])),
  )
  return marks.length > 0 ? [createSetCollapseCommand(id, axis, marks, false)] : []
}

export function createShowing(
  id: string,
  axis: Axis,
  lines: readonly LineInfo[],
  runs: readonly Span[],
): CommandRecord[] {
  return [
    ...createUnmarking(id, axis, lines, runs),
    ...runs.map(({ from, to }) => createHiddenCommand(id, false, axis, from, to)),
  ]
}

export const createHiding = (id: string, axis: Axis, runs: readonly Span[]) =>
  runs.map(({ from, to }) => createHiddenCommand(id, true, axis, from, to))
