/*
 * Builds the commands that merge ranges or split merged ones; the commands are returned, not run.
 * For a merge, the checks come first, then each range is read into a plan of its values, look,
 * borders and validation rule, and the person is asked before values are lost. The plans are then
 * joined, so that one value, format or border command serves several ranges. Splitting needs only
 * checks.
 */
import { type BorderPattern, borderPatternCells } from '../../model/style/border-patterns.ts'
import { BorderSide } from '../../model/style/border-sides.ts'
import type { BorderList } from '../../model/style/part-records.ts'
import { Message } from '../../model/workbook/message.ts'
import { hasOverlappingRanges } from '../../range/range-tree.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import {
  createFormatCommand,
  createMergeCommand,
  createStyleCommand,
  createUnmergeOverlapsCommand,
  createValueCommand,
} from '../commands/cell-commands.ts'
import type { CellEntry, CommandRecord } from '../commands/command-record.ts'
import {
  createAddValidationRangeCommand,
  createRemoveAllValidationCommand,
} from '../commands/rule-commands.ts'
import { toBorderCommand } from './border-edits.ts'
import type { EditableSheet, EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

const source = 'merge_cell'
/** Takes a cell's own borders away, but not those that its neighbours have beside it. */
const noBorder = { pattern: BorderSide.OUTER, colors: null }

type MergePlan = Awaited<ReturnType<typeof planMerge>>

/**
 * What becomes of the cells of one range: the first that isn't empty stays, and looks as before. Commands name each
 * cell that they change, so a merge takes time and memory by the cells of its range, empty ones included.
 */
async function planMerge({ dataBridge }: EditContext, sheet: EditableSheet, range: SheetRange) {
  const [from, to] = [range.getTopLeftCorner(), range.getBottomRightCorner()]
  const values = await dataBridge.getRangeData(sheet.id, from, to)
  const filled = values.flatMap((row, i) =>
    row.flatMap((value, j) =>
      isEmptyValue(value) ? [] : [{ row: from.row + i, col: from.col + j, value }],
    ),
  )
  // Cells are listed row by row, so the first entry is the value that stays. A range of empty
  // cells keeps its top left corner with null, which gives no value changes.
  const kept = filled[0] ?? { ...from, value: null }
  const isMoved = kept.row !== from.row || kept.col !== from.col
  // With 5 in the second cell of the top row and 7 below the corner, both are emptied and the
  // corner gets 5. The corner was empty then, so no cell is listed twice. If the corner holds the
  // first value, only the rest are emptied.
  const emptied = isMoved ? filled : filled.slice(1)
  const changes = emptied.map(({ row, col }): CellEntry => [row, col, null])
  if (isMoved) changes.push([from.row, from.col, kept.value])

  const [[validId = null] = []] = await dataBridge.getRangeValidId(sheet.id, kept, kept)
  const [[look] = []] = await dataBridge.getRangeComputedStyle(sheet.id, kept, kept)
  // Includes the corner when the value comes from another cell, so the corner takes on that look
  // too.
  const others = [...range.iterateCoords()].filter(
    ({ row, col }) => row !== kept.row || col !== kept.col,
  )
  const toOthers = (part: object | undefined): CellEntry[] => {
    const value = part && Object.keys(part).length > 0 ? part : null
    return others.map(({ row, col }) => [row, col, value])
  }
  return {
    range,
    changes,
    validId,
    lines: planLines(sheet, range, look?.border.b),
    losesValues: filled.length > 1,
    // Without its number format a date that moves would turn into a number.
    format: isMoved ? [[from.row, from.col, look?.nf.fc ?? null] as const] : [],
    font: toOthers(look?.font),
    fill: toOthers(look?.fill),
    alignment: toOthers(look?.alignment),
  }
}

/** The borders of the cell that stays are drawn around the whole range. All others are removed. */
function planLines(
  { rowCount, colCount }: EditableSheet,
  range: SheetRange,
  border: BorderList | null | undefined,
): BorderPattern[] {
  const cleared = Array.from(range.iterateCoords(), cell => ({ ...cell, ...noBorder }))
  // Without a border on the cell that stays, the range ends up with none.
  if (!border?.some(Boolean)) return cleared
  return [...cleared, ...borderPatternCells(rowCount, colCount, range, 'outer', border)]
}

/** The cells of each range look as the one that stays. */
function createLookCommands(id: string, plans: readonly MergePlan[]): CommandRecord[] {
  return (['Font', 'Fill', 'Alignment'] as const).flatMap(type => {
    const key = type.toLowerCase() as 'font' | 'fill' | 'alignment'
    const changes = plans.flatMap(plan => plan[key])
    // A range of one cell has no others to change, so a type can be left without changes.
    return changes.length > 0 ? [createStyleCommand(id, type, changes, true, source)] : []
  })
}

export async function buildMerged(
  context: EditContext,
  id: string,
  given: readonly SheetRange[],
): Promise<Records> {
  const ranges = given.map(range => range.clone().normalize())
  // One range of several cells is enough, and an empty list is refused. Ranges must not overlap
  // because each plan is read before any command runs, so two plans could give one cell different
  // contents.
  demand(ranges.some(range => !range.isSingle()) && !hasOverlappingRanges(ranges))
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  await context.demandMergeable(id, ranges)
  await context.demandNoPartOfMerged(id, ranges)
  await context.demandNoPivot(id, ranges)

  const plans: MergePlan[] = []
  for (const range of ranges) plans.push(await planMerge(context, sheet, range))
  // Asked once for all ranges, and only if one holds several values. Moving a single value loses
  // nothing.
  if (plans.some(plan => plan.losesValues)) await context.confirm(Message.CLEAR_MERGE_DATA)

  const changes = plans.flatMap(plan => plan.changes)
  const formats = plans.flatMap(plan => plan.format)
  const lines = plans.flatMap(plan => plan.lines)
  const border = toBorderCommand(context, id, lines, true, source)
  // The removal covers the whole range, the kept cell included, so the kept rule must be added
  // after it.
  const rules = plans.flatMap(({ range, validId }): CommandRecord[] => [
    createRemoveAllValidationCommand(id, range),
    ...(validId ? [createAddValidationRangeCommand(id, validId, range)] : []),
  ])
  // Old merges are undone before cells are written, and the new ones are made last, once the cells
  // have their final contents.
  return [
    ...ranges.map(range => createUnmergeOverlapsCommand(id, range)),
    ...(changes.length > 0 ? [createValueCommand(id, changes, source)] : []),
    ...(formats.length > 0 ? [createFormatCommand(id, formats, true, source)] : []),
    ...createLookCommands(id, plans),
    ...(border.changes.length > 0 ? [border] : []),
    ...rules,
    ...ranges.map(range => createMergeCommand(id, true, range)),
  ]
}

export async function buildUnmerged(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  demand(ranges.length > 0)
  await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  return ranges.map(range => createUnmergeOverlapsCommand(id, range))
}
