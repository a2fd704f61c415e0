import type { ReadingBudget } from '../../container/reading-budget.ts'
import { mostColumns } from '../../docx/text-limits.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { mostSpannedRows, spanOf } from '../span-of.ts'
import { cellLook, readWidth, tableProperties, type Width } from './html-table-look.ts'
import type { Attributes, Css } from './html-types.ts'

/** A cell that reaches down into further rows */
interface Span {
  /** how many rows it still reaches into */
  rows: number
  readonly columns: number
  readonly look: readonly XmlElement[]
}

/** What the part of such a cell in a further row takes to be written, read again and drawn, as a number of elements */
const elementsOfPart = 20

/** Gathers an HTML table's cells. In Word files a cell that reaches down has a part in every row. */
export class HtmlTable {
  readonly #properties: XmlElement[]
  readonly #rows: XmlElement[] = []
  #cells: XmlElement[] = []
  #column = 0
  /** by their first column */
  readonly #spans = new Map<number, Span>()
  /** of the columns that say it of all their cells */
  readonly #widths: (Width | undefined)[] = []
  readonly #budget: ReadingBudget

  /** `runsLeft` where the first column is at the right. */
  constructor(attributes: Attributes, css: Css, runsLeft: boolean, budget: ReadingBudget) {
    this.#budget = budget
    const order = runsLeft ? [makeElement('w:bidiVisual')] : []
    this.#properties = [...order, ...tableProperties(attributes, css)]
  }

  addColumn(attributes: Attributes, css: Css): void {
    if (this.#widths.length >= mostColumns) return
    for (let i = spanOf(attributes.span, mostColumns); i > 0; i--)
      this.#widths.push(readWidth(attributes, css))
  }

  /** `ground` is the colour behind the cell. */
  addCell(
    content: readonly XmlElement[],
    attributes: Attributes,
    css: Css,
    ground: string | undefined,
  ): void {
    this.#continueSpans()
    const columns = this.#freeColumns(spanOf(attributes.colspan, mostColumns))
    const rows = spanOf(attributes.rowspan, mostSpannedRows)
    const look = cellLook(attributes, css, ground)
    const usual = columns === 1 ? this.#widths[this.#column] : undefined
    const width = readWidth(attributes, css) ?? usual
    const properties = [...(rows > 1 ? [property('w:vMerge', 'restart')] : []), ...look]
    if (width) properties.push(makeElement('w:tcW', width))
    this.#cells.push(cell(content, columns, properties))
    // Rows below are filled with cells up to this one, which takes time where it stands far to the right.
    if (rows > 1 && this.#column < mostColumns)
      this.#spans.set(this.#column, { rows: rows - 1, columns, look })
    this.#column += columns
  }

  endRow(isHeading = false): void {
    if (this.#cells.length === 0) {
      this.#passRow()
      return
    }
    this.#continueSpans()
    // A row may end before cells that reach down into it.
    const last = Math.max(...this.#spans.keys())
    while (this.#column <= last) {
      const columns = this.#freeColumns(mostColumns)
      this.#cells.push(cell([], columns, []))
      this.#column += columns
      this.#continueSpans()
    }
    const heading = isHeading ? [makeElement('w:tblHeader')] : []
    this.#rows.push(makeElement('w:tr', {}, [makeElement('w:trPr', {}, heading), ...this.#cells]))
    this.#cells = []
    this.#column = 0
  }

  finish(): XmlElement | undefined {
    if (this.#cells.length > 0) this.endRow()
    if (this.#rows.length === 0) return undefined
    return makeElement('w:tbl', {}, [makeElement('w:tblPr', {}, this.#properties), ...this.#rows])
  }

  /** How many columns there are from here on, of those wanted, up to a cell that reaches down. */
  #freeColumns(wanted: number): number {
    let count = 1
    while (count < wanted && !this.#spans.has(this.#column + count)) count++
    return count
  }

  /** Browsers give a row no height that only has parts of the cells above. */
  #passRow(): void {
    for (const [column, span] of this.#spans) this.#shorten(column, span)
  }

  #continueSpans(): void {
    for (;;) {
      const span = this.#spans.get(this.#column)
      if (!span) return
      // The page itself only has the first of these cells. A few letters can ask for millions of others.
      if (!this.#budget.affordElements(elementsOfPart)) {
        this.#spans.clear()
        return
      }
      this.#cells.push(cell([], span.columns, [makeElement('w:vMerge'), ...span.look]))
      this.#shorten(this.#column, span)
      this.#column += span.columns
    }
  }

  #shorten(column: number, span: Span): void {
    span.rows--
    if (span.rows === 0) this.#spans.delete(column)
  }
}

function cell(
  content: readonly XmlElement[],
  columns: number,
  others: readonly XmlElement[],
): XmlElement {
  const properties = columns > 1 ? [property('w:gridSpan', columns), ...others] : others
  const blocks = content.length > 0 ? content : [makeElement('w:p')]
  return makeElement('w:tc', {}, [makeElement('w:tcPr', {}, properties), ...blocks])
}
