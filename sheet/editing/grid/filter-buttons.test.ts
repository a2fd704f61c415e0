/*
 * Checks in an open grid, with mouse events at computed places, that a filter button lights up and
 * opens its menu instead of selecting, and that a read-only workbook leaves the press to the
 * selection.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { closeEditableGrids, openEditableGrid } from '../editor/testing/open-editable-grid.ts'

afterEach(closeEditableGrids)

/** A filter over A1:B3. Cells are 101 by 21 px. */
function openFiltered() {
  const cells = { 0: { 0: { v: 'head' }, 1: { v: 'other' } }, 1: { 0: { v: 'a' } } }
  const filter = { id: 'f', range: [0, 0, 2, 1], enabled: true, filters: [] }
  const opened = openEditableGrid({ rowCount: 9, colCount: 4, cells, filter } as never)
  const { grid } = opened
  const show = vi.spyOn(grid.getUIBridge().editor.filter, 'show')
  // Spied on the prototype, where the renderer's class has the method; the spy still calls
  // through.
  const light = vi.spyOn(Object.getPrototypeOf(grid.view.renderer), 'redrawFilterDropdown')
  const point = (type: string, clientX: number, clientY: number) =>
    grid.rootElement.dispatchEvent(
      new MouseEvent(type, { clientX, clientY, bubbles: true, cancelable: true }),
    )
  return { ...opened, show, light, point }
}

it('lights the button under the mouse, and asks for its menu in place of selecting', () => {
  const { grid, show, light, point, select } = openFiltered()
  select('D4')
  // 13 px from 17 px before the cell's end
  point('mousemove', 50 + 101 + 90, 25 + 10)
  expect(light).toHaveBeenLastCalledWith(0, 1, true)
  point('mousedown', 50 + 101 + 90, 25 + 10)
  // B1 ends at x = 50 + 2 * 101 = 252, so its button begins at 252 - 17 = 235.
  expect(show.mock.calls).toEqual([
    [
      { x: 235, y: 29, width: 13, height: 13 },
      { row: 0, col: 1 },
    ],
  ])
  expect(grid.getSelected()).toEqual([3, 3, 3, 3])
  point('mouseup', 50 + 101 + 90, 25 + 10)
  // x = 221 is still in B1 but left of the button at 235, so this press selects the cell and the
  // menu count stays at 1.
  point('mousedown', 50 + 101 + 70, 25 + 10)
  expect(show).toHaveBeenCalledTimes(1)
  expect(grid.getSelected()).toEqual([0, 1, 0, 1])
})

it('opens no menu of a workbook that is read-only', () => {
  const { grid, show, point } = openFiltered()
  grid.getDataBridge()!.getWorkbook().setReadonly(true)
  // x = 140 lies on the button of A1, which spans 134 to 147, so only the read-only state keeps
  // the menu shut.
  point('mousedown', 50 + 90, 25 + 10)
  expect(show).not.toHaveBeenCalled()
  expect(grid.getSelected()).toEqual([0, 0, 0, 0])
})
