/*
 * Drives grids by mouse, keys and commands, and compares what is then selected, active, scrolled
 * to or told to screen readers. `drag` and `press` each return the opened grid and accept one, so
 * that a test can chain steps on the same grid. Places go in as indexes from 0 and come out as
 * names such as B2, with rows from 1. A grid opened without sizes has 100 rows and 30 columns,
 * which makes A1:AD100 the whole sheet.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { CommandRecord } from '../../editing/commands/command-map.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'

afterEach(closeGrids)

type Cell = readonly [row: number, col: number]

/** B2:C4 */
const merged = { mergeCells: [[1, 1, 3, 2]] as [number, number, number, number][] }

describe('the mouse', () => {
  const drag = (from: Cell, to: Cell, init?: MouseEventInit, opened = openGrid({})) => {
    opened.mouse('mousedown', from, init)
    opened.mouse('mousemove', to, init)
    opened.mouse('mouseup', to, init)
    return opened
  }

  // An index of -1 means a header: [4, -1] is the header of row 5, [-1, 2] that of column C, and
  // [-1, -1] the corner.
  it.each<[string, Cell, Cell, string]>([
    ['a cell', [1, 1], [1, 1], 'B2'],
    ['cells, backwards too', [4, 3], [1, 1], 'B2:D5'],
    ['rows by their headers', [4, -1], [7, -1], 'A5:AD8'],
    ['columns by their headers', [-1, 2], [-1, 1], 'B1:C100'],
    ['all by the corner', [-1, -1], [-1, -1], 'A1:AD100'],
  ])('selects %s', (_, from, to, selected) => {
    expect(drag(from, to).selected()).toBe(selected)
  })

  // C3 lies inside B2:C4, so a click there selects and activates the whole of it. A drag from A1
  // to B2 grows to A1:C4, while the active cell stays where the drag began.
  it('takes merged cells whole', () => {
    const opened = drag([2, 2], [2, 2], {}, openGrid(merged))
    expect([opened.selected(), opened.active()]).toEqual(['B2:C4', 'B2:C4'])
    drag([0, 0], [1, 1], {}, opened)
    expect([opened.selected(), opened.active()]).toEqual(['A1:C4', 'A1'])
  })

  // Shift keeps B2 as the start and moves the other end to C4. Ctrl adds a second range, whose
  // first cell becomes the active one.
  it('extends with Shift and adds with Ctrl', () => {
    const opened = drag([1, 1], [1, 1])
    drag([3, 2], [3, 2], { shiftKey: true }, opened)
    drag([5, 0], [6, 0], { ctrlKey: true }, opened)
    expect([opened.selected(), opened.active()]).toEqual(['B2:C4, A6:A7', 'A6'])
  })

  // Button 2 is the right one. C3 is inside B2:D4 and changes nothing, C6 is outside and gets
  // selected itself.
  it('keeps the selection for a context menu inside it', () => {
    const opened = drag([1, 1], [3, 3])
    drag([2, 2], [2, 2], { button: 2 }, opened)
    expect(opened.selected()).toBe('B2:D4')
    drag([5, 2], [5, 2], { button: 2 }, opened)
    expect(opened.selected()).toBe('C6')
  })
})

