/*
 * Turns the events of an htmlparser2 parser into WordprocessingML paragraphs and tables. readHtml
 * hands the parser an HtmlReader, whose stack of open elements gives the look that applies at the
 * moment. Text gathers as runs, and the start or end of a block element closes them into one
 * paragraph in the current list of blocks. That list is the body's or, while a table cell is open,
 * the cell's own, which goes to the HtmlTable when the cell ends.
 */
import { Parser } from 'htmlparser2'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { readStyle } from '../../text/page-style.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'
import { type HtmlLook, lookInside, plainLook } from './html-look.ts'
import { HtmlTable } from './html-table.ts'
import { property, textRun } from './word-elements.ts'

type Attributes = Readonly<Record<string, string>>

/** The text of an HTML page as the body of a Word file: paragraphs, lists, tables and links. */
export function readHtml(html: string, budget: ReadingBudget): XmlElement {
  const reader = new HtmlReader(budget)
  const parser = new Parser(reader)
  parser.write(html)
  // Ending the parser closes the elements still open, so a cell without an end tag is completed
  // before finish takes the blocks.
  parser.end()
  return reader.finish()
}

/** Begin and end on lines of their own. */
const blocks = new Set(
  (
    'address article aside blockquote body caption center dd details div dl dt fieldset figcaption ' +
    'figure footer form h1 h2 h3 h4 h5 h6 header hr html legend li main nav ol option p pre section ' +
    'summary table tbody td tfoot th thead tr ul'
  ).split(' '),
)

/** Keep a line's distance from what stands above and below. */
const spacedBlocks = new Set('p h1 h2 h3 h4 h5 h6 blockquote pre dl figure'.split(' '))

/** Beyond this many tables inside each other, their text stands in the last one. */
const maximalTableDepth = 10
/** twips */
const listStep = 720

interface OpenElement {
  readonly name: string
  readonly look: HtmlLook
  readonly attributes: Attributes
}

interface OpenTable {
  readonly table: HtmlTable
  /** the blocks around the table, while those of a cell are gathered */
  outer: XmlElement[] | undefined
}

class HtmlReader {
  readonly #budget: ReadingBudget
  #blocks: XmlElement[] = []
  #runs: XmlElement[] = []
  readonly #open: OpenElement[] = []
  readonly #tables: OpenTable[] = []
  /** For each open list the number of its last item; undefined where items have bullets. */
  readonly #lists: (number | undefined)[] = []
  #indent = 0
  /** how many elements that keep a distance are open */
  #spacedDepth = 0
  #marker = ''
  /** A space at the start of a line, or after another one, doesn't count. */
  #ignoresSpace = true

  constructor(budget: ReadingBudget) {
    this.#budget = budget
  }

