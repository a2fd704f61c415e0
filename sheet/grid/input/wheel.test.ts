/*
 * Turns a wheel over a grid and checks the zoom levels and scroll distances that come of it.
 */
import { afterEach, expect, it } from 'vitest'
import { closeGrids, openGrid } from '../testing/open-grid.ts'

afterEach(closeGrids)

const turn = (element: HTMLElement, init: WheelEventInit) =>
  element.dispatchEvent(new WheelEvent('wheel', { bubbles: true, cancelable: true, ...init }))

it('zooms by notches, and half as fast when the sheet is small', () => {
  const { grid } = openGrid({})
  // Of each 100 px only 20 count, and at 0.5 steps per px they make 10 percent. Below 80 percent
  // the rate is halved, so 0.7 goes to 0.65. At exactly 0.8 it is still the full one.
  const levels = Array.from({ length: 5 }, () => {
    turn(grid.rootElement, { deltaY: 100, ctrlKey: true, clientX: 300, clientY: 200 })
    return grid.getZoomLevel()
  })
  expect(levels).toEqual([0.9, 0.8, 0.7, 0.65, 0.6])
})

it.each<[string, WheelEventInit, boolean, [left: number, top: number]]>([
  ['by px', { deltaX: 20, deltaY: 30 }, false, [120, 130]],
  ['by lines', { deltaY: 3, deltaMode: 1 }, false, [100, 130]],
  ['by pages', { deltaY: 1, deltaMode: 2 }, false, [100, 460]],
  ['across with Shift', { deltaY: 30, shiftKey: true }, false, [130, 100]],
  ['to the right, where a right-to-left sheet begins', { deltaX: 30 }, true, [70, 100]],
])('scrolls %s', (_, init, isRtl, place) => {
  const { grid } = openGrid({})
  grid.sheet!.setWorksheetRtl(isRtl)
  grid.render()
  const { scroller } = grid.view
  // Starts away from the edges, so that a turn back towards the beginning shows as well: 100 - 30
  // = 70.
  grid.view.scrollOffset(100, 100)
  turn(grid.rootElement, init)
  expect([scroller.getScrollLeft(), scroller.getScrollTop()]).toEqual(place)
})
