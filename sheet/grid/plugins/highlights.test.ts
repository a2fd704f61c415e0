/*
 * Checks what the highlight plugin marks, and where, in grids with a real layout. A test opens a
 * grid, hands raw items to `updateHighlight` and compares the blocks that aren't hidden, or looks
 * at the sheet shown and the scroll position.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import type { HighlightPlugin } from './highlight-plugin.ts'

afterEach(closeGrids)

const note = (sheetId: string, row: number, col: number) => ({
  type: 'sheet_note',
  sheetId,
  row,
  col,
})

function openMarked() {
  // Behind headers 50 px wide and 25 px high, left 101 and top 42 put the block of this drawing at
  // 151 67.
  const position = { type: 0, top: 42, left: 101, width: 60, height: 30 }
  const { grid } = openGrid(
    { mergeCells: [[1, 1, 2, 2]], drawing: [{ id: 'd1', type: 'img', pos: position }] },
    { rowCount: 500 },
  )
  const plugin = grid.getPlugin('orliHighlight') as HighlightPlugin
  /** "left top width height" of each block that shows */
  const blocks = () =>
    [...grid.rootElement.querySelectorAll<HTMLElement>('.orli-o-sh-cell-highlight')]
      .filter(({ hidden }) => !hidden)
      .map(({ offsetLeft, offsetTop, offsetWidth, offsetHeight }) =>
        [offsetLeft, offsetTop, offsetWidth, offsetHeight].join(' '),
      )
  return { grid, plugin, blocks }
}

// A cell takes 101 by 21 px, so the merged ones start at 50 + 101 = 151 and 25 + 21 = 46, and
// measure 202 by 42.
it.each([
  ['a cell', note('sh_1', 0, 0), ['50 25 101 21']],
  ['merged cells by their first one', note('sh_1', 1, 1), ['151 46 202 42']],
  ['nothing for another one of them', note('sh_1', 2, 2), []],
  ['nothing beyond the sheet', note('sh_1', 9999, 0), []],
  ['a drawing', { type: 'sheet_drawing', sheetId: 'sh_1', drawingId: 'd1' }, ['151 67 60 30']],
  ['nothing for a comment that is gone', { type: 'comment', commentId: 'x' }, []],
])('marks %s', async (_, item, expected) => {
  const { plugin, blocks } = openMarked()
  await plugin.updateHighlight([item])
  expect(blocks()).toEqual(expected)
})

it('shows the sheet of the first mark, and each mark on its own sheet', async () => {
  const { grid, plugin, blocks } = openMarked()
  await plugin.updateHighlight([note('sh_2', 400, 0), note('sh_1', 0, 0)])
  expect(grid.sheetId).toBe('sh_2')
  // `updateHighlight` doesn't wait for the scrolling, and a block shows only once its row is in
  // view.
  await vi.waitFor(() => expect(blocks()).toHaveLength(1))
  expect(grid.view.scroller.getScrollTop()).toBeGreaterThan(0)
  // No second update: the change of sheet must be enough to swap the marks.
  await grid.setActiveSheet('sh_1')
  expect(blocks()).toEqual(['50 25 101 21'])
})

it('stays where it is when asked to, and for a sheet that there is not', async () => {
  const { grid, plugin } = openMarked()
  await plugin.updateHighlight([{ type: 'sheet', sheetId: 'sh_2' }], { skipScroll: true })
  // `sh_9` is turned down before the grid is asked to change sheets.
  await plugin.updateHighlight([note('sh_9', 0, 0)])
  expect(grid.sheet?.sheetId).toBe('sh_1')
})

it('marks a comment where it is by now', async () => {
  const { grid, plugin, blocks } = openMarked()
  const comment = { id: 'c1', status: 0, author: 1, text: 'Why?', sheetId: 'sh_1', row: 0, col: 0 }
  const store = SheetCommentStore.fromJSON([comment])
  plugin.getWorkbook()!.setCommentStore(store)
  await plugin.updateHighlight([{ type: 'comment', commentId: 'c1' }])
  expect(blocks()).toEqual(['50 25 101 21'])
  // A column put in before the first moves the comment to index 1, so a mere render must mark it
  // at 50 + 101 = 151.
  store.createRowCol('sh_1', 'col', 0, 1)
  grid.render()
  await vi.waitFor(() => expect(blocks()).toEqual(['151 25 101 21']))
})
