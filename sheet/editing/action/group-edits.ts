/*
 * Builds the commands that put lines into outline groups or take them out. A line's depth is a
 * number, and a group is a stretch of neighbouring lines at least that deep, so each edit turns
 * line levels into spans and makes one command for each span. All edits demand the rights to the
 * whole lines that they touch before they return records. Taking groups away also brings folded
 * lines back into view, as no group would be left to unfold them.
 */
import { deepestLineGroup } from '../../model/cells/sheet-limits.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { mergeAxisSpans } from '../../shared/line-runs.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createGroupCommand, createUngroupCommand } from '../commands/line-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { EditOfLines } from './edit-of-lines.ts'
import { findGroup, levelAt } from './line-levels.ts'
import { toLineRange, toRuns } from './line-spans.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { createShowing } from './shown-lines.ts'

type EditOfRange = EditOfLines<[range: SheetRange]>

export const buildGrouped: EditOfRange = (...args) => changeLevel(true, ...args)
export const buildUngrouped: EditOfRange = (...args) => changeLevel(false, ...args)

async function changeLevel(
  isGrouping: boolean,
  context: EditContext,
  id: string,
  axis: Axis,
  range: SheetRange,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  const spans = mergeAxisSpans([range], axis)
  await context.demandRanges(
    id,
    spans.map(span => toLineRange(sheet, axis, span)),
  )
  const lines = await context.getLineInfo(id, axis)
  const create = isGrouping ? createGroupCommand : createUngroupCommand
  // Lines at the limit are left out and split the run, rather than refusing the whole edit.
  // Ungrouping lines of levels 1, 0, 1 gives two commands, and if no line qualifies the result is
  // empty.
  const runs = toRuns(spans, index =>
    isGrouping ? levelAt(lines, index) < deepestLineGroup : levelAt(lines, index) > 0,
  )
  return runs.map(({ from, to }) => create(id, axis, from, to))
}

/** Takes the group around a line away. */
export async function buildNoGroup(
  context: EditContext,
  id: string,
  axis: Axis,
  index: number,
  level: number,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  const lines = await context.getLineInfo(id, axis)
  // Level 0 would make findGroup return the whole sheet. The line itself must be deep enough too,
  // as findGroup tests only its neighbours.
  demand(level > 0 && levelAt(lines, index) >= level)
  const group = findGroup(lines, index, level)
  await context.demandRanges(id, [toLineRange(sheet, axis, group)])
  const { from, to } = group
  // One visible line is enough for the group to count as open, and then its hidden lines stay
  // hidden.
  const isFolded = lines.slice(from, to + 1).every(({ hidden }) => hidden)
  const showing = isFolded ? createShowing(id, axis, lines, [group]) : []
  return [...showing, createUngroupCommand(id, axis, from, to)]
}

/** Takes every group away. Lines that only a folded group has hidden come into view. */
export async function buildNoGroups(
  context: EditContext,
  id: string,
  axis: Axis,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  const lines = await context.getLineInfo(id, axis)
  // A stack of the groups around the current line, the innermost last. Its length equals the level
  // of the line once both inner loops are done.
  const open: { start: number; isFolded: boolean }[] = []
  const outermost: Span[] = []
  const ungrouping: CommandRecord[] = []
  const unfolded: Span[] = []
  // Goes one step past the last line, where levelAt gives 0, so that groups reaching the end of
  // the sheet are closed as well.
  for (let index = 0; index <= lines.length; index += 1) {
    const level = levelAt(lines, index)
    while (open.length < level) open.push({ start: index, isFolded: true })
    while (open.length > level) {
      // Levels 0, 1, 2, 1, 0 close the span 2 to 2 at index 3 and the span 1 to 3 at index 4, so
      // inner groups are ungrouped before outer ones.
      const { start, isFolded } = open.pop()!
      const span = { from: start, to: index - 1 }
      if (isFolded) {
        // Groups inside it, which end last in the list, come into view with it.
        while ((unfolded.at(-1)?.to ?? -1) >= start) unfolded.pop()
        unfolded.push(span)
      }
      ungrouping.push(createUngroupCommand(id, axis, span.from, span.to))
      // Inner groups lie within these spans, so demanding the outermost ones covers them all.
      if (open.length === 0) outermost.push(span)
    }
    // A visible line shows that none of the groups around it is folded. This must follow the
    // opening and closing above, or it would mark groups that the line is not in.
    if (!lines[index]?.hidden) for (const group of open) group.isFolded = false
  }
  await context.demandRanges(
    id,
    outermost.map(span => toLineRange(sheet, axis, span)),
  )
  return [...ungrouping, ...createShowing(id, axis, lines, unfolded)]
}
