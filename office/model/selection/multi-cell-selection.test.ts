/*
 * Checks cell selections end to end on small tables: how they arise from text or single cells, how
 * merged cells widen them, how they are copied, mapped and extended, and how the map of cells
 * beneath them sorts its entries. Tables are built from rows of letters or cell descriptions, and
 * cells are addressed by row and column from 0. The first import binds no names and is there for
 * its side effects, so it must stay although nothing refers to it.
 */
import './selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { TableCellMap } from '../tables/table-cell-map.ts'
import { paragraph } from '../testing/test-schema.ts'
import { documentOf, table } from '../testing/test-tables.ts'
import { MultiCellSelection } from './multi-cell-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { TextSelection } from './text-selection.ts'

type Place = readonly [row: number, column: number]

/** In a document that starts with a table. */
function selectCells(root: RootNode, ...places: readonly Place[]): MultiCellSelection {
  // The leading 0 in the path picks the table as the document's first child, so a place like [1,
  // 0] becomes the path [0, 1, 0].
  const selections = places.map(([row, column]) =>
    NodeSelection.createResolved(root.resolveIndex([0, row, column])),
  )
  const cells = MultiCellSelection.createSelected(selections, true)
  if (cells instanceof MultiCellSelection) return cells
  throw new Error('The cells make no selection.')
}

const row = ['a', 'b', 'c', 'd']

describe('selected cells', () => {
  it('are the rectangle between the two ends of a text', () => {
    // Selecting runs backward here, from row 2, column 3 up to row 0, column 1. Both directions
    // are therefore −1, and the rectangle has 3 × 3 = 9 cells.
    const root = documentOf(table(row, row, row))
    const [anchor, head] = [
      [0, 2, 3, 0, 0],
      [0, 0, 1, 0, 0],
    ].map(path => root.resolveIndex(path).pos)
    const cells = TextSelection.create(root, anchor, head).toMultiSelection()
    if (!(cells instanceof MultiCellSelection)) throw new Error('The text selects no cells.')
    expect(cells.toJSON().options).toEqual({ dir_col: -1, dir_row: -1, anchor })
    expect([cells.minRow, cells.maxRow, cells.minCol, cells.maxCol]).toEqual([0, 2, 1, 3])
    expect([cells.anchorIndex, cells.headIndex]).toEqual([
      { row: 2, col: 3 },
      { row: 0, col: 1 },
    ])
    expect(cells.length).toBe(9)
    // The head is at row 0, column 1, so typing goes to the cell with "b", not to the one where
    // selecting started.
    expect(cells.getTypableSelection()?.selection().textBetween()).toBe('b')

    // The empty paragraph takes up two positions in front of the table. Every position moves by 2,
    // while the directions stay as they were.
    const moved = documentOf(paragraph(), table(row, row, row))
    const mapped = cells.map(moved, new ReplacePosMap([0, 0, 2]))
    expect(mapped?.toJSON().options).toEqual({ dir_col: -1, dir_row: -1, anchor: anchor! + 2 })
    expect(mapped?.from(0)).toBe(cells.from(0) + 2)
  })

  it('reach as far as the merged cells among them', () => {
    const merged = table(row.slice(2), [{ rowspan: 2 }, 'x'], [{ coveredBy: [1, 0] }, 'y'])
    const cells = selectCells(documentOf(merged), [0, 0], [1, 0])
    const helper = cells.getCellSelectionHelper()
    const placesOf = (map: TableCellMap) =>
      map.flattenToArray().map(entry => [entry.row_index, entry.col_index])
    expect(placesOf(helper.display_idx_store_)).toEqual([
      [0, 0],
      [1, 0],
    ])
    // The cell at row 1 also covers row 2, so the hidden cell there counts for operations though
    // it isn't displayed.
    expect(placesOf(helper.op_idx_store_)).toEqual([
      [0, 0],
      [1, 0],
      [2, 0],
    ])
    // Operations reach all 3 rows of the table, so no row would remain, but only 1 of its 2
    // columns.
    expect([cells.canDeleteRow, cells.canDeleteCol]).toEqual([false, true])
    expect([cells.canBeMerged, cells.canBeUnmerged, helper.isSingleCol]).toEqual([true, true, true])
  })

  it('are copied as a table of their own, its gaps filled with empty cells', () => {
    const merged = table(['a', { rowspan: 2 }, 'c'], [{ color: 'red' }, { coveredBy: [0, 1] }, 'd'])
    // The merged cell adds the hidden one at row 1, column 1. That makes three cells in a
    // rectangle of 2 × 2, and the gap is the red cell at row 1, column 0.
    const cells = selectCells(documentOf(merged), [0, 0], [0, 1])
    expect(cells.canBeMerged).toBe(false)
    const copy = cells.contentToSlice().toJSON()?.content?.[0]
    const emptyCell = { type: 'table_cell', attrs: { color: 'red' }, content: [paragraph()] }
    expect(copy?.attrs).toEqual({ colgroup: [{ width: 50 }, { width: 50 }] })
    expect(copy?.content?.map(({ content }) => content?.length)).toEqual([2, 2])
    // The filler keeps the attributes of the cell it replaces, here the colour, but none of its
    // content.
    expect(copy?.content?.[1]?.content?.[0]).toEqual(emptyCell)
  })

  it('belong to one table', () => {
    const root = documentOf(table(['a', 'b']), table(['c']))
    const other = NodeSelection.createResolved(root.resolveIndex([1, 0, 0]))
    const cells = selectCells(root, [0, 0], [0, 1])
    expect(MultiCellSelection.createSelected([cells.selection(), other], true)).toBeUndefined()
    expect(cells.insert(other)?.ranges).toEqual([other])
  })
})

it('lists the places of a cell map row by row', () => {
  const cells = new TableCellMap<string>()
  expect(cells.getRectRowSize()).toBe(0)
  // Row 10 is set before row 2 to show that the order is neither that of insertion nor that of the
  // numbers as strings.
  cells.setAt(10, 1, 'c')
  cells.setAt(2, 3, 'b')
  cells.setAt(2, 0, 'a')
  expect(cells.flattenToArray().map(({ data }) => data)).toEqual(['a', 'b', 'c'])
  expect(cells.getRect()).toEqual({ top: 2, bottom: 10, left: 0, right: 3 })
  // Both edges count: 10 − 2 + 1 = 9 rows and 3 − 0 + 1 = 4 columns.
  expect([cells.getRectRowSize(), cells.getRectColSize()]).toEqual([9, 4])
})
