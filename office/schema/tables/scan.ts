import type { Node } from '#office/model/nodes/node.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_PASSING, STATE_UPDATE } from '#office/model/state/ranks.ts'
import {
  type BorderSide,
  type CellBorder,
  type TableCellState,
  tableCellState,
  tableRowState,
} from '../node-state.ts'
import { ownBorder, ownBorderWidth } from './cell-borders.ts'
import { type CellRecord, TableCellGrid } from './cell-grid.ts'
import { columnsOf } from './columns.ts'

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

/** How many rows and columns a cell takes up. */
interface Spans {
  readonly rowspan: number
  readonly colspan: number
}

const singleCell: Spans = { rowspan: 1, colspan: 1 }

function placeCells(grid: TableCellGrid): void {
  grid.forEachRow(({ node: row }, r) => {
    for (const [c, cell] of row.getContent().entries()) {
      if (grid.getCell(r, c)) continue
      const spans = clipSpans(grid, cell, r, c)
      grid.setCell(r, c, drawnRecord(cell, r, c, spans))
      if (spans.rowspan > 1 || spans.colspan > 1) coverCells(grid, r, c, spans)
    }
  })
}

/** A merged cell ends where the table, a row or another merged cell gets in its way. */
function clipSpans(grid: TableCellGrid, cell: Node, row: number, column: number): Spans {
  const spans = { ...singleCell }
  const rowspan = Math.min(cell.getAttrValue<number>('rowspan')!, grid.getRowCount() - row)
  const colspan = Math.min(cell.getAttrValue<number>('colspan')!, grid.getCellCount(row) - column)
  while (spans.colspan < colspan && !grid.getCell(row, column + spans.colspan)) spans.colspan++
  const end = column + spans.colspan
  while (spans.rowspan < rowspan && grid.getCellCount(row + spans.rowspan) >= end) spans.rowspan++
  return spans
}

function coverCells(
  grid: TableCellGrid,
  top: number,
  left: number,
  { rowspan, colspan }: Spans,
): void {
  const covered_idx = { row_index: top, col_index: left }
  for (let row = top; row < top + rowspan; row++) {
    const { node } = grid.getRow(row)!
    const first = row === top ? left + 1 : left
    for (let column = first; column < left + colspan; column++) {
      grid.setCell(row, column, hiddenRecord(node.child(column), row, column, covered_idx))
    }
  }
}

function drawnRecord(
  node: Node,
  row_index: number,
  col_index: number,
  { rowspan, colspan }: Spans,
): CellRecord {
  return {
    row_index,
    col_index,
    node,
    dirty: false,
    display: true,
    hidden: false,
    view_rowspan: rowspan,
    view_colspan: colspan,
    covered_idx: null,
    border: {},
    left: 0,
    width: 0,
  }
}

/** Hidden cells aren't drawn; whoever asks for their borders gets these. */
const hiddenBorder: CellBorder = Object.freeze({ width: 1, style: 'solid', color: '#000000' })
const hiddenBorders = Object.freeze({
  left: hiddenBorder,
  top: hiddenBorder,
  right: hiddenBorder,
  bottom: hiddenBorder,
})

function hiddenRecord(
  node: Node,
  row_index: number,
  col_index: number,
  covered_idx: TableCellState['covered_idx'],
): CellRecord {
  const place = drawnRecord(node, row_index, col_index, singleCell)
  return { ...place, display: false, hidden: true, covered_idx, border: hiddenBorders }
}

/** The drawn cells that are seen in a row, also those that reach into it from above. */
function forEachCellSeenIn(
  grid: TableCellGrid,
  row: number,
  visit: (record: CellRecord, column: number) => void,
): void {
  for (let column = 0; column < grid.getCellCount(row); column++) {
    const record = grid.getCell(row, column)!
    const seen = record.hidden ? grid.getCovering(record)! : record
    if (seen.col_index === column) visit(seen, column)
  }
}

/** What is above the first changed row shares its borders, and merged cells may reach into it. */
function markDirty(grid: TableCellGrid, firstDirty: number): void {
  let firstRow = Math.max(firstDirty - 1, 0)
  if (firstDirty > 0) {
    forEachCellSeenIn(grid, firstDirty - 1, record => {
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

/**
 * Neighbours share an edge. The wider border is drawn on it; of equal ones that of the cell to the left or
 * above. Cells come row by row, so those neighbours have settled the left and upper edge by then.
 */
function resolveBorders(grid: TableCellGrid): void {
  grid.forEachCell(record => {
    if (record.hidden) return
    const { node, border, row_index, col_index, view_rowspan, view_colspan } = record
    border.left ??= ownBorder(node, 'left')
    border.top ??= ownBorder(node, 'top')
    const next = grid.getCell(row_index, col_index + view_colspan)
    border.right = resolveEdge(record, 'right', next, 'left')
    const below = grid.getCell(row_index + view_rowspan, col_index)
    border.bottom = resolveEdge(record, 'bottom', below, 'top')
  })
}

function resolveEdge(
  record: CellRecord,
  side: BorderSide,
  neighbour: CellRecord | undefined,
  neighbourSide: BorderSide,
): CellBorder {
  const own = ownBorder(record.node, side)
  if (!neighbour?.display || !haveSameSpan(record, neighbour, side)) return own
  const isWider = ownBorderWidth(neighbour.node, neighbourSide) > own.width
  const edge = isWider ? ownBorder(neighbour.node, neighbourSide) : own
  neighbour.border[neighbourSide] = edge
  return edge
}

/**
 * Whether the cells are equally long at the edge that they share. Beside several smaller neighbours each cell keeps its
 * own border, and the browser draws the wider one for each part of the edge.
 */
function haveSameSpan(one: CellRecord, other: CellRecord, side: BorderSide): boolean {
  const span = side === 'bottom' ? 'view_colspan' : 'view_rowspan'
  return one[span] === other[span]
}

function measureRowEdges(grid: TableCellGrid): void {
  grid.forEachRow(({ border }, row) => {
    forEachCellSeenIn(grid, row, (record, column) => {
      const { left, top, right, bottom } = record.border
      if (column === 0) border.left = left!.width
      border.right = right!.width
      border.top = Math.max(border.top, top!.width)
      border.bottom = Math.max(border.bottom, bottom!.width)
    })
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
