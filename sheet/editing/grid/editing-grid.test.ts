/*
 * Runs the editing plugins in a real grid: tests open an editable grid with a small sheet, send
 * mouse events or call a plugin, and then read cells, selection or elements. Edits finish later
 * than the events that start them, so many checks poll until the values arrive. The helpers at the
 * top turn rows and columns into pixels, which ties them to the default sizes of headers and
 * cells.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { nextFrames } from '#common/testing/next-frames.ts'
import { Message } from '../../model/workbook/message.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'
import type { AutofillPlugin } from './autofill-plugin.ts'
import type { CommentPlugin } from './comment-plugin.ts'
import type { OnlinePeerPlugin } from './online-peer-plugin.ts'

// Closes the grids after each test, also after a failed one, so that none is left to the next.
afterEach(closeEditableGrids)

type Grid = ReturnType<typeof openEditableGrid>

/**
 * Puts the values into the first column from the top: `column(1, 3)` fills A1 and A2 and leaves
 * the other cells of the 12 by 6 sheet empty.
 */
const column = (...values: readonly number[]): SheetSnapshot => ({
  rowCount: 12,
  colCount: 6,
  cells: Object.fromEntries(values.map((v, row) => [row, { 0: { v } }])),
})

/** In the middle of a cell; -1 for a header */
function mouse({ grid }: Grid, type: string, row: number, col: number, target?: Element): void {
  // Headers count as 50 px wide and 25 px high, cells as 101 by 21. Row 1 gives 25 + 21 × 1.5 =
  // 56.5, and a header gives half its size, 12.5 for the upper one. Scrolling and zoom are not
  // reckoned in.
  const place = (index: number, header: number, size: number) =>
    index < 0 ? header / 2 : header + size * (index + 0.5)
  const init = { clientX: place(col, 50, 101), clientY: place(row, 25, 21), bubbles: true }
  const event = new MouseEvent(type, { cancelable: true, ...init })
  // A target receives the event itself, though the position still comes from row and column. As
  // the event bubbles, listeners on the root hear it too.
  const receiver = target ?? grid.rootElement
  receiver.dispatchEvent(event)
}

const readColumn = ({ read }: Grid, count: number) =>
  Array.from({ length: count }, (_, row) => read(`A${row + 1}`))

const selected = ({ grid }: Grid) => grid.getSelected()

describe('filling', () => {
  // The mouse ends in row 4, column 1, outside the selection both ways. `showBorder` tests rows
  // before columns, so only the rows grow: the frame is A1 to A5, 1 and 3 go on with 5, 7 and 9,
  // and A6 stays empty.
  it('goes on with what the selection begins, along the side that is dragged', async () => {
    const opened = openEditableGrid(column(1, 3))
    opened.grid.selectCell(0, 0, 1, 0)
    const corner = opened.grid.rootElement.querySelector(
      '.orli-o-sh-view-selection-corner:not([hidden])',
    )!
    mouse(opened, 'mousedown', 1, 0, corner)
    mouse(opened, 'mousemove', 4, 1)
    mouse(opened, 'mouseup', 4, 1)
    await vi.waitFor(() => expect(readColumn(opened, 6)).toEqual([1, 3, 5, 7, 9, null]))
    expect(selected(opened)).toEqual([0, 0, 4, 0])
  })

  it('ends with the data beside the selection, or before other data', async () => {
    const beside = Object.fromEntries([0, 1, 2, 3, 4].map(row => [row, { 1: { v: 'x' } }]))
    const opened = openEditableGrid({ rowCount: 9, colCount: 4, cells: beside })
    // Puts 7 into A1 and an obstacle into A4, next to the x's that fill B1 to B5.
    await opened.action.setValues('sh_1', [
      [0, 0, 7],
      [3, 0, 'y'],
    ])
    opened.grid.selectCell(0, 0)
    const plugin = opened.grid.getPlugin('orliAutofill') as AutofillPlugin
    // Nothing stands below A1 and there is no column to its left, so column B is the guide. It
    // reaches down to row 4, but A4 is taken, so the count stops at two rows and only A2 and A3
    // are filled.
    plugin.selectAdjacent()
    await vi.waitFor(() => expect(readColumn(opened, 5)).toEqual([7, 7, 7, 'y', null]))
  })
})

