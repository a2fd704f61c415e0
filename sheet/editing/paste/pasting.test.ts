/*
 * Drives copying, cutting, pasting and dragging through a real grid and checks what ends up in the
 * sheet. Events are sent to the focused element or the root, or hooks and plugin methods are
 * called, so the whole path from clipboard data to the workbook's command runs. `open` supplies
 * the helpers that the tests share: select and copy, select and paste, read cells back. Order
 * matters in them, since both copying and pasting act on the selection of the moment, and since a
 * paste ends asynchronously and has to be waited for.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import { asComputing } from '../../formula/computing.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { addPivotTable } from '../editor/testing/add-pivot-table.ts'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'
import { save } from '../testing/editable-workbook.ts'

// The paste plugin listens on the document until its grid is destroyed, so a grid that outlives
// its test could still react to the next test's paste.
afterEach(closeEditableGrids)

/**
 * Counted from zero, with both ends included: `[1, 1, 2, 2]` is B2:C3.
 */
type Range = [top: number, left: number, bottom: number, right: number]

/**
 * Adds three helpers to what `openEditableGrid` gives. They look up the grid's sheet when they are
 * called, so they follow a change of the active sheet.
 */
function open(...sheets: SheetSnapshot[]) {
  const opened = openEditableGrid(...sheets)
  const { grid } = opened
  return {
    ...opened,
    // Gives the clipboard data that the event was filled with, which a test can hand to `paste`,
    // even twice.
    take(type: 'copy' | 'cut', range: Range) {
      grid.selectRanges([range])
      return sendClipboardEvent(type, document.activeElement!)
    },
    /** Ends when the keys go to the grid again. */
    async paste(range: Range, clipboard: DataTransfer | Record<string, string>) {
      // `triggerPaste` takes its target from the grid's selection, so this has to come before the
      // event.
      grid.selectRanges([range])
      let data = clipboard
      // A plain record stands for a clipboard by its MIME types, such as `text/html`. It becomes a
      // real `DataTransfer`, which is what the plugin reads from.
      if (!(data instanceof DataTransfer)) {
        data = new DataTransfer()
        for (const [type, text] of Object.entries(clipboard)) data.setData(type, text as string)
      }
      // `onPaste` gives the focus back in its `finally`, after the cells are written, so this call
      // marks the end of a paste. It comes after a failed one too, so tests have to check the
      // cells as well. The spy must be in place before the event is sent.
      const focus = vi.spyOn(grid, 'focusInputField')
      sendClipboardEvent('paste', document.activeElement!, data)
      await vi.waitFor(() => expect(focus).toHaveBeenCalled())
      // Without this, the next paste of the same test would find the call of this one and not wait
      // at all.
      focus.mockRestore()
    },
    // Empty cells read as null, so that expected blocks can be written out in full. A cell with a
    // formula gives the formula, not its result.
    readAll([top, left, bottom, right]: Range) {
      const sheet = grid.sheet!
      return Array.from({ length: bottom - top + 1 }, (_, y) =>
        Array.from(
          { length: right - left + 1 },
          (_, x) => sheet.getDataAtCell(top + y, left + x) ?? null,
        ),
      )
    },
  }
}

const text = (value: string) => ({ 'text/plain': value })

// A block of 2 by 2 fits twice into five rows, floor(5 / 2) * 2 = 4, so the fifth row and column
// stay empty. Into a single cell it fits zero times, which is raised to one, and the area grows to
// 2 by 2.
it.each<[string, Range, Range]>([
  ['as often as it fits', [0, 0, 4, 4], [0, 0, 3, 3]],
  ['wholly, beyond a single cell', [1, 1, 1, 1], [1, 1, 2, 2]],
])('pastes a block %s', async (_, selected, area) => {
  const { paste, grid, readAll } = open({})
  await paste(selected, text('a\tb\nc\td\n'))
  expect(grid.getSelected()).toEqual(area)
  const [top, left, bottom, right] = area
  // Starts at the last repetition's corner and reads one row and column further, so the nulls show
  // that nothing was written past the area.
  expect(readAll([bottom - 1, right - 1, bottom + 1, right + 1])).toEqual([
    ['a', 'b', null],
    ['c', 'd', null],
    [null, null, null],
  ])
  expect(readAll([top, left, top, left])).toEqual([['a']])
})

