import { lineElements } from '#common/markup/line-elements.ts'
import type {
  CellJson,
  HyperlinkJson,
  RangeJson,
  SheetSnapshot,
} from '#sheet/model/workbook/snapshot.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { ColumnFit } from '../csv/column-fit.ts'
import type { FieldStyles } from '../csv/field-styles.ts'
import type { FieldReader, FieldValue } from '../csv/field-values.ts'
import { linkAddress } from '../link-address.ts'
import { mostSpannedRows, spanOf } from '../text/span-of.ts'
import { leastCols, leastRows } from '../xlsx/sheets/sheet-size.ts'
import type { FormattedValues } from './formatted-values.ts'
import { type Place, SheetLayout } from './sheet-layout.ts'
import {
  type Attributes,
  type OpenElement,
  plainLook,
  type WebLook,
  WebLooks,
} from './web-looks.ts'

export interface PageSource {
  readonly budget: ReadingBudget
  readonly fields: FieldReader
  readonly formatted: FormattedValues
  readonly styles: FieldStyles
}

/** What ends the line before it */
const blocks = new Set([...lineElements, 'br'])
const tableElements = new Set(['table', 'tr', 'td', 'th'])
/** Columns of one cell: browsers allow no more. */
const mostSpannedColumns = 1000
/** Cells below merged ones that get their borders, in the whole sheet */
const mostFramed = 100_000

/** Takes in the elements of a web page, and makes one sheet of its tables and of the lines between them. */
export class PageReader {
  readonly #source: PageSource
  readonly #looks = new WebLooks()
  readonly #layout = new SheetLayout()
  readonly #columns = new ColumnFit()
  readonly #cells: Record<number, Record<number, CellJson>> = {}
  readonly #links: HyperlinkJson[] = []
  readonly #open: OpenElement[] = []
  /** of the open cell, or of the line outside of tables */
  #texts: string[] = []
  /** of the first letters in it */
  #look: WebLook | undefined
  /** the first one in it: a cell has room for one */
  #link: string | undefined
  /** the pieces of the style sheet that is open */
  #styleSheet: string[] | undefined
  /** The number in the open cell, as office programs leave it beside its text. */
  #stored: string | undefined

  constructor(source: PageSource) {
    this.#source = source
  }

  onopentag(name: string, attributes: Attributes): void {
    this.#source.budget.addElements(1)
    const outer = this.#open.at(-1) ?? { look: plainLook }
    const element = this.#looks.inside(name, attributes, outer)
    this.#open.push(element)
    if (name === 'style') this.#styleSheet = []
    else if (name === 'a') this.#link ??= attributes.href
    else if (blocks.has(name)) this.#endLine()
    else if (tableElements.has(name)) {
      this.#endText()
      if (name === 'table') this.#layout.beginTable()
      else if (name === 'tr') this.#layout.beginRow()
      else if (!element.look.isHidden) {
        const { colspan, rowspan } = attributes
        this.#layout.beginCell(
          spanOf(colspan, mostSpannedColumns),
          spanOf(rowspan, mostSpannedRows),
        )
        this.#stored = attributes['x:num'] || attributes.sdval
      }
    }
  }

  ontext(text: string): void {
    if (this.#styleSheet) {
      this.#styleSheet.push(text)
      return
    }
    const look = this.#open.at(-1)?.look ?? plainLook
    if (look.isHidden) return
    if (!this.#look && text.trim() !== '') this.#look = look
    this.#texts.push(text.replace(/[ \t\r\n\f]+/g, ' '))
  }

  onclosetag(name: string): void {
    const look = this.#open.pop()?.look
    if (name === 'style') {
      this.#looks.addSheet(this.#styleSheet?.join('') ?? '')
      this.#styleSheet = undefined
    } else if (blocks.has(name)) this.#endLine()
    else if (tableElements.has(name)) {
      this.#look ??= look
      this.#endText()
      if (name === 'table') this.#layout.endTable()
      else if (name !== 'tr') {
        this.#layout.endCell()
        // A cell may go on behind a table in it: its text has nothing to do with the number in the table's last cell.
        this.#stored = undefined
      }
    }
  }

  finish(): SheetSnapshot {
    this.#endText()
    const { merged, rowCount, colCount } = this.#layout
    this.#frame(merged)
    return {
      rowCount: Math.max(leastRows, rowCount),
      colCount: Math.max(leastCols, colCount),
      colSpans: this.#columns.toJSON(),
      mergeCells: merged,
      hyperlinks: this.#links,
      cells: this.#cells,
    }
  }

  #endLine(): void {
    if (this.#layout.isInCell) this.#texts.push('\n')
    else this.#endText()
  }

  #endText(): void {
    const text = this.#texts
      .join('')
      .replace(/ +/g, ' ')
      .replace(/ ?\n[ \n]*/g, '\n')
      .trim()
    const look = this.#look ?? plainLook
    const link = this.#link
    this.#texts = []
    this.#look = undefined
    this.#link = undefined
    const { isInCell } = this.#layout
    const place = text !== '' || (isInCell && isSeen(look)) ? this.#layout.takePlace() : undefined
    if (!place) return
    this.#addCell(place, text, isInCell ? look : this.#looks.ofLine(look))
    const location = link && linkAddress(link)
    if (!location) return
    const { row, col } = place
    this.#links.push({ id: `l${this.#links.length + 1}`, row, col, display: text, location })
  }

  #addCell({ row, col, fitsColumn }: Place, text: string, look: WebLook): void {
    const { styles } = this.#source
    const field = look.isText || text === '' ? { value: text } : this.#readField(text, look)
    const wraps = fitsColumn ? this.#columns.wraps(text, look.font) : text.includes('\n')
    const s = styles.idOf(field, wraps ? this.#looks.wrapped(look) : look)
    const line = this.#cells[row] ?? {}
    this.#cells[row] = line
    line[col] = { ...(s !== undefined && { s }), ...(text !== '' && { v: field.value }) }
    if (fitsColumn) this.#columns.add(col, text, look.font)
  }

  #readField(text: string, { numberFormat: format }: WebLook): FieldValue {
    const { fields, formatted } = this.#source
    // Without a format, numbers are shown as they are written.
    if (!format) return fields.read(text)
    const stored = this.#stored ? Number(this.#stored) : Number.NaN
    if (Number.isFinite(stored)) return { value: stored, format }
    const value = formatted.read(text, format)
    if (value !== undefined) return { value, format }
    const written = fields.read(text)
    return typeof written.value === 'number' ? { ...written, format } : written
  }

  /** The borders of a merged cell are drawn from all cells below it. */
  #frame(merged: readonly RangeJson[]): void {
    let room = mostFramed
    for (const [top, left, bottom, right] of merged) {
      const style = this.#cells[top]?.[left]?.s
      const size = (bottom - top + 1) * (right - left + 1)
      if (style === undefined || size > room) continue
      room -= size
      for (let row = top; row <= bottom; row++) {
        const line = this.#cells[row] ?? {}
        this.#cells[row] = line
        for (let col = left; col <= right; col++) line[col] ??= { s: style }
      }
    }
  }
}

/** Whether an empty cell shows anything. */
function isSeen({ fill, border }: WebLook): boolean {
  return fill !== undefined || (border?.some(Boolean) ?? false)
}
