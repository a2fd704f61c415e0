/*
 * Turns values meant for cells into records that write them, and runs none of them itself. The
 * context is asked first whether the sheet, its cells and its pivot tables take the change, so a
 * refusal comes before any record is built. The records then stand in order: lines that are
 * missing, a filter's range, the values, links to remove.
 */
import { Message } from '../../model/workbook/message.ts'
import { boundingCoords } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import type { CellEntry } from '../commands/command-record.ts'
import { createRemoveInternalLinkCommand } from '../commands/drawing-commands.ts'
import { createExpandFilterRangeCommand } from '../commands/filter-commands.ts'
import type { EditContext } from './edit-context.ts'
import { createMissingLines, demandRoom } from './missing-lines.ts'
import type { Records } from './records.ts'

const cellRange = (row: number, col: number) => new SheetRange(row, col, row, col)

export async function buildValues(
  context: EditContext,
  id: string,
  changes: readonly CellEntry[],
  source?: string,
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandCells(id, changes)
  const cells = changes.map(([row, col]) => cellRange(row, col))
  await context.demandNoPartOfPivot(id, cells, Message.PIVOT_TABLE_MODIFY_PARTIAL)
  // The bottom right corner stands for all changes: [10, 2] and [3, 9] reach row 10 and column 9,
  // though neither lies there.
  const { to } = boundingCoords(changes.map(([row, col]) => ({ row, col })))
  const reached = [cellRange(to.row, to.col)]
  demandRoom(context.workbook, id, reached)
  const records = createMissingLines(context.workbook, id, reached)
  const [only] = changes
  // A value written right below a filter's range belongs to it.
  if (only && changes.length === 1 && !isEmptyValue(only[2])) {
    records.push(createExpandFilterRangeCommand(id, only[0], only[1]))
  }
  records.push(createValueCommand(id, changes, source))
  for (const [row, col, value] of changes) {
    if (!isEmptyValue(value)) continue
    // The defaults give null where the answer has no row or no cell.
    const [[link = null] = []] = await context.dataBridge.getRangeHyperlink(
      id,
      { row, col },
      { row, col },
    )
    if (link) records.push(createRemoveInternalLinkCommand(id, link.id))
  }
  return records
}
