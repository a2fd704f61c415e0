import { afterEach, describe, expect, it, vi } from 'vitest'
import { Message } from '../../model/workbook/message.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'
import type { AutofillPlugin } from './autofill-plugin.ts'
import type { OnlinePeerPlugin } from './online-peer-plugin.ts'

afterEach(closeEditableGrids)

type Grid = ReturnType<typeof openEditableGrid>

const column = (...values: readonly number[]): SheetSnapshot => ({
  rowCount: 12,
  colCount: 6,
  cells: Object.fromEntries(values.map((v, row) => [row, { 0: { v } }])),
})

/** In the middle of a cell; -1 for a header */
function mouse({ hot }: Grid, type: string, row: number, col: number, target?: Element): void {
  const place = (index: number, header: number, size: number) =>
    index < 0 ? header / 2 : header + size * (index + 0.5)
  const init = { clientX: place(col, 50, 101), clientY: place(row, 25, 21), bubbles: true }
  const event = new MouseEvent(type, { cancelable: true, ...init })
  const receiver = target ?? hot.rootElement
  receiver.dispatchEvent(event)
}

const readColumn = ({ read }: Grid, count: number) =>
  Array.from({ length: count }, (_, row) => read(`A${row + 1}`))

const selected = ({ hot }: Grid) => hot.getSelected()

describe('filling', () => {
  it('goes on with what the selection begins, along the side that is dragged', async () => {
    const grid = openEditableGrid(column(1, 3))
    grid.hot.selectCell(0, 0, 1, 0)
    const corner = grid.hot.rootElement.querySelector(
      '.orli-o-sh-view-selection-corner:not([hidden])',
    )!
    mouse(grid, 'mousedown', 1, 0, corner)
    mouse(grid, 'mousemove', 4, 1)
    mouse(grid, 'mouseup', 4, 1)
    await vi.waitFor(() => expect(readColumn(grid, 6)).toEqual([1, 3, 5, 7, 9, null]))
    expect(selected(grid)).toEqual([0, 0, 4, 0])
  })

  it('ends with the data beside the selection, or before other data', async () => {
    const beside = Object.fromEntries([0, 1, 2, 3, 4].map(row => [row, { 1: { v: 'x' } }]))
    const grid = openEditableGrid({ rowCount: 9, colCount: 4, cells: beside })
    await grid.action.setValues('sh_1', [
      [0, 0, 7],
      [3, 0, 'y'],
    ])
    grid.hot.selectCell(0, 0)
    const plugin = grid.hot.getPlugin('orliAutofill') as AutofillPlugin
    plugin.selectAdjacent()
    await vi.waitFor(() => expect(readColumn(grid, 5)).toEqual([7, 7, 7, 'y', null]))
  })
})

it('fills from the same cells however far the sheet scrolls along', async () => {
  const grid = openEditableGrid({ ...column(1, 3), rowCount: 90 })
  grid.hot.selectCell(0, 0, 1, 0)
  const corner = grid.hot.rootElement.querySelector(
    '.orli-o-sh-view-selection-corner:not([hidden])',
  )!
  mouse(grid, 'mousedown', 1, 0, corner)
  mouse(grid, 'mousemove', 17, 0)
  const { scroller } = grid.hot.view
  await expect.poll(() => scroller.getScrollTop()).toBeGreaterThan(300)
  mouse(grid, 'mouseup', 17, 0)
  await vi.waitFor(() => expect(grid.read('A30')).toBe(59))
  expect(readColumn(grid, 4)).toEqual([1, 3, 5, 7])
})

it.each([
  ['up', 2, 3, 0, [30, 40, 10, 20, 50], [0, 0, 1, 5]],
  ['down', 0, 1, 3, [30, 40, 10, 20, 50], [2, 0, 3, 5]],
] as const)('moves rows %s by their headers', async (_, from, to, over, values, moved) => {
  const grid = openEditableGrid(column(10, 20, 30, 40, 50))
  mouse(grid, 'mousedown', from, -1)
  mouse(grid, 'mousemove', to, -1)
  mouse(grid, 'mouseup', to, -1)
  const grab = grid.hot.rootElement.querySelector('.manual-move-row-grab.manual-move-active')!
  mouse(grid, 'mousedown', from, -1, grab)
  mouse(grid, 'mousemove', over, -1)
  mouse(grid, 'mouseup', over, -1)
  await vi.waitFor(() => expect(readColumn(grid, 5)).toEqual(values))
  expect(selected(grid)).toEqual(moved)
})

it('shows where others are, and who for a while', () => {
  vi.useFakeTimers()
  const { hot } = openEditableGrid(column(1))
  const plugin = hot.getPlugin('orliOnlinePeer' as never) as unknown as OnlinePeerPlugin
  const peer = (clientId: string, row: number) =>
    plugin.update({ clientId, color: 'red', selection: { id: 'sh_1', row, col: 1 } }, true)
  const tips = () => hot.rootElement.querySelectorAll('.peerTips:not([hidden])').length
  peer('a', 2)
  peer('b', 2)
  hot.render()
  const frames = hot.selections.onlinePeerSelections.map(({ cellRange }) => cellRange?.toArray())
  expect([frames, tips()]).toEqual([
    [
      [2, 1, 2, 1],
      [2, 1, 2, 1],
    ],
    1,
  ])
  peer('b', 4)
  hot.render()
  expect(tips()).toBe(2)
  vi.advanceTimersByTime(3100)
  expect(tips()).toBe(0)
  vi.useRealTimers()
})

it('says why cells are not filled', async () => {
  const { hot, action } = openEditableGrid(column(1))
  vi.spyOn(action, 'autofill').mockRejectedValue({ message: Message.MERGE_PARTIAL })
  const onAlert = vi.spyOn(hot.getUIBridge(), 'onAlert')
  hot.selectCell(0, 0)
  const plugin = hot.getPlugin('orliAutofill') as AutofillPlugin
  plugin.showBorder({ row: 2, col: 0 })
  await plugin.apply()
  expect(onAlert).toHaveBeenCalledWith(Message.MERGE_PARTIAL)
  expect(hot.getSelected()).toEqual([0, 0, 0, 0])
})

it('prints a sheet into a PDF, each piece of text in a font that has its letters', async () => {
  const { hot } = openEditableGrid({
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
  await hot.getPlugin('orliPrint')!.printPdfs(pdf, 'current_sheet', options)
  expect(addPage).toHaveBeenCalledOnce()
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
