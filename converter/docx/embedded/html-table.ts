/*
 * Builds a `w:tbl` from HTML cells that are handed over in reading order. `addCell` puts a cell at
 * the current column, `endRow` closes the row, and `finish` gives the table. All of them work on
 * one column counter and on the spans of cells from rows above, which are looked up by that
 * counter. An instance therefore serves one table, and the calls must follow the order of the
 * page.
 */
import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { property } from './word-elements.ts'

interface Span {
  /** how many rows it still reaches into */
  rows: number
  readonly columns: number
}

/** Gathers an HTML table's cells. In Word files a cell that reaches down has a part in every row. */
export class HtmlTable {
  readonly #hasBorders: boolean
  /** px between a cell's edges and its text, where the page says it */
  readonly #padding: number | undefined
  readonly #rows: XmlElement[] = []
  #cells: XmlElement[] = []
  /**
   * Counts columns, not cells: after a cell with `columns` 3 it is 3 further.
   */
  #column = 0
  /** by their first column */
  readonly #spans = new Map<number, Span>()

  constructor(hasBorders: boolean, padding: number | undefined) {
    this.#hasBorders = hasBorders
    this.#padding = padding
  }

  /** `width` in px, 0 when the page doesn't say it */
  addCell(content: readonly XmlElement[], columns: number, rows: number, width: number): void {
    // Has to come first: where "c" of the row above reaches down in column 0, its part goes there
    // and the new cell to column 1.
    this.#continueSpans()
    const properties = rows > 1 ? [property('w:vMerge', 'restart')] : []
    if (width > 0) {
      const twips = String(Math.round(twipsFromPx(width)))
      properties.push(makeElement('w:tcW', { 'w:w': twips, 'w:type': 'dxa' }))
    }
    this.#cells.push(cell(content, columns, properties))
    // One less, as this row already has the cell itself. Stored before the column moves on, since
    // the parts below are looked up by the cell's first column.
    if (rows > 1) this.#spans.set(this.#column, { rows: rows - 1, columns })
    this.#column += columns
  }

  endRow(): void {
    // Cells from above may also reach down to the right of the row's last cell.
    this.#continueSpans()
    if (this.#cells.length > 0) this.#rows.push(makeElement('w:tr', {}, this.#cells))
    this.#cells = []
    this.#column = 0
  }

  finish(): XmlElement | undefined {
    // The last row may still be open, as pages can leave out its end tag.
    this.endRow()
    if (this.#rows.length === 0) return undefined
    const sides = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
    const borders = sides.map(side =>
      makeElement(`w:${side}`, { 'w:val': 'single', 'w:sz': '4', 'w:color': '808080' }),
    )
    const properties = this.#hasBorders ? [makeElement('w:tblBorders', {}, borders)] : []
    // A padding of 0 is written too; only an undefined one leaves the usual margins.
    if (this.#padding !== undefined) {
      const room = { 'w:w': String(twipsFromPx(this.#padding)), 'w:type': 'dxa' }
      const margins = ['w:left', 'w:right'].map(side => makeElement(side, room))
      properties.push(makeElement('w:tblCellMar', {}, margins))
    }
    return makeElement('w:tbl', {}, [makeElement('w:tblPr', {}, properties), ...this.#rows])
  }

  #continueSpans(): void {
    // Goes on until a column has no span, so cells side by side are all continued. With `rowspan`
    // 3 the count starts at 2, and the second part removes the span, which frees the column for
    // the next row.
    for (;;) {
      const span = this.#spans.get(this.#column)
      if (!span) return
      // A `w:vMerge` without a value continues the cell above.
      this.#cells.push(cell([], span.columns, [makeElement('w:vMerge')]))
      span.rows--
      if (span.rows === 0) this.#spans.delete(this.#column)
      this.#column += span.columns
    }
  }
}

function cell(
  content: readonly XmlElement[],
  columns: number,
  others: readonly XmlElement[],
): XmlElement {
  const properties = columns > 1 ? [property('w:gridSpan', columns), ...others] : others
  // Word requires a paragraph in every cell, even an empty one.
  const blocks = content.length > 0 ? content : [makeElement('w:p')]
  return makeElement('w:tc', {}, [makeElement('w:tcPr', {}, properties), ...blocks])
}
