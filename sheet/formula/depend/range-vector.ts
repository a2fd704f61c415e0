/*
 * Lets functions read a range lazily, one cell at a time, by sheet coordinates. The row, column
 * and block classes turn their own indexes or offsets into such coordinates, and the values come
 * through `getCellValue`. Until a live vector item is attached, each read is made for the item of
 * the context; after that the shared item is the reader and holds the values.
 */
import type { CellRangeRef } from '../../syntax/references.ts'
import { keepNullReading, type ReadingOptions } from '../evaluate/reading-options.ts'
import type {
  BlockVector,
  EvalItem,
  LineVector,
  ReadingContext,
} from '../evaluate/workbook-access.ts'
import type { VectorIndexes } from '../functions/vector-indexes.ts'
import type { HeldCells } from './held-cells.ts'
import type { VectorItem } from './vector-item.ts'

/** Reads a cell for whoever shall depend on what is read. */
export type ReadCell = (
  row: number,
  col: number,
  reader: EvalItem | undefined,
  options: ReadingOptions,
) => unknown

/** A range as functions see it: cells are read when they are asked for. */
export class RangeVector {
  protected readonly top: number
  protected readonly left: number
  protected readonly height: number
  protected readonly width: number
  readonly #read: ReadCell
  readonly #context: ReadingContext
  readonly #options: ReadingOptions
  readonly #range: CellRangeRef
  readonly #heldCells: HeldCells
  #item: VectorItem | null = null

  constructor(
    range: CellRangeRef,
    read: ReadCell,
    context: ReadingContext,
    options: ReadingOptions,
    heldCells: HeldCells,
  ) {
    const { from, to } = range
    this.#range = range
    this.#heldCells = heldCells
    this.top = from.row
    this.left = from.col
    // Both ends belong to the range: rows 2 to 4 give 4 - 2 + 1 = 3.
    this.height = to.row - from.row + 1
    this.width = to.col - from.col + 1
    this.#read = read
    this.#context = context
    this.#options = options
  }

  get indexes(): VectorIndexes | undefined {
    return this.#item?.indexes
  }

  /** From then on values are taken from the item, and kept there for all who read the range. */
  setVectorItem(item: VectorItem): void {
    this.#item = item
  }

  getCellValue(row: number, col: number): unknown {
    const item = this.#item
    // Checked at every read, so that a vector whose item is no longer live goes back to reading
    // for its own formula.
    if (!item?.isLive) return this.#read(row, col, this.#context.item, this.#options)
    // All readers share the values, whatever they make of an empty cell.
    const value = item.getValueAt(row - this.top, col - this.left, () =>
      this.#read(row, col, item, keepNullReading),
    )
    // The shared value stays null for an empty cell, so each reader turns it into an empty text by
    // its own options.
    return value === null && !this.#options.keepNull ? '' : value
  }

  isSparse(): boolean {
    return this.#heldCells.isSparse(this.#range)
  }

  forEachHeldCell(visit: (row: number, col: number) => void): void {
    const tried = this.#context.preValidateCell
    // It may be an empty cell for which a value is tried.
    if (tried) forEachCell(this.#range, visit)
    else this.#heldCells.forEachCell(this.#range, visit)
  }

  /**
   * While a value is tried, the row comes back unchanged, so that no row is skipped as empty.
   */
  findHeldRow(row: number, step: 1 | -1): number {
    return this.#context.preValidateCell ? row : this.#heldCells.findRow(row, step)
  }

  getSize(): number {
    return this.height * this.width
  }
}

function forEachCell({ from, to }: CellRangeRef, visit: (row: number, col: number) => void): void {
  for (let row = from.row; row <= to.row; row++) {
    for (let col = from.col; col <= to.col; col++) visit(row, col)
  }
}

/**
 * Indexes count from the left edge: where `left` is 3, index 2 reads column 5 of the top row.
 */
export class RowVectorSource extends RangeVector implements LineVector {
  getLength(): number {
    return this.width
  }

  getValue(index: number): unknown {
    return this.getCellValue(this.top, this.left + index)
  }

  getStartOffset(): number {
    return this.left
  }
}

export class ColVectorSource extends RangeVector implements LineVector {
  getLength(): number {
    return this.height
  }

  getValue(index: number): unknown {
    return this.getCellValue(this.top + index, this.left)
  }

  getStartOffset(): number {
    return this.top
  }
}

/**
 * The length is in rows, not cells: 3 rows of 2 columns have length 3 but size 6.
 */
export class RangeVector2D extends RangeVector implements BlockVector {
  getLength(): number {
    return this.height
  }

  getWidth(): number {
    return this.width
  }

  getHeight(): number {
    return this.height
  }

  getRowOffset(): number {
    return this.top
  }

  getColOffset(): number {
    return this.left
  }
}