describe('keys', () => {
  const press = (start: string, names: string, opened = openGrid({})) => {
    // Reads one letter and a row number: "C3" gives row 2 and column 2. Columns beyond Z cannot be
    // written this way.
    const [row, col] = [Number(start.slice(1)) - 1, start.charCodeAt(0) - 65]
    opened.grid.selectCell(row, col)
    opened.keys(...names.split(' '))
    return opened
  }

  // With Shift the start stays put, so going up twice and down once from C3 leaves C2:C3. Ctrl+End
  // keeps the column, and in an empty sheet it ends in the first row.
  it.each([
    ['B2', 'ArrowDown Tab', 'C3'],
    ['A1', 'ArrowUp ArrowLeft', 'A1'],
    ['B2', 'Shift+ArrowDown Shift+ArrowRight', 'B2:C3'],
    ['C3', 'Shift+ArrowUp Shift+ArrowUp Shift+ArrowDown', 'C2:C3'],
    ['C3', 'Home', 'A3'],
    ['C3', 'Ctrl+End', 'C1'],
    ['C3', 'Ctrl+a', 'A1:AD100'],
  ])('from %s by %s to %s', (start, names, selected) => {
    expect(press(start, names).selected()).toBe(selected)
  })

  // A merged cell is left from its far edge: down from B2:C4 leads to B5. The row of entry is
  // remembered, so from A3 the way leads out at D3, not at D2.
  it.each([
    ['down out of it', 'B2', 'ArrowDown', 'B5'],
    ['up out of it', 'B2', 'ArrowUp', 'B1'],
    ['through it in the row where they came in', 'A3', 'ArrowRight ArrowRight', 'D3'],
    ['with Shift over its edge', 'B2', 'Shift+ArrowUp', 'B1:C4'],
    ['with Shift back to it', 'B2', 'Shift+ArrowUp Shift+ArrowDown', 'B2:C4'],
  ])('pass merged cells: %s', (_, start, names, selected) => {
    expect(press(start, names, openGrid(merged)).selected()).toBe(selected)
  })

  it('don’t try each row of a long merged cell', () => {
    const opened = openGrid({ rowCount: 1_000_000, mergeCells: [[0, 0, 999_998, 0]] })
    // Counts the lookups of merged cells. Fewer than 100 for 999,999 merged rows means that the
    // edge is reached in jumps, not row by row.
    const look = vi.spyOn(opened.grid.sheet!.getMergePlugin()!, 'getOverlap')
    expect(press('A1', 'Shift+ArrowUp', opened).selected()).toBe('A1:A999999')
    expect(look.mock.calls.length).toBeLessThan(100)
  })

  it('pass hidden rows, and stay where only such rows follow', () => {
    const hidden = { hidden: true }
    // The keys are indexes, so rows 3, 4 and 8 are hidden. From A2 the next row that shows is 5;
    // below A7 there is none, and the selection stays.
    const opened = openGrid({ rowCount: 8, rows: { 2: hidden, 3: hidden, 7: hidden } })
    expect(press('A2', 'ArrowDown', opened).selected()).toBe('A5')
    expect(press('A7', 'ArrowDown', opened).selected()).toBe('A7')
  })

  // The active cell starts at A5, in the range added last. Tab goes to B5, wraps to A1 in the
  // first range, then on to B1 and A2. Enter runs down the columns instead, so after A2, the end
  // of its column, comes B1. The ranges themselves stay.
  it('go on inside a selection, and from one range to the next', () => {
    const opened = openGrid({})
    opened.grid.selectRanges([
      [0, 0, 1, 1],
      [4, 0, 4, 1],
    ])
    const visited = Array.from({ length: 4 }, () => {
      opened.keys('Tab')
      return opened.active()
    })
    expect(visited).toEqual(['B5', 'A1', 'B1', 'A2'])
    opened.keys('Enter')
    expect([opened.active(), opened.selected()]).toEqual(['B1', 'A1:B2, A5:B5'])
  })

  // The number is the index of the hidden row. With 4, row 5 is hidden, and the way down from
  // B2:C4 ends at B6; with 2, the hidden row is inside the merged cell and makes no difference to
  // where it ends.
  it.each([
    ['down out of it, over a hidden row', 4, 'B2', 'ArrowDown', 'B6'],
    ['down out of it, with a hidden row inside', 2, 'B2', 'ArrowDown', 'B5'],
    ['beside it, where its first row is hidden', 1, 'B3', 'ArrowRight', 'D3'],
    ['with Shift over its edge and a hidden row', 4, 'B2', 'Shift+ArrowDown', 'B2:C6'],
    ['to the first row that shows', 0, 'D7', 'Ctrl+Home', 'D2'],
  ])('pass merged cells and hidden rows: %s', (_, hiddenRow, start, names, selected) => {
    const opened = openGrid({ ...merged, rows: { [hiddenRow]: { hidden: true } } })
    expect(press(start, names, opened).selected()).toBe(selected)
  })

  // Rows 1 to 5 and 10 are filled, and 4, 5 and 10 are hidden. From A1 the filled block ends for
  // the eye at A3. From there the only filled cell left is hidden, so the jump goes on to the last
  // row, 12.
  it('jump to the last filled cell that shows, and over the hidden ones of a gap', () => {
    const filled = [0, 1, 2, 3, 4, 9].map(row => [row, { 0: { v: row } }])
    const rows = Object.fromEntries([3, 4, 9].map(row => [row, { hidden: true }]))
    const opened = openGrid({ cells: Object.fromEntries(filled), rows, rowCount: 12 })
    expect(press('A1', 'Ctrl+ArrowDown', opened).selected()).toBe('A3')
    expect(press('A3', 'Ctrl+ArrowDown', opened).selected()).toBe('A12')
  })

  // The last filled row, 9, is hidden, so the selection ends at the nearest row above that shows,
  // in the column where it was.
  it('end at the last row with something in it that shows', () => {
    const cells = { 0: { 0: { v: 1 } }, 6: { 1: { v: 2 } }, 8: { 1: { v: 3 } } }
    const opened = openGrid({ cells, rows: { 8: { hidden: true } }, rowCount: 100 })
    expect(press('A1', 'Ctrl+End', opened).selected()).toBe('A8')
  })

  // `top` is the least offset to expect. A1 is frozen and in view anyway, so reaching it must
  // still scroll the rest back to 0, whereas a step from A90 to A89 must not scroll up to the top.
  it.each([
    ['Ctrl+Home', 'A1', 0],
    ['Ctrl+ArrowUp', 'A1', 0],
    ['ArrowUp', 'A89', 1500],
  ])('scroll to the top by %s where rows are frozen', async (name, selected, top) => {
    const opened = openGrid({ fixedRowTop: 2 })
    press('A90', name, opened)
    const { scroller } = opened.grid.view
    expect(opened.selected()).toBe(selected)
    // One condition serves both cases: for 0 it turns false only when the offset is exactly 0, for
    // 1500 it turns true from 1500 on.
    await expect
      .poll(() => scroller.getScrollTop() >= top && scroller.getScrollTop() > 0)
      .toBe(top > 0)
  })

  // The first cell in view counts as the start, so the first ArrowDown leads to A2. PageDown takes
  // effect later, hence the polling, and then selects the first row in view.
  it('count from the first cell in view when nothing is selected', async () => {
    const startBy = (name: string) => {
      const opened = openGrid({})
      opened.keys(name)
      return opened
    }
    expect(startBy('ArrowDown').selected()).toBe('A2')
    expect(startBy('PageUp').selected()).toBe('A1')
    const { grid, selected } = startBy('PageDown')
    await expect.poll(selected).not.toBe('A1')
    expect(selected()).toBe(`A${grid.getFirstVisibleRow() + 1}`)
    expect(grid.getFirstVisibleRow()).toBeGreaterThan(10)
  })

  // From right to left, the next column lies on the left, so ArrowLeft goes from C to D.
  it('turn with the sheet', () => {
    const opened = openGrid({})
    opened.grid.sheet!.setWorksheetRtl(true)
    opened.grid.render()
    expect(press('C3', 'ArrowLeft', opened).selected()).toBe('D3')
  })
})

