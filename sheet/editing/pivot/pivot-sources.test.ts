/*
 * Changes the lines and cells of the data sheet and checks which range the pivot cache then names
 * as its source, and that an undo restores the first one.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { createMoveRangeCommand } from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createInsertRowColCommand,
  createMoveCommand,
  createRemoveRowColCommand,
} from '../commands/line-commands.ts'
import { dataSheetId, openPivotTable } from './testing/open-pivot-table.ts'

// The source starts as A1:D5. Two rows inserted at index 0 push it to A3:D7, while at index 2 they
// fall inside and stretch it to A1:D7. Where all its rows are removed or its cells are pasted
// over, nothing would be left to point at, so it keeps its old range.
it.each<[string, CommandRecord, string]>([
  ['rows above', createInsertRowColCommand(dataSheetId, 'row', 0, 2), 'Data!A3:D7'],
  ['rows inside', createInsertRowColCommand(dataSheetId, 'row', 2, 2), 'Data!A1:D7'],
  ['a removed column', createRemoveRowColCommand(dataSheetId, 'col', 0, 1), 'Data!A1:C5'],
  ['the loss of all rows', createRemoveRowColCommand(dataSheetId, 'row', 0, 8), 'Data!A1:D5'],
  ['a move of its rows', createMoveCommand(dataSheetId, 'row', 0, 6, 3, false), 'Data!A4:D8'],
  [
    'a move of its cells',
    createMoveRangeCommand(dataSheetId, new SheetRange(0, 0, 5, 5), new SheetRange(9, 1, 14, 6)),
    'Data!B10:E14',
  ],
  [
    'cells pasted over it',
    createMoveRangeCommand(dataSheetId, new SheetRange(10, 0, 19, 5), new SheetRange(0, 0, 9, 5)),
    'Data!A1:D5',
  ],
])('a source follows %s, and an undo', async (_, record, source) => {
  const { workbook, manager, run } = await openPivotTable({ row: ['Region'] })
  const describe = () => {
    const { sheetId, range } = manager.getCacheById('cache')!.source
    return RangeAddress.toLabel(SheetRange.fromRange(range), workbook.getSheetById(sheetId))
  }
  const action = await run(record)
  expect(describe()).toBe(source)
  await run(action!.getUndoCommand())
  expect(describe()).toBe('Data!A1:D5')
})
