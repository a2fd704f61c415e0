import type { Node } from '#office/model/nodes/node.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_PASSING, STATE_UPDATE } from '#office/model/state/ranks.ts'
import { tableCellState, tableRowState } from '../node-state.ts'
import { TableCellGrid } from './cell-grid.ts'
import { columnsOf } from './columns.ts'
import { placeCells } from './place-cells.ts'
import { measureRowEdges, resolveBorders } from './shared-borders.ts'

/**
 * Works out where the cells of a changed table stand, which of them a merged cell covers and how neighbours
 * share their borders. Rows and cells take over what concerns them when the update comes to them.
 */
export function scanTable(table: Node, state: GlobalState): void {
  if (table.state_rank === STATE_NONE) return
  const firstDirty = findFirstDirtyRow(table)
  if (firstDirty === null) return

  const rows = table.getContent()
  table.setState('row_count', rows.length)
  for (const [index, row] of rows.entries()) {
    row.setState('is_last', index === rows.length - 1)
    row.setMinStateRank(STATE_PASSING)
  }
  const grid = new TableCellGrid(table)
  placeCells(grid)
  markDirty(grid, firstDirty)
  resolveBorders(grid)
  measureRowEdges(grid)
  placeColumns(grid, table)
  state.setTableUpdateInfoMap(grid)
}

/** Null when nothing changed; the number of rows when only those behind the last one did. */
function findFirstDirtyRow(table: Node): number | null {
  if (table.state_rank >= STATE_UPDATE) return 0
  const rows = table.getContent()
  const first = rows.findIndex(isDirtyRow)
  if (first !== -1) return first
  // Not by the table's own row count: an older version of the table, which an undo brings back, shares
  // its last row with a version in which others followed.
  return table.lastChild?.getState('is_last') ? null : rows.length
}

function isDirtyRow(row: Node, index: number): boolean {
  const { row_index, cell_count } = tableRowState(row)
  if (row.state_rank >= STATE_UPDATE || row_index !== index || cell_count !== row.childCount) {
    return true
  }
  return row.getContent().some((cell, column) => {
    const place = tableCellState(cell)
    return (
      cell.state_rank >= STATE_UPDATE || place.row_index !== index || place.col_index !== column
    )
  })
}

/** What is above the first changed row shares its borders, and merged cells may reach into it. */
function markDirty(grid: TableCellGrid, firstDirty: number): void {
  let firstRow = Math.max(firstDirty - 1, 0)
  if (firstDirty > 0) {
    grid.forEachCellSeenIn(firstDirty - 1, record => {
      record.dirty = true
      firstRow = Math.min(firstRow, record.row_index)
    })
  }
  grid.forEachCell((record, row) => {
    if (row >= firstDirty) record.dirty = true
  })
  grid.forEachRow((record, row) => {
    if (row >= firstRow) record.dirty = true
  })
}

function placeColumns(grid: TableCellGrid, table: Node): void {
  const { widths, lefts, total } = columnsOf(table)
  grid.forEachCell(record => {
    const { col_index, view_colspan } = record
    record.left = lefts[col_index] ?? total
    record.width =
      view_colspan === 1
        ? (widths[col_index] ?? 0)
        : (lefts[col_index + view_colspan] ?? total) - record.left
  })
}
