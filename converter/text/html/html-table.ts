import type { ReadingBudget } from '../../container/reading-budget.ts'
import { wholeNumber } from '../../docx/property-values.ts'
import { mostColumns } from '../../docx/text-limits.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import { plainGround, property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { cssOfSize, cssSide, cssSides, readCssLength, readCssShare } from '../css-length.ts'
import { spanOf } from '../span-of.ts'
import { readHtmlBorder } from './html-border.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'

/** that a cell reaches down into; browsers go no further */
const mostRows = 65_534

/** The attributes of `w:tblW` or `w:tcW`: 1/20 pt, or a share in fiftieths of a percent */
type Width = { readonly 'w:w': number; readonly 'w:type': 'dxa' | 'pct' }

/** A cell that reaches down into further rows */
interface Span {
  /** how many rows it still reaches into */
  rows: number
  readonly columns: number
  readonly look: readonly XmlElement[]
}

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
    const rows = spanOf(attributes.rowspan, mostRows)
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
    this.#continueSpans()
    // A row may end before cells that reach down into it.
    const last = Math.max(...this.#spans.keys())
    while (this.#column <= last) {
      const columns = this.#freeColumns(mostColumns)
      this.#cells.push(cell([], columns, []))
      this.#column += columns
      this.#continueSpans()
    }
    if (this.#cells.length > 0) {
      const heading = isHeading ? [makeElement('w:tblHeader')] : []
      this.#rows.push(makeElement('w:tr', {}, [makeElement('w:trPr', {}, heading), ...this.#cells]))
    }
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

  #continueSpans(): void {
    for (;;) {
      const span = this.#spans.get(this.#column)
      if (!span) return
      // The page itself only has the first of these cells.
      this.#budget.addElements(1)
      this.#cells.push(cell([], span.columns, [makeElement('w:vMerge'), ...span.look]))
      span.rows--
      if (span.rows === 0) this.#spans.delete(this.#column)
      this.#column += span.columns
    }
  }
}

function tableProperties(attributes: Attributes, css: Css): XmlElement[] {
  const { border, cellpadding } = attributes
  const align = wordIn(attributes, 'align')
  const properties: XmlElement[] = []
  const width = readWidth(attributes, css)
  if (width) properties.push(makeElement('w:tblW', width))
  const isCentered = cssSide(css, 'margin', 'left') === 'auto'
  if (align === 'center' || align === 'right' || isCentered) {
    properties.push(property('w:jc', isCentered ? 'center' : align!))
  }
  const hasLines = border !== undefined && border !== '0'
  const line = { 'w:val': 'single', 'w:sz': '4', 'w:color': '808080' }
  const inner = hasLines ? ['insideH', 'insideV'].map(side => makeElement(`w:${side}`, line)) : []
  const outer = cssSides.flatMap(side => {
    const own = readHtmlBorder(css, side)
    return own ?? (hasLines ? makeElement(`w:${side}`, line) : [])
  })
  if (inner.length + outer.length > 0) {
    properties.push(makeElement('w:tblBorders', {}, [...outer, ...inner]))
  }
  const padding = wholeNumber(cellpadding)
  if (padding !== undefined) {
    const room = { 'w:w': String(twipsFromPx(padding)), 'w:type': 'dxa' }
    const margins = ['w:left', 'w:right'].map(side => makeElement(side, room))
    properties.push(makeElement('w:tblCellMar', {}, margins))
  }
  return properties
}

const verticalAligns: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['bottom', 'bottom'],
  ['baseline', 'top'],
])

const frames = new WeakMap<Css, readonly XmlElement[]>()

/** The lines around a cell and the room in it. Cells that look alike share what is said of them. */
function frameOf(css: Css): readonly XmlElement[] {
  const known = frames.get(css)
  if (known) return known
  const borders = cssSides.flatMap(side => readHtmlBorder(css, side) ?? [])
  const margins = cssSides.flatMap(side => {
    const room = readCssLength(cssSide(css, 'padding', side))
    return room === undefined ? [] : makeElement(`w:${side}`, { 'w:w': room, 'w:type': 'dxa' })
  })
  const frame = [
    ...(borders.length > 0 ? [makeElement('w:tcBorders', {}, borders)] : []),
    ...(margins.length > 0 ? [makeElement('w:tcMar', {}, margins)] : []),
  ]
  frames.set(css, frame)
  return frame
}

function cellLook(attributes: Attributes, css: Css, ground: string | undefined): XmlElement[] {
  const said = css.get('vertical-align') ?? wordIn(attributes, 'valign') ?? ''
  const align = verticalAligns.get(said) ?? 'center'
  return [...frameOf(css), ...(ground ? [plainGround(ground)] : []), property('w:vAlign', align)]
}

function readWidth({ width }: Attributes, css: Css): Width | undefined {
  const text = css.get('width') ?? cssOfSize(width)
  const share = readCssShare(text)
  if (share !== undefined) return { 'w:w': Math.round(50 * share), 'w:type': 'pct' }
  const length = readCssLength(text) ?? 0
  return length > 0 ? { 'w:w': length, 'w:type': 'dxa' } : undefined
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