it('reads texts as if they were typed', async () => {
  const { paste, readAll, grid } = open({ cells: { 0: { 0: { v: 1 } } } })
  // Fills B1 to F1. The formula comes as text, so it isn't shifted to its new place: it still
  // points at A1, which holds 1, and shows 2.
  await paste([0, 1, 0, 1], text('12%\t=A1+1\t 007 \thttps://a.org/\tTRUE'))
  expect(readAll([0, 1, 0, 5])).toEqual([[0.12, '=A1+1', 7, 'https://a.org/', true]])
  const shown = grid.sheet!.getRangeTexts(SheetRange.fromArray([0, 1, 0, 2]))
  expect(shown).toEqual([['12%', '2']])
  expect(grid.sheet!.getCellProperty(0, 4, 'link')?.toJSON().location).toBe('https://a.org/')
})

it('gives cells the look of pasted markup, with the outline of merged ones', async () => {
  const { paste, grid } = open({})
  const cell = '<td colspan="2" style="border: 1px solid #111111; font-weight: bold">a</td>'
  await paste([1, 1, 1, 1], { 'text/html': `<table><tr>${cell}</tr></table>` })
  const sheet = grid.sheet!
  expect(sheet.getMergePlugin()?.getMergedRange(1, 2)?.toArray()).toEqual([1, 1, 1, 2])
  const styles = [1, 2].map(col => sheet.getComputedCellStyle(1, col))
  expect(styles[0]!.getFont().bold).toBe(true)
  // The order is top, right, bottom, left. The one `td` covers B2 and C2, so the left line goes to
  // the first, the right line to the second, and no line runs between them.
  expect(styles.map(style => style.getBorder().b)).toEqual([
    ['#111111', null, '#111111', '#111111'],
    ['#111111', '#111111', '#111111', null],
  ])
})

