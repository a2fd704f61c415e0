import type { Node } from '#office/model/nodes/node.ts'
import type { BorderSide, CellBorder, TableCellState } from '../node-state.ts'

/** What a scan found out about a row. */
export interface RowRecord {
  readonly row_index: number
  readonly node: Node
  /** the row's state may differ from the record */
  dirty: boolean
  /**
   * px: those at the row's two ends, and the widest above and below any cell that is seen in it. A merged cell counts in all
   * of its rows: a page may end above each, and cuts the cell there.
   */
  readonly border: Record<BorderSide, number>
}

type CellPlace = Pick<
  TableCellState,
  'row_index' | 'col_index' | 'display' | 'hidden' | 'view_rowspan' | 'view_colspan' | 'covered_idx'
>

/** What a scan found out about a cell. */
export interface CellRecord extends CellPlace {
  readonly node: Node
  /** the cell's state may differ from the record */
  dirty: boolean
  /** Complete once the scan is done. */
  readonly border: Partial<Record<BorderSide, CellBorder>>
  /** px from the table's left edge */
  left: number
  /** px */
  width: number
}

/**
 * The records of a table's rows and cells, while it is scanned and its state is updated. Rows may have
 * different numbers of cells.
 */
export class TableCellGrid {
  readonly #rows: readonly RowRecord[]
  /** where each row begins among the cells, and the end of the last */
  readonly #starts: readonly number[]
  readonly #cells: (CellRecord | undefined)[]

  constructor(table: Node) {
    const starts = [0]
    this.#rows = table.getContent().map((node, row_index) => {
      starts.push(starts[row_index]! + node.childCount)
      return { row_index, node, dirty: false, border: { left: 0, top: 0, right: 0, bottom: 0 } }
    })
    this.#starts = starts
    this.#cells = Array(starts.at(-1)!).fill(undefined)
  }

  getRowCount(): number {
    return this.#rows.length
  }

  getCellCount(row: number): number {
    return this.#rows[row]?.node.childCount ?? 0
  }

  getRow(row: number): RowRecord | undefined {
    return this.#rows[row]
  }

  getCell(row: number, column: number): CellRecord | undefined {
    return column < this.getCellCount(row) ? this.#cells[this.#starts[row]! + column] : undefined
  }

  /** The place must be one of the table's cells. */
  setCell(row: number, column: number, record: CellRecord): void {
    this.#cells[this.#starts[row]! + column] = record
  }

  /** The drawn cell that covers the hidden one. */
  getCovering({ covered_idx }: CellRecord): CellRecord | undefined {
    return covered_idx ? this.getCell(covered_idx.row_index, covered_idx.col_index) : undefined
  }

  /** The drawn cells that are seen in a row, also those that reach into it from above. */
  forEachCellSeenIn(row: number, visit: (record: CellRecord, column: number) => void): void {
    for (let column = 0; column < this.getCellCount(row); column++) {
      const record = this.getCell(row, column)!
      const seen = record.hidden ? this.getCovering(record)! : record
      if (seen.col_index === column) visit(seen, column)
    }
  }

  /** Row by row, until a call gives something true. */
  forEachRow(visit: (record: RowRecord, row: number) => unknown): void {
    this.#rows.some((record, row) => visit(record, row))
  }

  /** Row by row, until a call gives something true. */
  forEachCell(visit: (record: CellRecord, row: number, column: number) => unknown): void {
    for (const record of this.#cells) {
      if (record && visit(record, record.row_index, record.col_index)) return
    }
  }
}
