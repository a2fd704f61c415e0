/*
 * Runs search and replace on whole grids opened from small snapshots, by way of the data bridge,
 * the workbook and the actions, and checks the marks in the page, the results or the cells
 * afterwards. A search that a test asks for is awaited and checked at once. After an edit the
 * plugin searches again on a timer of its own, so the tests poll until the new count is there.
 * `read` takes addresses whose rows count from 1, while the other calls count rows from 0.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import { Message } from '../../model/workbook/message.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createRemoveRowColCommand } from '../commands/line-commands.ts'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'

afterEach(closeEditableGrids)

/**
 * Puts the values in the first column, one to a row: `column('a', 'b')` fills A1 and A2. The sheet
 * has 60 rows however few are filled.
 */
const column = (...values: readonly (string | number)[]): SheetSnapshot => ({
  rowCount: 60,
  colCount: 4,
  cells: Object.fromEntries(values.map((v, row) => [row, { 0: { v } }])),
})

/**
 * An element that is still in the page but hidden doesn't count as a mark.
 */
const countMarks = (root: HTMLElement) =>
  root.querySelectorAll('.orli-o-sh-search-result:not([hidden])').length

it('marks what cells show, and keeps up with their changes until it ends', async () => {
  const { grid, action, dataBridge } = openEditableGrid(column('Plum', 2, '="ap"&"PLE"', 'pear'))
  grid.selectCell(0, 0)
  // Finds `Plum` and the formula's result `apPLE`: case doesn't matter, and what the cell shows is
  // searched, not the formula.
  await dataBridge.searchAll(['sh_1'], { text: 'pl' })
  expect(countMarks(grid.rootElement)).toBe(2)
  await action.setValues('sh_1', [[3, 0, 'plenty']], 'edit')
  await expect.poll(() => countMarks(grid.rootElement)).toBe(3)
  // The selected cell is A1, so the row of `Plum` goes, while `apPLE` and `plenty` stay.
  await action.removeRowColByRanges('sh_1', 'remove_row', [grid.getSelectedRange()!])
  await expect.poll(() => countMarks(grid.rootElement)).toBe(2)
  await dataBridge.searchAll(['sh_1'], { text: 'PL', matchCase: true })
  expect(countMarks(grid.rootElement)).toBe(1)
  await dataBridge.setSearching(false)
  expect(countMarks(grid.rootElement)).toBe(0)
})

it('goes from one sheet to the next, and around', async () => {
  const { dataBridge } = openEditableGrid(column('a', 'b'), column('b'), column('a'))
  const workbook = dataBridge.getWorkbook()
  const ids = workbook.getVisibleOrder()
  await dataBridge.searchAll(ids, { text: 'a' })
  const move = (direction: 'prev' | 'next') => {
    const { sheetId, match, index, total } = workbook.moveSearchResult(ids, direction)!
    // The move is given no sheet to start from, so the one just reached becomes current for the
    // next move to go on from.
    workbook.setCurrent(sheetId)
    return [sheetId, match?.row, index, total]
  }
  // `index` counts across sheets: the hit on `sh_3` has 1, as `sh_1` before it has one result and
  // `sh_2` none. The third move finds nothing more on `sh_3` and wraps to `sh_1`; `prev` then
  // wraps back to the last result of `sh_3`.
  expect([move('next'), move('next'), move('next'), move('prev')]).toEqual([
    ['sh_1', 0, 0, 2],
    ['sh_3', 0, 1, 2],
    ['sh_1', 0, 0, 2],
    ['sh_3', 0, 1, 2],
  ])
  await dataBridge.searchAll(['sh_2'], { text: 'b' })
  expect(ids.map(id => workbook.getSearchingResults(id).length)).toEqual([0, 1, 0])
  await dataBridge.searchAll(ids, { text: 'none' })
  expect(workbook.moveSearchResult(ids, 'next')).toMatchObject({ match: undefined, total: 0 })
})

it('goes on from a cell that it no longer finds, and replaces no other in its place', async () => {
  const { action, dataBridge } = openEditableGrid(column('a', 'a', 'a', 'a'))
  const workbook = dataBridge.getWorkbook()
  const move = (direction: 'prev' | 'next') =>
    workbook.moveSearchResult(['sh_1'], direction)?.match?.row
  await dataBridge.searchAll(['sh_1'], { text: 'a' })
  expect([move('next'), move('next'), move('next')]).toEqual([0, 1, 2])
  // Takes the cell reached last out of the results, which leaves rows 0, 1 and 3. The search's
  // place falls back to row 1, the last result before it.
  await action.setValues('sh_1', [[2, 0, 'b']], 'edit')
  await expect.poll(() => workbook.getSearchingResults('sh_1').length).toBe(3)
  const query = { text: 'a', replacement: 'b' }
  expect(await dataBridge.getReplaceChanges('sh_1', query)).toEqual([])
  // `prev` gives row 1 itself, not row 0, because the place already lies before the lost cell.
  // `next` goes on from there to row 3.
  expect([move('prev'), move('next')]).toEqual([1, 3])
})

