/*
 * Runs structural edits against a sheet with a pivot table and checks whether the table follows,
 * disappears or blocks the edit. The first group makes one edit per case, compares the table's
 * corner and marks with the expected place, then undoes and redoes the edit against saved
 * snapshots. The second group tries edits that would split the table and expects a refusal that
 * leaves the sheet as it was. Both start from a freshly opened table, so no case depends on
 * another. Rows and columns count from 0 here, while addresses such as A11 count rows from 1.
 */
import { expect, it } from 'vitest'
import { Message } from '../../../model/workbook/message.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import { save as saveWorkbook } from '../../testing/editable-workbook.ts'
import { type EditedTable, editPivotTable } from './testing/edit-pivot-table.ts'

const range = (...corners: [number, number, number, number]) => new SheetRange(...corners)

/** What the cells of the table are, drawn and counted from its corner */
function listMarks({ workbook, manager }: EditedTable): unknown[] {
  // Positions are taken relative to the corner, so the list stays equal when the whole table
  // moves. Once the table is gone the corner falls back to 0, 0, and any mark left on a sheet
  // still shows up in the list.
  const corner = manager.getTableById('table')?.location.coord ?? { row: 0, col: 0 }
  return workbook.listSheets().flatMap(sheet => {
    const whole = range(0, 0, sheet.countRows() - 1, sheet.countCols() - 1)
    // The manager calculates the whole sheet before the marks are read from its cells.
    manager.calcRenderRanges(sheet.sheetId, [whole])
    const marks: unknown[] = []
    whole.forAll((row, col) => {
      const mark = sheet.getCellProperty(row, col, 'pivot')
      if (mark) marks.push([row - corner.row, col - corner.col, mark.edit, mark.item?.value])
    })
    return marks
  })
}

type Edit = (action: EditedTable['action']) => Promise<unknown>

/** The table fills A11:B15. Where its corner is afterwards; null where it is gone. */
const edits: Record<string, readonly [edit: Edit, place: readonly unknown[] | null]> = {
  'rows inserted above': [
    action => action.applyInsertRowCol('sh_1', 'insert_row', 2, 3, 1),
    ['sh_1', 13, 0],
  ],
  'rows inserted right above': [
    action => action.applyInsertRowCol('sh_1', 'insert_row', 10, 1, 9),
    ['sh_1', 11, 0],
  ],
  'rows removed above': [
    action => action.removeRowColByRanges('sh_1', 'remove_row', range(1, 0, 2, 11)),
    ['sh_1', 8, 0],
  ],
  'its rows removed': [
    action => action.removeRowColByRanges('sh_1', 'remove_row', range(9, 0, 15, 11)),
    null,
  ],
  'rows above moved below it': [action => action.moveRow('sh_1', 2, 3, 15, false), ['sh_1', 7, 0]],
  'its rows moved up': [action => action.moveRow('sh_1', 4, 6, 5, true), ['sh_1', 4, 0]],
  'its columns moved': [action => action.moveCol('sh_1', 0, 2, 3, false), ['sh_1', 10, 3]],
  'cells inserted above': [
    action => action.insertCells('sh_1', range(2, 0, 4, 2), 'down'),
    ['sh_1', 13, 0],
  ],
  'cells inserted above at two places': [
    action => action.insertCells('sh_1', [range(2, 0, 4, 2), range(7, 0, 7, 2)], 'down'),
    ['sh_1', 14, 0],
  ],
  'cells removed above': [
    action => action.removeCells('sh_1', range(2, 0, 4, 2), 'up'),
    ['sh_1', 7, 0],
  ],
  'its cells removed': [action => action.removeCells('sh_1', range(9, 0, 15, 2), 'up'), null],
  'its cells moved': [
    action => action.moveRange('sh_1', range(9, 0, 15, 2), 'sh_1', range(12, 1, 18, 3)),
    ['sh_1', 13, 1],
  ],
  'its cells moved to another sheet': [
    action => action.moveRange('sh_1', range(9, 0, 15, 2), 'sh_2', range(0, 0, 6, 2)),
    ['sh_2', 1, 0],
  ],
  'its cells moved beyond the end of a sheet': [
    action => action.moveRange('sh_1', range(9, 0, 15, 2), 'sh_2', range(60, 11, 66, 13)),
    ['sh_2', 61, 11],
  ],
  'its cells pushed beyond the end of the sheet': [
    action => action.insertCells('sh_1', range(0, 0, 54, 2), 'down'),
    ['sh_1', 65, 0],
  ],
  'cells moved over it': [
    action => action.moveRange('sh_1', range(20, 0, 26, 2), 'sh_1', range(9, 0, 15, 2)),
    null,
  ],
  'its cells emptied': [action => action.removeRanges('sh_1', range(10, 0, 14, 1)), null],
  'a value filled over it': [
    action =>
      action.autofill('sh_1', { row: 9, col: 0 }, { row: 15, col: 2 }, range(8, 0, 8, 2), 'down'),
    null,
  ],
}

