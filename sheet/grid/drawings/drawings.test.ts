/*
 * Opens small sheets with pictures and charts and checks where drawings lie, when they are loaded
 * and painted, and how the mouse and keys change them. Each test builds its grid with open or
 * openEditable, acts through the plugin, the scroller or mouse events, then reads rects, overlays
 * or recorded action calls. Expected places are in window px and include the headers, while
 * positions handed to actions are px at zoom 1 from the first cell. Painting, scroll hooks and
 * answers come later than the call that causes them, so many tests wait before they go on.
 */
import { afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { ViewerUIBridge } from '../engine/viewer-ui-bridge.ts'
import type { GridAction } from '../grid-action.ts'
import { closeGrids, openGrid, type TestGrid } from '../testing/open-grid.ts'
import type { ChartView } from './chart-view.ts'
import type { DrawingGridPlugin } from './drawing-grid-plugin.ts'

// The grid loads them when it needs them.
beforeAll(() => Promise.all([loadChartLibrary(), import('./editing/drawing-editor.ts')]))
afterEach(closeGrids)

/**
 * At zoom 1 the headers take 50 px on the left and 25 px on top. image(10, 20) therefore covers x
 * 70 to 170 and y 35 to 85, and the mouse tests press at places chosen from these numbers.
 */
const size = { width: 100, height: 50 }
const image = (top: number, left: number, id = 'a') => ({
  id,
  type: 'img',
  pos: { type: 0, top, left, ...size },
})
/**
 * Has the fixed id c, so a second chart in the same sheet must be given another one. Its range
 * takes in all the cells that open fills, which is why hiding column C or writing to row 2 makes
 * it paint again.
 */
const chart = (top: number, left: number) => ({
  ...image(top, left, 'c'),
  type: 'chart',
  chartObj: { displayRange: 'A1:C2' },
})

/**
 * Cells and drawings come after what the caller adds, so more can set rows or frozen lines but
 * can't replace those two.
 */
function open(drawing: readonly object[], more: SheetSnapshot = {}) {
  const cells = {
    0: { 1: { v: 'x' }, 2: { v: 'y' } },
    1: { 0: { v: 'One' }, 1: { v: 3 }, 2: { v: 4 } },
  }
  const opened = openGrid({ ...more, cells, drawing } as SheetSnapshot)
  const plugin = opened.grid.getPlugin('orliDrawingController') as DrawingGridPlugin
  return { ...opened, plugin }
}

describe('drawings lie over their cells', () => {
  it('at any zoom', () => {
    const { grid, plugin } = open([image(10, 20)])
    grid.setZoomLevel(1.5)
    // The headers grow with the zoom too: 10 * 1.5 + 25 * 1.5 = 52.5 and 20 * 1.5 + 50 * 1.5 =
    // 105. Only the drawing's own offset is rounded, so the half px of the header stays.
    expect(plugin.getDrawingViewPosition('a')).toEqual({
      top: 52.5,
      left: 105,
      width: 150,
      height: 75,
    })
  })

  it('as thin lines too, however small the sheet is shown', () => {
    const line = { ...image(10, 20), pos: { type: 0, top: 10, left: 20, width: 100, height: 1 } }
    const { grid, plugin } = open([line])
    grid.setZoomLevel(0.4)
    // A height of 1 * 0.4 would round to 0, and is raised to 1.
    expect(plugin.getDrawingViewPosition('a')).toMatchObject({ width: 40, height: 1 })
  })

  it('beside the marks of groups', () => {
    const from = { row: 1, col: 0, rowOffset: 4, colOffset: 20 }
    const anchored = { id: 'a', type: 'img', pos: { type: 1, from, ...size } }
    const { grid, plugin } = open([anchored], { rows: { 3: { outlineLevel: 1 } } })
    const { viewport } = grid.view
    // Top is the column header, the 21 px of row 0 and the offset inside row 1. The left offset is
    // asked for, because the outline marks make it wider than the usual 50.
    const place = { top: 25 + 21 + 4, left: viewport.getLeftOffset() + 20 }
    expect(viewport.getLeftOffset()).toBeGreaterThan(50)
    expect(plugin.getDrawingViewPosition('a')).toEqual({ ...place, ...size })
    expect(viewport.sectionToBBox('col', 0, 0)).toMatchObject({ left: 0, right: 101 })
  })

  it('in right-to-left sheets, from the right', () => {
    const { grid } = open([image(10, 20)], { rightToLeft: true })
    const { right, top } = grid.rootElement
      .querySelector('.orli-o-sh-drawing-overlay')!
      .getBoundingClientRect()
    // Distance is counted leftwards from x 600: 50 for the header and 20 for the drawing. The top
    // is 25 + 10, as in any other sheet.
    expect([600 - right, top]).toEqual([70, 35])
  })

  it('in all panes that frozen rows make; charts stay out of those', () => {
    const { grid, plugin } = open([image(30, 20), chart(30, 20)], { fixedRowTop: 2 })
    const overlays = grid.rootElement.querySelectorAll('.orli-o-sh-drawing-overlay')
    // The picture has two overlays, one for each pane, and the chart has one. The picture stays at
    // 25 + 30 = 55, across the frozen edge, while the chart is pushed down to where the two frozen
    // rows end: 25 + 2 * 21 = 67.
    expect(overlays).toHaveLength(3)
    expect(plugin.getDrawingViewPosition('a')!.top).toBe(55)
    expect(plugin.getDrawingViewPosition('c')!.top).toBe(67)
  })

  it('and over each other in the order of the file', () => {
    const { grid } = open([image(0, 0, 'back'), chart(0, 0), image(0, 0, 'front')])
    const overlays = [...grid.rootElement.querySelectorAll('.orli-o-sh-drawing-overlay')]
    const isChart = (element: Element) => element.classList.contains('orli-o-sh-chart-overlay')
    // Pictures and charts alternate here, so adding all of one kind before the other would fail.
    expect(overlays.map(isChart)).toEqual([false, true, false])
  })

  it('and are told where they show', () => {
    const { grid, plugin } = open([image(200, 20)])
    grid.view.scroller.setScrollTop(220)
    // Scrolled by 220, the picture runs from 225 - 220 = 5 to 55. The header hides what is above
    // 25, which leaves 30 px of its height. Once nothing of it shows, the answer is null and not
    // an empty box.
    expect(plugin.getDrawingViewBound('a')).toEqual({ top: 25, left: 70, width: 100, height: 30 })
    grid.view.scroller.setScrollTop(1000)
    expect(plugin.getDrawingViewBound('a')).toBe(null)
  })
})

it('has the browser read some of its pictures at a time', async () => {
  const asked = vi
    .spyOn(ViewerUIBridge.prototype, 'getImageDisplayURL')
    .mockResolvedValue('data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>')
  onTestFinished(() => asked.mockRestore())
  open(Array.from({ length: 100 }, (_, at) => image(at, at, `${at}`)))
  // Checked before anything is awaited, so it counts just the first batch. The wait after it
  // proves that the others follow without a scroll or another render.
  expect(asked.mock.calls.length).toBeLessThan(50)
  await vi.waitFor(() => expect(asked).toHaveBeenCalledTimes(100))
})

it('paints a chart when it comes near the view, and again only when its cells change', async () => {
  const { grid, plugin } = open([chart(1500, 0)])
  const view = plugin.getViewById('c') as ChartView
  expect(view.getDrawableDom()).toBe(null)
  // The chart begins at 1525, too far down to be painted at first. From 1300 it is within reach of
  // the view.
  grid.view.scroller.setScrollTop(1300)
  grid.render()
  await vi.waitFor(() => expect(view.getDrawableDom()).not.toBe(null))
  expect(view.overlays[0].ariaLabel).toBe('One')
  const info = plugin.model!.getChartById('c')!.infoHandler.getInfo()
  const getOptions = vi.spyOn(info, 'getChartOptions')
  // Ten px further the chart is still near, so this render must make do with what is already
  // painted. Hiding column C then changes what the chart shows, and its options are asked for
  // once.
  grid.view.scroller.setScrollTop(1310)
  grid.render()
  expect(getOptions).not.toHaveBeenCalled()
  grid.sheet!.controller.hideCols(2, 2)
  grid.render()
  expect(getOptions).toHaveBeenCalledOnce()
})

it('paints one slow chart a frame, however often the sheet is drawn', async () => {
  const { grid, plugin } = open([chart(0, 0), { ...chart(60, 0), id: 'd' }])
  const views = ['c', 'd'].map(id => plugin.getViewById(id) as ChartView)
  await vi.waitFor(() => expect(views.every(view => view.getDrawableDom())).toBe(true))
  // Spied on only after both charts were painted, so what counts is the repainting alone.
  const paintings = views.map(view => vi.spyOn(view, 'draw'))
  const count = () => paintings.reduce((sum, { mock }) => sum + mock.calls.length, 0)
  let time = performance.now()
  // Each look at the clock seems to take 10 ms, which makes one painting use up the time of a
  // frame. The second render falls into the same frame and may not paint the other chart; that one
  // follows by itself once the clock is real again.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => {
    time += 10
    return time
  })
  grid.sheet!.controller.hideCols(2, 2)
  grid.render()
  grid.render()
  expect(count()).toBe(1)
  clock.mockRestore()
  await vi.waitFor(() => expect(count()).toBe(2))
})