it('replaces what is written in cells, with its fonts, and leaves formulas alone', async () => {
  const { grid, action, dataBridge, read } = openEditableGrid(
    column('1.10 (a+b)', 110, '=1&"10"', "it's 10"),
    column('10'),
  )
  const rich = RichTextValue.fromJSON({ t: 'r', v: [{ tx: 'no ' }, { tx: '10', s: { b: true } }] })
  await action.setValues(
    'sh_1',
    [
      [4, 0, rich],
      [5, 0, "'10"],
    ],
    'edit',
  )
  // `String.replace` would read `$&` as the match, but here it must arrive as written. The formula
  // shows 110 and so is found, yet it stays, as its own text starts with `=`.
  await action.replaceAll({ text: '10', replacement: '2$&' })
  expect([1, 2, 3, 4, 6].map(row => read(`A${row}`))).toEqual([
    '1.2$& (a+b)',
    '12$&',
    '=1&"10"',
    "it's 2$&",
    '2$&',
  ])
  // The replacement is bold like the match it stands in for, not plain like the run before.
  const runs = (read('A5') as RichTextValue).v.map(({ tx, s }) => [tx, s?.bold ?? false])
  expect(runs).toEqual([
    ['no ', false],
    ['2$&', true],
  ])
  const other = dataBridge.getWorkbook().getSheetById('sh_2')!
  expect(other.getDataAtCell(0, 0)).toBe('10')
  await action.replaceAll({ text: '10', replacement: '7', searchNextSheet: true })
  // The text `10` becomes the number 7, since a replacement is entered as if it were typed.
  expect(other.getDataAtCell(0, 0)).toBe(7)
  expect(grid.sheetId).toBe('sh_1')
})

it('asks once before it replaces in protected cells, and else changes none', async () => {
  const { grid, action, read } = openEditableGrid(column('a', 'a'), column('a'))
  for (const sheetId of ['sh_1', 'sh_2']) {
    const range = { type: 'range', range: 'A1', sheetId, creator: 2, acl: null, description: '' }
    await action.createRule(range)
  }
  const confirm = vi.spyOn(grid.getUIBridge(), 'onConfirm')
  const query = { text: 'a', replacement: 'b', searchNextSheet: true }
  await expect(action.replaceAll(query)).rejects.toEqual({})
  // One question covers the protected cells of both sheets. Without a yes even A2 stays, though no
  // rule covers it.
  expect([confirm.mock.calls, read('A2')]).toEqual([[[Message.PROTECTION_WARNING]], 'a'])
  confirm.mockResolvedValue(true)
  await action.replaceAll(query)
  expect([read('A1'), read('A2')]).toEqual(['b', 'b'])
})

it('replaces where the cells are by then, when a row goes while somebody is asked', async () => {
  const { grid, action, dataBridge, read } = openEditableGrid(column('gone', 'a', 'keep', 'a'))
  const range = { type: 'range', range: 'A4', sheetId: 'sh_1', creator: 2, acl: null }
  await action.createRule({ ...range, description: '' })
  const confirm = vi.spyOn(grid.getUIBridge(), 'onConfirm').mockResolvedValue(true)
  // Removes the first row before the answer is given, so the cells with `a` move from A2 and A4 to
  // A1 and A3. Changes worked out before that would overwrite `keep`, which is in A2 by then.
  confirm.mockImplementationOnce(async () => {
    await dataBridge.execCommand(createRemoveRowColCommand('sh_1', 'row', 0, 1))
    return true
  })
  await action.replaceAll({ text: 'a', replacement: 'b' })
  expect(['A1', 'A2', 'A3', 'A4'].map(read)).toEqual(['b', 'keep', 'b', null])
})

it('tells of a replacement that could not be written as of one that is refused', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const { action, dataBridge } = openEditableGrid(column('a'))
  vi.spyOn(dataBridge, 'execCommand').mockRejectedValue(new Error('broken'))
  // The caller gets the same empty object as after a refusal; the error itself goes to the
  // console, which is muted here.
  await expect(action.replaceAll({ text: 'a', replacement: 'b' })).rejects.toEqual({})
  expect(logged).toHaveBeenCalledOnce()
})

it('leaves alone what a merged cell hides', async () => {
  const cells = { 0: { 0: { v: 'a' }, 1: { v: 'a' } } }
  // A1:B1 is merged, and B1 still stores an `a` beneath it. Neither the search nor the replacement
  // may touch that one.
  const merged = { rowCount: 2, colCount: 2, cells, mergeCells: [[0, 0, 0, 1]] as const }
  const { action, dataBridge, read } = openEditableGrid(merged)
  await dataBridge.searchAll(['sh_1'], { text: 'a' })
  expect(dataBridge.getWorkbook().getSearchingResults('sh_1')).toEqual([{ row: 0, col: 0 }])
  await action.replaceAll({ text: 'a', replacement: 'b' })
  expect([read('A1'), read('B1')]).toEqual(['b', 'a'])
})
