/*
 * Walks markup in document order and stacks what it finds as rows of cells: a table gives its own
 * rows, and each line of text around tables gives a row with one cell. `BlockReader` gathers text
 * into one open line while it passes down format, link and `<pre>` state, and closes the line
 * wherever a block or table starts or ends. The blocks are then joined, with their formats read
 * only on demand.
 */
import {
  emptyCellFormat,
  type FontCheck,
  type HtmlCellFormat,
  mergeCellFormats,
  parseHtmlCellFormat,
} from '../../model/paste/html-cell-format.ts'
import {
  fontAttrFromTag,
  type HtmlTableFormat,
  HtmlTableParser,
} from '../../model/paste/html-table-parser.ts'
import { type CellMode, HtmlTableDataReader, readHref } from './html-table-data-reader.ts'
import { type PastedCells, toNormalCell } from './pasted-cells.ts'
import { joinSourceLines } from './pasted-text.ts'

/**
 * These tags end the open line before and after themselves, so `<div>ab<b>c</b><br>d</div>` gives
 * two cells, "abc" and "d". The names are in capitals because `tagName` is so for HTML elements.
 */
const blockTags = new Set(
  `ADDRESS ARTICLE ASIDE BLOCKQUOTE DETAILS DIALOG DD DIV DL DT FIELDSET FIGCAPTION FIGURE FOOTER FORM H1 H2
  H3 H4 H5 H6 HEADER HGROUP HR LI MAIN NAV OL P PRE SECTION UL BR`.split(/\s+/),
)

/** A table, or a line of text as a cell of its own. They stand one below the other. */
type Block = Required<PastedCells>

interface TextLine {
  text: string
  /** The look of the first letter: the whole cell gets it. */
  readonly format: HtmlCellFormat
  href: string | null
}

interface Inherited {
  readonly format: HtmlCellFormat
  readonly href: string | null
  /** Inside of `<pre>`, where line breaks of the markup show */
  readonly isPre: boolean
}

/** The cells of any markup: those of its tables, and one for each line of text around them. */
export function readHtmlCells(
  root: HTMLElement,
  mode: CellMode,
  checkFont: FontCheck,
): PastedCells | null {
  const reader = new BlockReader(mode, checkFont)
  reader.readChildren(root, { format: emptyCellFormat, href: null, isPre: false })
  // Text after the last block is still in the open line and would be lost without this.
  reader.endLine()
  const { blocks } = reader
  // The width is that of the widest block, but rows are not filled up: a line above a table of
  // three columns gives width 3 and a first row of one cell.
  if (blocks.length === 0) return null
  return {
    data: blocks.flatMap(block => block.data),
    notes: blocks.flatMap(block => block.notes),
    links: blocks.flatMap(block => block.links),
    width: blocks.reduce((most, block) => Math.max(most, block.width), 0),
    // The closures hold on to the parsed elements, so a table must stay unchanged until its format
    // is read.
    readFormat: () => stackFormats(blocks.map(block => block.readFormat())),
  }
}

class BlockReader {
  readonly blocks: Block[] = []
  readonly #mode: CellMode
  readonly #checkFont: FontCheck
  /**
   * Null between lines. While it is set, text from neighbouring inline elements is added to the
   * same cell.
   */
  #line: TextLine | null = null

  constructor(mode: CellMode, checkFont: FontCheck) {
    this.#mode = mode
    this.#checkFont = checkFont
  }

  readChildren(element: Element, inherited: Inherited): void {
    for (const node of element.childNodes) {
      if (node.nodeType === Node.TEXT_NODE) this.#readText(node.textContent ?? '', inherited)
      else if (node.nodeType === Node.ELEMENT_NODE)
        this.#readElement(node as HTMLElement, inherited)
    }
  }

