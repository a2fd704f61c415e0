/*
 * Measures edits near the top of a long column, where nearly all of its cells have to move, and
 * the removal of the whole column. Each edit goes through WorkbookAction, which hands the finished
 * action to the undo list, and is then undone through the data bridge. A plain read of the column
 * gives a figure to compare them with.
 */
import { bench, describe } from 'vitest'
import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import { editingPlugins } from '../plugins/editing-plugins.ts'
import type { Action } from '../undo/action.ts'
import type { EditingUIBridge } from './edit-context.ts'
import { WorkbookAction } from './workbook-action.ts'

/**
 * Must be the id that the workbook below gives its only sheet, as open looks the sheet up by it.
 */
const id = 'sh_1'
const rowCount = 100_000
const lastRow = rowCount - 1

function open() {
  // Neighbours differ, or moved cells would count as unchanged.
  const createRow = (at: number) => ({ 0: { v: 1 }, 1: { v: at }, 2: { v: 'text' }, 3: { v: 4.5 } })
  const cells = Object.fromEntries(Array.from({ length: rowCount }, (_, at) => [at, createRow(at)]))
  const workbook = createWorkbook(
    { One: { rowCount, colCount: 6, cells } },
    { plugins: [...SHEET_PLUGINS, ...editingPlugins], maxCellCount: 10_000_000 },
  )
  const dataBridge = new EditingDataBridge(workbook)
  const doneActions: Action[] = []
  // Stands in for the user interface with just these three members, and confirms whatever it is
  // asked.
  const uiBridge = {
    getUserInfo: () => ({ uid: 1, gids: [], canOrganize: true }),
    onConfirm: async () => true,
    onActionDone: () => {},
  } as unknown as EditingUIBridge
  const undoRedo = { doneActions, done: (one: Action) => doneActions.push(one) }
  const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo })
  // Takes the latest action off the list, so the list does not grow from one round to the next. It
  // needs an edit done before it.
  const undo = () => dataBridge.execCommand(doneActions.pop()!.getUndoCommand())
  const sheet = workbook.getSheetById(id)!
  /** What no edit of the column can do without */
  const readColumn = () => {
    const values: unknown[] = []
    for (let row = 0; row < sheet.countRows(); row++) {
      values.push([row, 1, sheet.getDataAtCell(row, 1), sheet.getComputedCellStyle(row, 1)])
    }
    return values
  }
  return { action, undo, readColumn }
}

describe('in a sheet of 100,000 filled rows', () => {
  // All benches share this one workbook, so each must undo its edit, or the next would measure a
  // changed sheet.
  const { action, undo, readColumn } = open()
  bench('the cells of a column read once', () => void readColumn())
  bench('a cell inserted at the top of the column, and that undone', async () => {
    // From row 2 on the column has 99,998 cells to shift.
    await action.insertCells(id, new SheetRange(2, 1, 2, 1), 'down')
    await undo()
  })
  bench('a cell removed at the top of the column, and that undone', async () => {
    await action.removeCells(id, new SheetRange(2, 1, 2, 1), 'up')
    await undo()
  })
  bench('the column removed, and that undone', async () => {
    await action.removeRowColByRanges(id, 'remove_col', new SheetRange(0, 1, lastRow, 1))
    await undo()
  })
})
