import { mostCopied } from '#common/copying/most-copied.ts'
import { runToEnd } from '#common/waiting/run-in-slices.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { sortedIndexOf } from '../../shared/sorted-search.ts'
import { isError } from '../../syntax/error-values.ts'
import { writeCell } from './cell-markup.ts'
import { CopiedCells } from './copied-cells.ts'
import { type CopiedDrawing, type DrawingPlaces, placeDrawings } from './drawing-places.ts'
import { SharedLines } from './shared-lines.ts'

/** Cells that are copied with their look. More take longer than browsers wait: the clipboard then gets their texts alone. */
const mostStyledCells = 100_000
/** Letters in cells that are copied with their look. */
const mostStyledLetters = 5_000_000
/** Letters of markup that is copied: thousands of parts in one cell may each have their own look. */
const mostMarkup = 40_000_000

/** The rule for `br` has spreadsheet programs keep the lines of a cell in one cell. */
const rules =
  '<style type="text/css"><!--td {border: 1px solid #ccc;}br {mso-data-placement:same-cell;}--></style>'
/** By convention, the table doesn't say that its sheet runs from right to left: only its texts do. */
const tableStyle =
  'border-collapse:collapse;border:none;table-layout:fixed;color:#000000;font-size:10pt;'

export interface ExportedTable {
  readonly text: string
  /** not for a very large range */
  readonly html: string | undefined
}

export interface ExportOptions {
  /** between the rows of the text */
  readonly newline: string
  /** where links lead that the host's own app opens */
  readonly baseUrl?: string | undefined
  /** Those among the cells. */
  readonly drawings?: readonly CopiedDrawing[]
}

/** A range of cells as other programs take it. Hidden rows and columns are left out. */
export class ClipboardTableExport {
  readonly #sheet: Sheet
  readonly #range: SheetRange
  readonly #cells: CopiedCells
  readonly #drawings: DrawingPlaces
  readonly #options: ExportOptions

  constructor(sheet: Sheet, range: SheetRange, options: ExportOptions) {
    this.#sheet = sheet
    this.#range = range
    this.#drawings = placeDrawings(sheet, range, options.drawings ?? [])
    const joined = this.#drawings.inside.map(place => place.range)
    this.#cells = new CopiedCells(sheet, range, joined)
    this.#options = options
  }

  output(): ExportedTable {
    return runToEnd(this.write())
  }

  /** As `output`, row by row. */
  *write(): Generator<undefined, ExportedTable> {
    const text = yield* this.#writeText()
    const isLarge = this.#cells.count > mostStyledCells || text.length > mostStyledLetters
    return { text, html: isLarge ? undefined : yield* this.#writeHtml() }
  }

  /** What the cells show, with a tab between them. */
  *#writeText(): Generator<undefined, string> {
    const { rows, cols } = this.#cells
    const { newline } = this.#options
    const lines: string[] = []
    let letters = 0
    for (const row of rows.keys()) {
      const line = cols.map((_, col) => this.#getText(row, col)).join('\t')
      letters += line.length
      if (letters > mostCopied.text) throw new Error('The cells hold more text than can be copied.')
      lines.push(line)
      yield
    }
    const text = lines.join(newline)
    // An empty text would leave the clipboard as it was.
    return text === '' && this.#cells.count === 1 ? newline : text
  }

  #getText(rowPlace: number, colPlace: number): string {
    const cell = this.#cells.at(rowPlace, colPlace)
    if (cell.rowPlace !== rowPlace || cell.colPlace !== colPlace) return ''
    const text = this.#sheet.renderCache?.readCellText(cell.source.row, cell.source.col) ?? ''
    // Other texts are copied as they stand, so a tab in one begins another cell where it is pasted.
    return text.includes('\n') ? `"${text.replaceAll('"', '""')}"` : text
  }

  /** Undefined where it would be too long. */
  *#writeHtml(): Generator<undefined, string | undefined> {
    const sheet = this.#sheet
    const { rows, cols } = this.#cells
    // Pivot tables style only the cells that are asked for.
    sheet.getWorkbook().getPivotTableManager().calcRenderRanges(sheet.sheetId, [this.#range])
    const widths = cols.map(col => `<col style="width: ${sheet.getColWidth(col)}px">`)
    const lines = new SharedLines(sheet, this.#cells)
    const { inside, above, below } = this.#drawings
    const drawings = new Map(inside.map(({ range, markup }) => [keyOf(range.from), markup]))
    const written: string[] = []
    let length = 0
    for (const [rowPlace, row] of rows.entries()) {
      const cells = Array.from(this.#cells.listRow(rowPlace), cell =>
        writeCell(sheet, cell, {
          place: { row, col: cols[cell.colPlace]! },
          value: this.#getValue(cell.source),
          css: lines.cssOf(cell),
          drawings: drawings.get(keyOf(cell.source)),
          baseUrl: this.#options.baseUrl,
        }),
      )
      const line = `<tr style="height: ${sheet.getRowHeight(row)}px">${cells.join('')}</tr>`
      length += line.length
      if (length > mostMarkup) return undefined
      written.push(line)
      yield
    }
    return (
      `${rules}${above}<table border="1" style="${tableStyle}">` +
      `<colgroup>${widths.join('')}</colgroup><tbody>${written.join('')}</tbody></table>${below}`
    )
  }

  /** A cell that a formula elsewhere fills has a value only where that formula isn't copied too. */
  #getValue({ row, col }: Coord): CellValue | undefined {
    const sheet = this.#sheet
    const value = sheet.getDataAtCell(row, col)
    const filled = isEmptyValue(value) ? sheet.getSpillRange(row, col) : null
    if (!filled || this.#isCopied(filled.getTopLeftCorner())) return value
    const result = getFirstValue(sheet.getCellFormulaValue(row, col))
    return isError(result) ? result.message : (result as CellValue)
  }

  #isCopied({ row, col }: Coord): boolean {
    const { rows, cols } = this.#cells
    return sortedIndexOf(rows, row) !== -1 && sortedIndexOf(cols, col) !== -1
  }
}

const keyOf = ({ row, col }: Coord): string => `${row} ${col}`
