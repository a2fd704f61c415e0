import { showOpenSigns } from '../../fonts/open-signs.ts'
import { unreadBlocks } from '../../text-top.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { EmbeddedSheet } from '../drawing/drawing-parts.ts'
import { cellTextLook, findSheet } from '../drawing/embedded-sheet.ts'
import { findFormula, isDrawing } from '../drawing/shape-writer.ts'
import { formulaInText, isDisplayed } from '../formula/formula-in-text.ts'
import { inOwnLetters } from '../formula/own-letters.ts'
import { readTwips } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { countedSpaces, WhiteSpace } from '../white-space.ts'
import { makeRoom } from './empty-room.ts'
import { answerOf, fieldCode } from './fields.ts'
import { headingLevel, styleOf } from './headings.ts'
import { takeInitial } from './large-initial.ts'
import { LetterCase } from './letter-case.ts'
import { withSpaceForLine } from './line-below-picture.ts'
import { partAtGaps } from './line-gaps.ts'
import { ListPlaces } from './list-places.ts'
import { ListNumbering } from './list-styles.ts'
import { makeNumberRun, withNoteNumber } from './note-numbers.ts'
import { styleOfWholeText, withNumberLook } from './number-look.ts'
import { onPage, pageOf } from './page-drawings.ts'
import { noPages, PageFlow } from './page-flow.ts'
import { type ListPlace, makeParagraphProperties, runsLeft } from './paragraph-properties.ts'
import { partSpaceAbove, trimCell, trimFrame } from './paragraph-spaces.ts'
import { makeRunProperties } from './run-properties.ts'
import { ScriptLooks } from './script-looks.ts'
import { isHiddenSection, noSection, placeInSection, readSection } from './section-look.ts'
import type { ColumnText } from './text-columns.ts'
import {
  drawnTextWriter,
  type InnerTextWriter,
  isPartOfText,
  textInShape,
  writeTextDrawing,
} from './text-drawings.ts'
import type { TextParts } from './text-parts.ts'
import { contentsField, contentsTitle, isUnmadeContents } from './unmade-contents.ts'
import { withUsualStops } from './usual-stops.ts'
import { findWatermark } from './watermark.ts'
import { asTable, writeTable } from './write-table.ts'

/** Elements of which nothing is shown, though they have text. */
const hidden = new Set([
  'text:tracked-changes',
  'office:annotation',
  'office:forms',
  'text:sequence-decls',
  'text:variable-decls',
  'text:user-field-decls',
  'text:note-citation',
])
const paragraphs = new Set(['text:p', 'text:h'])
/** What is only wrapped around words, or stands between them unseen: marks of places, changes and the like. */
const unseen =
  /^text:(?:span|a|meta|ruby|ruby-base|ruby-text|soft-page-break|(?:bookmark|change|[a-z-]+-mark)(?:-start|-end)?)$/
/** What a cell, a note or a frame consists of, roughly */
const elementsApart = 40

const unseenParagraph = makeElement('w:p', {}, [
  makeElement('w:pPr', {}, [makeElement('w:rPr', {}, [makeElement('w:vanish')])]),
])

const pageBreak = makeElement('w:r', {}, [makeElement('w:br', { 'w:type': 'page' })])
const columnBreak = makeElement('w:r', {}, [makeElement('w:br', { 'w:type': 'column' })])
const pageStart = makeElement('w:r', {}, [makeElement('w:lastRenderedPageBreak')])

/** Writes the text of a document, a page or a note as that of a modern file. */
export class TextWriter {
  readonly #styles: OdfStyles
  readonly #lists: ListPlaces
  readonly #parts: TextParts
  readonly #pages: PageFlow
  #section = noSection
  /** that of the paragraph that is written */
  #space = new WhiteSpace()
  #scripts = new ScriptLooks(false)
  #letters = new LetterCase()
  /** The next paragraph is at the top of one. */
  #beginsPage = false
  /** The program that wrote the text noted where its pages begin, but for those after a break. */
  #hasPageNotes = false
  /** Whether the last paragraph is to stand on the page of the next block. */
  #keepsNext = false
  /** by all that they are made of: a long text has few different ones */
  readonly #paragraphLooks = new Map<string, XmlElement>()
  readonly #spanLooks = new WeakMap<Properties, Map<string | undefined, Properties>>()
  #isInFrame = false
  /** what a shape says of the letters in it */
  #shapeLook: Properties | undefined

