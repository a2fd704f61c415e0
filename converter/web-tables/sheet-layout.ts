import { mostMerged, sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { RangeJson } from '#sheet/model/workbook/snapshot.ts'

export interface Place {
  readonly row: number
  readonly col: number
  /** Whether the column has to be as wide as what stands there. */
  readonly fitsColumn: boolean
}

interface OpenCell {
  readonly row: number
  readonly col: number
  readonly cols: number
  readonly rows: number
  /** of the next text or table in it */
  nextRow: number
  /** the first column beside it, and beside the tables in it */
  right: number
  hasTable: boolean
}

interface OpenTable {
  readonly left: number
  row: number
  col: number
  /** below all rows so far */
  nextRow: number
  right: number
  /** Cells that reach down, maybe further than the table. */
  readonly tall: MergedCell[]
  cell: OpenCell | undefined
}

interface MergedCell {
  readonly top: number
  readonly left: number
  bottom: number
  readonly right: number
}

/**
 * Finds the places of what a page has from top to bottom in one sheet. A table in a cell takes rows and columns
 * of its own there, and what comes behind that cell stands beside or below it.
 */
export class SheetLayout {
  rowCount = 0
  colCount = 0
  readonly #merged: MergedCell[] = []
  readonly #tables: OpenTable[] = []
  /** By column, the row below the last merged cell there. */
  readonly #freeFrom: number[] = []
  #nextRow = 0

  /** Without those that the end of their table cut down to a single cell. */
  get merged(): RangeJson[] {
    return this.#merged
      .filter(({ top, left, bottom, right }) => top < bottom || left < right)
      .map(({ top, left, bottom, right }) => [top, left, bottom, right])
  }

  get isInCell(): boolean {
    return this.#tables.at(-1)?.cell !== undefined
  }

  beginTable(): void {
    const cell = this.#tables.at(-1)?.cell
    const row = cell?.nextRow ?? this.#nextRow
    const left = cell?.col ?? 0
    const table = { left, row, col: left, nextRow: row, right: left, tall: [], cell: undefined }
    this.#tables.push(table)
  }

  beginRow(): void {
    const table = this.#tables.at(-1)
    if (!table || table.cell) return
    table.row = table.nextRow
    table.col = table.left
  }

  beginCell(colSpan: number, rowSpan: number): void {
    const table = this.#tables.at(-1)
    if (!table || table.cell) return
    const { row } = table
    let { col } = table
    while (this.#isTaken(row, col)) col++
    let cols = 1
    while (cols < colSpan && col + cols < sheetLimits.cols && !this.#isTaken(row, col + cols))
      cols++
    const rows = Math.min(rowSpan, sheetLimits.rows - row)
    table.cell = { row, col, cols, rows, nextRow: row, right: col + cols, hasTable: false }
  }

  /** Gives the next text a row: in the open cell, or one of its own where none is open. Undefined beyond the sheet. */
  takePlace(): Place | undefined {
    const table = this.#tables.at(-1)
    const cell = table?.cell
    const row = cell ? cell.nextRow++ : table ? table.nextRow++ : this.#nextRow++
    const col = cell?.col ?? table?.left ?? 0
    if (row >= sheetLimits.rows || col >= sheetLimits.cols) return undefined
    this.rowCount = Math.max(this.rowCount, row + 1)
    this.colCount = Math.max(this.colCount, col + 1)
    return { row, col, fitsColumn: cell?.cols === 1 }
  }

  endCell(): void {
    const table = this.#tables.at(-1)
    const cell = table?.cell
    if (!table || !cell) return
    table.cell = undefined
    table.col = cell.right
    table.right = Math.max(table.right, cell.right)
    table.nextRow = Math.max(table.nextRow, cell.nextRow, cell.row + 1)
    if (!cell.hasTable) this.#merge(cell, table)
  }

  endTable(): void {
    const table = this.#tables.pop()
    if (!table) return
    for (const area of table.tall) {
      area.bottom = Math.min(area.bottom, table.nextRow - 1)
      this.rowCount = Math.max(this.rowCount, area.bottom + 1)
      this.#freeFrom.fill(area.bottom + 1, area.left, area.right + 1)
    }
    const cell = this.#tables.at(-1)?.cell
    if (!cell) {
      this.#nextRow = Math.max(this.#nextRow, table.nextRow)
      return
    }
    cell.hasTable = true
    cell.nextRow = Math.max(cell.nextRow, table.nextRow)
    cell.right = Math.max(cell.right, table.right)
  }

  #merge({ row, col, cols, rows }: OpenCell, table: OpenTable): void {
    const fits =
      row < sheetLimits.rows && col < sheetLimits.cols && this.#merged.length < mostMerged
    if ((cols === 1 && rows === 1) || !fits) return
    const area = { top: row, left: col, bottom: row + rows - 1, right: col + cols - 1 }
    this.#merged.push(area)
    this.colCount = Math.max(this.colCount, col + cols)
    if (rows === 1) return
    table.tall.push(area)
    for (let at = col; at < col + cols; at++) this.#freeFrom[at] = row + rows
  }

  #isTaken(row: number, col: number): boolean {
    return (this.#freeFrom[col] ?? 0) > row
  }
}
