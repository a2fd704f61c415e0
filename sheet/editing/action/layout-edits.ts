/*
 * Builds the commands for frozen panes, hidden lines and line sizes. Hiding, showing and resizing
 * go the same way: the ranges are demanded, merged into spans along the axis, and cut with the
 * current line info into runs of lines that really change, with records for those runs only. Lines
 * that already are as wanted cause no command, so the result can be empty. Freezing needs rights
 * to the sheet instead of ranges and looks at merged cells.
 */
import { Message } from '../../model/workbook/message.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { mergeAxisSpans } from '../../shared/line-runs.ts'
import { createFixCommand, createResizeCommand } from '../commands/line-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { EditOfLines } from './edit-of-lines.ts'
import { toLineRange, toRuns } from './line-spans.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { createHiding, createShowing, demandSomethingVisible } from './shown-lines.ts'

/** Freezes the panes: all lines before `index` stay in view. With 0, none does. */
export async function buildFixed(
  context: EditContext,
  id: string,
  axis: Axis,
  index: number,
): Promise<Records> {
  // Refuses NaN and Infinity as well as negative places.
  demand(Number.isFinite(index) && index >= 0)
  const sheet = await context.demandSheet(id)
  await context.demandSheetRights([id])
  if (index > 0) {
    const line = toLineRange(sheet, axis, { from: index, to: index })
    const merges = await context.dataBridge.getMergedOverlap(id, [line])
    // With index 3, a merge over rows 2 to 4 begins before the border and is cut by it, while one
    // that begins on row 3 lies wholly behind it.
    const isCut = merges.some(range => range.getTopLeftCorner()[axis] < index)
    demand(!isCut, Message.FREEZE_MERGED)
  }
  return [createFixCommand(id, axis, index)]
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
  const spans = mergeAxisSpans(ranges, axis)
  // The merged spans ascend, so the last one reaches furthest and no later row needs to be read.
  const last = spans.at(-1)?.to ?? 0
  // For columns the empty list makes each lookup undefined, which counts as not filtered.
  const filtered = axis === 'row' ? await context.dataBridge.getFilteredRows(id, 0, last) : []
  // Rows that a filter hides are its own to show.
  const runs = toRuns(spans, index => lines[index]?.hidden !== hide && (hide || !filtered[index]))
  if (!hide) return createShowing(id, axis, lines, runs)
  // Needed for hiding only, and before any record is made, as showing cannot leave the sheet
  // without a visible line.
  demandSomethingVisible(axis, lines, runs)
  return createHiding(id, axis, runs)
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
  return mergeAxisSpans(ranges, axis).flatMap((span, place) => {
    const sizeOf = (index: number) =>
      typeof sizes === 'number' ? sizes : (sizes[place]?.[index - span.from] ?? null)
    const runs = toRuns([span], index => (lines[index]?.[size] ?? null) !== sizeOf(index))
    return runs.map(({ from, to }) => {
      const list = Array.from({ length: to - from + 1 }, (_, at) => sizeOf(from + at))
      return createResizeCommand(id, axis, from, to, list)
    })
  })
}