// A1:D4 crosses both the frozen row and the frozen column, so each of the four panes shows its
// part. B2:C2 lies in the scrolling pane alone and needs one element.
it('shows a selection that reaches out of the frozen panes in each of them', () => {
  const opened = openGrid({ fixedRowTop: 1, fixedColumnLeft: 1 })
  const shown = () =>
    [...opened.grid.rootElement.querySelectorAll<HTMLElement>('.multi-area')].filter(
      ({ hidden }) => !hidden,
    )
  opened.grid.selectCell(0, 0, 3, 3)
  expect(shown()).toHaveLength(4)
  opened.grid.selectCell(1, 1, 1, 2)
  expect(shown().map(({ style }) => [style.left, style.top, style.width, style.height])).toEqual([
    ['150px', '45px', '203px', '22px'],
  ])
})

// Two rows inserted at the top shift both areas down by 2. Removing rows 4 to 6 takes all of
// F4:F6, so that area goes and B2 in the remaining one becomes active.
it.each<[string, CommandRecord<'insert_row' | 'remove_row'>, string, string]>([
  ['inserted above', { cmd: 'insert_row', id: 'sh_1', index: 0, amount: 2 }, 'B4:C5, F6:F8', 'F6'],
  [
    'removed with all of an area',
    { cmd: 'remove_row', id: 'sh_1', index: 3, amount: 3 },
    'B2:C3',
    'B2',
  ],
])('follows rows that others %s', (_, command, selected, active) => {
  const opened = openGrid({})
  const select = () =>
    opened.grid.selectRanges([
      [1, 1, 2, 2],
      [3, 5, 5, 5],
    ])
  const { events } = opened.grid.getDataBridge()!
  select()
  events.emit('afterCommand', command, false)
  expect([opened.selected(), opened.active()]).toEqual([selected, active])
  select()
  // The same command for another sheet must leave this selection alone.
  events.emit('afterCommand', { ...command, id: 'sh_2' }, false)
  expect(opened.selected()).toBe('B2:C3, F4:F6')
})

