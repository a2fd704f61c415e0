import { deepestLineGroup } from '../../model/cells/sheet-limits.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import { RangeType } from '../../range/range-place.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import type { LineInfo } from '../bridge/line-queries.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createFixCommand,
  createGroupCommand,
  createHiddenCommand,
  createResizeCommand,
  createSetCollapseCommand,
  createUngroupCommand,
} from '../commands/line-commands.ts'
import type { EditableSheet, EditContext } from './edit-context.ts'
import { demand, type Records } from './refusal.ts'

export const countOf = (sheet: EditableSheet, axis: Axis) =>
  axis === 'row' ? sheet.rowCount : sheet.colCount

/** Whole rows or columns */
export function toLineRange(sheet: EditableSheet, axis: Axis, { from, to }: Span): SheetRange {
  return axis === 'row'
    ? new SheetRange(from, 0, to, sheet.colCount - 1, RangeType.row)
    : new SheetRange(0, from, sheet.rowCount - 1, to, RangeType.col)
}

/** The lines of the ranges; what overlaps or touches is one span. */
export function toSpans(ranges: readonly SheetRange[], axis: Axis): Span[] {
  const spans = ranges
    .map(range => ({
      from: range.getTopLeftCorner()[axis],
      to: range.getBottomRightCorner()[axis],
    }))
    .sort((a, b) => a.from - b.from)
  const joined: { from: number; to: number }[] = []
  for (const span of spans) {
    const last = joined.at(-1)
    if (last && span.from <= last.to + 1) last.to = Math.max(last.to, span.to)
    else joined.push({ ...span })
  }
  return joined
}

/** Neighbouring lines of the spans that pass the test */
export function toRuns(spans: readonly Span[], isMeant: (index: number) => boolean): Span[] {
  const runs: { from: number; to: number }[] = []
  for (const { from, to } of spans) {
    for (let index = from; index <= to; index += 1) {
      if (!isMeant(index)) continue
      const last = runs.at(-1)
      if (last?.to === index - 1) last.to = index
      else runs.push({ from: index, to: index })
    }
  }
  return runs
}

const countVisible = (lines: readonly LineInfo[]) => lines.filter(({ hidden }) => !hidden).length

/** Whether anything can be seen once the runs, which don't overlap, are gone */
export function leavesVisible(lines: readonly LineInfo[], runs: readonly Span[]): boolean {
  const gone = runs.reduce((sum, { from, to }) => sum + countVisible(lines.slice(from, to + 1)), 0)
  return countVisible(lines) > gone
}

function demandSomethingVisible(
  axis: Axis,
  lines: readonly LineInfo[],
  runs: readonly Span[],
): void {
  const reason = axis === 'row' ? Message.HIDE_ALL_ROW : Message.HIDE_ALL_COL
  demand(leavesVisible(lines, runs), reason)
}

/**
 * Lines that come into view, or go, lose their marks of a folded group. Taking those away by a record of its
 * own lets an undo bring them back.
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

function createShowing(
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

const createHiding = (id: string, axis: Axis, runs: readonly Span[]) =>
  runs.map(({ from, to }) => createHiddenCommand(id, true, axis, from, to))

export async function buildFixed(
  context: EditContext,
  id: string,
  axis: Axis,
  index: number,
): Promise<Records> {
  demand(Number.isFinite(index) && index >= 0)
  const sheet = await context.demandSheet(id)
  await context.demandSheetRights([id])
  if (index > 0) {
    const line = toLineRange(sheet, axis, { from: index, to: index })
    const merges = await context.dataBridge.getMergedOverlap(id, [line])
    const isCut = merges.some(range => range.getTopLeftCorner()[axis] < index)
    demand(!isCut, Message.FREEZE_MERGED)
  }
  return [createFixCommand(id, axis, index)]
}

type EditOfLines<Args extends readonly unknown[]> = (
  context: EditContext,
  id: string,
  axis: Axis,
  ...args: Args
) => Promise<Records>

/** The same edit for rows and for columns */
export function along<Args extends readonly unknown[]>(axis: Axis, build: EditOfLines<Args>) {
  return (context: EditContext, id: string, ...args: Args) => build(context, id, axis, ...args)
}

