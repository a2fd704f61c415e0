import { sheetLimits } from '../cells/sheet-limits.ts'

/** The first row and column after a cell that spans several. */
interface SpanEnd {
  readonly row: number
  readonly col: number
}

/** Visits the cells of an HTML table and tells each its place in a sheet. */
export class HtmlTableWalker {
  readonly dom: HTMLTableElement | null
  /** As far as any cell reaches. */
  maxRowCount = 0
  maxColCount = 0

  constructor(table: HTMLTableElement | null) {
    this.dom = table
  }

  run(): void {
    /** By the column in which the spanning cell begins. */
    const spans = new Map<number, SpanEnd>()
    for (const [row, element] of Array.from(this.dom?.rows ?? []).entries()) {
      if (this.onRow(element) === false) break
      let col = 0
      for (const cell of element.cells) {
        if (cell.style.display === 'none') continue
        for (let span = spans.get(col); span && row < span.row; span = spans.get(col)) {
          col = span.col
        }
        if (col >= sheetLimits.cols || this.onCell(cell, row, col) === false) break
        const { rowSpan, colSpan } = this.getSpans(cell, row, col)
        if (rowSpan > 1 || colSpan > 1) spans.set(col, { row: row + rowSpan, col: col + colSpan })
        col += colSpan
      }
    }
  }

  /** False ends the walk. */
  onRow(_row: HTMLTableRowElement): false | undefined {
    return undefined
  }

  /** False ends the row. */
  onCell(cell: HTMLTableCellElement, row: number, col: number): false | undefined {
    const { rowSpan, colSpan } = this.getSpans(cell, row, col)
    this.maxRowCount = Math.max(this.maxRowCount, row + rowSpan)
    this.maxColCount = Math.max(this.maxColCount, col + colSpan)
    return undefined
  }

  /** A page may write any number; as in a browser, a cell ends with its table, and here with the sheet. */
  protected getSpans(cell: HTMLTableCellElement, row: number, col: number) {
    const rowsLeft = (this.dom?.rows.length ?? 0) - row
    return {
      // 0 means all the rows that follow.
      rowSpan: Math.min(cell.rowSpan || rowsLeft, rowsLeft),
      colSpan: Math.min(cell.colSpan, sheetLimits.cols - col),
    }
  }
}
