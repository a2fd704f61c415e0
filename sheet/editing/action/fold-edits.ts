import type { Axis } from '../../range/coord.ts'
import type { Span } from '../../range/span.ts'
import type { LineInfo } from '../bridge/line-queries.ts'
import { createSetCollapseCommand } from '../commands/line-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { EditOfLines } from './edit-of-lines.ts'
import { beginsGroup, findGroup, levelAt } from './line-levels.ts'
import { toLineRange, toRuns } from './line-spans.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { createHiding, createShowing, demandSomethingVisible } from './shown-lines.ts'

/** Folds or unfolds the group of that level around the line `index`; without a level, all groups of the sheet */
type EditOfGroup = EditOfLines<[index?: number, level?: number]>

export const buildFolded: EditOfGroup = (...args) => setFolded(true, ...args)
export const buildUnfolded: EditOfGroup = (...args) => setFolded(false, ...args)

async function setFolded(
  fold: boolean,
  context: EditContext,
  id: string,
  axis: Axis,
  index = 0,
  level = 0,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  const lines = await context.getLineInfo(id, axis)
  demand(levelAt(lines, index) >= level)
  const isOneGroup = level > 0
  const everything = { from: 0, to: lines.length - 1 }
  const group = isOneGroup ? findGroup(lines, index, level) : everything
  const isGrouped = (at: number) => isOneGroup || levelAt(lines, at) > 0
  const runs =
    !fold && isOneGroup
      ? listUnfolded(lines, group)
      : toRuns([group], at => isGrouped(at) && lines[at]?.hidden !== fold)
  if (fold) demandSomethingVisible(axis, lines, runs)
  demand(runs.length > 0)
  await context.demandRanges(
    id,
    runs.map(run => toLineRange(sheet, axis, run)),
  )
  if (!fold) return createShowing(id, axis, lines, runs)
  // Its first line has the mark that a group is folded.
  const marks = isOneGroup
    ? [group.from]
    : lines.flatMap((_, at) => (beginsGroup(lines, at) ? [at] : []))
  return [...createHiding(id, axis, runs), createSetCollapseCommand(id, axis, marks, true)]
}

/**
 * Hidden lines of a group, except those of inner groups that were folded by themselves. An inner group that begins on the
 * first line of the outer one shares its mark, and so stays folded, too.
 */
function listUnfolded(lines: readonly LineInfo[], group: Span): readonly Span[] {
  const level = lines
    .slice(group.from, group.to + 1)
    .reduce((least, line) => Math.min(least, line.outlineLevel), Number.POSITIVE_INFINITY)
  let isSkipping = false
  return toRuns([group], index => {
    if (levelAt(lines, index) === level) isSkipping = false
    else if (beginsGroup(lines, index) && lines[index]?.collapse) isSkipping = true
    return !isSkipping && Boolean(lines[index]?.hidden)
  })
}
