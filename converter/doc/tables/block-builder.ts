import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { placedByFrames } from './framed-row.ts'
import { areOfOneTable, type RowFormat } from './row-format.ts'
import { type TableRow, tableElement } from './table-element.ts'

/** What a paragraph is to the tables around it. */
export interface BlockPlace {
  /** how many tables it stands in */
  readonly depth: number
  readonly endsCell: boolean
  /** of the row that it ends; it has no text then */
  readonly row?: RowFormat
}

interface OpenTable {
  rows: TableRow[]
  /** the finished cells of the row that is read */
  cells: XmlElement[][]
  /** those of the cell that is read */
  blocks: XmlElement[]
}

/** Old files have no tables, only paragraphs that stand in some: puts them into cells, rows and tables. */
export class BlockBuilder {
  readonly #blocks: XmlElement[] = []
  readonly #open: OpenTable[] = []

  add(paragraph: XmlElement, { depth, endsCell, row }: BlockPlace): void {
    while (this.#open.length > depth) this.#closeTable()
    while (this.#open.length < depth) this.#open.push({ rows: [], cells: [], blocks: [] })
    const table = this.#open.at(-1)
    if (!table) this.#blocks.push(paragraph)
    else if (row) {
      const placed = placedByFrames(row, [...table.cells, table.blocks])
      const last = table.rows.at(-1)?.format
      if (last && !areOfOneTable(last, placed)) this.#writeRows(table, this.#open.at(-2))
      endRow(table, placed)
    } else {
      table.blocks.push(paragraph)
      if (endsCell) endCell(table)
    }
  }

  finish(): XmlElement[] {
    while (this.#open.length > 0) this.#closeTable()
    return this.#blocks
  }

  #closeTable(): void {
    const table = this.#open.pop()!
    endRow(table, undefined)
    this.#writeRows(table, this.#open.at(-1))
  }

  #writeRows(table: OpenTable, around: OpenTable | undefined): void {
    const blocks = around?.blocks ?? this.#blocks
    if (table.rows.length > 0) blocks.push(tableElement(table.rows, around !== undefined))
    table.rows = []
  }
}

function endCell(table: OpenTable): void {
  // A cell that ends with a table has an empty paragraph below it.
  if (table.blocks.at(-1)?.name !== 'w:p') table.blocks.push(makeElement('w:p'))
  table.cells.push(table.blocks)
  table.blocks = []
}

function endRow(table: OpenTable, format: RowFormat | undefined): void {
  if (table.blocks.length > 0) endCell(table)
  if (table.cells.length > 0) table.rows.push({ cells: table.cells, format })
  table.cells = []
}
