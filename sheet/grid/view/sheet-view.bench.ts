/*
 * Times the drawing of one large sheet at device pixel ratios 1 and 3: small scroll steps, changes
 * of zoom and long jumps. Each ratio opens a single grid that its benchmarks share, so the scroll
 * position and the zoom carry over from one run to the next. Bare texts drawn on the same canvas
 * give the measure to compare with.
 */
import { bench, describe } from 'vitest'
import type { CellsJson } from '../../model/workbook/snapshot.ts'
import { openGrid } from '../testing/open-grid.ts'

const rowCount = 100_000
const colCount = 10

function createCells(): CellsJson {
  return Object.fromEntries(
    Array.from({ length: rowCount }, (_, row) => [
      row,
      Object.fromEntries(
        Array.from({ length: colCount }, (_, col) => [
          col,
          { v: col % 3 ? row * 17.5 + col : `Item ${row}` },
        ]),
      ),
    ]),
  )
}

// A frame has 8 ms for this. The plain texts tell how fast the machine is.
describe.each([1, 3])('a view of 1000 x 700 px at ratio %i', ratio => {
  Object.defineProperty(window, 'devicePixelRatio', { configurable: true, value: ratio })
  const { grid } = openGrid({
    rowCount,
    colCount,
    fixedRowTop: 1,
    fixedColumnLeft: 1,
    cells: createCells(),
  })
  const { view } = grid
  Object.assign(grid.rootElement.style, { width: '1000px', height: '700px' })
  view.adjustCanvasSize()
  // Reading a pixel back makes the canvas finish what it has queued; otherwise that work could
  // fall outside the measured time.
  const finishPixels = () => view.canvas.getContext('2d')!.getImageData(0, 0, 1, 1)

  /** At the end it starts again. */
  const scroll = (distance: number) => {
    const { scroller } = view
    const isAtEnd = scroller.getScrollTop() + distance > rowCount * 21 - 700
    scroller.setScrollTop(isAtEnd ? 0 : scroller.getScrollTop() + distance)
    grid.render()
    finishPixels()
  }

  bench('as many plain texts', () => {
    const context = view.canvas.getContext('2d')!
    context.font = '10pt Arial'
    // 33 rows of 21 px make 693, about the height of the view.
    for (let at = 0; at < 33 * colCount; at++) {
      context.fillText(`Item ${at}`, 100 * (at % colCount), 21 * Math.floor(at / colCount))
    }
    finishPixels()
  })
  bench('scrolls slowly', () => scroll(30))
  bench('is pinched', () => {
    grid.setZoomLevel(grid.getZoomLevel() === 1 ? 1.01 : 1)
    finishPixels()
  })
  bench('is dragged by the scrollbar, to rows never seen before', () => scroll(20_000))
})
