/*
 * Drives the editor of cells in a real browser: keys, presses and input methods act on a grid, and
 * the results are read from its workbook. A test opens a grid, selects a cell, types, and then
 * compares the active cell, the stored values or the state of the editor. Writing an edit is
 * asynchronous, so what follows an Enter or a press is mostly polled before plain reads are
 * compared. Host parts such as menus, pickers and the UI bridge are faked or spied on. Rows and
 * columns given as numbers count from zero, so row 6 and column 4 are E7.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { askDevTools } from '#common/testing/dev-tools.ts'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { closeEditableGrids, openEditableGrid } from './testing/open-editable-grid.ts'

/**
 * Holds no cells that loading could take away, so the tests can share this one object, while
 * filled sheets are made anew for each grid.
 */
const blank = { rowCount: 20, colCount: 8 }
/** Loading a sheet takes its cells out of the snapshot. */
const createFilled = () => ({
  ...blank,
  cells: { 0: { 0: { v: 3 }, 1: { v: 4 } }, 1: { 0: { v: 'old' } } },
})
/**
 * Sends keys to whatever has the focus. Names in braces are single keys, and {Shift>} holds a key
 * down until {/Shift}.
 */
const type = (keys: string) => userEvent.keyboard(keys)
/** As an input method does, which may still change it */
const compose = (text: string) =>
  askDevTools('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  })

afterEach(closeEditableGrids)

// Row 6 and column 4 are E7, so Enter must lead to E8. Had the start in B2 been kept, Enter would
// go back to column B.
it('forgets where a row of entries began when another cell is selected', async () => {
  const { select, grid, active } = openEditableGrid(blank)
  select('B2')
  await type('one{Tab}')
  await expect.poll(active).toBe('C2')
  grid.selectCell(6, 4)
  await type('two{Enter}')
  await expect.poll(active).toBe('E8')
})

it('writes what is typed where it was typed when the app selects another cell', async () => {
  const { select, grid, read, active } = openEditableGrid(blank)
  select('B2')
  await type('on')
  // Row 1 and column 1 are B2 again, the cell being edited, so the edit goes on and "on" and "e"
  // join into "one".
  grid.selectCell(1, 1)
  await type('e')
  // This is another cell, C5. The open text must land in B2, and the next letters begin an edit in
  // C5.
  grid.selectCell(4, 2)
  await type('two{Enter}')
  await expect.poll(active).toBe('C6')
  expect([read('B2'), read('C5')]).toEqual(['one', 'two'])
})

it('has screen readers say of the formula bar which cell it shows', () => {
  const { select, editor } = openEditableGrid(blank)
  select('B2')
  const bar = editor.getInputPair().element
  expect(bar.ariaLabel).toContain('B2')
  select('C3')
  expect(bar.ariaLabel).toContain('C3')
})

// No Enter is typed, so the 5 is still in the open editor when the autofill starts. A3 gets 5
// instead of the stored 3 only if the edit is written before the source cell is read.
it('has a command that comes by a key see what is being typed', async () => {
  const { select, grid, action, read } = openEditableGrid(createFilled())
  action.bindHot(grid)
  select('A1')
  await type('5')
  await action.autofill(
    'sh_1',
    { row: 0, col: 0 },
    { row: 2, col: 0 },
    new SheetRange(0, 0, 0, 0),
    'down',
  )
  expect([read('A1'), read('A3')]).toEqual([5, 5])
})

// Two Tabs lead from B2 over C2 to D2, and Enter returns to the column of the first entry, one row
// down. The date is read with the month first: 4 March 2021 is stored as the serial number 44259.
it('goes on to the next row below the cell in which a row of entries began', async () => {
  const { select, read, active, editor } = openEditableGrid(blank)
  select('B2')
  await type('one{Tab}2{Tab}3/4/2021{Enter}')
  await expect.poll(active).toBe('B3')
  expect([read('B2'), read('C2'), read('D2')]).toEqual(['one', 2, 44259])
  expect(editor.isOpened()).toBe(false)
})

// A row holds a title, the keys, the value that A2 must have in the end, and the cell that is then
// active. A2 starts as "old". After F2 the caret is behind the text, so ArrowLeft and X give
// "olXd". Two undos take back the two letters of "er". F4 turns A1 into $A$1 and then into A$1.
it.each([
  ['an arrow ends a fresh edit', 'new{ArrowDown}', 'new', 'A3'],
  ['after F2 an arrow moves the caret', '{F2}{ArrowLeft}X{Enter}', 'olXd', 'A3'],
  ['Enter opens the cell, and then goes on', '{Enter}er{Enter}', 'older', 'A3'],
  ['Escape drops what was typed', 'new{Escape}', 'old', 'A2'],
  ['Alt with Enter makes a line', 'a{Alt>}{Enter}{/Alt}b{Enter}', 'a\nb', 'A3'],
  ['undo takes the text back, not the cell', '{F2}er{Control>}zz{/Control}{Enter}', 'old', 'A3'],
  ['undo leaves the caret behind the text', '{F2}er{Control>}zz{/Control}X{Enter}', 'oldX', 'A3'],
  ['a formula gets the brackets that it lacks', '=SUM(A1,MAX(1{Enter}', '=SUM(A1,MAX(1))', 'A3'],
  [
    'a name becomes the function that is chosen',
    '=su{ArrowDown}{ArrowDown}{Enter}A1{Enter}',
    '=SUM(A1)',
    'A3',
  ],
  ['F4 changes the reference at the caret', '=A1{F4}{F4}{Enter}', '=A$1', 'A3'],
])('%s', async (_, keys, value, cell) => {
  const { select, read, active } = openEditableGrid(createFilled())
  select('A2')
  await type(keys)
  // The selection moves on after the keys have been sent, so it is awaited before the value is
  // read.
  await expect.poll(active).toBe(cell)
  expect(read('A2')).toBe(value)
})

it('writes into the workbook that the grid shows, and ends the edit of the one before', async () => {
  // This grid is opened just for its workbook, which the second grid is told to show later on.
  const next = openEditableGrid(blank)
  const { grid, select, read } = openEditableGrid(blank)
  select('A2')
  await type('first')
  // The edit of "first" is still open here. It belongs to the former workbook and has to be
  // written there, not into the cell of the same address in the new one.
  grid.observe(next)
  grid.updateSheet()
  select('B2')
  await type('second{Enter}')
  await expect.poll(() => next.read('B2')).toBe('second')
  // The first two reads concern the former workbook and the last one the new: neither text may
  // turn up in the other's cells.
  expect([read('A2'), read('B2'), next.read('A2')]).toEqual(['first', null, null])
})

it('writes the cells that are pressed on into a formula, each in a colour of its own', async () => {
  const { grid, select, read, press, editor } = openEditableGrid(createFilled())
  select('C3')
  await type('=')
  press('A1')
  // No operator stands between the two presses, so B1 takes the place of A1 in the formula. After
  // the plus sign a press adds a reference instead.
  press('B1')
  await type('+')
  press('A1')
  expect(editor.input.textList.getPlainText()).toBe('=B1+A1')
  const colored = [...editor.input.element.querySelectorAll('[class*=formula-range]')]
  // The last character of the class is the number of the colour. B1 comes first in the text and
  // has 1, A1 has 2.
  expect(colored.map(({ className }) => className.slice(-1))).toEqual(['1', '2'])
  expect(grid.selections.formulaSelections).toHaveLength(2)
  // The preview shows the result before anything is written: B1 holds 4 and A1 holds 3, which
  // makes 7.
  const preview = grid.rootElement.querySelector<HTMLElement>('.formula-preview')!
  expect([preview.textContent, preview.hidden, grid.getFormulaPreview()]).toEqual([
    '7',
    false,
    true,
  ])
  // Switching the preview off hides it at once and leaves the edit open, so Enter still writes the
  // formula.
  grid.setFormulaPreview(false)
  expect([preview.hidden, grid.getFormulaPreview()]).toEqual([true, false])
  await type('{Enter}')
  expect(read('C3')).toBe('=B1+A1')
})

it('refers to merged cells by the one that holds their value', async () => {
  const { action, select, press, editor } = openEditableGrid(createFilled())
  // Merges A4:B5. A press on it must give the single reference A4, not the whole area.
  await action.mergeCells('sh_1', [new SheetRange(3, 0, 4, 1)])
  select('D1')
  await type('=')
  press('A4')
  expect(editor.input.textList.getPlainText()).toBe('=A4')
})

it('reaches for cells by arrows while a formula waits for one', async () => {
  const { select, read, active } = openEditableGrid(createFilled())
  select('B3')
  // After the plus sign the arrows pick cells: two steps up from B3 reach B1, and Shift with
  // ArrowLeft widens this to A1:B1. After "*2" no reference is awaited, so ArrowLeft moves the
  // caret before the 2, and the 3 typed there makes 32.
  await type('=1+{ArrowUp}{ArrowUp}{Shift>}{ArrowLeft}{/Shift}*2{ArrowLeft}3{Enter}')
  await expect.poll(active).toBe('B4')
  expect(read('B3')).toBe('=1+A1:B1*32')
})

it('shows the same text in the formula bar, and takes what is typed there', async () => {
  const { grid, editor, select, read, active } = openEditableGrid(createFilled())
  const bar = editor.getInputPair()
  // The bar isn't part of the grid's own element, so the test places it on the page itself, below
  // the grid, where it can be clicked.
  bar.root.style.cssText = 'position: fixed; top: 420px; left: 0; width: 600px'
  document.body.append(bar.root)
  select('A2')
  expect(bar.element.textContent).toBe('old')
  await type('=A1')
  expect(bar.element.textContent).toBe('=A1')
  // Moving the focus to the bar goes on with the same edit. What is typed there is added at the
  // end and shows up in the cell's input as well.
  bar.focus()
  await type('*2')
  expect(editor.input.element.textContent).toBe('=A1*2')
  const { top, left } = grid.rootElement.querySelector<HTMLElement>('.formula-preview')!.style
  expect([top, left]).toEqual(['55px', '110px'])
  await type('{Enter}')
  await expect.poll(active).toBe('A3')
  expect(read('A2')).toBe('=A1*2')
  // The edit ended in the bar, yet the focus has to return to the cell's input, or the next keys
  // wouldn't reach the grid.
  expect(editor.input.isFocused()).toBe(true)
  select('A2')
  await userEvent.click(bar.element)
  await expect.poll(() => editor.isOpened()).toBe(true)
  await type('+1{Enter}')
  await expect.poll(() => read('A2')).toBe('=A1*2+1')
})

it('remembers what is selected while a button of the host has the focus', async () => {
  const { editor, select, read, active } = openEditableGrid(createFilled())
  const button = document.createElement('input')
  // By this class an element counts as belonging to the editor, so giving it the focus doesn't end
  // the edit.
  button.className = 'orli-sh-editor-comp'
  document.body.append(button)
  select('A2')
  await type('{F2}')
  // Selects "ld" in "old".
  editor.input.setSelection({ start: 1, end: 3 })
  button.focus()
  expect(editor.input.getSelection()).toBeNull()
  // The selection was lost with the focus, and the style needs it: bold goes to "ld" alone.
  editor.input.restoreSavedSelection()
  editor.input.setStyle({ bold: true })
  button.focus()
  // Focusing with true brings the selection back once more, so "ak" replaces "ld" and takes over
  // its bold, which gives "oak".
  editor.input.focus(true)
  await type('ak{Enter}')
  await expect.poll(active).toBe('A3')
  expect(read('A2')).toMatchObject({ v: [{ tx: 'o' }, { tx: 'ak', s: { bold: true } }] })
  button.remove()
})

it('a caret alone turns nothing bold', async () => {
  const { editor, select } = openEditableGrid(createFilled())
  select('A2')
  await type('{F2}')
  // Answers false, since there are no selected letters that could take the style.
  expect(editor.input.toggleStyle('bold')).toBe(false)
  await type('{Escape}')
})

it('keeps the fonts of a text in which letters are typed', async () => {
  // Leaves the style out entirely if there is none, since toEqual below compares the runs as they
  // are written to JSON.
  const run = (tx: string, s?: object) => ({ tx, ...(s && { s }) })
  const bold = { b: true, n: 'Times, "New"', sz: 10.5, c: 'FF0000', r: 4 }
  const v = { t: 'r' as const, v: [run('plain '), run('bold', bold)] }
  const { select, read } = openEditableGrid({ ...blank, cells: { 0: { 0: { v } } } })
  select('A1')
  await type('{F2}er{Enter}')
  const value = read('A1') as unknown as RichTextValue
  expect(value).toBeInstanceOf(RichTextValue)
  // The run without a style comes back with the font of its cell spelled out. The letters typed at
  // the end join the last run and leave its style as it was.
  expect(value.toJSON().v).toEqual([
    run('plain ', { n: 'Arial', sz: 10, c: '000000' }),
    run('bolder', bold),
  ])
})

it('gives the cell the look that all of its text gets by a shortcut', async () => {
  const { grid, select, read, active } = openEditableGrid(createFilled())
  select('A2')
  // Control with a selects all of the text, and Control with b makes it bold.
  await type('{F2}{Control>}ab{/Control}{Enter}')
  await expect.poll(active).toBe('A3')
  // Since the whole text has one look, the value stays a plain string and the bold goes into the
  // style of the cell.
  expect(read('A2')).toBe('old')
  expect(grid.sheet!.getComputedCellStyle(1, 0).getFont().bold).toBe(true)
})

it('makes a link of an address', async () => {
  const { grid, select, active } = openEditableGrid(blank)
  select('A1')
  // writeEdit finds an address in the text and calls applyLink in place of setValues, which is why
  // the cell has its link flag set.
  await type('example.com{Enter}')
  await expect.poll(active).toBe('A2')
  expect(grid.sheet!.getCellTextDesc(0, 0)).toMatchObject({ v: 'example.com', l: true })
})

it('writes into the cell that was opened, though others insert rows meanwhile', async () => {
  const { dataBridge, select, read } = openEditableGrid(createFilled())
  select('A2')
  await type('new')
  // Two rows come in above the first, so the cell of the open edit moves from A2 to A4. Writing to
  // the remembered address would fill one of the new rows.
  await dataBridge.execRemoteCommand({ cmd: 'insert_row', id: 'sh_1', index: 0, amount: 2 })
  await type('{Enter}')
  await expect.poll(() => read('A4')).toBe('new')
  expect(read('A2')).toBeNull()
})

it('follows its cell where others move rows', async () => {
  const { dataBridge, select, read } = openEditableGrid(createFilled())
  select('A2')
  await type('new')
  // One row from index 1 changes places with the two rows after it. The edited row ends at index
  // 3, which is A4, and the empty A3 moves up to A2.
  const move = { start: 1, amount1: 1, amount2: 2, isBackward: false }
  await dataBridge.execRemoteCommand({ cmd: 'move_row', id: 'sh_1', ...move })
  await type('{Enter}')
  await expect.poll(() => read('A4')).toBe('new')
  expect(read('A2')).toBeNull()
})

it('stays on the sheet to which somebody goes from a text', async () => {
  const { grid, select, read } = openEditableGrid(createFilled(), createFilled())
  select('A2')
  await type('new')
  // Unlike a formula, a text can't pick cells on another sheet, so this ends the edit. Writing it
  // to the first sheet must not bring that sheet back into view.
  await grid.setActiveSheet('sh_2')
  await expect.poll(() => read('A2')).toBe('new')
  expect(grid.sheetId).toBe('sh_2')
})

it('types into the next cells though the former ones are still being written', async () => {
  const { action, select, read } = openEditableGrid(blank)
  // Taken before the spy is set, since the delayed version has to call the real method and not
  // itself.
  const setValues = action.setValues.bind(action)
  vi.spyOn(action, 'setValues').mockImplementation(async (...args) => {
    await new Promise(resolve => setTimeout(resolve, 300))
    return setValues(...args)
  })
  select('A1')
  // Each write takes 300 ms longer, so the next letters arrive while it is pending. The entries go
  // to A1, A2, B2 and, after the Enter in the row begun in A2, to A3.
  await type('one{Enter}two{Tab}three{Enter}four{Enter}')
  await expect.poll(() => read('A3')).toBe('four')
  expect([read('A1'), read('A2'), read('B2')]).toEqual(['one', 'two', 'three'])
})

it('has written the earlier edits, too, once the last one is finished', async () => {
  const { action, editor, select, read } = openEditableGrid(blank)
  const setValues = action.setValues.bind(action)
  // Only the first write is slow, so the second can be done before it. Waiting for the latest
  // write alone would leave A1 empty in the check below.
  vi.spyOn(action, 'setValues').mockImplementationOnce(async (...args) => {
    await new Promise(resolve => setTimeout(resolve, 300))
    return setValues(...args)
  })
  select('A1')
  await type('one{Enter}two{Enter}')
  await editor.finishEditing()
  expect([read('A1'), read('A2')]).toEqual(['one', 'two'])
})

it('tells the app that an edit has ended, also where it could not be written', async () => {
  const { action, editor, select } = openEditableGrid(blank)
  vi.spyOn(action, 'setValues').mockRejectedValue(new Error('offline'))
  const onFinish = vi.spyOn(action.getUIBridge(), 'onFinishEditing')
  select('A1')
  await type('one')
  // The error of the write reaches the caller, and the host is still told of the end, so it can
  // put away what it shows for an edit.
  await expect(editor.finishEditing()).rejects.toThrow('offline')
  expect(onFinish).toHaveBeenCalledWith('sh_1', false)
})

it('offers dates for a date, and takes the one that is picked', async () => {
  const { grid, editor, select, read } = openEditableGrid(blank)
  select('A1')
  await type('3/4/2021{Enter}')
  await expect.poll(() => read('A1')).toBe(44259)
  const { datePicker } = grid.getUIBridge().editor
  const show = vi.spyOn(datePicker, 'show')
  // Enter has moved the selection to A2, so the double click goes back to A1 and opens it. Its
  // stored value is a date, which makes the host show the picker.
  await userEvent.dblClick(grid.rootElement, { position: { x: 100, y: 35 } })
  await expect.poll(() => show.mock.calls.length).toBe(1)
  // Plays the part of the picker, which puts its choice into the open edit. One day later is one
  // more in the serial number: 44260.
  editor.setValue('3/5/2021')
  await type('{Enter}')
  await expect.poll(() => read('A1')).toBe(44260)
})

it('tells which cell it is once the grid was scrolled', async () => {
  // There must be more rows than fit into the view, or the grid couldn't scroll.
  const { grid, select } = openEditableGrid({ ...createFilled(), rowCount: 200 })
  select('A2')
  await type('new')
  const panel = grid.rootElement.querySelector<HTMLElement>('.editor-location')!
  expect(panel.hidden).toBe(true)
  grid.view.scroller.setScrollTop(5)
  // The panel reacts to the scroll a little later, so it is awaited. Five pixels are enough to
  // bring it up.
  await vi.waitFor(() => expect([panel.hidden, panel.textContent]).toEqual([false, 'A2']))
  await type('{Escape}')
  expect(panel.hidden).toBe(true)
})

it('reads in the direction of its cell', async () => {
  const { grid, select, editor } = openEditableGrid(createFilled())
  // Sets a reading order from right to left on A2 alone. A1 has none and leaves the direction to
  // the browser, by its text.
  grid.sheet!.controller.setAlignment([[1, 0, { readingOrder: 2 }]], true)
  select('A2')
  await type('{F2}')
  expect(editor.input.element.dir).toBe('rtl')
  await type('{Escape}')
  select('A1')
  await type('{F2}')
  expect(editor.input.element.dir).toBe('auto')
})

it('drops what was typed by Escape though cells are copied', async () => {
  const { grid, select, read, editor } = openEditableGrid(createFilled())
  select('A1')
  sendClipboardEvent('copy', document)
  // Makes sure that there are copied cells, which Escape could also be meant for. With an edit
  // open the key has to end the edit.
  expect(grid.getPlugin('orliCopyPaste')!.copied).not.toBeNull()
  select('A2')
  await type('new{Escape}')
  expect(editor.isOpened()).toBe(false)
  // If the edit were still open, this arrow would write it.
  await type('{ArrowDown}')
  expect(read('A2')).toBe('old')
})

it('goes on while something is pressed that the host shows for the edit', async () => {
  const { editor, select, grid } = openEditableGrid(createFilled())
  const picker = document.createElement('div')
  picker.innerHTML = '<div class="orli-sh-editor-comp"><b>5 May</b></div><i>page</i>'
  document.body.append(picker)
  // Returns what dispatchEvent does: false if a listener has prevented the default, otherwise
  // true.
  const press = (target: Element) =>
    target.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  select('A2')
  await type('new')
  press(picker.querySelector('b')!)
  expect(editor.isOpened()).toBe(true)
  press(picker.querySelector('i')!)
  expect(editor.isOpened()).toBe(false)
  picker.remove()

  const before = grid.getSelected()
  // A press on the footer must keep its default action and leave the selection as it was.
  expect(press(grid.view.footer)).toBe(true)
  expect(grid.getSelected()).toEqual(before)
})

it('keeps a formula open on its way through other sheets', async () => {
  const opened = openEditableGrid(createFilled(), createFilled())
  const { grid, select, press, read, active, editor } = opened
  select('C3')
  await type('=A1+')
  await grid.setActiveSheet('sh_2')
  // While a formula is open on its way through another sheet, selecting a cell by code neither
  // ends nor writes it.
  grid.selectCell(4, 4)
  expect(editor.isCrossSheet()).toBe(true)
  // The reference gets the name of its sheet because it isn't the one of the formula. A1, typed on
  // the first sheet, stays without a name.
  press('B1')
  expect(grid.rootElement.querySelector('.editor-location')!.textContent).toBe('Sheet1!C3')
  expect(grid.rootElement.querySelector('.multi-area:not([hidden])')).toBeNull()
  await type('{Enter}')
  await expect.poll(active).toBe('C4')
  // Enter has led back to the sheet of the formula, where the selection moves on below C3.
  expect(grid.sheetId).toBe('sh_1')
  expect(read('C3')).toBe('=A1+Sheet2!B1')
})

it('leaves a text alone while an input method composes it', async () => {
  const { select, read, active } = openEditableGrid(blank)
  select('A1')
  await compose('n')
  await compose('ni')
  // Commits the composition. The stages "n" and "ni" must leave no trace in the value.
  await askDevTools('Input.insertText', { text: '你' })
  await type('{Enter}')
  await expect.poll(active).toBe('A2')
  expect(read('A1')).toBe('你')
})

it('keeps what an input method still composes when somebody goes on to another cell', async () => {
  const { select, read, press, active, editor } = openEditableGrid(blank)
  select('A1')
  await compose('n')
  await compose('ni')
  // Nothing has been committed yet, so the text as composed so far is what A1 gets. The next keys
  // must start afresh in B3.
  press('B3')
  await expect.poll(() => read('A1')).toBe('ni')
  expect(active()).toBe('B3')
  expect(editor.isOpened()).toBe(false)
  await type('=1+1{Enter}')
  await expect.poll(() => read('B3')).toBe('=1+1')
})

it('changes no cell of a workbook that is read-only', async () => {
  const { grid, select, read, editor } = openEditableGrid(createFilled())
  grid.getDataBridge()!.getWorkbook().setReadonly(true)
  select('A2')
  // Typing, F2 and Enter are the ways into an edit, and none of them may open one here.
  await type('x{F2}y{Enter}z')
  expect(editor.isOpened()).toBe(false)
  expect(read('A2')).toBe('old')
})

it('offers the values of a cell by its arrow, and leaves the keys to their list', async () => {
  const list = { type: 'list', list: 'old,new', ranges: ['A2'] }
  const { grid, read, editor, press } = openEditableGrid({
    ...createFilled(),
    validation: { v: list },
  })
  const { validationList } = grid.getUIBridge().editor
  const show = vi.spyOn(validationList, 'show')
  const hide = vi.spyOn(validationList, 'hide')
  const pressed: string[] = []
  // The menu claims to be visible throughout, so passToList hands it the arrows and, as it has an
  // active item, Enter too.
  editor.setValidMenu({
    isVisible: () => true,
    activeItem: 'new',
    onUp: () => pressed.push('up'),
    onDown: () => pressed.push('down'),
    onEnter() {
      editor.setValue('new')
      void editor.finishEditing()
    },
  })
  const open = vi.fn()
  grid.addHook('openEditor', (_, ...args) => open(...args))
  // The press is near the right edge of A2, where the arrow of the list is. It opens the edit with
  // the source "validation", and the items follow asynchronously.
  press('A2', { clientX: 50 + 101 - 5 })
  await expect.poll(() => show.mock.calls.length).toBe(1)
  expect(open).toHaveBeenCalledWith(1, 0, 'tail', 'validation')
  expect(show.mock.calls[0]![3]).toEqual([{ text: 'old' }, { text: 'new' }])
  await type('{ArrowDown}{ArrowUp}{Enter}')
  expect(pressed).toEqual(['down', 'up'])
  await expect.poll(() => read('A2')).toBe('new')
  // The hiding comes from the one closeEditor of this edit. Finishing before the list opened, with
  // no edit open, raised none.
  expect(hide).toHaveBeenCalledTimes(1)
  // An edit that comes from putting in a function is among the sources without a list, so the
  // count of calls to show stays at one.
  await editor.beginEditing({ row: 1, col: 0 }, '=SUM(', 'tail', 'function')
  expect(editor.input.textList.getPlainText()).toBe('=SUM(')
  expect(show).toHaveBeenCalledTimes(1)
})

it("offers functions by the host's menu, and has its tip say what they take", async () => {
  const { select, read, active, editor } = openEditableGrid(createFilled())
  const asked: string[] = []
  let isExpanded = false
  editor.input.setFormulaMenu({
    isExpanded: () => isExpanded,
    hasSelectableFormulas: () => true,
    selectPrev: () => asked.push('up'),
    selectNext: () => asked.push('down'),
    // Inserts SUM with its opening bracket, which leaves the caret at the first argument, and the
    // tip is told index 0.
    select: () => editor.getActiveInput().insertFormulaText('SUM'),
    query(text) {
      asked.push(text)
      isExpanded = true
    },
    collapse() {
      isExpanded = false
    },
    align() {},
    showAiItem() {
      asked.push('=')
      return false
    },
  })
  const setState = vi.fn()
  editor.input.setFormulaTip({ setState, align() {}, collapse() {}, isFocused: () => false })
  select('A2')
  await type('=s{ArrowDown}{Enter}')
  expect(asked).toEqual(['=', 's', 'down'])
  await expect.poll(() => setState.mock.lastCall).toEqual(['SUM', 0])
  editor.insertText('A1')
  // With true the caret stays before the inserted text. The ",B1" typed next lands between A1 and
  // ",2", and Enter adds the missing bracket.
  editor.insertText(',2', true)
  expect(editor.getValue()).toBe('=SUM(A1,2')
  await type(',B1{Enter}')
  await expect.poll(active).toBe('A3')
  expect(read('A2')).toBe('=SUM(A1,B1,2)')
})

it('fills the reference at the caret, and tells who listens what happens to a formula', async () => {
  const { grid, select, press, editor } = openEditableGrid(createFilled())
  const told: unknown[] = []
  grid.addHook('inputStart', () => told.push('start'))
  grid.addHook('formulaModeChange', (_, isFormula) => told.push(isFormula))
  grid.addHook('afterFormatFormula', (_, tokens, now) =>
    told.push([Array.from(tokens, token => token.getText()).join(''), now]),
  )
  // Follows the caret as the user moves it, apart from the events in told, since moving it changes
  // no formula text.
  let caret: number | null = null
  grid.addHook('afterUserChangedInputPosition', (_, _tokens, now) => {
    caret = now
  })
  grid.addHook('afterFormulaSelect', () => told.push('pick'))
  select('C3')
  await type('=')
  expect(grid.cellEditorData).toMatchObject({
    isOpened: true,
    isFormulaMode: true,
    isFocused: true,
  })
  press('A1')
  await type('+B1')
  const listFilled = () => grid.selections.formulaSelections.map(area => area.hasBackground)
  // The area of the reference at the caret is filled. The caret is behind B1, the second one.
  expect(listFilled()).toEqual([false, true])
  // Makes Home and the arrows move the caret in the text instead of picking cells. Home and two
  // steps lead to position 2, inside A1.
  editor.enableFullEditMode()
  await type('{Home}{ArrowRight}{ArrowRight}')
  await expect.poll(listFilled).toEqual([true, false])
  expect(caret).toBe(2)
  await type('{Escape}')
  // The number beside a text is the caret after the change. Picking A1 formats the formula first
  // and then reports the pick, and Escape ends the formula mode.
  expect(told).toEqual([
    'start',
    ['=', 1],
    true,
    ['=A1', 3],
    'pick',
    ['=A1+', 4],
    ['=A1+B', 5],
    ['=A1+B1', 6],
    false,
  ])
  expect(grid.cellEditorData).toMatchObject({ isOpened: false, isFormulaMode: false })
})

it('scrolls while cells are picked beyond the edge, and ends with a press elsewhere', async () => {
  const { grid, select, read, editor } = openEditableGrid({ ...blank, rowCount: 90 })
  select('C3')
  await type('=SUM(')
  const mouse = (name: string, target: Element, clientY: number) =>
    target.dispatchEvent(
      new MouseEvent(name, { clientX: 80, clientY, bubbles: true, cancelable: true }),
    )
  mouse('mousedown', grid.rootElement, 30)
  // The mouse stays still below the grid after this, so the range can grow beyond row 40 only by
  // scrolling on its own.
  mouse('mousemove', document.body, 450)
  // Gives NaN while the text holds no such range, and the comparison fails until there is one.
  const last = () => Number(/A1:A(\d+)/.exec(editor.input.textList.getPlainText())?.[1])
  await expect.poll(last).toBeGreaterThan(40)
  mouse('mouseup', document.body, 450)
  // Read after the button is released, when the range no longer grows.
  const label = `A1:A${last()}`
  mouse('mousedown', document.body, 450)
  await expect.poll(() => read('C3')).toBe(`=SUM(${label})`)
  expect(editor.isOpened()).toBe(false)
})

it('passes hidden rows and merged cells when arrows pick the cells of a formula', async () => {
  // Rows 3 and 4 are hidden, and B2:D2 is merged. ArrowUp from F5 therefore reaches F2, and three
  // steps to the left go over E2 and the merged cells to A2.
  const rows = { 2: { hidden: true }, 3: { hidden: true } }
  const { select, read } = openEditableGrid({ ...blank, rows, mergeCells: [[1, 1, 1, 3]] })
  select('F5')
  await type('={ArrowUp}{ArrowLeft}{ArrowLeft}{ArrowLeft}{Enter}')
  await expect.poll(() => read('F5')).toBe('=A2')
})
