import type { BorderSide, CellBorder } from '../node-state.ts'
import { ownBorder, ownBorderWidth } from './cell-borders.ts'
import type { CellRecord, TableCellGrid } from './cell-grid.ts'

/**
 * Neighbours share an edge. The wider border is drawn on it; of equal ones that of the cell to the left or
 * above. Cells come row by row, so those neighbours have settled the left and upper edge by then.
 */
export function resolveBorders(grid: TableCellGrid): void {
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

/** For each row, how much room the widest borders along its sides take. */
export function measureRowEdges(grid: TableCellGrid): void {
  grid.forEachRow(({ border }, row) => {
    grid.forEachCellSeenIn(row, (record, column) => {
      const { left, top, right, bottom } = record.border
      if (column === 0) border.left = left!.width
      border.right = right!.width
      border.top = Math.max(border.top, top!.width)
      border.bottom = Math.max(border.bottom, bottom!.width)
    })
  })
}