it('fills from the same cells however far the sheet scrolls along', async () => {
  const opened = openEditableGrid({ ...column(1, 3), rowCount: 90 })
  opened.grid.selectCell(0, 0, 1, 0)
  const corner = opened.grid.rootElement.querySelector(
    '.orli-o-sh-view-selection-corner:not([hidden])',
  )!
  mouse(opened, 'mousedown', 1, 0, corner)
  mouse(opened, 'mousemove', 17, 0)
  const { scroller } = opened.grid.view
  // No further mouse event is sent: the sheet has to scroll on by itself while the button is held.
  // More than 300 px is over 14 rows of 21 px, so the selected cells are out of view by then.
  await expect.poll(() => scroller.getScrollTop()).toBeGreaterThan(300)
  mouse(opened, 'mouseup', 17, 0)
  // The series 1, 3, 5 gives 2 × 30 − 1 = 59 in row 30, which holds only if the filling still
  // started from A1 and A2.
  await vi.waitFor(() => expect(opened.read('A30')).toBe(59))
  expect(readColumn(opened, 4)).toEqual([1, 3, 5, 7])
})

// Only A1 is selected before the merge; afterwards the highlight has to cover A1 to B2 without a
// new selection.
it('makes all of a merged cell active that was one of its parts', async () => {
  const { grid, action } = openEditableGrid(column(1))
  grid.selectCell(0, 0)
  await action.mergeCells('sh_1', [new SheetRange(0, 0, 1, 1)])
  await vi.waitFor(() => expect(grid.getHighlightRange()!.toArray()).toEqual([0, 0, 1, 1]))
})

it('draws cells anew that read from a workbook that is gone, and makes no links of its own', async () => {
  const { grid, action, dataBridge } = openEditableGrid(column(1))
  await action.setValues('sh_1', [[0, 0, '=IMPORTRANGE("w","Data!A1")']])
  const shown = () => grid.sheet!.getCellTextDesc(0, 0)?.v
  await vi.waitFor(() => expect(shown()).toBe('#LOADING!'))
  // Lets renders that are still due go by before the hook is added, so that the one seen below
  // comes from `updateExternal`.
  await nextFrames(3)
  const drawn = vi.fn()
  grid.addHook('afterRender', drawn)
  await action.updateExternal('w', null)
  await vi.waitFor(() => expect(drawn).toHaveBeenCalled())
  expect(shown()).toBe('#REF!')
  // An update for a workbook that no formula reads from must not add its id to the list.
  await action.updateExternal('unknown', null)
  expect(await dataBridge.listExternalLinkIds()).toEqual(['w'])
})

// The columns are the first and last row taken, the row dropped on, the values afterwards and the
// selection. Going up, 30 and 40 land before row 0. Going down, 10 and 20 land after row 3, and so
// end up in rows 2 and 3. The selection goes with them, up to the last column, 5.
it.each([
  ['up', 2, 3, 0, [30, 40, 10, 20, 50], [0, 0, 1, 5]],
  ['down', 0, 1, 3, [30, 40, 10, 20, 50], [2, 0, 3, 5]],
] as const)('moves rows %s by their headers', async (_, from, to, over, values, moved) => {
  const opened = openEditableGrid(column(10, 20, 30, 40, 50))
  // The first drag only selects the rows. The handle to grab is active after that, and a second
  // drag from it does the moving.
  mouse(opened, 'mousedown', from, -1)
  mouse(opened, 'mousemove', to, -1)
  mouse(opened, 'mouseup', to, -1)
  const grab = opened.grid.rootElement.querySelector('.manual-move-row-grab.manual-move-active')!
  mouse(opened, 'mousedown', from, -1, grab)
  mouse(opened, 'mousemove', over, -1)
  mouse(opened, 'mouseup', over, -1)
  await vi.waitFor(() => expect(readColumn(opened, 5)).toEqual(values))
  expect(selected(opened)).toEqual(moved)
})

it('drags the first row from where it is, also when a part of it is scrolled away', () => {
  const opened = openEditableGrid({ ...column(10, 20, 30), rowCount: 90 })
  // Row 0 now reaches from 20 to 41 px, so the press at 35.5 still meets it.
  opened.grid.view.scroller.setScrollTop(5)
  mouse(opened, 'mousedown', 0, -1)
  mouse(opened, 'mouseup', 0, -1)
  const find = (name: string) =>
    opened.grid.rootElement.querySelector(`.manual-move-row-${name}.manual-move-active`)!
  mouse(opened, 'mousedown', 0, -1, find('grab'))
  // The header above is 25 px high.
  expect(find('block').getBoundingClientRect().y).toBe(20)
})

it('takes rows at their headers alone, at any zoom', () => {
  const opened = openEditableGrid(column(10, 20, 30))
  mouse(opened, 'mousedown', 1, -1)
  mouse(opened, 'mouseup', 1, -1)
  opened.grid.setZoomLevel(0.5)
  const grab = opened.grid.rootElement.querySelector('.manual-move-row-grab.manual-move-active')!
  const { x, y, width, height } = grab.getBoundingClientRect()
  // Everything is halved: the top is (25 + 21) × 0.5 = 23, the width 50 × 0.5 = 25 and the height
  // 21 × 0.5 = 10.5. The width is that of the header alone, without any cells.
  expect([x, y, width, height]).toEqual([0, 23, 25, 10.5])
})