  constructor(styles: OdfStyles, lists: ListNumbering, parts: TextParts, follower = noPages) {
    this.#styles = styles
    this.#lists = new ListPlaces(styles, lists)
    this.#parts = parts
    this.#pages = new PageFlow(styles, follower)
  }

  /** All of a text, with what belongs to its pages. `around` is what a header or footer has around all of it. */
  write(text: XmlElement, around = noSection): XmlElement[] {
    this.#section = around
    const isNoted = text.attributes['text:use-soft-page-breaks'] === 'true'
    this.#hasPageNotes = isNoted && this.#parts.hasPageNotes
    const blocks = this.writeBlocks(text)
    const rest = this.#pages.drawings.takeAll()
    return rest.length > 0 ? [...blocks, makeElement('w:p', {}, rest)] : blocks
  }

  writeBlocks(parent: XmlElement | undefined): XmlElement[] {
    return (parent ? elements(parent) : []).flatMap(child => this.#writeBlock(child))
  }

  #writeBlock(element: XmlElement): XmlElement[] {
    const { name } = element
    if (hidden.has(name)) return []
    if (paragraphs.has(name)) return this.#writeParagraph(element)
    if (name === unreadBlocks) return [element]
    if (name === 'text:list') {
      return this.#lists.writeList(element, item => this.writeBlocks(item))
    }
    if (name === 'loext:table') return this.#writeBlock(asTable(element))
    if (name === 'table:table') return this.#writeTable(element)
    if (name === 'text:soft-page-break') this.#beginPage()
    if (isDrawing(element)) {
      this.#pages.drawings.add(pageOf(element), this.#writeDrawing(onPage(element)))
      return []
    }
    if (isHiddenSection(element)) return []
    if (isUnmadeContents(element)) {
      return [...this.writeBlocks(contentsTitle(element)), contentsField(element)]
    }
    // Sections, indexes and the like are only wrapped around their text.
    const outer = this.#section
    this.#section = readSection(element, this.#styles, this.#parts, outer)
    const { columns } = this.#section
    // Modern files have no columns in others: there, the text goes on below itself.
    const isApart = !this.#pages.isInside && !outer.columns && !this.#pages.hasColumns
    const hasOwnColumns = isApart && columns
    const blocks = hasOwnColumns ? this.#writeColumns(element, columns) : this.writeBlocks(element)
    this.#section = outer
    return blocks
  }

  #writeTable(element: XmlElement): XmlElement[] {
    const style = element.attributes['table:style-name']
    const look = this.#styles.propertiesOf('table', style)
    const breaks = this.#pages.breaksBefore(look)
    const kept = this.#keepsNext ? [makeElement('w:keepNext')] : []
    const marginAt = (side: string) => readTwips(look.get(`fo:margin-${side}`)) ?? 0
    const end = this.#pages.turnTo('table', style, breaks)
    if (breaks && end.length === 0) end.push(makeElement('w:p', {}, [pageBreak]))
    const writeCell = (cell: XmlElement) => this.#writeCell(cell)
    const beginPage = () => this.#beginPage()
    const table = writeTable(element, this.#styles, writeCell, this.#section, beginPage)
    this.#keepsNext = false
    this.#pages.pass(look)
    const above = makeRoom('before', marginAt('top'), ...kept)
    return [...end, ...above, table, ...makeRoom('after', marginAt('bottom'))]
  }

