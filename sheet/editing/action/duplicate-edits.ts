/*
 * Removes duplicate records from a range by closing the gaps they leave. The comparison yields the
 * places of the records that stay, counted in records and not in rows, and these are translated
 * into sheet rows for the moves. Protection, pivot tables and hidden rows are dealt with before
 * any command is built. The comparison's result is handed back along with the commands, so the
 * caller has its counts.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { Message } from '../../model/workbook/message.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveRangeCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { type DuplicateRows, findDuplicateRows } from './duplicate-rows.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

/** Merged cells stay where they are, as all records have them in the same places (`findDuplicateRows`). */
const clearMerge = false

/** The rows of the record that is the `place`th, from 0 */
function rowsOf({ dataRange, cellHeight }: DuplicateRows, place: number): SheetRange {
  const [top, left, , right] = dataRange.toArray()
  // A record can be several rows high: with top 4 and cellHeight 2, place 3 covers rows 10 to 11.
  const first = top + place * cellHeight
  return new SheetRange(first, left, first + cellHeight - 1, right)
}

function hasHiddenRow(sheet: Sheet, range: SheetRange): boolean {
  return range.listRows().some(row => sheet.isHiddenRow(row))
}

/** The records that stay move up into the gaps, and the cells below them are emptied. */
export async function buildNoDuplicates(
  context: EditContext,
  sheet: Sheet,
  range: SheetRange,
  columns: readonly boolean[],
  hasHeader: boolean,
): Promise<{ readonly records: Records; readonly result: DuplicateRows }> {
  const id = sheet.sheetId
  const result = findDuplicateRows(sheet, range, columns, hasHeader)
  demand(result, Message.REMOVE_DUP_NOT_ALIGNED)
  const { dataRange, remainRows, remainCount, deletedCount, cellHeight } = result
  await context.demandRanges(id, [dataRange])
  await context.demandNoPivot(id, [dataRange])
  const stays = new Set(remainRows)
  const places = Array.from({ length: remainCount + deletedCount }, (_, place) => place)
  const removesHidden = places.some(
    place => !stays.has(place) && hasHiddenRow(sheet, rowsOf(result, place)),
  )
  if (removesHidden) {
    // A question that fails counts as a no and refuses the edit.
    const answer = context.uiBridge.onConfirm(Message.REMOVE_DUP_HIDDEN_ROW)
    demand(await answer.catch(() => false))
  }
  // Places ascend, so a record moves up or stays, and never lands on one that has yet to move.
  // With remainRows 0, 2, 3 the first stays, 2 goes to 1, then 3 goes to 2.
  const records: CommandRecord[] = remainRows.flatMap((from, to) =>
    from === to
      ? []
      : [createMoveRangeCommand(id, rowsOf(result, from), rowsOf(result, to), clearMerge)],
  )
  if (deletedCount > 0) {
    const [top, left, bottom, right] = dataRange.toArray()
    // With top 1, three remaining records and cellHeight 1, the tail starts at row 4. It holds
    // leftovers of moved records too, so it is emptied after the moves.
    const tail = new SheetRange(top + remainCount * cellHeight, left, bottom, right)
    records.push(createClearRangeRelatedCommand(id, tail, clearMerge))
    records.push(createClearRangeDataCommand(id, tail))
  }
  return { records, result }
}