// Row 10 lies below both areas, so neither moves. The active cell must stay in the first area and
// not jump back to the one added last.
it('stays in the area to which somebody has gone on when others remove rows', () => {
  const { grid, active } = openGrid({})
  grid.selectRanges([
    [1, 1, 2, 2],
    [3, 5, 5, 5],
  ])
  grid.selections.multiSelections.setActive(0)
  const remove = { cmd: 'remove_row', id: 'sh_1', index: 9, amount: 1 }
  grid.getDataBridge()!.events.emit('afterCommand', remove as CommandRecord, false)
  expect(active()).toBe('B2')
})

it('tells screen readers the cell with as much of its text as can be laid out at once', () => {
  const { grid } = openGrid({
    cells: { 0: { 0: { v: 'short' }, 1: { v: 'x'.repeat(1_000_000) } } },
  })
  const said = grid.rootElement.querySelector('[role=textbox]')!
  grid.selectCell(0, 0)
  expect(said.textContent).toBe('A1 short')
  grid.selectCell(0, 1)
  expect(said.textContent).toMatch(/^B1 x{1000}/)
  expect(said.textContent.length).toBeLessThan(50_000)
})

// What is selected comes first, up to the full stop, then the active cell with its text. Where
// both are the same, as with B2:C4, it is said once. A whole column is named D:D, without rows.
it('tells screen readers how much is merged and selected', () => {
  const { grid, keys, mouse } = openGrid({ ...merged, cells: { 1: { 1: { v: 'Total' } } } })
  const said = grid.rootElement.querySelector('[role=textbox]')!
  grid.selectCell(1, 1)
  expect(said.textContent).toBe('B2:C4 Total')
  keys('Shift+ArrowRight')
  expect(said.textContent).toBe('B2:D4. B2:C4 Total')
  grid.selectRanges([
    [0, 0, 0, 0],
    [5, 0, 6, 1],
  ])
  expect(said.textContent).toBe('A1, A6:B7. A6 ')
  mouse('mousedown', [-1, 3])
  mouse('mouseup', [-1, 3])
  expect(said.textContent).toBe('D:D. D1 ')
})

// The offset is read after C61 was selected, and has to return along with the selection. The
// second sheet starts at A1 and 0, untouched by the first.
it('remembers what was selected in each sheet, and where it was scrolled to', async () => {
  const { grid, selected } = openGrid({}, {})
  grid.selectCell(60, 2)
  const top = grid.view.scroller.getScrollTop()
  await grid.setActiveSheet('sh_2')
  expect([selected(), grid.view.scroller.getScrollTop()]).toEqual(['A1', 0])
  await grid.setActiveSheet('sh_1')
  expect([selected(), grid.view.scroller.getScrollTop()]).toEqual(['C61', top])
})
