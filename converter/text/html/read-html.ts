import { Parser } from 'htmlparser2'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { deepestTable } from '../../docx/text-limits.ts'
import { flatSpacing, textRun } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { isForScreen } from '../media-condition.ts'
import { type Place, StyleSheet } from '../style-sheet.ts'
import { listStep } from './html-block-look.ts'
import { HtmlLists } from './html-lists.ts'
import { type HtmlLook, plainLook } from './html-look.ts'
import { paragraphProperties } from './html-paragraph.ts'
import { pictureRun } from './html-picture.ts'
import { emOf } from './html-run-look.ts'
import { HtmlRuns } from './html-runs.ts'
import { inSections, type SectionEnd } from './html-sections.ts'
import { HtmlTable } from './html-table.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'
import { htmlBlocks, lookInside } from './look-inside.ts'
import type { PagePictures } from './page-pictures.ts'
import type { PageTexts } from './page-texts.ts'

/** The text of an HTML page as the body of a Word file: paragraphs, lists, tables, pictures and links. */
export function readHtml(
  html: string,
  pictures: PagePictures,
  texts: PageTexts,
  budget: ReadingBudget,
): XmlElement {
  const reader = new HtmlReader(pictures, texts, budget)
  const parser = new Parser(reader)
  parser.write(html)
  parser.end()
  return reader.finish()
}

const cellNames = new Set(['td', 'th'])
/** What is written for a cell, with its text and look */
const elementsOfCell = 4

interface OpenElement {
  readonly name: string
  readonly attributes: Attributes
  readonly place: Place
  readonly look: HtmlLook
  readonly css: Css
}

interface OpenTable {
  readonly table: HtmlTable
  /** the blocks around the table, while those of a cell are gathered */
  outer: XmlElement[] | undefined
  /** It only hides the headers and footers in it from browsers. */
  isHolder?: boolean
}

class HtmlReader {
  readonly #budget: ReadingBudget
  readonly #pictures: PagePictures
  readonly #texts: PageTexts
  readonly #sheet = new StyleSheet()
  readonly #sections: SectionEnd[] = []
  #blocks: XmlElement[] = []
  /** the blocks around the open headers and footers */
  readonly #around: XmlElement[][] = []
  readonly #runs = new HtmlRuns()
  readonly #open: OpenElement[] = []
  readonly #tables: OpenTable[] = []
  readonly #lists = new HtmlLists()
  #marker = ''
  /** the markers that are still to be written by the items around floating elements, the innermost last */
  readonly #outerMarkers: string[] = []
  /** The next paragraph is the first one of a list. Browsers leave space above and below a list, not between its items. */
  #beginsList = false

  constructor(pictures: PagePictures, texts: PageTexts, budget: ReadingBudget) {
    this.#pictures = pictures
    this.#texts = texts
    this.#budget = budget
  }