type EditOfRanges = EditOfLines<[ranges: readonly SheetRange[]]>

export const buildHidden: EditOfRanges = (...args) => setHidden(true, ...args)
export const buildShown: EditOfRanges = (...args) => setHidden(false, ...args)

async function setHidden(
  hide: boolean,
  context: EditContext,
  id: string,
  axis: Axis,
  ranges: readonly SheetRange[],
): Promise<Records> {
  await context.demandSheet(id)
  demand(ranges.length > 0)
  await context.demandRanges(id, ranges)
  const lines = await context.getLineInfo(id, axis)
  const spans = toSpans(ranges, axis)
  const last = spans.at(-1)?.to ?? 0
  const filtered = axis === 'row' ? await context.dataBridge.getFilteredRows(id, 0, last) : []
  // Rows that a filter hides are its own to show.
  const runs = toRuns(spans, index => lines[index]?.hidden !== hide && (hide || !filtered[index]))
  if (!hide) return createShowing(id, axis, lines, runs)
  demandSomethingVisible(axis, lines, runs)
  return createHiding(id, axis, runs)
}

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
  const spans = toSpans([range], axis)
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

/** Hidden lines of a group, except those of inner groups that were folded by themselves */
function listUnfolded(lines: readonly LineInfo[], group: Span): Span[] {
  const levels = lines.slice(group.from, group.to + 1).map(line => line.outlineLevel)
  const level = Math.min(...levels)
  let isSkipping = false
  return toRuns([group], index => {
    if (levelAt(lines, index) === level) isSkipping = false
    else if (beginsGroup(lines, index) && lines[index]?.collapse) isSkipping = true
    return !isSkipping && Boolean(lines[index]?.hidden)
  })
}

/** Of the group around a line, or of all groups */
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
  const everything = { from: 0, to: lines.length - 1 }
  const group = level > 0 ? findGroup(lines, index, level) : everything
  const isGrouped = (at: number) => level > 0 || levelAt(lines, at) > 0
  const runs =
    !fold && level > 0
      ? listUnfolded(lines, group)
      : toRuns([group], at => isGrouped(at) && lines[at]?.hidden !== fold)
  if (fold) demandSomethingVisible(axis, lines, runs)
  demand(runs.length > 0)
  await context.demandRanges(
    id,
    runs.map(run => toLineRange(sheet, axis, run)),
  )
  if (!fold) return createShowing(id, axis, lines, runs)
  const marks =
    level > 0 ? [group.from] : lines.flatMap((_, at) => (beginsGroup(lines, at) ? [at] : []))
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
  let unfolded: Span[] = []
  for (let index = 0; index <= lines.length; index += 1) {
    const level = levelAt(lines, index)
    while (open.length < level) open.push({ start: index, isFolded: true })
    while (open.length > level) {
      const { start, isFolded } = open.pop() ?? { start: index, isFolded: false }
      const span = { from: start, to: index - 1 }
      if (isFolded) unfolded = [...unfolded.filter(({ to }) => to < start), span]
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

/** One size for all lines, or for each span a list with one for each line */
export async function buildResized(
  context: EditContext,
  id: string,
  axis: Axis,
  ranges: readonly SheetRange[],
  sizes: number | readonly (readonly number[])[],
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const lines = await context.getLineInfo(id, axis)
  const size = axis === 'row' ? 'h' : 'w'
  return toSpans(ranges, axis).flatMap((span, place) => {
    const sizeOf = (index: number) =>
      typeof sizes === 'number' ? sizes : (sizes[place]?.[index - span.from] ?? null)
    const runs = toRuns([span], index => (lines[index]?.[size] ?? null) !== sizeOf(index))
    return runs.map(({ from, to }) => {
      const list = Array.from({ length: to - from + 1 }, (_, at) => sizeOf(from + at))
      return createResizeCommand(id, axis, from, to, list)
    })
  })
}