  get #look(): HtmlLook {
    return this.#open.at(-1)?.look ?? plainLook
  }

  onopentag(name: string, attributes: Attributes): void {
    this.#budget.addElements(1)
    // The paragraph before is closed while the stack and the depth are still those around it;
    // later it would take the alignment and distance of the new element.
    if (blocks.has(name)) this.#endParagraph()
    if (spacedBlocks.has(name)) this.#spacedDepth++
    this.#open.push({ name, attributes, look: lookInside(name, attributes, this.#look) })
    if (name === 'br') this.#addText('\n')
    else if (name === 'hr') this.#addRule()
    else if (name === 'ul') this.#lists.push(undefined)
    else if (name === 'ol') this.#lists.push((Number.parseInt(attributes.start ?? '', 10) || 1) - 1)
    else if (name === 'li') this.#beginItem()
    else if (name === 'blockquote') this.#indent++
    else if (name === 'table') this.#beginTable(attributes)
    else if (name === 'td' || name === 'th') this.#beginCell()
  }

  ontext(text: string): void {
    const look = this.#look
    if (look.isHidden) return
    if (look.isPreformatted) {
      this.#addText(text)
      return
    }
    const collapsed = text.replace(/[ \t\n\r\f]+/g, ' ')
    // The parser may deliver one line in several pieces, so a space already written is remembered
    // between calls: "a " followed by " b" gives "a b".
    const shown = this.#ignoresSpace ? collapsed.replace(/^ /, '') : collapsed
    if (shown !== '') this.#addText(shown)
  }

  onclosetag(name: string): void {
    const element = this.#open.at(-1)
    // Must come before the pop and before endCell: the paragraph takes its alignment and indent
    // from what closes here, and the last text of a cell belongs into that cell.
    if (element && blocks.has(name)) this.#endParagraph()
    this.#open.pop()
    if (spacedBlocks.has(name)) this.#spacedDepth--
    if (name === 'ul' || name === 'ol') this.#lists.pop()
    else if (name === 'blockquote') this.#indent--
    else if (name === 'td' || name === 'th') this.#endCell(element?.attributes ?? {})
    else if (name === 'tr') this.#tables.at(-1)?.table.endRow()
    else if (name === 'table') this.#endTable()
  }

  finish(): XmlElement {
    this.#endParagraph()
    return makeElement('w:body', {}, this.#blocks)
  }

  #addText(text: string): void {
    const { link, run, isHidden } = this.#look
    // ontext has checked this already, but a br comes straight from onopentag.
    if (isHidden) return
    const added = textRun(text, [...run.values()])
    // A quotation mark would end the address within the field's instruction.
    const code = link && `HYPERLINK "${link.replaceAll('"', '%22')}"`
    this.#runs.push(code ? makeElement('w:fldSimple', { 'w:instr': code }, [added]) : added)
    this.#ignoresSpace = /[ \n]$/.test(text)
  }

  #endParagraph(): void {
    this.#ignoresSpace = true
    // Without runs there is no paragraph, and the marker stays: when a p opens directly inside an
    // li, the number still waits for the text of the p.
    if (this.#runs.length === 0) return
    const marker = this.#marker === '' ? [] : [textRun(`${this.#marker}\t`)]
    this.#blocks.push(this.#paragraph([...marker, ...this.#runs]))
    this.#runs = []
    this.#marker = ''
  }

  #paragraph(content: readonly XmlElement[]): XmlElement {
    const spacing: Attributes =
      this.#spacedDepth > 0
        ? { 'w:beforeAutospacing': '1', 'w:afterAutospacing': '1' }
        : { 'w:before': '0', 'w:after': '0' }
    // A list inside a blockquote gives (1 + 1) * 720 = 1440 twips; a marker hangs 360 to the left
    // of that.
    const indent = (this.#lists.length + this.#indent) * listStep
    const properties = [
      makeElement('w:spacing', spacing),
      makeElement('w:ind', {
        'w:left': String(indent),
        'w:hanging': this.#marker === '' ? '0' : String(listStep / 2),
      }),
    ]
    const { align } = this.#look
    if (align) properties.push(property('w:jc', align === 'justify' ? 'both' : align))
    return makeElement('w:p', {}, [makeElement('w:pPr', {}, properties), ...content])
  }

  #addRule(): void {
    const line = makeElement('w:bottom', { 'w:val': 'single', 'w:sz': '6', 'w:color': '808080' })
    const borders = makeElement('w:pBdr', {}, [line])
    this.#blocks.push(makeElement('w:p', {}, [makeElement('w:pPr', {}, [borders])]))
  }

  #beginItem(): void {
    // The list holds the number of its last item: start="5" is stored as 4, so the first item
    // becomes "5." and 5 is stored. An li outside a list gets a bullet.
    const last = this.#lists.at(-1)
    this.#marker = last === undefined ? '•' : `${last + 1}.`
    if (last !== undefined) this.#lists[this.#lists.length - 1] = last + 1
  }

  #beginTable({ border, cellpadding, style }: Attributes): void {
    // border="0" counts as none, but a border attribute with an empty value counts as one.
    const hasBorders =
      (border !== undefined && border !== '0') ||
      [...readStyle(style)].some(
        ([name, value]) => name.startsWith('border') && value.includes('solid'),
      )
    this.#tables.push({
      table: new HtmlTable(hasBorders, wholeNumber(cellpadding)),
      outer: undefined,
    })
  }

  #beginCell(): void {
    const open = this.#tables.at(-1)
    // From the eleventh nested table on, outer stays undefined, so endCell adds no cell and the
    // text goes on into the open cell of the tenth.
    if (!open || open.outer || this.#tables.length > maximalTableDepth) return
    open.outer = this.#blocks
    this.#blocks = []
  }

  #endCell({ colspan, rowspan, style, width = '' }: Attributes): void {
    const open = this.#tables.at(-1)
    if (!open?.outer) return
    // The style goes first: "120px" there gives 120. A width attribute must be digits alone, so
    // "50%" gives 0.
    const [, px] =
      /^(\d+)px/.exec(readStyle(style).get('width') ?? '') ?? /^(\d+)$/.exec(width) ?? []
    open.table.addCell(this.#blocks, spanOf(colspan), spanOf(rowspan), Number(px ?? 0))
    this.#blocks = open.outer
    open.outer = undefined
  }

  #endTable(): void {
    const table = this.#tables.pop()?.table.finish()
    if (table) this.#blocks.push(table)
  }
}

function spanOf(text: string | undefined): number {
  // Missing, unreadable and 0 become 1, negative numbers are raised to 1, and 5000 is cut to 100.
  return Math.min(Math.max(Number.parseInt(text ?? '', 10) || 1, 1), 100)
}
