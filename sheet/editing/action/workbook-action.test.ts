import { expect, it, vi } from 'vitest'
import { SheetRange } from '../../model/range/sheet-range.ts'
import { Message } from '../../model/workbook/message.ts'
import { createBridge, save } from '../testing/editable-workbook.ts'
import type { Action } from '../undo/action.ts'
import type { EditingUIBridge } from './edit-context.ts'
import { WorkbookAction } from './workbook-action.ts'

const id = 'sh_1'
const range = (...corners: [number, number, number, number]) => new SheetRange(...corners)
const block = range(1, 1, 2, 2)

function createAction(answers: Partial<EditingUIBridge> = {}) {
  const dataBridge = createBridge()
  const workbook = dataBridge.getWorkbook()
  const doneActions: Action[] = []
  const uiBridge = {
    getUserInfo: () => ({}),
    onAlert: vi.fn(async () => {}),
    onConfirm: vi.fn(async () => true),
    onMessage: vi.fn(),
    onActionDone: vi.fn(),
    ...answers,
  } as unknown as EditingUIBridge
  const undoRedo = { doneActions, done: (action: Action) => doneActions.push(action) }
  const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo })
  const read = (sheetId = id) => {
    const sheet = workbook.getSheetById(sheetId)!
    return (row: number, col: number) => sheet.getDataAtCell(row, col) ?? null
  }
  return { action, dataBridge, workbook, doneActions, uiBridge, read }
}

const edits: Record<string, (action: WorkbookAction) => Promise<unknown>> = {
  'values entered': action => action.setValues(id, [[0, 0, 'new']]),
  'a style set': action => action.setStyleMeta(id, [block], 'Font', 'bold', true),
  'a number format set': action => action.setFormat(id, [block], '0.00'),
  'borders drawn': action => action.setBorder(id, [block], 'outer_all', '1 solid 000000'),
  'cells merged': action => action.mergeCells(id, [block]),
  'rows frozen': action => action.fixRow(id, 2),
  'rows hidden': action => action.hideRows(id, [block]),
  'columns grouped': action => action.group(id, 'col', block),
  'rows resized': action => action.resizeRows(id, [block], 60),
  'a filter made': action => action.createFilter(id, range(0, 0, 4, 2)),
  'a note written': action => action.applyNote(id, range(1, 1, 1, 1), 'note'),
  'rows sorted': action => action.sort(id, range(0, 0, 4, 3), [{ col: 0, descending: true }]),
  'rows inserted': action => action.applyInsertRowCol(id, 'insert_row', 1, 2, 0),
  'columns removed': action => action.removeRowColByRanges(id, 'remove_col', [block]),
  'rows moved': action => action.moveRow(id, 1, 2, 2, false),
  'cells inserted': action => action.insertCells(id, [block], 'down'),
  'cells removed': action => action.removeCells(id, [block], 'left'),
  'a range moved': action => action.moveRange(id, block, id, range(4, 4, 5, 5)),
  'a range moved to another sheet': action =>
    action.moveRange(id, block, 'sh_2', range(4, 4, 5, 5)),
  'a series filled': action =>
    action.autofill(id, { row: 2, col: 0 }, { row: 6, col: 0 }, range(0, 0, 0, 0), 'down'),
  'cells emptied': action => action.removeRanges(id, [block]),
  'a sheet renamed': action => action.renameSheet(id, 'Plan'),
  'a sheet hidden': action => action.setSheetHidden(id, true),
  'a sheet removed': action => action.removeSheet('sh_2'),
  'a name defined': action => action.createDefinedName('total', '=One!$A$1'),
}

it.each(Object.entries(edits))('is one step to undo and redo: %s', async (_, edit) => {
  const { action, dataBridge, workbook, doneActions } = createAction()
  const before = save(workbook)
  await edit(action)
  const after = save(workbook)
  expect(after).not.toEqual(before)
  expect(doneActions).toHaveLength(1)
  await dataBridge.execCommand(doneActions[0]!.getUndoCommand())
  expect(save(workbook)).toEqual(before)
  await dataBridge.execCommand(doneActions[0]!.getRedoCommand())
  expect(save(workbook)).toEqual(after)
})

it('sorts formulas along with their rows, and moves references with the cells', async () => {
  const { action, read } = createAction()
  await action.setValues(id, [
    [0, 5, '=A1*2'],
    [1, 5, '=A2*2'],
  ])
  await action.sort(id, range(0, 0, 1, 5), [{ col: 0, descending: true }])
  expect([read()(0, 0), read()(0, 5), read()(1, 5)]).toEqual([10, '=A1*2', '=A2*2'])
  await action.moveRange(id, range(0, 0, 0, 0), 'sh_2', range(7, 7, 7, 7))
  expect([read()(0, 0), read('sh_2')(7, 7), read()(0, 5)]).toEqual([null, 10, '=Two!H8*2'])
})