describe('copied cells', () => {
  // A function, so that each test starts from a snapshot of its own. B1 computes to 4 and carries
  // the note.
  const sheet = (): SheetSnapshot => ({
    cells: { 0: { 0: { v: 2 }, 1: { v: '=A1*2' } }, 1: { 0: { v: 3 } } },
    notes: [{ row: 0, col: 1, text: 'Note' }],
  })

  it('are pasted with their notes, and with formulas for their new place', async () => {
    const { take, paste, readAll, grid } = open(sheet())
    await paste([1, 1, 2, 1], take('copy', [0, 1, 0, 1]))
    // The formula in B1 points one cell to the left. One copied cell fills both selected rows, and
    // each copy points to the left in its own row.
    expect(readAll([1, 1, 2, 1])).toEqual([['=A2*2'], ['=A3*2']])
    expect(grid.sheet!.getCellNote(1, 1)).toBe('Note')
    expect(grid.selections.copy.isEmpty()).toBe(true)
  })

  it('keep the look that a pivot table gives them', async () => {
    const { take, paste, grid } = open(sheet())
    const style = { fill: { bg: 'E3F3F6' }, font: { bold: true } }
    // The style is set only in the pivot metadata here, not as a style of the cell, so copying has
    // to take the computed look.
    grid.sheet!.setCellMeta(0, 0, [['pivot', { tableId: 't', style } as PivotCellMeta]])
    await paste([4, 0, 4, 0], take('copy', [0, 0, 0, 0]))
    const pasted = grid.sheet!.getComputedCellStyle(4, 0)
    expect([pasted.getFill().bg, pasted.getFont().bold]).toEqual(['E3F3F6', true])
  })

  it.each([
    ['the same file', 'file', 2],
    ['another file', 'other', null],
  ])('bring what markup lacks only from a window with %s', async (_, id, indent) => {
    const { take, paste, grid } = open(sheet())
    grid.sheet!.controller.setAlignment([[0, 0, { indent: 2 }]], true)
    const objectId = vi.spyOn(grid.getUIBridge(), 'getObjectId').mockReturnValue('file')
    const clipboard = take('copy', [0, 0, 0, 0])
    // Makes the plugin forget its copied range, as in a window where nothing was copied. What is
    // pasted then has to come from the clipboard, and the indent is accepted only if the file's id
    // is the one from the time of copying.
    grid.getPlugin('orliCopyPaste')!.reset()
    objectId.mockReturnValue(id)
    await paste([4, 0, 4, 0], clipboard)
    expect(grid.sheet!.getComputedCellStyle(4, 0).getAlignment().indent).toBe(indent)
  })

  it('give values alone after the key for that', async () => {
    const { take, paste, readAll, grid } = open(sheet())
    grid.sheet!.controller.setFont([[0, 0, { bold: true }]], true)
    const clipboard = take('copy', [0, 0, 0, 1])
    // Shift makes the key a capital V, which the plugin lowers before it compares. The key only
    // sets a flag, and the paste event that follows uses it up.
    const init = { key: 'V', ctrlKey: true, shiftKey: true, bubbles: true }
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', init))
    await paste([4, 0, 4, 0], clipboard)
    // B1 arrives as its result, 2 * 2 = 4, instead of as a formula.
    expect(readAll([4, 0, 4, 1])).toEqual([[2, 4]])
    expect(grid.sheet!.getCellNote(4, 1)).toBeFalsy()
    expect(grid.sheet!.getComputedCellStyle(4, 0).getFont().bold).toBeNull()
  })

  it.each([
    ['all', '=A5*2', true],
    ['value', 4, null],
    ['format', null, true],
  ] as const)('need no clipboard to be pasted as "%s"', async (kind, value, bold) => {
    const { take, readAll, grid } = open(sheet())
    grid.sheet!.controller.setFont([[0, 1, { bold: true }]], true)
    const plugin = grid.getPlugin('orliCopyPaste')!
    grid.selectCell(4, 1)
    // Nothing has been copied yet, so there is no source and the cell must stay empty. The same
    // call after `take` uses the copied range.
    await plugin.triggerPaste!(null, kind)
    expect(readAll([4, 1, 4, 1])).toEqual([[null]])
    take('copy', [0, 1, 0, 1])
    expect(plugin.isInternalSelected!()).toBe(true)
    grid.selectCell(4, 1)
    await plugin.triggerPaste!(null, kind)
    expect(readAll([4, 1, 4, 1])).toEqual([[value]])
    expect(grid.sheet!.getComputedCellStyle(4, 1).getFont().bold).toBe(bold)
    expect(plugin.isInternalSelected!()).toBe(false)
  })

  it('change rows for columns', async () => {
    const { take, readAll, grid } = open(sheet())
    const clipboard = take('copy', [0, 0, 1, 1])
    grid.selectCell(4, 4)
    await grid.getPlugin('orliCopyPaste')!.handleDataTransfer!(clipboard, 'transpose')
    // In B1 the formula points one cell to the left. With rows as columns that becomes one cell
    // up, so in E6 it reads E5.
    expect(readAll([4, 4, 5, 5])).toEqual([
      [2, 3],
      ['=E5*2', null],
    ])
  })

  it('move once when they were cut', async () => {
    const { take, paste, readAll } = open(sheet())
    const clipboard = take('cut', [0, 0, 0, 1])
    await paste([4, 0, 4, 0], clipboard)
    expect(readAll([0, 0, 0, 1])).toEqual([[null, null]])
    // The first paste clears `isCut`, so the same clipboard now copies: the cells in row 5 stay,
    // and row 7 gets its own.
    await paste([6, 0, 6, 0], clipboard)
    expect(readAll([4, 0, 6, 1])).toEqual([
      [2, '=A5*2'],
      [null, null],
      [2, '=A7*2'],
    ])
  })

  it('stay where they are when something else is pasted by then', async () => {
    const { take, paste, readAll } = open(sheet())
    take('cut', [0, 0, 0, 0])
    await paste([4, 0, 4, 0], text('new'))
    expect(readAll([0, 0, 4, 0]).flat()).toEqual([2, 3, null, null, 'new'])
  })

  it('are a whole column where one was copied, with the empty cells below', async () => {
    // Rows 0 and 1 are written again below with their column A, because a later key replaces the
    // whole row and would lose its `old`.
    const filled = Object.fromEntries([0, 1, 2, 3, 4].map(row => [row, { 2: { v: 'old' } }]))
    const { take, paste, readAll } = open({
      rowCount: 9,
      colCount: 5,
      cells: {
        ...filled,
        0: { 0: { v: 1 }, 2: { v: 'old' } },
        1: { 0: { v: 2 }, 2: { v: 'old' } },
      },
    })
    await paste([0, 2, 0, 2], take('copy', [0, 0, 8, 0]))
    // The copied column holds two values, but it is read as far down as the sheet is used, so its
    // blanks replace `old` in C3 to C5.
    expect(readAll([0, 2, 5, 2]).flat()).toEqual([1, 2, null, null, null, null])
    // Here a whole column is selected. The target is cut to its first row, as a block of two rows
    // would otherwise fit four times into nine and repeat 1, 2.
    await paste([0, 3, 8, 3], take('copy', [0, 0, 8, 0]))
    expect(readAll([0, 3, 5, 3]).flat()).toEqual([1, 2, null, null, null, null])
  })

  it('keep the values that a formula elsewhere has filled in', async () => {
    const { take, paste, readAll, grid } = open({ cells: { 0: { 0: { v: '=SEQUENCE(3)' } } } })
    // The values below the formula exist only once it has been calculated, so this has to finish
    // before they are copied.
    await asComputing(grid.getDataBridge()!.getWorkbook()).getAsyncCalculator().start()
    await paste([0, 2, 0, 2], take('copy', [1, 0, 2, 0]))
    expect(readAll([0, 2, 1, 2]).flat()).toEqual([2, 3])
    await paste([0, 4, 0, 4], take('copy', [0, 0, 2, 0]))
    // With the formula itself in the block, the cells below it get no values of their own, unlike
    // in the paste before.
    expect(readAll([0, 4, 2, 4]).flat()).toEqual(['=SEQUENCE(3)', null, null])
  })

  it('give their look to no cell of another sheet that is only looked at', async () => {
    const { grid } = open(sheet(), sheet())
    grid.sheet!.controller.setFont([[1, 0, { bold: true }]], true)
    grid.selectCell(1, 0)
    grid.getPlugin('orliCopyPaste')!.interactive!('repeat')
    await grid.setActiveSheet('sh_2')
    const isBold = () => grid.sheet!.getComputedCellStyle(0, 0).getFont().bold
    // Nothing signals that a look was not painted, so the test allows some time for a wrong one to
    // appear.
    await new Promise(resolve => setTimeout(resolve, 50))
    expect(isBold()).toBeFalsy()
    grid.selectCell(0, 0)
    await vi.waitFor(() => expect(isBold()).toBe(true))
  })

  it('give their look to what is selected next', async () => {
    const { grid } = open(sheet())
    grid.sheet!.controller.setFont([[0, 0, { bold: true }]], true)
    grid.selectCell(0, 0)
    grid.getPlugin('orliCopyPaste')!.interactive!('once')
    const isBold = (row: number) => grid.sheet!.getComputedCellStyle(row, 3).getFont().bold
    grid.selectCell(1, 3, 2, 3)
    await vi.waitFor(() => expect([isBold(1), isBold(2)]).toEqual([true, true]))
    // With `once` the plugin forgets the source before it writes the look, so this later selection
    // must stay as it is.
    grid.selectCell(3, 3)
    expect(grid.sheet!.getDataAtCell(1, 3) ?? null).toBeNull()
    expect(isBold(3)).toBeFalsy()
  })
})

