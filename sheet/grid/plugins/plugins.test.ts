/*
 * Drives several grid plugins as a user would, with mouse events sent to a grid that is laid out,
 * and checks the selection, the scroll position or the calls that reach the host's action. Most
 * tests first go through `allowChanges`, whose mocks agree to everything but change no workbook,
 * so what is seen afterwards is the grid's own doing. The px in the tests rest on headers of 50 by
 * 25 and cells of 101 by 21.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { Workbook } from '../../model/workbook/workbook.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { LineAction } from '../grid-action.ts'
import { closeGrids, openGrid, type TestGrid } from '../testing/open-grid.ts'

afterEach(closeGrids)

/** A workbook that may be changed, with somebody who would do it. */
function allowChanges({ grid }: TestGrid) {
  // A new mock for each action, so that their calls are counted apart. The answer true means that
  // the change was made.
  const done = () => vi.fn(async () => true)
  const drawings = {
    resizeImage: done(),
    resizeChart: done(),
    removeImage: done(),
    removeChart: done(),
  }
  // `satisfies` checks the names yet keeps the mock types, whose calls the tests read.
  const lines = {
    showRows: done(),
    showCols: done(),
    expandGroup: done(),
    collapseGroup: done(),
    resizeRows: done(),
    resizeCols: done(),
  } satisfies Partial<LineAction>
  const bridge = grid.getDataBridge()!
  bridge.getWorkbook().setReadonly(false)
  grid.observe({ dataBridge: bridge, action: { ...drawings, ...lines } })
  grid.updateSheet()
  return lines
}

/**
 * The target is the root element, so the grid has to find the cell or header from the coordinates
 * alone.
 */
function send({ grid }: TestGrid, type: string, clientX: number, clientY: number): void {
  const init = { bubbles: true, cancelable: true, clientX, clientY }
  grid.rootElement.dispatchEvent(new MouseEvent(type, init))
}

/** As a finger does, which comes from nowhere. */
function tap(opened: TestGrid, x: number, y: number): void {
  send(opened, 'mousedown', x, y)
  send(opened, 'mouseup', x, y)
}

/**
 * Moves there first, so that whatever reacts to hovering is in place before the press.
 */
function click(opened: TestGrid, x: number, y: number): void {
  send(opened, 'mousemove', x, y)
  tap(opened, x, y)
}

it('shows hidden rows by the arrow beside them, where the workbook can be changed', () => {
  const hidden = { hidden: true }
  const opened = openGrid({ rows: { 2: hidden, 3: hidden } })
  // At the bottom of row 2's header.
  click(opened, 5, 65)
  // Without an action the same click just selects the row.
  expect(opened.selected()).toBe('A2:AD2')
  const { showRows } = allowChanges(opened)
  opened.grid.deselectCell()
  click(opened, 30, 35)
  click(opened, 5, 65)
  const [[sheetId, ranges]] = showRows.mock.calls as unknown as [[string, { from: object }[]]]
  // Index 2 is the first hidden row, right below the header that was clicked.
  expect([sheetId, ranges[0]!.from]).toEqual(['sh_1', { row: 2, col: 0 }])
})

it('shows the hidden rows on that side of a header whose arrow is tapped', () => {
  const hidden = { hidden: true }
  // The header of row 4, at index 3, comes third and spans 67 to 88 px, with one hidden row on
  // either side.
  const opened = openGrid({ rows: { 2: hidden, 4: hidden } })
  const { showRows } = allowChanges(opened)
  // At the top and at the bottom of row 4's header.
  tap(opened, 5, 70)
  tap(opened, 5, 85)
  const calls = showRows.mock.calls as unknown as [string, { from: object }[]][]
  expect(calls.map(([, ranges]) => ranges[0]!.from)).toEqual([
    { row: 2, col: 0 },
    { row: 4, col: 0 },
  ])
})