  /**
   * May be called at any time: with no open line it does nothing, so adjoining blocks leave no
   * empty rows between them.
   */
  endLine(): void {
    const line = this.#line
    const text = line?.text.trim()
    this.#line = null
    if (!line || !text) return
    this.blocks.push({
      data: [[toNormalCell(text)]],
      notes: [[null]],
      links: [[line.href]],
      width: 1,
      readFormat: () => toSingleFormat(line.format),
    })
  }

  #readElement(element: HTMLElement, inherited: Inherited): void {
    // The table readers take the whole table, so its children are not walked here, and it inherits
    // neither format nor link from around it.
    if (element.tagName === 'TABLE') {
      this.#readTable(element as HTMLTableElement)
      return
    }
    const isBlock = blockTags.has(element.tagName)
    if (isBlock) this.endLine()
    const own = parseHtmlCellFormat(element, this.#checkFont)
    const tagFont = fontAttrFromTag(element)
    // What the element's own format sets wins over what its tag implies.
    const font = tagFont ? { ...tagFont, ...own.font } : own.font
    const href = element.tagName === 'A' ? readHref(element) : null
    const inner = {
      format: mergeCellFormats(inherited.format, { ...own, font }),
      href: href ?? inherited.href,
      isPre: inherited.isPre || element.tagName === 'PRE',
    }
    // A picture that links somewhere gives at least its address.
    if (href && !element.textContent?.trim()) this.#readText(href, inner)
    else this.readChildren(element, inner)
    // Closes the line that the block's own content left open, so that text after it starts a new
    // cell.
    if (isBlock) this.endLine()
  }

  #readTable(table: HTMLTableElement): void {
    // The text before the table has to become a block first, or it would land below the table.
    this.endLine()
    const { data, notes, links, maxColCount } = new HtmlTableDataReader(table, this.#mode).run()
    if (maxColCount === 0) return
    const readFormat = () => new HtmlTableParser(table, this.#checkFont).run()
    this.blocks.push({ data, notes, links, width: maxColCount, readFormat })
  }

  #readText(text: string, inherited: Inherited): void {
    if (!inherited.isPre) {
      this.#addText(joinSourceLines(text), inherited)
      return
    }
    // The first piece goes on with the open line and the last one stays open. "a\n\nb" gives two
    // cells, as the blank line in the middle opens none.
    for (const [at, line] of text.split('\n').entries()) {
      if (at > 0) this.endLine()
      this.#addText(line, inherited)
    }
  }

  #addText(text: string, { format, href }: Inherited): void {
    // Blank text opens no line, so the format comes from the first text that shows. Within a line
    // it is kept: "one", " " and "two" give "one two".
    if (!this.#line && !text.trim()) return
    this.#line ??= { text: '', format, href: null }
    this.#line.text += text
    // The first link of a line is the link of its whole cell, even if plain text came before it;
    // later links are ignored.
    this.#line.href ??= href
  }
}

/**
 * Every grid gets exactly one row, to match the one row of data that a line of text gives.
 */
function toSingleFormat(format: HtmlCellFormat): HtmlTableFormat {
  return {
    font: [[format.font]],
    fill: [[format.fill]],
    alignment: [[format.alignment]],
    border: [[format.border]],
    numberFormat: [[format.numberFormat]],
    quotePrefix: [[format.quotePrefix]],
    mergeCells: [[]],
  }
}

/**
 * Joins in the same block order as the data, so that a row has the same index in all grids: after
 * one line of text, the first row of a table has index 1 in both.
 */
function stackFormats(formats: readonly HtmlTableFormat[]): HtmlTableFormat {
  return {
    font: formats.flatMap(({ font }) => font),
    fill: formats.flatMap(({ fill }) => fill),
    alignment: formats.flatMap(({ alignment }) => alignment),
    border: formats.flatMap(({ border }) => border),
    numberFormat: formats.flatMap(({ numberFormat }) => numberFormat),
    quotePrefix: formats.flatMap(({ quotePrefix }) => quotePrefix),
    mergeCells: formats.flatMap(({ mergeCells }) => mergeCells),
  }
}