describe('a pivot table', () => {
  // From A4 to B10, under a page field in A2.
  const place: Range = [1, 0, 9, 1]

  // The table's body starts in row 3, two rows below its page field. The sheet is large enough for
  // a second table at row 11.
  async function openTable(snapshot: SheetSnapshot = {}) {
    const opened = open({ rowCount: 40, colCount: 8, ...snapshot })
    const fields = { row: ['Orchard', 'Fruit'], page: ['Year'], data: ['Crates'] }
    await addPivotTable(opened, { row: 3, col: 0 }, fields)
    const listTables = () =>
      opened.dataBridge.getWorkbook().getPivotTableManager().listPivotTableLocations('sh_1')
    return { ...opened, listTables }
  }

  it('is copied as a table of its own, and goes again when that is undone', async () => {
    const { take, paste, readAll, listTables, dataBridge, action } = await openTable()
    const original = readAll(place)
    const before = save(dataBridge.getWorkbook())
    // The spy lets the command run. Its first result is the promise of the paste's action, from
    // which the undo command is taken.
    const run = vi.spyOn(dataBridge, 'execCommand')
    await paste([11, 3, 11, 3], take('copy', place))
    expect(readAll([11, 3, 19, 4])).toEqual(original)
    const [, copy] = listTables()
    // The block starts with the page field in row 11, so the body lies two rows lower, in row 13.
    expect(copy?.location.coord).toEqual({ row: 13, col: 3 })
    const done = await run.mock.results[0]!.value

    const hill = { type: 'string', value: 'Hill' } as const
    // Folding an item in the copy must leave the original unchanged, which shows that the two
    // share no settings.
    await action.setPivotFieldItemAttr(copy!.id, 'Orchard', 'folded', [[hill, true]])
    expect(readAll([14, 3, 15, 3]).flat()).toEqual(['Hill', 'Mill'])
    expect(readAll(place)).toEqual(original)

    await dataBridge.execCommand(done.getUndoCommand())
    expect(listTables()).toHaveLength(1)
    expect(save(dataBridge.getWorkbook())).toEqual(before)
  })

  it.each<[string, Range, (opened: Awaited<ReturnType<typeof openTable>>) => void]>([
    ['with a part of it alone', [3, 0, 9, 1], () => {}],
    [
      'where a filter hides rows',
      place,
      ({ grid }) => {
        // Nine rows from row 11 would end at 19. With row 15 hidden they are split and end at 20,
        // and a table can't be laid out around a gap.
        vi.spyOn(grid.sheet!, 'isFilteredRow').mockImplementation(row => row === 15)
      },
    ],
  ])('becomes plain cells that look the same %s', async (_, range, prepare) => {
    const opened = await openTable()
    const { take, paste, readAll, listTables, grid } = opened
    prepare(opened)
    await paste([11, 3, 11, 3], take('copy', range))
    const [top] = range
    // Two rows are enough to compare, and both lie above the hidden row, so the same check serves
    // both cases.
    expect(readAll([11, 3, 12, 4])).toEqual(readAll([top, 0, top + 1, 1]))
    expect(listTables()).toHaveLength(1)
    expect(grid.sheet!.getComputedCellStyle(11, 3).getFill().bg).toBe('E3F3F6')
  })

  it('moves when it is cut, and back when that is undone', async () => {
    const { take, paste, readAll, listTables, dataBridge } = await openTable()
    const original = readAll(place)
    const before = save(dataBridge.getWorkbook())
    const run = vi.spyOn(dataBridge, 'execCommand')
    await paste([11, 3, 11, 3], take('cut', place))
    expect(readAll([11, 3, 19, 4])).toEqual(original)
    expect(readAll(place).flat().filter(Boolean)).toEqual([])
    // The id is unchanged: the table itself was moved, not made again.
    expect(listTables().map(({ id }) => id)).toEqual(['table'])
    const action = await run.mock.results[0]!.value
    await dataBridge.execCommand(action.getUndoCommand())
    expect(save(dataBridge.getWorkbook())).toEqual(before)
  })
})

