import { SheetConstants } from '../../shared/constants.ts'
import { type RegisteredSheet, WorkbookSheets } from './workbook-sheets.ts'

interface SizedSheet extends RegisteredSheet {
  countRows(): number
  countCols(): number
}

const { DEFAULT_ROW_COUNT, DEFAULT_COL_COUNT } = SheetConstants

/** Sheets with a limit for the cells of all together, and how far each may still grow. */
export abstract class BoundedSheets<Sheet extends SizedSheet> extends WorkbookSheets<Sheet> {
  abstract getMaxCellCount(): number

  /** A sheet uses rows times columns, whatever its cells hold. */
  getRemainingCellCount(): number {
    let used = 0
    for (const { sheet } of this.sheetsInfo.values()) used += sheet.countRows() * sheet.countCols()
    return Math.max(this.getMaxCellCount() - used, 0)
  }

  getSheetDimension(id: string): { rowCount: number; colCount: number } {
    const sheet = this.getSheetById(id)
    return { rowCount: sheet?.countRows() ?? 0, colCount: sheet?.countCols() ?? 0 }
  }

  /** By how many rows the sheet may grow. */
  getAvailableRowCount(id: string): number {
    return divide(this.getRemainingCellCount(), this.getSheetDimension(id).colCount)
  }

  getAvailableColCount(id: string): number {
    return divide(this.getRemainingCellCount(), this.getSheetDimension(id).rowCount)
  }

  getAvailableMaxRow(id: string): number {
    return this.getSheetDimension(id).rowCount + this.getAvailableRowCount(id)
  }

  getAvailableMaxCol(id: string): number {
    return this.getSheetDimension(id).colCount + this.getAvailableColCount(id)
  }

  /** Whether the sheet may have that many rows and columns. It never shrinks for it. */
  isDimensionAvailable(id: string, rows: number, cols: number): boolean {
    if (!this.hasSheet(id)) return false
    const { rowCount, colCount } = this.getSheetDimension(id)
    const growth = Math.max(rows, rowCount) * Math.max(cols, colCount) - rowCount * colCount
    return growth === 0 || growth <= this.getRemainingCellCount()
  }

  /** For a new sheet, or for a copy of the given one. */
  isNewSheetAvailable(id?: string): boolean {
    const sheet = id === undefined ? undefined : this.getSheetById(id)
    const needed = sheet
      ? sheet.countRows() * sheet.countCols()
      : DEFAULT_ROW_COUNT * DEFAULT_COL_COUNT
    return needed <= this.getRemainingCellCount()
  }
}

function divide(cells: number, lineLength: number): number {
  return lineLength > 0 ? Math.floor(cells / lineLength) : 0
}
