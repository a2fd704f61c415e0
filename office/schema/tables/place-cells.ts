/*
 * Decides for each place of a table's grid whether its cell is drawn or hidden under a merged one.
 * Rows are walked from the top and cells from the left; a merged cell is clipped to the room there
 * is, recorded, and then writes hidden records ahead of the walk. The grid must start without
 * records, because one that is already there marks a covered place.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { CellBorder, TableCellState } from '../node-state.ts'
import type { CellRecord, TableCellGrid } from './cell-grid.ts'

/** How many rows and columns a cell takes up. */
interface Spans {
  readonly rowspan: number
  readonly colspan: number
}

const singleCell: Spans = { rowspan: 1, colspan: 1 }

/** Gives each cell its record, which says whether it is drawn or under a merged one. */
export function placeCells(grid: TableCellGrid): void {
  grid.forEachRow(({ node: row }, r) => {
    for (const [c, cell] of row.getContent().entries()) {
      // An earlier merged cell covers this one, so its own spans don't count.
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
  // Looking along the top row is enough: a merged cell from above that reaches the rows below at
  // these columns passes through this row too.
  while (spans.colspan < colspan && !grid.getCell(row, column + spans.colspan)) spans.colspan++
  const end = column + spans.colspan
  // Each further row must have cells for the full width. With spans of 3 rows and 2 columns over
  // rows of 2, 2 and 1 cells, the area ends as 2 by 2.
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
/**
 * Shared by all hidden records, hence frozen; drawn records each get an empty object to be filled.
 */
const hiddenBorders = Object.freeze({
  left: hiddenBorder,
  top: hiddenBorder,
  right: hiddenBorder,
  bottom: hiddenBorder,
})

/**
 * Its spans are 1 by 1 whatever its attributes say, and `covered_idx` leads to the drawn cell. The
 * new values must follow the spread to replace those of a drawn record.
 */
function hiddenRecord(
  node: Node,
  row_index: number,
  col_index: number,
  covered_idx: TableCellState['covered_idx'],
): CellRecord {
  const place = drawnRecord(node, row_index, col_index, singleCell)
  return { ...place, display: false, hidden: true, covered_idx, border: hiddenBorders }
}