it.each([
  ['numbers with equal steps', [5, 8], ['down', 11, 14, 17]],
  ['a numbered text', ['No 09'], ['down', 'No 10', 'No 11', 'No 12']],
  ['other things by turns', ['a', 'b'], ['down', 'a', 'b', 'a']],
  ['a formula by its distance', ['=B1'], ['down', '=B2', '=B3', '=B4']],
] as const)('continues %s', async (_, source, [direction, ...expected]) => {
  const { action, read } = createAction()
  await action.setValues(
    id,
    source.map((value, row) => [row, 0, value]),
  )
  const [from, to] = [source.length, source.length + 2]
  const filled = range(0, 0, source.length - 1, 0)
  await action.autofill(id, { row: from, col: 0 }, { row: to, col: 0 }, filled, direction)
  expect([from, from + 1, to].map(row => read()(row, 0))).toEqual(expected)
})

it('does nothing where the person says no, or merged cells stand in the way', async () => {
  const refusing = createAction({ onConfirm: async () => false })
  const before = save(refusing.workbook)
  const moved = refusing.action.moveRange(id, block, id, range(4, 4, 5, 5), true)
  await expect(moved).rejects.toEqual({})
  expect(save(refusing.workbook)).toEqual(before)

  const { action, uiBridge, doneActions } = createAction()
  await action.mergeCells(id, [range(6, 0, 7, 0)])
  await expect(action.sort(id, range(5, 0, 7, 1), [{ col: 0 }])).rejects.toEqual({})
  expect(uiBridge.onAlert).toHaveBeenCalledWith(Message.SORT_MERGED, [['A7:A8'], []])
  await expect(action.fixRow(id, 7)).rejects.toEqual({ message: Message.FREEZE_MERGED })
  expect(doneActions).toHaveLength(1)
})

it('merges to the first value, asking before others are lost', async () => {
  const { action, uiBridge, read } = createAction()
  await action.setValues(id, [
    [0, 0, null],
    [0, 1, 'kept'],
    [1, 0, 'lost'],
  ])
  await action.mergeCells(id, [range(0, 0, 1, 1)])
  expect(uiBridge.onConfirm).toHaveBeenCalledOnce()
  expect([read()(0, 0), read()(0, 1), read()(1, 0)]).toEqual(['kept', null, null])
})

it('removes duplicates, and tells how many', async () => {
  const { action, uiBridge, read } = createAction()
  const texts = ['a', 'b', 'a', 'c', 'b', null]
  await action.setValues(
    id,
    texts.map((text, row) => [row, 0, text]),
  )
  await action.removeDuplicates(range(0, 0, 5, 0), [true])
  expect(uiBridge.onMessage).toHaveBeenCalledWith(Message.REMOVE_DUP_DONE, [2, 3])
  expect(texts.map((_, row) => read()(row, 0))).toEqual(['a', 'b', 'c', null, null, null])
})

it('splits texts into columns, each field read as if it had been typed', async () => {
  const { action, read } = createAction()
  await action.setValues(id, [
    [0, 4, 'a,,12%'],
    [1, 4, ',"x,y"'],
  ])
  await action.splitTextOfRange(range(0, 4, 1, 4))
  const rows = [0, 1].map(row => [4, 5, 6].map(col => read()(row, col)))
  expect(rows).toEqual([
    ['a', '', 0.12],
    ['', 'x,y', null],
  ])
})

it('inserts from the end on, so that each place is the one that was meant', async () => {
  const { action, read } = createAction()
  await action.applyInsertRowCol(id, 'insert_row', [5, 2, 5], 1, 0)
  const values = Array.from({ length: 11 }, (_, row) => read()(row, 0))
  expect(values).toEqual([0, 10, null, 20, 30, 40, null, null, 50, 60, 70])
})

it('removes rows, but none that a filter hides', async () => {
  const { action, workbook, read } = createAction()
  const { controller } = workbook.getSheetById(id)!
  controller.createFilter(range(0, 0, 7, 0), 'f')
  controller.enableFilter('f')
  const value = ['10', '20', '30', '50', '60', '70']
  await action.setFilter(id, 'f', 0, { type: 'value', value })
  await action.removeRowColByRanges(id, 'remove_row', [range(3, 0, 6, 7)])
  expect([0, 1, 2, 3, 4].map(row => read()(row, 0))).toEqual([0, 10, 20, 40, 70])
})