it('can be undone with all that came along', async () => {
  const { paste, dataBridge } = open({
    cells: { 1: { 1: { v: 'old' } } },
    mergeCells: [[1, 1, 2, 1]],
    notes: [{ row: 1, col: 1, text: 'Note' }],
  })
  const run = vi.spyOn(dataBridge, 'execCommand')
  const before = save(dataBridge.getWorkbook())
  // Touches everything at once: it lies over the old value, merge and note, and brings a merge, a
  // note, a link, a style, a percentage and a formula.
  const html = `<table><tr><td colspan="2" data-sheets-note="New">https://a.org/</td></tr>
    <tr><td style="color: red">5%<td>=B2</table>`
  await paste([1, 1, 1, 1], { 'text/html': html })
  // Without this check the test would also pass if the paste had done nothing.
  expect(save(dataBridge.getWorkbook())).not.toEqual(before)
  const action = await run.mock.results[0]!.value
  await dataBridge.execCommand(action.getUndoCommand())
  expect(save(dataBridge.getWorkbook())).toEqual(before)
})

it('gives a merged cell one value', async () => {
  const { paste, readAll } = open({ mergeCells: [[1, 1, 2, 2]] })
  await paste([1, 1, 2, 2], text('a'))
  // The merged cell counts as one target, so the text isn't repeated into the cells that it
  // covers.
  expect(readAll([1, 1, 2, 2])).toEqual([
    ['a', null],
    [null, null],
  ])
})