it('frames the cells of a filter only where its buttons show', () => {
  const opened = openGrid({ filter: { id: 'f', range: [1, 0, 4, 2], enabled: true, filters: [] } })
  const listFramed = () => {
    opened.grid.render()
    return opened.grid.selections.filter.cellRange?.toArray()
  }
  // Rows 1 to 4 and columns 0 to 2, as the filter has them.
  expect(listFramed()).toEqual([1, 0, 4, 2])
  opened.grid.getDataBridge()!.getWorkbook().setEditorMode(Workbook.EDITOR_MODE.HISTORY)
  expect(listFramed()).toBeUndefined()
})

it('resizes all selected columns when the end of one header is dragged', async () => {
  const opened = openGrid({})
  const { resizeCols } = allowChanges(opened)
  opened.grid.selectRanges([[0, 1, 99, 2]])
  const drag = (type: string, clientX: number, target = opened.grid.rootElement) =>
    target.dispatchEvent(
      new MouseEvent(type, { bubbles: true, cancelable: true, clientX, clientY: 10 }),
    )
  // Over column B, which spans 151 to 252 px. This places the handle at its end, where the next
  // event presses it.
  drag('mousemove', 200)
  drag(
    'mousedown',
    251,
    opened.grid.rootElement.querySelector<HTMLElement>('.manualColumnResizer')!,
  )
  // Over the next header, which has an end of its own.
  drag('mousemove', 291)
  drag('mouseup', 291)
  const guide = opened.grid.rootElement.querySelector<HTMLElement>('.manualColumnResizerGuide')!
  // 40 px to the right make 101 + 40 = 141, and the guide is 3 px thick: 151 + 141 - 3 = 289.
  expect(guide.style.left).toBe('289px')
  await vi.waitFor(() => expect(resizeCols).toHaveBeenCalledOnce())
  const [, ranges, size] = resizeCols.mock.calls[0] as unknown as [string, SheetRange[], number]
  // Only B was dragged, but the one size goes to both selected columns, and the selection is still
  // the same.
  expect([ranges.map(range => range.toArray()), size]).toEqual([[[0, 1, 99, 2]], 141])
  expect(opened.selected()).toBe('B1:C100')
})

it('fits the columns of selected cells to their texts for a button of the host', async () => {
  const opened = openGrid({})
  const { resizeCols } = allowChanges(opened)
  opened.grid.selectRanges([[3, 1, 4, 2]])
  await opened.grid.getPlugin('orliManualColumnResize')!.autoResize()
  const [, ranges, sizes] = resizeCols.mock.calls[0] as unknown as [string, SheetRange[], unknown]
  // The ranges grow from rows 3 to 4 to all 100 rows. The sheet is empty, so neither column has a
  // width to offer.
  expect([ranges.map(range => range.toArray()), sizes]).toEqual([[[0, 1, 99, 2]], [[null, null]]])
})

it('folds a group by its button and moves the selection out of it', async () => {
  const inside = { outlineLevel: 1 }
  const opened = openGrid({ rows: { 2: inside, 3: inside } })
  const { collapseGroup } = allowChanges(opened)
  opened.grid.selectCell(1, 0, 3, 1)
  // Beside row 2, in the middle of the lane.
  click(opened, 15, 56)
  // The end was in row 4, inside the group, and moves on to row 5, the first one behind it.
  await vi.waitFor(() => expect(opened.selected()).toBe('A2:B5'))
  expect(collapseGroup).toHaveBeenCalledWith('sh_1', 'row', 2, 1)
})

it('scrolls as long as the mouse drags below the cells', async () => {
  const opened = openGrid({})
  const drag = (type: string, clientY: number) =>
    opened.grid.rootElement.dispatchEvent(
      new MouseEvent(type, { bubbles: true, cancelable: true, clientX: 100, clientY }),
    )
  drag('mousedown', 100)
  // A single move: the scrolling must go on while the mouse rests there.
  drag('mousemove', 395)
  await expect.poll(() => opened.grid.view.scroller.getScrollTop()).toBeGreaterThan(100)
  drag('mouseup', 395)
  const [, last] = opened.selected().split(':')
  // Unscrolled, y 395 would reach no further than row 18, since (395 - 25) / 21 is 17.6.
  expect(Number(last!.slice(1))).toBeGreaterThan(20)
})
