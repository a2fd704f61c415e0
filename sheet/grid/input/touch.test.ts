/*
 * Sends made-up touch events to a grid in the browser and checks where it scrolls, zooms and
 * selects. All tests but the last go through `touch`, which moves a clock of its own and remembers
 * where the fingers were, so the order of calls in a test is part of the gesture. The clock and
 * the fingers carry over from one test to the next, while the grid is opened anew before each.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { closeGrids, openGrid, type TestGrid } from '../testing/open-grid.ts'

type Point = readonly [x: number, y: number]

let opened: TestGrid
beforeEach(() => {
  opened = openGrid({ rowCount: 1000, colCount: 100 })
})
afterEach(closeGrids)

/** ms of the touches */
let now = 10_000
/**
 * Kept from the last call, since an end event has to name the fingers that are gone.
 */
let down: readonly Point[] = []
/** What the fingers came down on, where that isn't the grid itself. */
let touched: Element | null = null

/** Puts fingers here and takes the others away, `ms` after the last change. */
function touch(type: 'start' | 'move' | 'end', ms: number, ...points: readonly Point[]): void {
  now += ms
  const target = touched ?? opened.grid.rootElement
  const toTouches = (places: readonly Point[], first = 0) =>
    places.map(
      ([clientX, clientY], at) => new Touch({ identifier: first + at, target, clientX, clientY }),
    )
  const touches = toTouches(points)
  // The fingers that stay come first in `points`, so those that leave are the rest of `down` and
  // keep their identifiers. With two down and one staying, the slice from 1 gives the second
  // finger, numbered 1.
  const changedTouches =
    type === 'end' ? toTouches(down.slice(points.length), points.length) : touches
  const init = { touches, changedTouches, bubbles: true, cancelable: true }
  const event = new TouchEvent(`touch${type}`, init)
  // An event's own time is read-only and would be the real one, so a property on the object itself
  // hides it. That lets a finger be held for 400 ms without any waiting.
  Object.defineProperty(event, 'timeStamp', { value: now })
  target.dispatchEvent(event)
  down = points
}

const place = () => {
  const { scroller } = opened.grid.view
  return [scroller.getScrollLeft(), scroller.getScrollTop()]
}

it('keeps the cells under one finger, and scrolls on when it leaves in motion', async () => {
  touch('start', 0, [300, 300])
  touch('move', 50, [260, 250])
  expect(place()).toEqual([40, 50])
  touch('move', 10, [260, 240])
  touch('end', 0)
  // The finger itself accounts for 60 px, first 50 and then 10. The rest comes after it has left,
  // so the place is polled. Steps that shrink to 4/5 sum up to 30 / (1 - 4/5) = 150 px at most,
  // which is the middle figure of the bound below.
  await expect.poll(() => place()[1]).toBeGreaterThan(190)
  // 30 px in the first 10 ms, and 4/5 of the last step with each that follows
  expect(place()[1]).toBeLessThanOrEqual(60 + 150 + 10)
})

it('follows the finger in a right-to-left sheet', () => {
  opened.grid.sheet!.setWorksheetRtl(true)
  opened.grid.render()
  const { view } = opened.grid
  touch('start', 0, [300, 300])
  // The distance counts from the right edge here, so it grows as the finger goes right.
  touch('move', 50, [350, 300])
  expect(place()).toEqual([50, 0])
  touch('start', 10, [350, 300], [450, 300])
  const cell = view.getCoordFromEvent({ clientX: 400, clientY: 300 })
  // The fingers go from 100 to 150 px apart while their middle stays at 400, so the zoom must not
  // shift the cell there.
  touch('move', 10, [325, 300], [475, 300])
  expect(view.getCoordFromEvent({ clientX: 400, clientY: 300 })).toEqual(cell)
})

it('stands still when the finger rested before it left', () => {
  touch('start', 0, [300, 300])
  touch('move', 10, [300, 250])
  touch('end', 300)
  const left = place()
  // A sheet that scrolls on would show it only in later frames, hence a wait in real time.
  return new Promise<void>(resolve =>
    setTimeout(() => {
      expect(place()).toEqual(left)
      resolve()
    }, 100),
  )
})

// The limit lies between 4 and 5 px from where the finger came down.
it.each<[string, Point, string]>([
  ['a trembling finger is a tap', [104, 60], 'A2'],
  ['a moving one is not', [105, 60], ''],
])('%s', (_, moved, selected) => {
  let clicks = 0
  document.addEventListener('click', () => clicks++, { once: true })
  touch('start', 0, [100, 60])
  touch('move', 20, moved)
  touch('end', 20)
  expect([opened.selected(), clicks]).toEqual([selected, selected ? 1 : 0])
})

it('selects by a tap inside the selection, or asks for its menu where there is one', () => {
  const tap = () => {
    touch('start', 0, [200, 60])
    touch('end', 20)
  }
  opened.grid.selectCell(0, 0, 3, 3)
  tap()
  expect(opened.selected()).toBe('B2')
  opened.grid.selectCell(0, 0, 3, 3)
  let asked = 0
  // With a listener for this hook the same tap leaves the selection alone and asks for the menu
  // instead.
  opened.grid.addHook('triggerContextMenu', () => asked++)
  tap()
  expect([opened.selected(), asked]).toEqual(['A1:D4', 1])
})

