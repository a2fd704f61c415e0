import { clamp } from 'es-toolkit'

/** How the filling of a grid sees the cells of a table, be they nodes or stored JSON. */
export interface GridCells<Cell> {
  spansOf(cell: Cell): { readonly rowspan: number; readonly colspan: number }
  /** a cell for a place under a merged one */
  createCovered(merged: Cell): Cell
  /** a cell for a place that nothing takes */
  createEmpty(): Cell
}

export interface GridRow<Cell> {
  readonly cells: readonly Cell[]
  /**
   * The row had no cells, and these only stand for them: they are dropped where a merged cell from above reaches the row.
   */
  readonly isPlaceholder?: boolean
}

/** What browsers allow an element to span, far beyond the columns that a page has room for. */
export const maxSpannedColumns = 1000
/** In long tables it may be fewer, as each column takes a cell in every row, but at least as many as word processors allow. */
const leastSpannedColumns = 64
const mostSpannedCells = 500_000

/**
 * Gives every row a cell for every column. Merged cells take the place at their top left; those that they
 * cover get cells of their own. Spans end with the table's last row, or they would ask for any number.
 */
export function fillGrid<Cell>(rows: readonly GridRow<Cell>[], kind: GridCells<Cell>): Cell[][] {
  const grid = rows.map((): (Cell | undefined)[] => [])
  const mostColumns = clamp(
    Math.floor(mostSpannedCells / rows.length),
    leastSpannedColumns,
    maxSpannedColumns,
  )
  for (const [row, { cells, isPlaceholder }] of rows.entries()) {
    const places = grid[row]!
    if (isPlaceholder && places[0] !== undefined) continue
    let column = 0
    for (const cell of cells) {
      while (places[column] !== undefined) column++
      places[column] = cell
      coverPlaces(grid, row, column, cell, kind, mostColumns)
    }
  }
  const columnCount = grid.reduce((count, { length }) => Math.max(count, length), 0)
  return grid.map(places =>
    Array.from({ length: columnCount }, (_, i) => places[i] ?? kind.createEmpty()),
  )
}

/** The cell's area becomes narrower where another cell is in its way. */
function coverPlaces<Cell>(
  grid: readonly (Cell | undefined)[][],
  top: number,
  left: number,
  merged: Cell,
  { spansOf, createCovered }: GridCells<Cell>,
  mostColumns: number,
): void {
  const { rowspan, colspan } = spansOf(merged)
  let right = Math.min(left + colspan, Math.max(left + 1, mostColumns))
  for (const [i, places] of grid.slice(top, top + rowspan).entries()) {
    for (let column = i === 0 ? left + 1 : left; column < right; column++) {
      if (places[column] === undefined) places[column] = createCovered(merged)
      else right = column
    }
  }
}
