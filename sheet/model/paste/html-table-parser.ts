import type { BorderList, FontValues } from '../style/part-records.ts'
import {
  bordersFromStyle,
  emptyCellFormat,
  type FontCheck,
  type HtmlCellFormat,
  mergeCellFormats,
  parseHtmlCellFormat,
  toVerticalAlign,
} from './html-cell-format.ts'
import { HtmlTableWalker } from './html-table-walker.ts'

/** Cells by row and column; holes where none begins. */
type Grid<Value> = (Value | undefined)[][]

export type MergedCell = readonly [rowSpan: number, colSpan: number, borders: BorderList | null]

/** The formats of a table, one grid for each part of a look, and the cells that span several. */
export type HtmlTableFormat = { [Part in keyof HtmlCellFormat]: Grid<HtmlCellFormat[Part]> } & {
  mergeCells: Grid<MergedCell>
}

const parts = ['font', 'fill', 'alignment', 'border', 'numberFormat', 'quotePrefix'] as const

const fontsByTag = new Map<string, Partial<FontValues>>([
  ['B', { bold: true }],
  ['I', { italic: true }],
  ['S', { strike: true }],
  ['U', { underline: true }],
])

/** What the tag alone does to its text. */
export function fontAttrFromTag({ tagName }: Element): Partial<FontValues> | null {
  return fontsByTag.get(tagName) ?? null
}

/** Reads how the cells of an HTML table look. */
export class HtmlTableParser extends HtmlTableWalker {
  readonly format: HtmlTableFormat = {
    font: [],
    fill: [],
    alignment: [],
    border: [],
    numberFormat: [],
    quotePrefix: [],
    mergeCells: [],
  }
  rowFormat = emptyCellFormat
  readonly #validateFont: FontCheck

  constructor(table: HTMLTableElement | null, validateFont: FontCheck) {
    super(table)
    this.#validateFont = validateFont
  }

  override run(): HtmlTableFormat {
    super.run()
    const { mergeCells } = this.format
    mergeCells.length = this.maxRowCount
    for (let row = 0; row < this.maxRowCount; row++) {
      const line = mergeCells[row] ?? []
      line.length = this.maxColCount
      mergeCells[row] = line
    }
    return this.format
  }

  override onRow(row: HTMLTableRowElement): undefined {
    for (const grid of Object.values(this.format)) grid.push([])
    this.rowFormat = parseHtmlCellFormat(row, this.#validateFont)
  }

  override onCell(cell: HTMLTableCellElement, row: number, col: number): undefined {
    super.onCell(cell, row, col)
    const format = mergeCellFormats(this.rowFormat, this.parseTDStyle(cell))
    // Grid and value are of the same part, which the compiler can't see in a loop over all parts.
    for (const part of parts) this.format[part][row]![col] = format[part] as never
    const { rowSpan, colSpan } = this.getSpans(cell, row, col)
    if (rowSpan > 1 || colSpan > 1) {
      this.format.mergeCells[row]![col] = [rowSpan, colSpan, bordersFromStyle(cell)]
    }
  }

  parseTDStyle(cell: HTMLTableCellElement): HtmlCellFormat {
    const own = parseHtmlCellFormat(cell, this.#validateFont)
    if (!cell.hasChildNodes()) return own
    const inner = this.#readFirstChildren(cell)
    const { font, fill, alignment } = mergeCellFormats(own, inner)
    const border = own.border ?? inner.border
    return {
      font,
      fill,
      alignment: {
        ...alignment,
        valign: toVerticalAlign(readWord(cell, 'valign')) ?? alignment?.valign ?? 'middle',
        ...readAlign(cell),
      },
      border: border?.b.some(isDrawnBorder) ? border : null,
      numberFormat: own.numberFormat ?? inner.numberFormat,
      quotePrefix: own.quotePrefix || inner.quotePrefix,
    }
  }

  /** A cell has one look, so its text's beginning decides. */
  #readFirstChildren(cell: HTMLElement): HtmlCellFormat {
    let format = emptyCellFormat
    let node = cell.firstChild
    while (node) {
      if (isElement(node)) {
        const own = parseHtmlCellFormat(node, this.#validateFont)
        const tagFont = fontAttrFromTag(node)
        const font = tagFont ? { ...tagFont, ...own.font } : own.font
        format = mergeCellFormats(format, { ...own, font })
        node = node.firstChild
      } else if (node.nodeType === Node.TEXT_NODE && node.textContent?.trim() === '') {
        node = node.nextSibling
      } else {
        break
      }
    }
    return format
  }
}

/** No `instanceof`: pasted markup often belongs to another window, which has classes of its own. */
function isElement(node: Node): node is HTMLElement {
  return node.nodeType === Node.ELEMENT_NODE
}

function readAlign(cell: HTMLElement) {
  const halign = readWord(cell, 'align')
  return halign === 'left' || halign === 'center' || halign === 'right' ? { halign } : {}
}

/** HTML takes such words in any letters, and some programs write "CENTER". */
function readWord(cell: HTMLElement, attribute: string): string | null {
  return cell.getAttribute(attribute)?.toLowerCase() ?? null
}

/** Other programs write the lines of their grid as borders in this grey. */
function isDrawnBorder(color: string | null): boolean {
  return color !== null && color !== '#CCCCCC'
}
