/*
 * Builds one command that writes the same note to the cells of a range, or an empty text to those
 * of several ranges. Sheet and ranges are checked before the cells are listed.
 */
import type { SheetRange } from '../../range/sheet-range.ts'
import { createNoteCommand } from '../commands/cell-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { readVisibleCells } from './visible-cells.ts'

export async function buildNote(
  context: EditContext,
  id: string,
  range: SheetRange,
  note: string,
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, [range])
  // Takes each cell of the range, whereas removal takes only those that `readVisibleCells`
  // returns.
  const cells = [...range.iterateCoords()].map(({ row, col }) => [row, col, note] as const)
  return [createNoteCommand(id, cells)]
}

export async function buildNoNote(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  await context.demandSheet(id)
  demand(ranges.length > 0)
  await context.demandRanges(id, ranges)
  const cells = await readVisibleCells(context, id, ranges, [])
  return [
    createNoteCommand(
      id,
      cells.map(({ row, col }) => [row, col, '']),
    ),
  ]
}
