import type { ReadingBudget } from '../../container/reading-budget.ts'
import { deepestTable } from '../../docx/text-limits.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeTable, type TableRow } from './make-table.ts'
import { RowFormat } from './row-format.ts'

interface OpenTable {
  /**
   * The look of the row that is being filled. Files describe a row before its cells, behind them or both, and may leave it
   * out for one that looks like the row before.
   */
  format: RowFormat
  rows: TableRow[]
  /** the finished cells of that row */
  cells: XmlElement[][]
  /** what stands in the cell that is being filled */
  blocks: XmlElement[]
}

/** Ends the cell and the row that are being filled, if there are any. */
function closeRow(table: OpenTable): void {
  if (table.blocks.length > 0) table.cells.push(table.blocks)
  if (table.cells.length > 0) table.rows.push({ format: table.format, cells: table.cells })
  table.cells = []
  table.blocks = []
}

/**
 * Gathers paragraphs and, at their depth, the cells and rows that they stand in. A table ends where
 * something comes that lies outside of it. A `depth` is the number of tables around something: 0 for what stands in none.
 */
export class BlockStack {
  readonly #blocks: XmlElement[] = []
  readonly #tables: OpenTable[] = []
  readonly #colors: readonly (string | undefined)[]
  readonly #budget: ReadingBudget

  constructor(colors: readonly (string | undefined)[], budget: ReadingBudget) {
    this.#colors = colors
    this.#budget = budget
  }

  add(block: XmlElement, depth: number): void {
    this.#reach(depth)
    const table = this.#tables.at(-1)
    ;(table?.blocks ?? this.#blocks).push(block)
  }

  /** Gives the look of the row that is being filled, for the caller to change. */
  startRowFormat(depth: number): RowFormat {
    const format = new RowFormat()
    this.#reach(Math.max(depth, 1))
    this.#tables.at(-1)!.format = format
    return format
  }

  endCell(depth: number): void {
    this.#reach(Math.max(depth, 1))
    const table = this.#tables.at(-1)!
    table.cells.push(table.blocks)
    table.blocks = []
  }

  endRow(depth: number): void {
    this.#reach(Math.max(depth, 1))
    closeRow(this.#tables.at(-1)!)
  }

  /** All blocks. Nothing comes after it. */
  finish(): XmlElement[] {
    this.#reach(0)
    return this.#blocks
  }

  #reach(depth: number): void {
    const target = Math.min(depth, deepestTable)
    while (this.#tables.length > target) {
      const table = this.#tables.pop()!
      closeRow(table)
      const outer = this.#tables.at(-1)
      const blocks = outer?.blocks ?? this.#blocks
      if (table.rows.length > 0) {
        blocks.push(makeTable(table.rows, outer !== undefined, this.#colors, this.#budget))
      }
    }
    while (this.#tables.length < target) {
      this.#tables.push({ format: new RowFormat(), rows: [], cells: [], blocks: [] })
    }
  }
}