it('leaves rows alone that a filter hides', async () => {
  const cells = { 0: { 0: { v: 'head' } }, 1: { 0: { v: 'x' } }, 2: { 0: { v: 'y' } } }
  const { paste, readAll, grid } = open({ cells })
  vi.spyOn(grid.sheet!, 'isFilteredRow').mockImplementation(row => row === 2)
  // Three lines need three visible rows. Row 2 is skipped, so the area runs from row 1 to row 4
  // and `y` stays.
  await paste([1, 0, 1, 0], text('a\nb\nc'))
  expect(readAll([0, 0, 4, 0]).flat()).toEqual(['head', 'a', 'y', 'b', 'c'])
})

it('moves a selection that is dragged by its edge', async () => {
  const { grid, readAll } = open({ cells: { 0: { 0: { v: 1 } } } })
  grid.runHooks('onMoveSelection', new SheetRange(0, 0, 0, 0), new SheetRange(3, 1, 3, 1))
  // The hook starts the move without handing back a promise, so the test has to watch for the
  // value.
  await vi.waitFor(() => expect(readAll([3, 1, 3, 1])).toEqual([[1]]))
  expect(grid.getSelected()).toEqual([3, 1, 3, 1])
})

it('hands pictures to the host', async () => {
  const { grid, paste } = open({})
  const insert = vi.spyOn(grid.getUIBridge(), 'insertImage')
  const clipboard = new DataTransfer()
  const file = new File(['x'], 'a.png', { type: 'image/png' })
  clipboard.items.add(file)
  await paste([0, 0, 0, 0], clipboard)
  // Pictures go to the host in a timeout after the focus has returned, so the end of `paste` is
  // too early to check.
  await vi.waitFor(() => expect(insert).toHaveBeenLastCalledWith({ file }))
  const image = '<img src="https://a.org/b.png" style="width: 20px; height: 10px">'
  await paste([0, 0, 0, 0], { 'text/html': image })
  const expected = { src: 'https://a.org/b.png', width: 20, height: 10 }
  await vi.waitFor(() => expect(insert).toHaveBeenLastCalledWith(expect.objectContaining(expected)))
})

it('makes a chart of the picture of one from the same file', async () => {
  const { grid, paste } = open({})
  const drawings = grid.getPlugin('orliDrawingController')!
  // Without an insert position the plugin would fall back to pasting a picture, so the drawing
  // plugin gets up to five seconds to be ready.
  await vi.waitFor(() => expect(drawings.editor).toBeDefined(), 5000)
  vi.spyOn(grid.getUIBridge(), 'getObjectId').mockReturnValue('file')
  const action = grid.getAction() as WorkbookAction
  const insert = vi.spyOn(action, 'insertChart').mockResolvedValue(true)
  const chart = JSON.stringify({ objectId: 'file', chartObj: { type: 'bar' } })
  // The chart is taken only because its `objectId` equals the file's id. Size and position type
  // are needed too, as without them no chart is inserted.
  const html = `<img src="data:," style="width: 202px; height: 102px" data-orli-pos-type="1"
    data-orli-chart-info='${chart}'>`
  await paste([1, 1, 1, 1], { 'text/html': html })
  const place = {
    type: 1,
    width: 202,
    height: 102,
    from: expect.objectContaining({ row: 1, col: 1 }),
  }
  expect(insert).toHaveBeenCalledWith('sh_1', expect.any(String), place, { type: 'bar' })
})

it('drops a paste unread where nothing may be changed', () => {
  const { grid, dataBridge } = open({})
  dataBridge.getWorkbook().setReadonly(true)
  const clipboardData = new DataTransfer()
  const read = vi.spyOn(clipboardData, 'getData')
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
  // Sent directly, since `paste` would wait for a focus call that never comes: a read-only
  // workbook ends the paste before that. The event is still cancelled, because that happens before
  // the check, and all of it runs synchronously, so the result can be read at once.
  grid.rootElement.dispatchEvent(event)
  expect([event.defaultPrevented, read.mock.calls.length]).toEqual([true, 0])
})
