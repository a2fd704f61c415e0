/*
 * Opens real grids and checks where the view scrolls to, which rows and columns it draws, and how
 * it keeps its place through zooming, resizing and rows that grow. Expected numbers are layout
 * sums in px: 25 for the column letters, 21 for a plain row, 60 of room after the last one, and 15
 * that the root element has beyond the scroller's view. Tests that depend on the scroller's events
 * or on dragging wait for animation frames, since those effects come later than the call.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import type { GridInstance } from '../grid-instance.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import { listPaneRanges } from './visible-lines.ts'

afterEach(closeGrids)

/** The cells' part of the view is 535 by 360 px; rows are 21 px high, columns 101 px wide. */
const open = (sheet: SheetSnapshot): GridInstance => openGrid(sheet).grid

/**
 * Both ends are hidden: 3 and 4 give two entries.
 */
const hideRows = (first: number, last: number) =>
  Object.fromEntries(
    Array.from({ length: last - first + 1 }, (_, at) => [first + at, { hidden: true }]),
  )

function resize(grid: GridInstance, width: number, height: number): void {
  Object.assign(grid.rootElement.style, { width: `${width}px`, height: `${height}px` })
  grid.view.followSize(grid.sheet!)
  grid.render()
}

async function frames(count: number): Promise<void> {
  for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
}

const scrollPlace = ({ view: { scroller } }: GridInstance) => [
  scroller.getScrollTop(),
  scroller.getScrollLeft(),
]

it('scrolls in whole pixels, and 60 px beyond the last cell', () => {
  const { view } = open({ rowCount: 100 })
  const topAfter = (top: number) => {
    view.scroller.setScrollTop(top)
    return view.scroller.getScrollTop()
  }
  // A negative place becomes 0 and 10.2 is rounded up to 11. 9999 stops at the end: letters, 100
  // rows and the room make 2185, less the view's height of 385, which is 1800.
  expect([-5, 10.2, 9999].map(topAfter)).toEqual([0, 11, 25 + 2100 + 60 - 385])
})

it('brings a drawing to the middle of the view', async () => {
  const pos = { type: 0, top: 4000, left: 0, width: 100, height: 100 } as const
  const grid = open({ rowCount: 500, drawing: [{ id: 'd1', type: 'img', path: 'a.png', pos }] })
  await grid.scrollToDrawing('d1')
  // The drawing's middle is at 4000 + 50, and half the cells' height above it gives 3870. Across,
  // its middle at 50 lies less than half a view from the start, so the left stays 0.
  expect(scrollPlace(grid)).toEqual([4050 - 360 / 2, 0])
})

it('tells of many changes once', async () => {
  const { scroller } = open({}).view
  await frames(1)
  const told: string[] = []
  scroller.events.on('scroll', () => told.push('scroll'))
  scroller.events.on('update', () => told.push('update'))
  scroller.setScrollLeft(10)
  scroller.setScrollLeft(20)
  await frames(2)
  expect(told).toEqual(['scroll', 'update'])
})

describe('keeps its place', () => {
  it.each([
    ['zooming in', [300, 100], 1, 2, [600, 200]],
    ['zooming out near the end', [15_000, 1800], 1, 0.5, [7500, 900]],
  ])('when %s', (_, [top, left], from, to, place) => {
    const grid = open({ rowCount: 1000, colCount: 30 })
    grid.setZoomLevel(from)
    grid.view.scrollOffset(left!, top!)
    grid.setZoomLevel(to)
    expect(scrollPlace(grid)).toEqual(place)
  })

  it('when a phone is turned and turned back, as far as the sheet reaches', () => {
    const grid = open({ rowCount: 30, colCount: 10 })
    grid.view.scrollOffset(500, 300)
    resize(grid, 400, 600)
    // 25 + 30 * 21 + 60 makes 715, and the taller view shows 585 of it, so the top can be 130 at
    // most. The 300 from before must outlast this limit, as turning back has to restore it.
    expect(scrollPlace(grid)).toEqual([715 - 585, 500])
    resize(grid, 600, 400)
    expect(scrollPlace(grid)).toEqual([300, 500])
  })
})