// 250 ms still gives button 0, the main one, and 400 ms gives button 2, the right one.
it('presses the right button for a held finger', () => {
  const buttons: number[] = []
  opened.grid.addHook('afterOnCellMouseUp', (_, event) => buttons.push(event.button))
  touch('start', 0, [100, 60])
  touch('end', 250)
  touch('start', 100, [100, 60])
  touch('end', 400)
  expect(buttons).toEqual([0, 2])
})

it('zooms about what is between two fingers, and scrolls on with the last one', () => {
  const { view } = opened.grid
  touch('start', 0, [200, 200])
  touch('start', 10, [200, 200], [300, 200])
  const cell = view.getCoordFromEvent({ clientX: 250, clientY: 200 })
  touch('move', 10, [175, 200], [325, 200])
  expect(opened.grid.getZoomLevel()).toBe(1.5)
  expect(view.getCoordFromEvent({ clientX: 250, clientY: 200 })).toEqual(cell)
  // 300 px is three times the first distance, yet the grid stops at 2.
  touch('move', 10, [100, 200], [400, 200])
  expect(opened.grid.getZoomLevel()).toBe(2)
  const [left, top] = place()
  // The first finger stays. The change from two fingers to one must not make the sheet jump, and
  // the next 50 px upwards scroll as with a single finger.
  touch('end', 10, [100, 200])
  expect(place()).toEqual([left, top])
  touch('move', 10, [100, 150])
  expect(place()).toEqual([left, top! + 50])
  touch('end', 10)
  expect(opened.selected()).toBe('')
})

it('keeps the cells between two fingers also where the grid zooms no further', () => {
  const { view, zoomLimit } = opened.grid
  Object.assign(zoomLimit, { max: 1.5 })
  touch('start', 0, [200, 200], [300, 200])
  const cell = view.getCoordFromEvent({ clientX: 250, clientY: 200 })
  // Twice the distance asks for 2 and gets 1.5. Scrolling reckoned with 2 would let the cell slip
  // from the middle.
  touch('move', 10, [150, 200], [350, 200])
  expect(opened.grid.getZoomLevel()).toBe(1.5)
  expect(view.getCoordFromEvent({ clientX: 250, clientY: 200 })).toEqual(cell)
})

it('pulls an end of the selection by its handle, scrolling nothing and pressing nothing', () => {
  const { grid, pointAt, selected } = opened
  grid.getDataBridge()!.getWorkbook().setReadonly(false)
  grid.selectCell(1, 1, 2, 2)
  const { clientX, clientY } = pointAt(4, 3)
  // Touch events go to the element the finger came down on, even after it has moved off, so the
  // handle stays the target for the whole pull.
  touched = [...grid.rootElement.querySelectorAll('.orli-o-sh-view-selection-corner')].find(
    corner => corner.checkVisibility(),
  )!
  touch('start', 0, [252, 88])
  touch('move', 20, [clientX, clientY])
  expect(selected()).toBe('B2:D5')
  touch('end', 20)
  // Later touches would go to the handle otherwise, in the tests that follow too.
  touched = null
  expect([selected(), ...place()]).toEqual(['B2:D5', 0, 0])
  touch('start', 20, [clientX, clientY])
  touch('end', 20)
  expect(selected()).toBe('D5')
})

it('has the text of a cell marked by a finger that is held on it, so that it can be copied', async () => {
  const { grid, selected } = openGrid({
    cells: { 1: { 1: { v: 'A text that is cut off' } } },
    mergeCells: [[1, 1, 2, 2]],
  })
  grid.sheet!.setWorksheetRtl(true)
  grid.render()
  grid.view.updateCanvasBound()
  const target = grid.rootElement
  const { x, y, width, height } = grid.getCellBound(1, 1)
  const [right, bottom] = [x + width, y + height]
  // Gives false where a listener has called `preventDefault`, which keeps the browser from marking
  // text.
  const press = (clientX: number, clientY: number) => {
    const touches = [new Touch({ identifier: 0, target, clientX, clientY })]
    const init = { touches, changedTouches: touches, bubbles: true, cancelable: true }
    return target.dispatchEvent(new TouchEvent('touchstart', init))
  }
  // The browser does nothing where there is nothing to mark.
  expect([press(right - 5, bottom + 5), press(right - 5, bottom - 5)]).toEqual([false, true])
  const found = document.elementFromPoint(right - 5, bottom - 5)!
  // Stands for the marking that a browser does itself when a finger is held on text.
  getSelection()!.selectAllChildren(found)
  expect(String(getSelection())).toBe('A text that is cut off')
  await expect.poll(selected).toBe('B2:C3')
  expect(sendClipboardEvent().getData('text/plain').trim()).toBe('A text that is cut off')
})