it('shows where others are, and who for a while', () => {
  // Must come before the peers appear, so that the timers which hide their names can be moved on
  // by hand.
  vi.useFakeTimers()
  const { grid } = openEditableGrid(column(1))
  const plugin = grid.getPlugin('orliOnlinePeer' as never) as unknown as OnlinePeerPlugin
  const peer = (clientId: string, row: number) => {
    const selection = { id: 'sh_1', row, col: 1, img: null }
    plugin.update({ clientId, color: 'red', selection }, true)
  }
  const tips = () => grid.rootElement.querySelectorAll('.peerTips:not([hidden])').length
  peer('a', 2)
  peer('b', 2)
  grid.render()
  const frames = () =>
    grid.selections.onlinePeerSelections.map(({ cellRange }) => cellRange?.toArray())
  // Both peers are in one cell: each has its frame, but only one name is shown there.
  expect([frames(), tips()]).toEqual([
    [
      [2, 1, 2, 1],
      [2, 1, 2, 1],
    ],
    1,
  ])
  peer('b', 4)
  grid.render()
  expect(tips()).toBe(2)
  vi.advanceTimersByTime(3100)
  expect(tips()).toBe(0)
  // A selection without row and column takes away the frame of a, whose place in the list stays as
  // undefined, while b keeps its own.
  plugin.update({ clientId: 'a', color: 'red', selection: { id: 'sh_1' } }, false)
  grid.render()
  expect(frames()).toEqual([undefined, [4, 1, 4, 1]])
  // Tests further down wait in real time, which would stand still otherwise.
  vi.useRealTimers()
})

it('lets a comment go that was shown before the workbook became read-only', () => {
  const { grid } = openEditableGrid(column(1))
  const comments = grid.getPlugin('orliComment') as CommentPlugin
  comments.updateHighlight({ sheetId: 'sh_1', row: 0, col: 0 })
  // Comes after the highlight is set, since `updateHighlight` ignores a new cell once the grid is
  // read-only. Null gets past that check.
  grid.sheet!.getWorkbook().setReadonly(true)
  const isFramed = () => comments.commentDivs.some(div => !div.hidden)
  expect(isFramed()).toBe(true)
  comments.updateHighlight(null)
  expect(isFramed()).toBe(false)
})

it('says why cells are not filled', async () => {
  const { grid, action } = openEditableGrid(column(1))
  vi.spyOn(action, 'autofill').mockRejectedValue({ message: Message.MERGE_PARTIAL })
  const onAlert = vi.spyOn(grid.getUIBridge(), 'onAlert')
  grid.selectCell(0, 0)
  const plugin = grid.getPlugin('orliAutofill') as AutofillPlugin
  // Sets the range to fill without a mouse. `apply` returns early when there is none.
  plugin.showBorder({ row: 2, col: 0 })
  await plugin.apply()
  expect(onAlert).toHaveBeenCalledWith(Message.MERGE_PARTIAL)
  // After a failure the former selection returns, A1, and not the range A1 to A3 that was to be
  // filled.
  expect(grid.getSelected()).toEqual([0, 0, 0, 0])
})

it('prints a sheet into a PDF, each piece of text in a font that has its letters', async () => {
  const { grid } = openEditableGrid({
    rowCount: 3,
    colCount: 2,
    cells: { 0: { 0: { v: 'Tea 茶 €' } }, 1: { 0: { v: 'بَيت (12)' } } },
  })
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width: 400, height: 300 })
  const context = canvas.getContext('2d')!
  const drawn: string[] = []
  const fillText = vi.spyOn(context, 'fillText').mockImplementation(text => {
    // The first family is the PDF's own.
    drawn.push(`${text}: ${context.font.split(/p[tx] |,/)[1]}`)
  })
  const addPage = vi.fn()
  const pdf = { width: 400, height: 300, getContext: () => context, addPage }
  const options = { width: 400, height: 300, showGrid: true, margin: 10 }
  await grid.getPlugin('orliPrint')!.printPdfs(pdf, 'current_sheet', options)
  expect(addPage).toHaveBeenCalledOnce()
  // The first cell falls into three pieces, because its middle letter needs another font than the
  // text on both sides.
  expect(drawn).toEqual([
    'Tea : roboto',
    '茶: c',
    ' €: roboto',
    // From the right: the mark stays on its letter, the number as it is.
    '(: roboto',
    '12: roboto',
    ') : roboto',
    '\ufe96\ufef4\ufe91\u064e: arabic',
  ])
  fillText.mockRestore()
})