  #writeColumns(element: XmlElement, columns: ColumnText): XmlElement[] {
    const { left, right } = this.#section
    const above = this.#pages.beginColumns({ columns, left, right })
    // The columns stand between these.
    this.#section = { ...this.#section, left: 0, right: 0 }
    const blocks = this.writeBlocks(element)
    const end = this.#pages.endColumns()
    if (above.length === 0) return [...blocks, ...end]
    // All columns begin below the space that the first one has above its text.
    const [space, text] = partSpaceAbove(blocks)
    return [...makeRoom('before', space), ...above, ...text, ...end]
  }

  #writeParagraph(element: XmlElement): XmlElement[] {
    // In a shape, they look as that says.
    const style = this.#shapeLook ? element.attributes['text:style-name'] : styleOf(element)
    const heading = headingLevel(element)
    const list = this.#lists.take(element, style, heading)
    const own = this.#shapeLook
      ? overlay(this.#shapeLook, this.#styles.changesOf('paragraph', style))
      : this.#styles.propertiesOf('paragraph', style)
    this.#space = new WhiteSpace()
    this.#scripts = new ScriptLooks(runsLeft(own))
    this.#letters = new LetterCase()
    const written = this.#writeRuns(element, own)
    const large = takeInitial(written, own, style, this.#styles)
    const runs = large?.runs ?? written
    const isInOthers = this.#section.columns && this.#pages.hasColumns
    const endsColumn = own.get('fo:break-before') === 'column' && !isInOthers
    if (!this.#pages.isInside && endsColumn) runs.unshift(columnBreak)
    if (this.#beginsPage) runs.unshift(pageStart)
    this.#beginsPage = false
    const usual = this.#makeProperties(own, style, list, heading)
    const whole = list?.isNumbered ? styleOfWholeText(element, this.#styles) : undefined
    const made = whole
      ? withNumberLook(usual, makeRunProperties(this.#over(own, whole), this.#styles))
      : usual
    const { tabsFromIndent } = this.#parts.spaces
    const tabbed = tabsFromIndent ? withUsualStops(made, element, this.#styles) : made
    const properties = withSpaceForLine(tabbed, element, own, this.#styles)
    this.#keepsNext = own.get('fo:keep-with-next') === 'always'
    const breaks = this.#pages.breaksBefore(own)
    const end = this.#pages.turnTo('paragraph', style, breaks)
    const isPageBegun = !this.#pages.isInside && (breaks || end.length > 0)
    if (isPageBegun && this.#hasPageNotes) runs.unshift(pageStart)
    const aside = this.#pages.isInside ? [] : this.#pages.drawings.take()
    this.#pages.pass(own)
    const placed = breaks && end.length === 0 ? withBreak(properties) : properties
    const paragraph = makeElement('w:p', {}, [placed, ...aside, ...runs])
    return large ? [...end, large.initial, paragraph] : [...end, paragraph]
  }

  #makeProperties(
    own: Properties,
    style: string | undefined,
    list: ListPlace | undefined,
    heading: number | undefined,
  ): XmlElement {
    const { spaces } = this.#parts
    const section = this.#section
    const make = () => {
      const properties = makeParagraphProperties(own, style, this.#styles, list, heading, spaces)
      return placeInSection(properties, section)
    }
    if (this.#shapeLook) return make()
    const place = `${section.left} ${section.right} ${section.ground}`
    const key = `${list?.number} ${list?.level} ${list?.isNumbered} ${heading} ${place} ${style}`
    const properties = this.#paragraphLooks.get(key) ?? make()
    this.#paragraphLooks.set(key, properties)
    return properties
  }

  /** The author saw what follows at the top of a page. */
  #beginPage(): void {
    this.#pages.flowOn()
    this.#beginsPage = this.#parts.hasPageNotes
  }

  #writeRuns(parent: XmlElement, look: Properties): XmlElement[] {
    return parent.children.flatMap(child => {
      if (isElement(child)) return this.#writeInline(child, look)
      const text = this.#letters.show(showOpenSigns(this.#space.join(child)), look)
      if (text === '') return []
      return this.#writeText(text, look)
    })
  }

  #writeText(text: string, look: Properties): XmlElement[] {
    const parts = this.#scripts.part(text, look).flatMap(partAtGaps)
    const isParted = parts.length === 1 || this.#parts.budget.affordElements(parts.length * 3)
    return (isParted ? parts : [{ text, look }]).map(part =>
      this.#makeRun(makeElement('w:t', { 'xml:space': 'preserve' }, [part.text]), part.look),
    )
  }

  #writeInline(element: XmlElement, look: Properties): XmlElement[] {
    const { name, attributes } = element
    const run = (content: XmlElement) => [this.#makeRun(content, this.#scripts.here(look))]
    if (!unseen.test(name)) this.#space.passOther()
    const { annotations } = this.#parts
    if (annotations && name === 'office:annotation') {
      return [annotations.add(element, this.#writeApart(element))]
    }
    if (annotations && name === 'office:annotation-end') return annotations.end(element)
    if (hidden.has(name)) return []
    if (name === 'text:tab') return run(makeElement('w:tab'))
    if (name === 'text:line-break') return run(makeElement('w:br'))
    if (name === 'text:s') {
      return run(makeElement('w:t', { 'xml:space': 'preserve' }, [countedSpaces(element)]))
    }
    if (name === 'text:span') {
      return this.#writeRuns(element, this.#over(look, attributes['text:style-name']))
    }
    if (name === 'text:a') return this.#writeLink(element, look)
    if (name === 'text:ruby') return [makeElement('w:r', {}, [this.#writeRuby(element, look)])]
    if (name === 'text:note') return this.#writeNote(element, look)
    if (name === 'field:fieldmark') {
      const answer = answerOf(element)
      return answer ? run(makeElement('w:t', {}, [answer])) : []
    }
    const field = fieldCode(element)
    if (field) return this.#writeField(field, element, look)
    if (isDrawing(element)) return this.#writeDrawing(element, look)
    if (name === 'text:soft-page-break') {
      this.#pages.flowOn()
      return this.#parts.hasPageNotes ? [pageStart] : []
    }
    if (name === 'text:bookmark' || name === 'text:bookmark-start') {
      return [makeElement('w:bookmarkStart', { 'w:name': attributes['text:name'] })]
    }
    return this.#writeRuns(element, look)
  }

  /** What a span says counts over what its paragraph has. */
  #over(look: Properties, style: string | undefined): Properties {
    const looks = this.#spanLooks.get(look) ?? new Map<string | undefined, Properties>()
    this.#spanLooks.set(look, looks)
    const changed = looks.get(style) ?? overlay(look, this.#styles.changesOf('text', style))
    looks.set(style, changed)
    return changed
  }

  #writeLink(element: XmlElement, look: Properties): XmlElement[] {
    const address = element.attributes['xlink:href'] ?? ''
    const style = element.attributes['text:style-name'] ?? 'Internet_20_link'
    const runs = this.#writeRuns(element, this.#over(look, style))
    const target = address.startsWith('#')
      ? { 'w:anchor': address.slice(1) }
      : { 'r:id': this.#parts.addLink(address) }
    return [makeElement('w:hyperlink', target, runs)]
  }

  #writeRuby(element: XmlElement, look: Properties): XmlElement {
    const partOf = (name: string) => {
      const part = childElement(element, name)
      if (!part) return []
      return this.#writeRuns(part, this.#over(look, part.attributes['text:style-name']))
    }
    const base = makeElement('w:rubyBase', {}, partOf('text:ruby-base'))
    return makeElement('w:ruby', {}, [base, makeElement('w:rt', {}, partOf('text:ruby-text'))])
  }

  #writeNote(element: XmlElement, look: Properties): XmlElement[] {
    const kind = element.attributes['text:note-class'] === 'endnote' ? 'endnote' : 'footnote'
    const { noteNumbers } = this.#parts
    const sign = noteNumbers.signOf(element)
    const names = noteNumbers.stylesOf(kind)
    const body = childElement(element, 'text:note-body')
    const blocks = this.#writeApart(body)
    if (blocks[0]?.name === 'w:p') {
      const [first] = body ? elements(body) : []
      const around = this.#styles.propertiesOf('paragraph', first?.attributes['text:style-name'])
      const citation = childElement(element, 'text:note-citation')
      blocks[0] = withNoteNumber(
        blocks[0],
        { kind, sign, ...noteNumbers.around(kind) },
        citation ? ownText(citation) : '',
        this.#over(around, names.before),
        this.#styles,
      )
    }
    const reference = makeElement(`w:${kind}Reference`, {
      'w:id': this.#parts.addNote(kind, blocks),
      'w:customMarkFollows': sign ? 1 : undefined,
    })
    const run = makeNumberRun(this.#over(this.#scripts.here(look), names.inText), this.#styles)
    if (!sign) return [run(reference)]
    return [run(reference), run(makeElement('w:t', { 'xml:space': 'preserve' }, [sign]))]
  }

  #writeField(instruction: string, element: XmlElement, look: Properties): XmlElement[] {
    const runs = this.#writeRuns(element, look)
    return [makeElement('w:fldSimple', { 'w:instr': instruction }, runs)]
  }

  #writeDrawing(element: XmlElement, look?: Properties): XmlElement[] {
    if (element.name === 'draw:a') return this.#writeLink(element, look ?? new Map())
    const formula = findFormula(element, this.#parts)
    if (formula) {
      const frame = this.#styles.propertiesOf('graphic', element.attributes['draw:style-name'])
      return [
        isDisplayed(element, frame)
          ? makeElement('m:oMathPara', {}, [inOwnLetters(formula)])
          : formulaInText(formula, frame),
      ]
    }
    // In the text itself, which alone has annotations, such a shape is a drawing like any other.
    const watermark = this.#parts.annotations ? undefined : findWatermark(element, this.#styles)
    if (watermark) return [makeElement('w:r', {}, [watermark])]
    const sheet = findSheet(element, this.#parts)
    if (sheet) return this.#writeEmbedded(element, sheet)
    const writeText: InnerTextWriter = (content, inner, own) => {
      if (own) return this.#writerOf(own, inner).#writeApart(content)
      const [outer, isInFrame] = [this.#shapeLook, this.#isInFrame]
      this.#shapeLook = isPartOfText(content, this.#styles) ? undefined : inner
      this.#isInFrame = true
      const blocks = trimFrame(this.#writeApart(content), this.#parts.spaces)
      this.#shapeLook = outer
      this.#isInFrame = isInFrame
      return blocks
    }
    const isDrawn = this.#isInFrame && !childElement(element, 'draw:text-box')
    const write = isDrawn ? drawnTextWriter(this.#parts, this.#styles) : textInShape(writeText)
    return writeTextDrawing(element, this.#styles, this.#parts, write, look?.get('fo:font-size'))
  }

  /** A sheet of another file, whose cells say how their text looks. Sheets in it, such as itself, aren't shown. */
  #writeEmbedded(frame: XmlElement, { table, styles }: EmbeddedSheet): XmlElement[] {
    const writer = this.#writerOf(styles)
    const content = writeTable(table, styles, cell => {
      writer.#shapeLook = cellTextLook(cell, styles)
      return writer.#writeCell(cell)
    })
    const box = { ...frame, children: [makeElement('draw:text-box')] }
    return writeTextDrawing(
      box,
      this.#styles,
      this.#parts,
      textInShape(() => [content]),
    )
  }

  /** For the texts in what comes from another file, which has styles of its own. */
  #writerOf(styles: OdfStyles, look?: Properties): TextWriter {
    const parts = { ...this.#parts, readSheet: () => undefined }
    const writer = new TextWriter(styles, new ListNumbering(styles), parts)
    writer.#shapeLook = look
    return writer
  }

  #writeCell(cell: XmlElement): readonly XmlElement[] {
    const { spaces } = this.#parts
    const blocks = trimCell(this.#writeApart(cell), spaces)
    const endsBelowTable = blocks.at(-2)?.name === 'w:tbl' && blocks.at(-1)?.name === 'w:p'
    // In modern files it takes up no line, as only its last paragraph closes a cell.
    return endsBelowTable && spaces.hasLinesBelowTables ? [...blocks, unseenParagraph] : blocks
  }

  /** Cells, notes and frames have lists of their own. */
  #writeApart(parent: XmlElement | undefined): XmlElement[] {
    this.#parts.budget.addElements(elementsApart)
    const list = this.#lists.leave()
    const section = this.#section
    const [space, scripts, letters] = [this.#space, this.#scripts, this.#letters]
    this.#section = noSection
    this.#pages.goInside()
    const blocks = this.writeBlocks(parent)
    this.#pages.comeOut()
    this.#space = space
    this.#scripts = scripts
    this.#letters = letters
    this.#section = section
    this.#lists.goBack(list)
    return blocks
  }

  #makeRun(content: XmlElement, look: Properties): XmlElement {
    return makeElement('w:r', {}, [makeRunProperties(look, this.#styles), content])
  }
}

const breakBefore = makeElement('w:pageBreakBefore')

const withBreak = (properties: XmlElement): XmlElement =>
  childElement(properties, breakBefore.name)
    ? properties
    : { ...properties, children: [...properties.children, breakBefore] }
