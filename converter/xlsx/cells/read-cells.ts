import { joinLines } from '#common/text/join-lines.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { CellPicture } from '../drawings/cell-pictures.ts'
import type { RowJson } from '../sheet-json.ts'
import { type CellEntry, storedNumber } from './cell-values.ts'
import { type CellSource, EntryReader } from './entry-reader.ts'
import { RowHeight } from './row-height.ts'
import type { CellVisitor, StoredCell } from './scan-cells.ts'
import type { SettledCell } from './settled-cell.ts'
import { keepResult } from './stored-results.ts'
import type { Tag } from './tag-scanner.ts'

const zero = '0'.charCodeAt(0)
const letterA = 'A'.charCodeAt(0)

export type CellTable = Record<number, Record<number, CellEntry>>

/** What cells need to know of their sheet. */
export interface SheetLook {
  readonly name: string
  readonly rowHeight?: number | undefined
  readonly isRowHeightFixed?: boolean
  readonly hidesZeros?: boolean
  /** Line breaks are seen also in cells that don't wrap. */
  readonly writerShowsBreaks?: boolean
}

/** The budget is asked for so many cells together. */
const countedAtOnce = 4096

/** Takes in the rows and cells of one sheet as they come. */
export class CellReader implements CellVisitor {
  readonly cells: CellTable = {}
  readonly rows: Record<number, RowJson> = {}
  /** Counts, not indexes. */
  rowCount = 0
  colCount = 0

  readonly #source: CellSource
  readonly #entries: EntryReader
  #row = -1
  #col = -1
  #line: Record<number, CellEntry> = {}
  /** Whether `#line` is in the table, which rows without cells stay out of. */
  #hasCells = false
  /** cells so far */
  #count = 0
  readonly #height: RowHeight
  /** The cells of the row that have line breaks, but don't wrap. */
  #broken: CellEntry[] = []
  /** Hears of each number that a cell shows, also as the stored result of a formula. */
  readonly #onNumber: ((row: number, col: number, value: number) => void) | undefined

  constructor(
    source: CellSource,
    {
      name,
      rowHeight,
      isRowHeightFixed = false,
      hidesZeros = false,
      writerShowsBreaks = false,
    }: SheetLook,
    onNumber?: (row: number, col: number, value: number) => void,
  ) {
    this.#source = source
    this.#entries = new EntryReader(source, { name, hidesZeros })
    this.#height = new RowHeight({
      height: rowHeight,
      isFixed: isRowHeightFixed,
      fontSize: source.usualFontSize,
      writerShowsBreaks,
    })
    this.#onNumber = onNumber
  }

  /** The cells that show the stored results of formulas. */
  get settled(): readonly SettledCell[] {
    return this.#entries.settled
  }

  get pictures(): readonly CellPicture[] {
    return this.#entries.pictures
  }

  startRow(tag: Tag): void {
    const number = Number(tag.attribute('r'))
    this.#row = number >= 1 && number <= sheetLimits.rows ? number - 1 : this.#row + 1
    this.#col = -1
    this.#startLine()
    this.#entries.startRow(this.#row)
    const row = this.#readRow(tag)
    if (row) {
      this.rows[this.#row] = row
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    this.#height.startRow(tag)
  }

  endRow(): void {
    if (this.#broken.length > 0) this.#joinLines()
    const h = this.#height.px
    if (h) this.rows[this.#row] = { ...this.rows[this.#row], h }
  }

  /** Most programs show texts that don't wrap in one line, also those with line breaks. */
  #joinLines(): void {
    if (!this.#height.showsBreaks) {
      for (const entry of this.#broken) entry.v = joinLines(String(entry.v))
    }
    this.#broken = []
  }

  #readRow(tag: Tag): RowJson | undefined {
    const isOn = (name: string) => readFlag(tag.attribute(name))
    const level = Number(tag.attribute('outlineLevel'))
    const row: RowJson = {
      ...((isOn('hidden') || Number(tag.attribute('ht') ?? 1) === 0) && { hidden: true }),
      ...(isOn('customFormat') && { s: this.#source.styles.idOf(tag.attribute('s')) }),
      ...(level > 0 && { outlineLevel: level }),
      ...(isOn('collapsed') && { collapse: true }),
    }
    return Object.keys(row).length ? row : undefined
  }

  cell(stored: StoredCell): void {
    if (++this.#count % countedAtOnce === 0) this.#source.budget.addElements(countedAtOnce)
    this.#place(stored.ref)
    if (this.#row >= sheetLimits.rows || this.#col >= sheetLimits.cols) return
    const entry = this.#entries.read(stored, this.#row, this.#col)
    if (entry.v !== undefined || stored.formula) {
      const format = this.#source.styles.formatOf(entry.s)
      this.#height.addCell(format, entry.v ?? '')
      const isText = typeof entry.v === 'string' && !this.#source.isEditable
      if (isText && !format.alignment.w && String(entry.v).includes('\n')) this.#broken.push(entry)
    }
    if (!this.#hasCells) {
      this.#hasCells = true
      this.cells[this.#row] = this.#line
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    // Results that count days from 1904 would have to be converted first.
    if (this.#source.computesAll && !this.#source.from1904) keepResult(entry, stored, this.#source)
    this.#line[this.#col] = entry
    this.colCount = Math.max(this.colCount, this.#col + 1)
    const number = this.#onNumber && storedNumber(stored)
    if (number !== undefined) this.#onNumber?.(this.#row, this.#col, number)
  }

  /** Reads a label such as "B3". */
  #place(ref: string | undefined): void {
    this.#col++
    if (!ref) return
    let row = 0
    let col = 0
    for (let at = 0; at < ref.length; at++) {
      const code = ref.charCodeAt(at)
      // The lower five bits of a letter are its place in the alphabet, whatever its case.
      if (code >= letterA) col = col * 26 + (code & 31)
      else if (code >= zero) row = row * 10 + code - zero
    }
    if (col > 0) this.#col = col - 1
    // A cell that names another row than the one it stands in.
    if (row > 0 && row - 1 !== this.#row) {
      this.#row = row - 1
      this.#startLine()
    }
  }

  #startLine(): void {
    const known = this.cells[this.#row]
    this.#line = known ?? {}
    this.#hasCells = known !== undefined
  }
}
