import { isRichTextJSON } from '../style/rich-text.ts'
import type { StyleManager } from '../style/style-manager.ts'
import type { CellJson } from '../workbook/snapshot.ts'
import type { CellModel } from './cell-model.ts'
import { readLineIndex, sheetLimits } from './sheet-limits.ts'

/** A row as a snapshot has it, which no cell has been asked for yet. */
interface UnreadRow {
  /** By column */
  readonly cells: Readonly<Record<string, CellJson | null>>
  readonly styles: StyleManager
}

/**
 * The cells of one row by column; columns without a cell are holes, or undefined once their cell has gone. A row that
 * comes from a file stays as it is until someone asks for its cells: of a large sheet few are ever looked at.
 */
export class RowCells {
  #cells: (CellModel | undefined)[] | undefined
  #unread: UnreadRow | undefined

  constructor(unread?: UnreadRow) {
    this.#unread = unread
  }

  get cells(): (CellModel | undefined)[] {
    this.#cells ??= this.#readCells()
    return this.#cells
  }

  addCell(col: number, cell: CellModel): void {
    this.cells[col] = cell
  }

  getCell(col: number): CellModel | undefined {
    return this.cells[col]
  }

  /** One more than the last column that has, or once had, a cell. */
  getColLength(): number {
    return this.cells.length
  }

  forEach(visit: (cell: CellModel, col: number) => void): void {
    // Passes holes by without looking at each, which matters where a cell stands far to the right.
    this.cells.forEach((cell, col) => {
      if (cell) visit(cell, col)
    })
  }

  /** Visits the cells that hold a plain text, and makes none for it. */
  forEachText(visit: (text: string, col: number, xfId: number) => void): void {
    const json = this.#unread?.cells
    if (!json) {
      this.forEach(({ value, xfId }, col) => {
        if (typeof value === 'string') visit(value, col, xfId)
      })
      return
    }
    for (const key in json) {
      const entry = json[key]
      if (typeof entry?.v !== 'string') continue
      const col = readLineIndex(key, sheetLimits.cols)
      if (col !== -1) visit(entry.v, col, entry.s ?? 0)
    }
  }

  #readCells(): (CellModel | undefined)[] {
    const cells: (CellModel | undefined)[] = []
    if (!this.#unread) return cells
    const { cells: json, styles } = this.#unread
    this.#unread = undefined
    // `for…in` makes no list of the keys, which would be work for each cell.
    for (const key in json) {
      const entry = json[key]
      const col = readLineIndex(key, sheetLimits.cols)
      if (entry && col !== -1) cells[col] = readCell(styles, entry)
    }
    return cells
  }
}

function readCell(styles: StyleManager, { s = 0, v = null, n, r, k, b }: CellJson): CellModel {
  const cell = styles.createRefCell(isRichTextJSON(v) ? styles.createRichText(v) : v, s)
  if (n) cell.note = n
  if (r !== undefined) cell.setProperty('storedResult', r)
  if (k) cell.setProperty('keepsResult', true)
  if (b) cell.setProperty('block', b)
  return cell
}
