import { escapeXml } from '#common/markup/escape-xml.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { escapeCharacters } from './cells/escaped-characters.ts'

/*
 * Marks in `format` for what modern files can't say. Only this converter writes them, into what it makes of other files.
 */

/** Line breaks are seen in all cells, whether these wrap or not. */
export const breaksMark = 'showsBreaks'
/** The lines of cells are seen below texts that run over them. */
export const linesMark = 'keepsLines'

export interface CellPlace {
  readonly row: number
  readonly col: number
}

interface RowXml {
  attributes: string
  cells: string
}

/** characters of a text with several rows */
const pieceLength = 100_000
export const mainNamespace = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const relationshipNamespace = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'

/** The part with the drawings of a sheet. All who write workbooks call their sheets "xl/worksheets/sheet1.xml" and so on. */
export const drawingPartOf = (sheetPart: string): string =>
  sheetPart.replace('worksheets/sheet', 'drawings/drawing')

/**
 * Writes the part of a sheet for files of other kinds. Cells of a row come from left to right. All texts that it is
 * given are XML, escaped already, and attributes begin with a space.
 */
export class SheetXml {
  /** attributes of the sheet's view */
  view = ''
  /** the element in it that keeps rows or columns in place */
  pane = ''
  /** digits; 0 where the width follows from `baseColWidth` in `format` */
  defaultWidth = 8
  /** more attributes of `sheetFormatPr` */
  format = ''
  tabColor = ''
  readonly columns: string[] = []
  readonly links: string[] = []
  /** The filter, what cells may hold and what changes their look by what they hold. */
  rules: readonly string[] = []
  readonly #merged: string[] = []
  readonly #rows = new Map<number, RowXml>()
  /** The cells of the current row. They are joined at its end, as a long sheet would have millions of texts. */
  readonly #cells: string[] = []
  #current: RowXml | undefined

  setRow(row: number, attributes: string): void {
    this.#rowOf(row).attributes = attributes
  }

  addCell({ row, col }: CellPlace, style: number, content = '', type?: string): void {
    const kind = type ? ` t="${type}"` : ''
    const label = coordToLabel({ row, col })
    const xml = this.#rowOf(row)
    if (xml !== this.#current) this.#endRow()
    this.#current = xml
    this.#cells.push(`<c r="${label}" s="${style}"${kind}>${content}</c>`)
  }

  merge(range: string): void {
    this.#merged.push(`<mergeCell ref="${range}"/>`)
  }

  write(): Uint8Array {
    this.#endRow()
    const listOf = (name: string, entries: readonly string[]) =>
      entries.length > 0 ? `<${name}>${entries.join('')}</${name}>` : ''
    const pieces = [
      `<worksheet xmlns="${mainNamespace}" xmlns:r="${relationshipNamespace}">`,
      `<sheetPr>${this.tabColor}</sheetPr>`,
      `<sheetViews><sheetView${this.view}>${this.pane}</sheetView></sheetViews>`,
      `<sheetFormatPr defaultColWidth="${this.defaultWidth}"${this.format}/>`,
      listOf('cols', this.columns),
      '<sheetData>',
      ...this.#writeRows(),
      '</sheetData>',
      listOf('mergeCells', this.#merged),
      ...this.rules,
      listOf('hyperlinks', this.links),
      '</worksheet>',
    ]
    const encoder = new TextEncoder()
    return joinBytes(pieces.map(piece => encoder.encode(piece)))
  }

  /** Rows in texts of many each. A single text of a long sheet would need much memory once more when it is encoded. */
  #writeRows(): string[] {
    const rows = [...this.#rows].sort(([row], [other]) => row - other)
    const texts: string[] = []
    let text = ''
    for (const [row, { attributes, cells }] of rows) {
      text += `<row r="${row + 1}"${attributes}>${cells}</row>`
      if (text.length < pieceLength) continue
      texts.push(text)
      text = ''
    }
    return [...texts, text]
  }

  #rowOf(row: number): RowXml {
    const known = this.#rows.get(row)
    if (known) return known
    const added = { attributes: '', cells: '' }
    this.#rows.set(row, added)
    return added
  }

  #endRow(): void {
    if (this.#current) this.#current.cells += this.#cells.join('')
    this.#cells.length = 0
  }
}

export function formulaXml(formula: string, attributes = ''): string {
  return `<f${attributes}>${escapeXml(formula)}</f>`
}

export function valueXml(value: string | number): string {
  return `<v>${typeof value === 'string' ? escapeXml(escapeCharacters(value)) : value}</v>`
}
