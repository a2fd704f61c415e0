/*
 * Checks the state that a scan leaves on tables, rows and cells: places in px, clipped merged
 * cells, and borders settled between neighbours. Most tests build a table from column widths and
 * the attributes of its cells, then read the state off the nodes. The last ones edit a whole
 * document through `replace`, to see which state is kept and which is renewed when the old and the
 * new root share nodes.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { type BorderSide, tableCellState, tableRowState, tableState } from '../node-state.ts'
import { areaOf, paragraphSchema } from '../testing/paragraph-schema.ts'
import { cellJson, layoutOf, type TestRows, tableJson, tableOf } from './testing/table-of.ts'

const stateAt = (table: Node, row: number, column: number) =>
  tableCellState(table.child(row).child(column))

it('places cells and their text in the columns', () => {
  const table = tableOf([100, 50], [{ colspan: 2 }, {}], [{}, {}, {}])
  expect(tableState(table)).toMatchObject({ width: 150, col_left_arr: [0, 100] })
  expect(stateAt(table, 0, 0)).toMatchObject({ left: 0, width: 150 })
  // A hidden cell keeps the place of its own column, though the merged one is drawn over it.
  expect(stateAt(table, 0, 1)).toMatchObject({ left: 100, width: 50, hidden: true })
  expect(stateAt(table, 1, 1)).toMatchObject({ left: 100, width: 50, hidden: false })
  // The text leaves 6.5 px free at either side: 100 + 6.5 = 106.5, and 50 - 13 = 37.
  expect(stateAt(table, 1, 1).text_rect_info).toEqual({ left: 106.5, width: 37 })
  // The third cell has no column, so it begins at the table's right edge without any width.
  expect(stateAt(table, 1, 2)).toMatchObject({ left: 150, width: 0 })
})

const huge = 1e9

it.each<[string, TestRows, string[]]>([
  [
    'the row and the table end',
    [
      [{}, { colspan: huge, rowspan: huge }],
      [{}, {}],
    ],
    ['1x1 2x1', '1x1 @0,1'],
  ],
  [
    'another merged cell is in the way',
    [
      [{}, { rowspan: 2 }],
      [{ colspan: 2 }, {}],
    ],
    ['1x1 2x1', '1x1 @0,1'],
  ],
  [
    'a lower row is too short',
    [[{ rowspan: 3, colspan: 2 }, {}], [{}, {}], [{}]],
    ['2x2 @0,0', '@0,0 @0,0', '1x1'],
  ],
])('clips a merged cell where %s', (_case, rows, layout) => {
  expect(layoutOf(tableOf([10, 10], ...rows))).toEqual(layout)
})

describe('borders', () => {
  const red = '#ff0000'
  const blue = '#0000ff'
  const colorAt = (table: Node, row: number, column: number, side: BorderSide) =>
    stateAt(table, row, column).border?.[side].color

  it.each([
    ['of equal width are those of the left and upper cell', 2, red],
    ['go to a wider one on the other side', 3, blue],
  ])('%s', (_case, width, color) => {
    const first = { borderRightWidth: 2, borderRightColor: red }
    const second = { borderLeftWidth: width, borderLeftColor: blue }
    const across = tableOf([10, 10], [first, second])
    // Both cells must report the same border for the edge between them, whichever of the two wins.
    expect([colorAt(across, 0, 0, 'right'), colorAt(across, 0, 1, 'left')]).toEqual([color, color])
    const down = tableOf(
      [10],
      [{ borderBottomWidth: 2, borderBottomColor: red }],
      [{ borderTopWidth: width, borderTopColor: blue }],
    )
    expect([colorAt(down, 0, 0, 'bottom'), colorAt(down, 1, 0, 'top')]).toEqual([color, color])
  })

  it('end with their own cell above and below merged ones', () => {
    const line = { borderBottomWidth: 3, borderTopWidth: 3 }
    const rows: TestRows = [
      [line, {}],
      [{ colspan: 2 }, {}],
      [line, {}],
    ]
    const table = tableOf([10, 10], ...rows)
    const { top, bottom } = stateAt(table, 1, 0).border!
    // Here the two sides of one edge may differ: the merged cell keeps its 1 px while the cells
    // above and below keep their 3.
    expect([top.width, bottom.width]).toEqual([1, 1])
    expect(stateAt(table, 0, 0).border!.bottom.width).toBe(3)
    expect(stateAt(table, 2, 0).border!.top.width).toBe(3)
  })

  it('give a row its edges, those of cells that reach into it included', () => {
    const merged = { rowspan: 2, borderLeftWidth: 5, borderBottomWidth: 4 }
    const table = tableOf([10, 10], [merged, {}], [{}, { borderRightWidth: 3 }])
    // The row's own first cell is hidden, so left 5 and bottom 4 come from the merged cell that
    // starts a row above; right 3 is from the row's second cell.
    expect(tableRowState(table.child(1)).border).toEqual({ left: 5, top: 1, right: 3, bottom: 4 })
  })
})

// The nested table sits in the first cell, so it comes between the two outer cells in document
// order. The second outer cell must still count from its own table, as column 1 after 40 px.
it('keeps the place in a table while one inside a cell is updated', () => {
  const { type, content } = cellJson('a')
  const cell = { type, content: [...content!, tableJson([5], [{}], [{}])] }
  const row = { type: 'table_row', content: [cell, cellJson('b')] }
  const outer = {
    type: 'table',
    attrs: { colgroup: [{ width: 40 }, { width: 9 }] },
    content: [row],
  }
  const table = areaOf([{ type: 'paragraph' }, outer]).child(1)
  expect(stateAt(table, 0, 1)).toMatchObject({ col_index: 1, left: 40 })
  expect(stateAt(table.child(0).child(0).child(1), 1, 0)).toMatchObject({ row_index: 1, left: 0 })
})

describe('after a change', () => {
  const wide = { borderTopWidth: 9 }
  const rootWith = (...rows: TestRows) =>
    paragraphSchema.nodeFromJSON({
      type: 'doc',
      content: [{ type: 'area', content: [{ type: 'paragraph' }, tableJson([10], ...rows)] }],
    }) as RootNode
  const tableIn = (root: Node) => root.child(0).child(1)

  it('rows above keep their very state, but for the borders that they share', () => {
    const root = rootWith([{}], [{}], [{}]).updateState()
    // The copies hold on to the borders from before the change, even if an update later writes to
    // the same state objects.
    const [first, second] = [0, 1].map(row => ({ ...stateAt(tableIn(root), row, 0) }))
    // The path leads through the area and the table to the place behind the second row, so the
    // wide row becomes the third.
    const { pos } = root.resolveIndex([0, 1, 2])
    const added = tableIn(rootWith([wide])).child(0)
    const changed = root.replace(pos, pos, Slice.from(added))
    // The very same object is expected, not just equal values: the first row doesn't touch the new
    // one.
    expect(stateAt(tableIn(changed), 0, 0).border).toBe(first!.border)
    // The new row's top border of 9 px is wider than 1, so it wins the shared edge.
    expect(stateAt(tableIn(changed), 1, 0).border?.bottom.width).toBe(9)
    expect(second!.border?.bottom.width).toBe(1)
  })

  it('a last row is updated when those behind it go, and when they come back off', () => {
    const root = rootWith([{ rowspan: 2 }], [{}]).updateState()
    const last = root.resolveIndex([0, 1, 1]).pos
    // Without the second row, the span of 2 has to be clipped to the one row left.
    const shorter = root.replace(last, last + tableIn(root).child(1).nodeSize)
    expect(layoutOf(tableIn(shorter))).toEqual(['1x1'])
    // The returned root isn't kept, yet its update shows in `shorter`: both share the first row
    // and its state, which now says 2 rows in a table that has one.
    shorter.replace(last, last, Slice.from(tableIn(rootWith([{}])).child(0)))
    expect(layoutOf(tableIn(shorter))).toEqual(['2x1'])
    // A partial update must notice this too, although nothing in `shorter` itself was edited.
    expect(layoutOf(tableIn(shorter.updateState({ partialUpdate: true })))).toEqual(['1x1'])
  })
})