describe('frozen rows', () => {
  const frozen = { rowCount: 100, fixedRowTop: 3 }

  it('leave half of a small view to the others, which stay where they are', () => {
    const grid = open(frozen)
    const { view } = grid
    const measure = () => {
      const { rows } = view.prepareRenderRanges(grid.getDataBridge()!)!
      const firstScrolled = rows.indices[rows.fixedIndex === false ? 0 : rows.fixedIndex + 1]
      return [firstScrolled, view.getFreezeSize().freezeHeight, view.scroller.getClientHeight()]
    }
    // Below the letters of the columns, 25 px high, each row takes 21.
    resize(grid, 600, 88 + 88 + 15)
    grid.view.scrollOffset(0, 210)
    // The letters and three frozen rows take 25 + 63 = 88. Scrolling by 210 passes ten rows, so
    // the first one below the frozen rows is 3 + 10 = 13.
    expect(measure()).toEqual([13, 88, 88])
    resize(grid, 600, 88 + 87 + 15)
    // With one px less the third frozen row gives way: 25 + 42 = 67, which leaves 175 - 67 = 108.
    // Row 13 stays first because followSize adds the lost 21 px to the scroll position, making it
    // 231.
    expect(measure()).toEqual([13, 67, 108])
    resize(grid, 600, 25 + 79 + 15)
    expect(measure()).toEqual([13, 25, 79])
    resize(grid, 600, 88 + 88 + 15)
    expect([scrollPlace(grid)[0], ...measure()]).toEqual([210, 13, 88, 88])
    // The first one needs less.
    resize(grid, 600, 46 + 80 + 15)
    expect(measure()).toEqual([13, 46, 80])
  })

  it('are in view wherever the others are', () => {
    const grid = open(frozen)
    grid.view.scrollOffset(0, 500)
    grid.selectCell(1, 20)
    const [top, left] = scrollPlace(grid)
    // Row 1 is frozen and shows already, so only the column has to be brought into view.
    expect([top, left! > 0]).toEqual([500, true])
  })
})

describe('hidden rows', () => {
  it('have no place of their own', () => {
    const { viewport } = open({ rowCount: 10, rows: hideRows(3, 4) }).view
    const edge = viewport.getRowOffset(3)!
    // Hidden rows have no height, so rows 3, 4 and 5 all begin at 88. The px before belongs to row
    // 2, and the edge itself to the next row that shows.
    expect([viewport.getRowByOffset(edge - 1), viewport.getRowByOffset(edge)]).toEqual([2, 5])
  })

  it('cost nothing between those that show', () => {
    const grid = open({ rowCount: 5000, colCount: 2, rows: hideRows(2, 4997) })
    const { rows, cols } = grid.view.prepareRenderRanges(grid.getDataBridge()!)!
    expect(listPaneRanges(rows, cols).map(range => range.toArray())).toEqual([
      [0, 0, 1, 1],
      [4998, 0, 4999, 1],
    ])
  })
})

describe('rows that grow with their texts when they come into view', () => {
  const openLarge = () => {
    const large = { v: { t: 'r', v: [{ tx: 'Large', s: { sz: 40 } }] } }
    const rows = Array.from({ length: 2000 }, (_, row) => [row, { 0: large }])
    return open({ rowCount: 2000, cells: Object.fromEntries(rows) })
  }

  it('are the only ones that are measured', () => {
    const grid = openLarge()
    const { viewport } = grid.view
    grid.view.scrollOffset(0, 10_000)
    const end = viewport.getBottomOffset()
    // Spied on only after scrolling, so that just the measuring done by the render counts.
    const measure = vi.spyOn(grid.sheet!, 'getRowHeight')
    grid.render()
    expect(viewport.getBottomOffset()).toBeGreaterThan(end)
    expect(measure.mock.calls.length).toBeLessThan(100)
  })

  it('do not hide the end from who scrolls there', async () => {
    const { view } = openLarge()
    const thumb = view.rootElement.querySelector('.scroller-thumb-y')!
    await frames(2)
    const press = (target: EventTarget, type: string, clientY: number) =>
      target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, clientY }))
    press(thumb, 'mousedown', 30)
    press(document, 'mousemove', 900)
    await frames(4)
    // The first move reached the end as it was then known; drawing made the last rows taller and
    // pushed it further down. One more px of dragging has to arrive at the new end.
    press(document, 'mousemove', 901)
    await frames(4)
    press(document, 'mouseup', 901)
    const { viewport, scroller } = view
    expect(scroller.getScrollTop()).toBe(Math.ceil(viewport.getBottomOffset() + 60 - 385))
    // The last row ends 60 px above the bottom of the view, so the whole of it shows with the room
    // below.
    expect(view.renderer.getBottomOffset()).toBeCloseTo(385 - 60, 0)
  })
})
