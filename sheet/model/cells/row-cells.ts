import type { CellModel } from './cell-model.ts'

/** The cells of one row by column. Columns without a cell are holes. */
export class RowCells {
  readonly cells: (CellModel | undefined)[] = []

  addCell(col: number, cell: CellModel): void {
    this.cells[col] = cell
  }

  getCell(col: number): CellModel | undefined {
    return this.cells[col]
  }

  /** One more than the last column with a cell. */
  getColLength(): number {
    return this.cells.length
  }

  forEach(visit: (cell: CellModel, col: number) => void): void {
    // Passes holes by without looking at each, which matters where a cell stands far to the right.
    this.cells.forEach((cell, col) => {
      if (cell) visit(cell, col)
    })
  }
}