it('shows a sign for a chart that the chart library refuses, until its cells change', async () => {
  const { grid, plugin } = open([chart(0, 0)])
  const view = plugin.getViewById('c') as ChartView
  await vi.waitFor(() => expect(view.getDrawableDom()).not.toBe(null))
  const isDrawn = (value: number) => {
    grid.sheet!.controller.setDataAtCell([1, 2].map(col => [1, col, value]))
    grid.render()
    return view.getDrawableDom() !== null
  }
  // The order matters: the second value is written while the sign for the first still stands, and
  // shows that a refusal doesn't last.
  expect([isDrawn(1e-300), isDrawn(5)]).toEqual([false, true])
})

describe('where the workbook can be changed', () => {
  // Every action resolves to answer, so false plays a workbook that refuses. The workbook is made
  // writable before the grid is updated, and the editor is loaded on demand, so it must be awaited
  // before the first press.
  async function openEditable(drawing: readonly object[], answer = true, more: SheetSnapshot = {}) {
    const opened = open(drawing, more)
    const { grid, plugin } = opened
    const done = () => vi.fn(async () => answer)
    const action = {
      resizeImage: done(),
      resizeChart: done(),
      removeImage: done(),
      removeChart: done(),
    } satisfies GridAction
    const bridge = grid.getDataBridge()!
    bridge.getWorkbook().setReadonly(false)
    grid.observe({ dataBridge: bridge, action })
    grid.updateSheet()
    await vi.waitFor(() => expect(plugin.editor).toBeDefined())
    return { ...opened, action }
  }

  /** Onto an element of the first drawing, at a place of the window. */
  function mouse({ grid }: TestGrid, type: string, x: number, y: number, part = '') {
    // With no part given, this finds the overlay itself. Only the first overlay in the document is
    // ever hit.
    const target = grid.rootElement.querySelector(`.orli-o-sh-drawing-overlay ${part}`)
    const init = { bubbles: true, cancelable: true, clientX: x, clientY: y }
    target!.dispatchEvent(new MouseEvent(type, init))
  }

  it('a drawing is selected by one press and moved by the next', async () => {
    const opened = await openEditable([image(10, 20)])
    mouse(opened, 'mousedown', 100, 50, 'img')
    mouse(opened, 'mouseup', 100, 50, 'img')
    expect([opened.plugin.getActiveImage()?.id, opened.selected()]).toEqual(['a', ''])
    // The first press and release select and must not start a drag, or the workbook would hear of
    // a move by nothing. The second press drags by 30 and 20, so the stored place goes from left
    // 20, top 10 to left 50, top 30.
    expect(opened.action.resizeImage).not.toHaveBeenCalled()
    mouse(opened, 'mousedown', 100, 50, 'img')
    mouse(opened, 'mousemove', 130, 70, 'img')
    mouse(opened, 'mouseup', 130, 70, 'img')
    const position = { type: 0, top: 30, left: 50, ...size }
    expect(opened.action.resizeImage).toHaveBeenCalledExactlyOnceWith('sh_1', 'a', position)
  })

  it('one can be selected once the workbook is read-only no longer', async () => {
    const opened = open([image(10, 20)])
    opened.grid.getDataBridge()!.getWorkbook().setReadonly(false)
    // Nobody tells the grid that the workbook became writable. Moving the mouse over a drawing is
    // enough to have the editor loaded.
    mouse(opened, 'mousemove', 100, 50, 'img')
    await vi.waitFor(() => expect(opened.plugin.editor).toBeDefined())
    mouse(opened, 'mousedown', 100, 50, 'img')
    expect(opened.plugin.getActiveImage()?.id).toBe('a')
  })

  it('one among frozen rows is selected where all of it shows', async () => {
    const frozen = { rowCount: 200, fixedRowTop: 2 }
    const opened = await openEditable([image(10, 20)], true, frozen)
    const { scroller } = opened.grid.view
    const scrolled = vi.fn()
    opened.grid.addHook('afterScroll', scrolled)
    scroller.setScrollTop(300)
    // The hook of this first scroll must have run before the press. Run later, it would be taken
    // for the scroll that the press causes, and the real one would then deselect the picture.
    await vi.waitFor(() => expect(scrolled).toHaveBeenCalledTimes(1))
    mouse(opened, 'mousedown', 100, 50, 'img')
    await vi.waitFor(() => expect(scrolled).toHaveBeenCalledTimes(2))
    expect([scroller.getScrollTop(), opened.plugin.getActiveImage()?.id]).toEqual([0, 'a'])
  })

  it('a drawing that is removed is selected no longer', async () => {
    const { grid, plugin } = await openEditable([image(10, 20)])
    plugin.changeActiveById('a', 'select')
    plugin.model!.removeImage('a')
    grid.render()
    expect(plugin.getActiveImage()).toBe(null)
  })

  it('a refused change puts it back', async () => {
    const opened = await openEditable([image(10, 20)], false)
    opened.plugin.changeActiveById('a', 'select')
    // The handle sits at the lower right corner, 70 + 100 and 35 + 50. The mouse goes 50 right but
    // just 10 down, and the picture keeps its shape: 150 by 75.
    mouse(opened, 'mousedown', 170, 85, '.se-handle')
    mouse(opened, 'mousemove', 220, 95, '.se-handle')
    expect(opened.plugin.getViewById('a')!.rect).toMatchObject({ width: 150, height: 75 })
    mouse(opened, 'mouseup', 220, 95, '.se-handle')
    await vi.waitFor(() => expect(opened.plugin.getViewById('a')!.rect).toMatchObject(size))
  })

  it('arrow keys move it, and are told together', async () => {
    const { action, keys, plugin } = await openEditable([image(10, 20)])
    plugin.changeActiveById('a', 'select')
    keys('ArrowRight', 'ArrowRight', 'ArrowDown')
    expect(action.resizeImage).not.toHaveBeenCalled()
    await vi.waitFor(() => expect(action.resizeImage).toHaveBeenCalledOnce())
    // Two steps of 10 to the right and one down, from left 70 and top 35. The three keys make a
    // single action, sent once the keys have rested.
    expect(plugin.getViewById('a')!.rect).toMatchObject({ top: 45, left: 90 })
  })

  it('a second move counts that begins before the first is answered', async () => {
    const opened = await openEditable([image(10, 20)])
    const { action, grid, plugin } = opened
    let answer = (_isDone: boolean): void => {}
    // Holds back the first answer until the test gives it; later calls answer true at once.
    action.resizeImage.mockImplementationOnce(() => new Promise(resolve => (answer = resolve)))
    plugin.changeActiveById('a', 'select')
    mouse(opened, 'mousedown', 100, 50, 'img')
    mouse(opened, 'mousemove', 130, 50, 'img')
    mouse(opened, 'mouseup', 130, 50, 'img')
    mouse(opened, 'mousedown', 130, 50, 'img')
    mouse(opened, 'mousemove', 170, 50, 'img')
    const getLeft = () => plugin.getViewById('a')!.rect.left
    // 70 + 30 from the first drag + 40 from the second. The late answer to the first and the
    // render after it must not pull the picture back to 100 while it is still held.
    await expect.poll(getLeft).toBe(140)
    answer(true)
    await new Promise(requestAnimationFrame)
    grid.render()
    expect(getLeft()).toBe(140)
    mouse(opened, 'mouseup', 170, 50, 'img')
    const position = { type: 0, top: 10, left: 90, ...size }
    expect(action.resizeImage).toHaveBeenLastCalledWith('sh_1', 'a', position)
  })

  it('it can hold on to the cells in another way, where it is', async () => {
    // 21 and 101 are the height of the first row and the width of the first column, so the picture
    // starts exactly at the corner of B2 and both offsets are 0. The last call names a chart as a
    // picture and is refused.
    const { plugin, action } = await openEditable([image(21, 101), chart(0, 0)])
    const from = { row: 1, col: 1, rowOffset: 0, colOffset: 0 }
    expect(await plugin.setImagePositionType('a', 1)).toBe(true)
    expect(action.resizeImage).toHaveBeenCalledWith('sh_1', 'a', { type: 1, from, ...size })
    expect(await plugin.setChartPositionType('c', 1)).toBe(true)
    expect(action.resizeChart).toHaveBeenCalledOnce()
    expect(await plugin.setImagePositionType('c', 1)).toBe(false)
  })

  it('rows know which drawings they hold, and which reach into them', async () => {
    const { plugin } = await openEditable([])
    const position = { type: 0, top: 30, left: 0, ...size } as const
    const ask = (first: number, last: number) => [
      plugin.sectionContainImage('row', { first, last }, position),
      plugin.sectionIntersectImage('row', { first, last }, position),
    ]
    // The drawing runs from 30 to 80. Rows 1 to 3 span 21 to 84 and hold it whole, rows 2 and 3
    // begin at 42 and cut it, and row 4 begins at 84, below it.
    expect([ask(1, 3), ask(2, 3), ask(4, 9)]).toEqual([
      [true, true],
      [false, true],
      [false, false],
    ])
  })

  it('a new one goes beside those that lie in its place', async () => {
    const { grid, plugin } = await openEditable([image(21, 101), image(36, 116, 'b')])
    grid.selectCell(1, 1)
    // The corner of the selected cell, 21 and 101, is taken, and so is the place 15 px further
    // each way. The next step is free.
    expect(plugin.getInsertPosition()).toEqual({ top: 51, left: 131 })
  })
})

it('leaves presses to the cells where nothing can be changed', () => {
  const { grid, plugin, selected } = open([image(0, 0)])
  const init = { bubbles: true, cancelable: true, clientX: 100, clientY: 35 }
  grid.rootElement.querySelector('img')!.dispatchEvent(new MouseEvent('mousedown', init))
  // The press lands on the picture, but without an editor it counts for the cell beneath, A1.
  expect([plugin.editor, selected()]).toEqual([undefined, 'A1'])
})
