import { columnWidth, roomForDigits } from '../../xlsx/sheets/columns.ts'
import { measureDigit } from '../../xlsx/sheets/digit-width.ts'
import type { FontRecord } from '../font-record.ts'
import { colCount, rowCount } from '../sheet-size.ts'

/** The widths of columns or the heights of rows, in px. */
class LineSizes {
  readonly #count: number
  readonly #own = new Map<number, number>()
  #usual: number
  /** worked out when they are first asked for, and anew after a change */
  #starts: Float64Array | undefined

  constructor(count: number, usual: number) {
    this.#count = count
    this.#usual = usual
  }

  /** the size of lines that have none of their own */
  set usual(size: number) {
    this.#usual = size
    this.#starts = undefined
  }

  set(line: number, size: number): void {
    this.#own.set(line, size)
    this.#starts = undefined
  }

  sizeOf(line: number): number {
    return this.#own.get(line) ?? this.#usual
  }

  startOf(line: number): number {
    this.#starts ??= this.#findStarts()
    return this.#starts[Math.min(line, this.#count)]!
  }

  #findStarts(): Float64Array {
    const starts = new Float64Array(this.#count + 1)
    for (let line = 0; line < this.#count; line++) {
      starts[line + 1] = starts[line]! + this.sizeOf(line)
    }
    return starts
  }
}

/** how many digits columns have room for where the file says nothing */
export const usualDigits = 8
/** px: 12.75 pt */
const usualHeight = 17

/** Where the cells of a sheet are: drawings have their places in shares of cells. */
export class CellGrid {
  readonly #digitWidth: number
  readonly columns: LineSizes
  readonly rows = new LineSizes(rowCount, usualHeight)

  /** `font` is the first one of the workbook. */
  constructor(font: FontRecord | undefined) {
    this.#digitWidth = measureDigit({ n: font?.name, sz: font?.size })
    this.columns = new LineSizes(colCount, roomForDigits(usualDigits, this.#digitWidth))
  }

  /** Makes the usual columns as wide as so many digits with some air around them. */
  setUsualRoom(digits: number): void {
    this.columns.usual = roomForDigits(digits, this.#digitWidth)
  }

  /** Makes the usual columns exactly as wide as so many digits. */
  setUsualWidth(digits: number): void {
    this.columns.usual = columnWidth(digits, this.#digitWidth)
  }

  setWidths(first: number, last: number, digits: number): void {
    const width = columnWidth(digits, this.#digitWidth)
    for (let col = first; col <= Math.min(last, colCount - 1); col++) this.columns.set(col, width)
  }
}
