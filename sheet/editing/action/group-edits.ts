import { deepestLineGroup } from '../../model/cells/sheet-limits.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { mergeAxisSpans } from '../../shared/line-runs.ts'
import type { LineInfo } from '../bridge/line-queries.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createGroupCommand,
  createSetCollapseCommand,
  createUngroupCommand,
} from '../commands/line-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { EditOfLines } from './edit-of-lines.ts'
import { toLineRange, toRuns } from './line-spans.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { createHiding, createShowing, demandSomethingVisible } from './shown-lines.ts'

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
  const runs = toRuns(spans, index =>
    isGrouping ? levelAt(lines, index) < deepestLineGroup : levelAt(lines, index) > 0,
  )
  return runs.map(({ from, to }) => create(id, axis, from, to))
}

/** All lines around the index that are at least as deep */
function findGroup(lines: readonly LineInfo[], index: number, level: number): Span {
  const isInside = (at: number) => levelAt(lines, at) >= level
  let [from, to] = [index, index]
  while (from > 0 && isInside(from - 1)) from -= 1
  while (to < lines.length - 1 && isInside(to + 1)) to += 1
  return { from, to }
}

const levelAt = (lines: readonly LineInfo[], index: number) => lines[index]?.outlineLevel ?? 0
const beginsGroup = (lines: readonly LineInfo[], index: number) =>
  levelAt(lines, index) > levelAt(lines, index - 1)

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
  demand(level > 0 && levelAt(lines, index) >= level)
  const group = findGroup(lines, index, level)
  await context.demandRanges(id, [toLineRange(sheet, axis, group)])
  const { from, to } = group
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
  const open: { start: number; isFolded: boolean }[] = []
  const outermost: Span[] = []
  const ungrouping: CommandRecord[] = []
  const unfolded: Span[] = []
  for (let index = 0; index <= lines.length; index += 1) {
    const level = levelAt(lines, index)
    while (open.length < level) open.push({ start: index, isFolded: true })
    while (open.length > level) {
      const { start, isFolded } = open.pop()!
      const span = { from: start, to: index - 1 }
      if (isFolded) {
        // Groups inside it, which end last in the list, come into view with it.
        while ((unfolded.at(-1)?.to ?? -1) >= start) unfolded.pop()
        unfolded.push(span)
      }
      ungrouping.push(createUngroupCommand(id, axis, span.from, span.to))
      if (open.length === 0) outermost.push(span)
    }
    if (!lines[index]?.hidden) for (const group of open) group.isFolded = false
  }
  await context.demandRanges(
    id,
    outermost.map(span => toLineRange(sheet, axis, span)),
  )
  return [...ungrouping, ...createShowing(id, axis, lines, unfolded)]
}
