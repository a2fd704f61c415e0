/*
 * These browser tests drive a grid that holds a pivot table and check its buttons, its double
 * click and typing into its cells. They put the table on a blank sheet, send mouse events at fixed
 * page positions or real key strokes, and then read cells, the selection or spied calls. Edits of
 * the table finish asynchronously, so the results are mostly polled. Positions and expected cells
 * depend on the layout that the shared setup gives, so a change to its fields or anchor shifts
 * them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Message } from '../../model/workbook/message.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import type { PivotTableJson } from '../../pivot/pivot-json.ts'
import { addPivotTable } from '../editor/testing/add-pivot-table.ts'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'

afterEach(closeEditableGrids)

/** Crates by orchard and fruit from B4 on, with the year in B2. A1 is selected. */
async function openTable(looks?: Partial<PivotTableJson>) {
  const blank = { rowCount: 30, colCount: 8 }
  // Two sheets, each from a copy of its own, so that a test can go on to 'sh_2'.
  const opened = openEditableGrid({ ...blank }, { ...blank })
  const fields = { row: ['Orchard', 'Fruit'], page: ['Year'], data: ['Crates'] }
  // Rows and columns count from 0 here: row 3, col 1 is B4.
  await addPivotTable(opened, { row: 3, col: 1 }, fields, looks)
  opened.select('A1')
  const { grid, read } = opened
  const send = (type: string, x: number, y: number) => {
    const place = { clientX: x, clientY: y, bubbles: true, cancelable: true }
    grid.rootElement.dispatchEvent(new MouseEvent(type, place))
  }
  return {
    ...opened,
    /** px from the corner of the page, where the grid is */
    move: (x: number, y: number) => send('mousemove', x, y),
    click(x: number, y: number) {
      for (const type of ['mousemove', 'mousedown', 'mouseup']) send(type, x, y)
    },
    // Empty cells are dropped, so folding shortens the list: without the two fruits of Hill, seven
    // labels become five.
    labels: () => [4, 5, 6, 7, 8, 9, 10].map(row => read(`B${row}`)).filter(Boolean),
  }
}

/** What B4 to B10 show at first */
const unfolded = ['Row Labels', 'Hill', 'Pears', 'Plums', 'Mill', 'Pears', 'Grand Total']

describe('the buttons of a pivot table', () => {
  // B5 begins at 151, 109.
  it.each([
    [1, 161, 117],
    [1.5, 241.5, 175.5],
  ])('fold an item and unfold it again, at zoom %s', async (zoom, x, y) => {
    const { grid, click, labels } = await openTable()
    // Positions grow with the zoom: 161 × 1.5 is 241.5, and 117 × 1.5 is 175.5.
    grid.setZoomLevel(zoom)
    expect(labels()).toEqual(unfolded)
    click(x, y)
    await expect.poll(labels).toEqual(['Row Labels', 'Hill', 'Mill', 'Pears', 'Grand Total'])
    click(x, y)
    await expect.poll(labels).toEqual(unfolded)
    // A1 is still selected, because a press on a button is kept from selecting the cell under it.
    expect(grid.getSelected()).toEqual([0, 0, 0, 0])
  })

  it('light up under the mouse', async () => {
    const { move } = await openTable()
    const light = vi.spyOn(SheetRenderer.prototype, 'reDrawPivotFold')
    move(161, 117)
    await expect.poll(() => light.mock.lastCall).toEqual([4, 1, true])
    // Still in B5, but beside its button, so the light has to go out without leaving the cell.
    move(200, 117)
    await expect.poll(() => light.mock.lastCall).toEqual([4, 1, false])
    // The spy sits on the prototype that all renderers share, so it would outlast this test.
    light.mockRestore()
  })

  it.each([
    ['a page field', 336, 50, { row: 1, col: 2 }, { fieldId: 'Year', axis: 'page' }],
    ['all fields of the rows', 235, 92, { row: 3, col: 1 }, { fieldId: null, axis: 'row' }],
  ])('ask the host for the menu of %s', async (_, x, y, cell, field) => {
    const { grid, click } = await openTable()
    const show = vi.spyOn(grid.getUIBridge().editor.filter, 'show')
    // The far corner of the button, 13 px from its near one on both axes. It still counts, since
    // the edges belong to the button.
    click(x + 13, y + 13)
    const place = { x, y, width: 13, height: 13 }
    expect(show).toHaveBeenCalledExactlyOnceWith(place, cell, { tableId: 'table', ...field })
    expect(grid.getSelected()).toEqual([0, 0, 0, 0])
  })

  it.each([
    ['the workbook is only read', true, {}],
    ['the table can only be shown', false, { incompatible: true }],
  ])('do nothing where %s', async (_, isReadonly, looks) => {
    const { grid, click, labels, dataBridge } = await openTable(looks)
    dataBridge.getWorkbook().setReadonly(isReadonly)
    grid.render()
    click(161, 117)
    // With no usable button there, the press goes through to the grid and selects B5 as in an
    // ordinary cell.
    expect(grid.getSelected()).toEqual([4, 1, 4, 1])
    expect(labels()).toEqual(unfolded)
  })
})