it.each(Object.entries(edits))('follows its cells: %s', async (_, [edit, place]) => {
  const opened = await editPivotTable()
  const { action, bridge, manager, doneActions, show, workbook } = opened
  // Neighbours outside rows 9 to 15, columns 0 to 2, the block that many cases work on. They let
  // the snapshots reveal cells that were lost or misplaced, and give the overwriting cases
  // something to move or fill.
  await action.setValues('sh_1', [
    [8, 0, 'above'],
    [20, 0, 'below'],
    [10, 5, 'beside'],
  ])
  // Drops what the setup recorded, so that index 0 is the edit itself. The array is emptied in
  // place because the action goes on pushing to this same one.
  doneActions.length = 0
  const save = () => {
    // The places are cloned, so a later move of the table can't alter a snapshot already taken.
    const places = manager.listTables().map(({ location }) => location.toJSON())
    return [saveWorkbook(workbook), structuredClone(places)]
  }
  const before = save()
  const marks = listMarks(opened)
  // Five rows of two cells each.
  expect(marks).toHaveLength(10)
  await edit(action)
  const location = manager.getTableById('table')?.location
  const found = location ? [location.sheetId, location.coord.row, location.coord.col] : null
  expect(found).toEqual(place)
  // However many records the edit needs, it has to be undone in one step.
  expect(doneActions).toHaveLength(1)
  expect(listMarks(opened)).toEqual(place ? marks : [])
  const after = save()
  if (place) {
    const lines = [show('sh_1'), show('sh_2')]
    // Refreshing at the new place must draw the same lines. It adds a second action, which is
    // undone first, because the undo of the edit expects the state that the edit left.
    await action.refreshPivotTableData('table')
    expect([show('sh_1'), show('sh_2')]).toEqual(lines)
    await bridge.execCommand(doneActions[1]!.getUndoCommand())
  }
  await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect([save(), listMarks(opened)]).toEqual([before, marks])
  await bridge.execCommand(doneActions[0]!.getRedoCommand())
  expect([save(), listMarks(opened)]).toEqual([after, place ? marks : []])
})

it.each<[string, number, Edit]>([
  [
    'inserting a row in it',
    Message.PIVOT_TABLE_INSERT_AMONG,
    action => action.applyInsertRowCol('sh_1', 'insert_row', 11, 1, 10),
  ],
  [
    'removing one of its rows',
    Message.PIVOT_TABLE_REMOVE_PARTIAL,
    action => action.removeRowColByRanges('sh_1', 'remove_row', range(12, 0, 12, 11)),
  ],
  [
    'removing the row below its page field',
    Message.PIVOT_TABLE_REMOVE_PARTIAL,
    action => action.removeRowColByRanges('sh_1', 'remove_row', range(9, 0, 9, 11)),
  ],
  [
    'moving one of its columns',
    Message.PIVOT_TABLE_MOVE_PARTIAL,
    action => action.moveCol('sh_1', 1, 1, 2, false),
  ],
  [
    'pushing some of its cells down',
    Message.PIVOT_TABLE_MOVE_PARTIAL,
    action => action.insertCells('sh_1', range(2, 1, 3, 1), 'down'),
  ],
  [
    'moving some of its cells',
    Message.PIVOT_TABLE_MOVE_PARTIAL,
    action => action.moveRange('sh_1', range(9, 0, 12, 2), 'sh_1', range(30, 0, 33, 2)),
  ],
  [
    'typing into it',
    Message.PIVOT_TABLE_MODIFY_PARTIAL,
    action => action.setValues('sh_1', [[12, 1, 5]]),
  ],
])('stays whole: %s is refused', async (_, message, edit) => {
  // With a page field the table also reaches above row 10, so removing row 9 alone already cuts
  // it.
  const table = { row: ['Region'], page: ['Product'], data: ['Sales'] }
  const { action, show } = await editPivotTable({ table })
  const before = show()
  // By default the person agrees to everything, so the refusal comes from the rules and not from
  // an answer.
  await expect(edit(action)).rejects.toEqual({ message })
  expect(show()).toEqual(before)
})