  get #look(): HtmlLook {
    return this.#open.at(-1)?.look ?? plainLook
  }

  onopentag(name: string, attributes: Attributes): void {
    this.#budget.addElements(cellNames.has(name) ? elementsOfCell : 1)
    if (htmlBlocks.has(name)) this.#endParagraph()
    const place = this.#sheet.placeOf({ name, attributes }, this.#open.at(-1)?.place)
    const css = this.#sheet.declarationsOf(place, attributes.style)
    if (/^(?:always|left|right|page)$/.test(breakIn(css, 'before'))) this.#breakPage(css)
    const look = lookInside(name, attributes, css, this.#look)
    this.#open.push({ name, attributes, place, css, look })
    if (isPageText(css)) this.#beginPageText()
    if (standsAside(name, css)) this.#beginAside()
    this.#begin(name, attributes, css)
  }

  /** Does what elements of this kind do beside changing the look of their text. */
  #begin(name: string, attributes: Attributes, css: Css): void {
    switch (name) {
      case 'br':
        if (!breakIn(css, 'before')) this.#runs.addText('\n', this.#look)
        return
      case 'hr':
        this.#addRule()
        return
      case 'input':
        this.#addCheckBox(attributes)
        return
      case 'img':
        this.#addPicture(attributes, css)
        return
      case 'ul':
      case 'ol':
        this.#beginsList = !this.#lists.isInList
        this.#lists.begin(name, attributes, css)
        return
      case 'li':
        this.#marker = this.#lists.nextMarker(attributes, css)
        return
      case 'table': {
        const table = new HtmlTable(attributes, css, this.#look.runsLeft, this.#budget)
        this.#tables.push({ table, outer: undefined })
        return
      }
      case 'col':
        this.#tables.at(-1)?.table.addColumn(attributes, css)
        return
      case 'td':
      case 'th':
        this.#beginCell()
        return
      default:
        if (css.has('mso-field-code')) {
          this.#runs.addField(css.get('mso-field-code')!, this.#look)
        } else if (css.has('mso-tab-count')) {
          this.#runs.addTabs(Number(css.get('mso-tab-count')), this.#look)
        }
    }
  }

  ontext(text: string): void {
    const element = this.#open.at(-1)
    if (element?.name === 'style' && isForScreen(element.attributes.media ?? '')) {
      this.#sheet.add(text)
    }
    // Word processors write what fills the room up to a tab stop, too.
    const isRoom = element?.css.has('mso-tab-count')
    if (!this.#look.isHidden && !isRoom) this.#runs.addSource(text, this.#look)
  }

  onclosetag(name: string): void {
    const element = this.#open.at(-1)
    if (element && htmlBlocks.has(name)) this.#endParagraph()
    if (element && standsAside(name, element.css)) this.#endAside()
    this.#open.pop()
    const css = element?.css ?? new Map()
    // Behind a marker that a word processor wrote out.
    if (css.get('mso-list') === 'ignore') this.#runs.addTabs(1, this.#look)
    if (isPageText(css)) this.#endPageText(element!)
    // Nothing of an empty item is shown: the text below it has no marker.
    if (name === 'li') this.#marker = ''
    else if (name === 'ul' || name === 'ol') this.#endList()
    else if (name === 'td' || name === 'th') this.#endCell(element)
    else if (name === 'tr') {
      this.#tables.at(-1)?.table.endRow(this.#look.isTableHead)
    } else if (name === 'table') this.#endTable()
    if (/^(?:always|page)$/.test(breakIn(css, 'after'))) this.#breakPage(css)
    const page = css.get('page')
    if (page && this.#tables.length === 0) this.#sections.push({ at: this.#blocks.length, page })
  }

  finish(): XmlElement {
    this.#endParagraph()
    const blocks = inSections(this.#blocks, this.#sections, this.#sheet.pages, this.#texts)
    return makeElement('w:body', {}, blocks)
  }

  #addCheckBox(attributes: Attributes): void {
    if (wordIn(attributes, 'type') !== 'checkbox') return
    this.#runs.addText(attributes.checked === undefined ? '☐' : '☒', this.#look)
  }

  /** Pictures from elsewhere are left out: nothing is fetched for a file. */
  #addPicture(attributes: Attributes, css: Css): void {
    const picture = this.#look.isHidden ? undefined : this.#pictures.find(attributes.src ?? '')
    if (picture) this.#runs.addPicture(pictureRun(picture, attributes, css), this.#look)
  }

  /** Where a section ends, its own end begins the next page. */
  #breakPage(css: Css): void {
    this.#endParagraph()
    const isIgnored = this.#blocks.length === 0 || this.#tables.length > 0
    if (isIgnored || css.get('mso-break-type') === 'section-break') return
    const run = makeElement('w:r', {}, [makeElement('w:br', { 'w:type': 'page' })])
    this.#blocks.push(makeElement('w:p', {}, [makeElement('w:pPr', {}, [flatSpacing]), run]))
  }

  #endParagraph(): void {
    const runs = this.#runs.end()
    if (runs.length === 0) return
    const look = this.#look
    const marker = this.#marker ? textRun(`${this.#marker}\t`, [...look.run.values()]) : undefined
    // A marker stands before the lines, in the room by which its list is moved in.
    const properties = paragraphProperties(look, {
      firstLine: marker ? -listStep / 2 : look.firstLine,
      hasUsualSpace: look.before === undefined || this.#beginsList,
    })
    this.#beginsList = false
    this.#blocks.push(makeElement('w:p', {}, [properties, marker, ...runs]))
    this.#marker = ''
  }

  #addRule(): void {
    if (this.#look.isHidden) return
    const line = makeElement('w:bottom', { 'w:val': 'single', 'w:sz': '6', 'w:color': '808080' })
    const borders = makeElement('w:pBdr', {}, [line])
    // Browsers keep half a letter's height below it.
    const spacing = makeElement('w:spacing', { 'w:after': emOf(this.#look.size) / 2 })
    this.#blocks.push(makeElement('w:p', {}, [makeElement('w:pPr', {}, [spacing, borders])]))
  }

  #endList(): void {
    this.#lists.end()
    const last = this.#blocks.at(-1)
    const properties = childElement(last, 'w:pPr')
    const spacing = childElement(properties, 'w:spacing')
    if (this.#lists.isInList || !last || !properties || !spacing) return
    // Below the whole list is as much space as browsers leave, unlike between its items.
    const free = makeElement(spacing.name, { ...spacing.attributes, 'w:afterAutospacing': 1 })
    const changed = replaceChild(properties, spacing, free)
    this.#blocks[this.#blocks.length - 1] = replaceChild(last, properties, changed)
  }

  #beginCell(): void {
    const open = this.#tables.at(-1)
    if (!open || open.outer || this.#tables.length > deepestTable) return
    open.outer = this.#blocks
    this.#blocks = []
  }

  #endCell(cell: OpenElement | undefined): void {
    const open = this.#tables.at(-1)
    if (!open?.outer || !cell) return
    const { attributes, css, look } = cell
    if (!look.isHidden) open.table.addCell(this.#blocks, attributes, css, look.cellGround)
    this.#blocks = open.outer
    open.outer = undefined
  }

  #endTable(): void {
    const open = this.#tables.pop()
    const table = open?.table.finish()
    if (table && !open!.isHolder) this.#blocks.push(table)
  }

  #beginAside(): void {
    this.#runs.beginAside()
    this.#outerMarkers.push(this.#marker)
    this.#marker = ''
  }

  #endAside(): void {
    if (this.#runs.hasBlocksAside) this.#endParagraph()
    this.#runs.endAside()
    this.#marker = this.#outerMarkers.pop() ?? ''
  }

  #beginPageText(): void {
    this.#around.push(this.#blocks)
    this.#blocks = []
  }

  #endPageText({ attributes, css }: OpenElement): void {
    const kind = css.get('mso-element') === 'header' ? 'header' : 'footer'
    this.#texts.add(attributes.id ?? '', kind, this.#blocks)
    this.#blocks = this.#around.pop() ?? []
    const table = this.#tables.at(-1)
    if (table) table.isHolder = true
  }
}

function replaceChild(parent: XmlElement, old: XmlElement, next: XmlElement): XmlElement {
  return replaceChildren(parent, child => (child === old ? next : child))
}

/** Whether an element among the words floats: paragraphs in it stand beside the one around it, and don't cut it in two. */
function standsAside(name: string, css: Css): boolean {
  return !htmlBlocks.has(name) && /^(?:left|right)$/.test(css.get('float') ?? '')
}

/** Whether it is a header or footer that a word processor wrote among the text. */
function isPageText(css: Css): boolean {
  return /^(?:header|footer)$/.test(css.get('mso-element') ?? '')
}

/** "" where the page says nothing of it */
function breakIn(css: Css, side: 'before' | 'after'): string {
  const text = css.get(`page-break-${side}`) ?? css.get(`break-${side}`) ?? ''
  return text === 'auto' || text === 'avoid' ? '' : text
}