// Both places are in row 5: x 300 lies in column C, whose cell C5 is row 4, col 2 in the call, and
// x 200 lies in B5 beside the fold button.
it.each([
  ['shows the records behind a value', 300, 'sh_2', [['table', 4, 2]]],
  ['opens a label', 200, 'sh_1', []],
])('%s after a double click', async (_, x, sheetId, calls) => {
  const { grid, action, click, editor } = await openTable()
  // The second sheet stands in for the one with the records, so the grid has somewhere to go.
  const create = vi.spyOn(action, 'createPivotDetailSheet').mockResolvedValue('sh_2')
  // No dblclick event is sent: two quick presses at one place have to be enough for the grid.
  for (const _click of [1, 2]) click(x, 117)
  await expect.poll(() => [grid.sheetId, editor.isOpened()]).toEqual([sheetId, calls.length === 0])
  expect(create.mock.calls).toEqual(calls)
})

describe('typing into a pivot table', () => {
  it.each([
    ['an item', 'B5', 'Slope', { B5: 'Slope', B6: 'Pears' }],
    ['the name of another item, which comes there', 'B5', 'mill', { B5: 'Mill', B7: 'Hill' }],
    ['the rows', 'B4', 'Where', { B4: 'Where' }],
    ['the grand total', 'B10', 'All', { B10: 'All' }],
    ['a data field', 'C4', 'Boxes', { C4: 'Boxes' }],
    ['a page field', 'B2', 'Season', { B2: 'Season' }],
    ['what a page field lets through', 'C2', '2026', { C2: 2026, B5: 'Mill', C7: 5 }],
  ])('renames %s', async (_, cell, text, shown) => {
    const { select, read } = await openTable()
    select(cell)
    await userEvent.keyboard(`${text}{Enter}`)
    // Reads just the cells that the case names, so the others may change freely.
    const readShown = () => Object.fromEntries(Object.keys(shown).map(key => [key, read(key)]))
    await expect.poll(readShown).toEqual(shown)
  })

  it('renames the data field whose header it is, where there are several', async () => {
    const opened = openEditableGrid({ rowCount: 30, colCount: 8 })
    const fields = { row: ['Orchard'], data: ['Crates', 'Fruit'] }
    await addPivotTable(opened, { row: 3, col: 1 }, fields)
    opened.select('D4')
    await userEvent.keyboard('Kinds{Enter}')
    // The header beside it keeps its name, which shows that the edit reached the second data field
    // alone.
    await expect.poll(() => ['C4', 'D4'].map(opened.read)).toEqual(['Sum of Crates', 'Kinds'])
  })

  it('takes a name that begins like a formula for a text', async () => {
    const { select, read } = await openTable()
    select('B5')
    // Incomplete as a formula, so it would fail if it were parsed as one.
    await userEvent.keyboard('=1+{Enter}')
    await expect.poll(() => read('B5')).toBe('=1+')
    select('B5')
    // F2 goes on with the present text, which the 2 turns into a complete formula. It must stay
    // text even then.
    await userEvent.keyboard('{F2}2{Enter}')
    await expect.poll(() => read('B5')).toBe('=1+2')
  })

  it('is no use where the table calculates', async () => {
    const { select, read, editor } = await openTable()
    select('C5')
    await userEvent.keyboard('8')
    expect(editor.isOpened()).toBe(false)
    // Had an editor been open after all, this would end it and write the 8.
    await userEvent.keyboard('{Enter}')
    expect(read('C5')).toBe(7)
  })

  it('says why a name is refused', async () => {
    const { grid, select, read } = await openTable()
    const onAlert = vi.spyOn(grid.getUIBridge(), 'onAlert')
    select('B5')
    // Empties the text inside the editor, so that an empty name is what gets submitted.
    await userEvent.keyboard('{F2}{Control>}a{/Control}{Delete}{Enter}')
    await vi.waitFor(() => expect(onAlert).toHaveBeenCalledWith(Message.PIVOT_TABLE_NULL_NAME))
    expect(read('B5')).toBe('Hill')
  })

  it('counts when somebody goes on to another sheet', async () => {
    const { grid, select, read } = await openTable()
    select('B5')
    // There is no Enter: leaving the sheet has to finish the edit.
    await userEvent.keyboard('Slope')
    await grid.setActiveSheet('sh_2')
    await expect.poll(() => read('B5')).toBe('Slope')
  })
})
