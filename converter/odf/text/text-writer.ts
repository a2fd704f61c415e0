import { unreadBlocks } from '../../text-dividers.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { EmbeddedSheet } from '../drawing/drawing-parts.ts'
import { findSheet } from '../drawing/embedded-sheet.ts'
import { findFormula, isDrawing } from '../drawing/shape-writer.ts'
import { cellTextLook } from '../drawing/sheet-cells.ts'
import { drawnTextWriter } from '../drawing/text/drawing-text.ts'
import { formulaInText, isDisplayed } from '../formula/formula-in-text.ts'
import { inOwnLetters } from '../formula/own-letters.ts'
import { readTwips } from '../lengths.ts'
import { LookOverlays } from '../look-overlays.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { noProperties, overlay, type Properties } from '../properties.ts'
import { asTable } from '../table-parts.ts'
import { groundOf } from './cell-look.ts'
import { makeRoom } from './empty-room.ts'
import { headingLevel, styleOf } from './headings.ts'
import { takeInitial } from './large-initial.ts'
import { ListNumbering } from './list-numbering.ts'
import { ListPlaces } from './list-places.ts'
import { onPage, pageOf } from './page-drawings.ts'
import { noPages, PageFlow } from './page-flow.ts'
import { paperColor } from './page-ground.ts'
import { PageStarts } from './page-starts.ts'
import { ParagraphLooks } from './paragraph-looks.ts'
import { partSpaceAbove, trimCell, trimFrame } from './paragraph-spaces.ts'
import { hiddenElements, RunWriter, type TextAround } from './run-writer.ts'
import { isHiddenSection, noSection, readSection, type SectionLook } from './section-look.ts'
import type { ColumnText } from './text-columns.ts'
import { isPartOfText, textInShape, writeTextDrawing } from './text-drawings.ts'
import type { TextParts } from './text-parts.ts'
import { contentsField, contentsTitle, isUnmadeContents } from './unmade-contents.ts'
import { findWatermark } from './watermark.ts'
import { writeTable } from './write-table.ts'

const paragraphs = new Set(['text:p', 'text:h'])
/** How many elements a cell, a note or a frame is made of, roughly */
const elementsApart = 40

const unseenParagraph = makeElement('w:p', {}, [
  makeElement('w:pPr', {}, [makeElement('w:rPr', {}, [makeElement('w:vanish')])]),
])

const pageBreak = makeElement('w:r', {}, [makeElement('w:br', { 'w:type': 'page' })])
const columnBreak = makeElement('w:r', {}, [makeElement('w:br', { 'w:type': 'column' })])

/** What holds for all blocks of an element, and ends with it. */
interface Surroundings {
  readonly section: SectionLook
  /** The blocks stand in a frame or shape. */
  readonly isInFrame: boolean
  /** what a shape says of the letters in it */
  readonly shapeLook: Properties | undefined
}

/** Writes the text of a document, a page or a note as that of a modern file. */
export class TextWriter {
  readonly #styles: OdfStyles
  readonly #lists: ListPlaces
  readonly #parts: TextParts
  readonly #pages: PageFlow
  readonly #around: TextAround
  #inside: Surroundings = { section: noSection, isInFrame: false, shapeLook: undefined }
  readonly #pageStarts = new PageStarts()
  readonly #paragraphs: ParagraphLooks
  /** Pages that begin by a break need a note of it, too: the file only has notes of the others. */
  #notesBreaks = false
  /** Whether the last paragraph is to stand on the page of the next block. */
  #keepsNext = false

  constructor(styles: OdfStyles, lists: ListNumbering, parts: TextParts, follower = noPages) {
    this.#styles = styles
    this.#lists = new ListPlaces(styles, lists)
    this.#parts = parts
    this.#pages = new PageFlow(styles, follower)
    const looks = new LookOverlays(styles)
    this.#paragraphs = new ParagraphLooks(styles, parts.habits, looks)
    this.#around = {
      styles,
      parts,
      looks,
      writeApart: parent => this.#writeApart(parent),
      writeDrawing: (drawing, look) => this.#writeDrawing(drawing, look),
      flowOn: () => this.#pages.flowOn(),
    }
  }

  /** All of a text, with what belongs to its pages. `section` is what a header or footer has around all of it. */
  write(text: XmlElement, section = noSection): XmlElement[] {
    this.#inside = { ...this.#inside, section }
    const isNoted = text.attributes['text:use-soft-page-breaks'] === 'true'
    this.#notesBreaks = isNoted && this.#parts.knowsPageEnds
    const blocks = this.#writeBlocks(text)
    const rest = this.#pages.drawings.takeAll()
    return rest.length > 0 ? [...blocks, makeElement('w:p', {}, rest)] : blocks
  }

  #writeInside<Blocks>(own: Partial<Surroundings>, write: () => Blocks): Blocks {
    const outer = this.#inside
    this.#inside = { ...outer, ...own }
    const blocks = write()
    this.#inside = outer
    return blocks
  }

  #writeBlocks(parent: XmlElement | undefined): XmlElement[] {
    return (parent ? elements(parent) : []).flatMap(child => this.#writeBlock(child))
  }

  #writeBlock(element: XmlElement): XmlElement[] {
    const { name } = element
    if (hiddenElements.has(name)) return []
    if (paragraphs.has(name)) return this.#writeParagraph(element)
    if (name === unreadBlocks) return [element]
    if (name === 'text:list') {
      return this.#lists.writeList(element, item => this.#writeBlocks(item))
    }
    if (name === 'text:numbered-paragraph') {
      return this.#lists.writeItemAlone(element, item => this.#writeBlocks(item))
    }
    if (name === 'loext:table') return this.#writeBlock(asTable(element))
    if (name === 'table:table') return this.#writeTable(element)
    if (name === 'text:soft-page-break') this.#beginPage()
    if (isDrawing(element)) {
      const runs = new RunWriter(this.#around, noProperties).writeElement(
        onPage(element),
        noProperties,
      )
      this.#pages.drawings.add(pageOf(element), runs)
      return []
    }
    if (isHiddenSection(element)) return []
    if (isUnmadeContents(element)) {
      return [...this.#writeBlocks(contentsTitle(element)), contentsField(element)]
    }
    return this.#writeSection(element)
  }

  /** Sections, indexes and the like: elements around other blocks. */
  #writeSection(element: XmlElement): XmlElement[] {
    const outer = this.#inside.section
    const section = readSection(element, this.#styles, this.#parts, outer)
    const { columns } = section
    // Modern files have no columns within columns. Text that has them here runs in the outer ones alone.
    const isInOthers = this.#pages.isInside || outer.columns || this.#pages.hasColumns
    return this.#writeInside({ section }, () =>
      columns && !isInOthers ? this.#writeColumns(element, columns) : this.#writeBlocks(element),
    )
  }

  #writeTable(element: XmlElement): XmlElement[] {
    const style = element.attributes['table:style-name']
    const look = this.#styles.propertiesOf('table', style)
    const { breaks, end } = this.#pages.begin('table', style, look)
    const pageEnd = breaks && end.length === 0 ? [makeElement('w:p', {}, [pageBreak])] : end
    const kept = this.#keepsNext ? [makeElement('w:keepNext')] : []
    const marginAt = (side: string) => readTwips(look.get(`fo:margin-${side}`)) ?? 0
    const writeCell = (cell: XmlElement) => this.#writeCell(cell)
    const beginPage = () => this.#beginPage()
    const { section } = this.#inside
    const table = writeTable(element, this.#styles, { writeCell, section, beginPage })
    this.#keepsNext = false
    const above = makeRoom('before', marginAt('top'), ...kept)
    return [...pageEnd, ...above, table, ...makeRoom('after', marginAt('bottom'))]
  }

  #writeColumns(element: XmlElement, columns: ColumnText): XmlElement[] {
    const { section } = this.#inside
    const { left, right } = section
    const above = this.#pages.beginColumns({ columns, left, right })
    // The columns stand between these margins, so nothing in them needs them again.
    const inner = { ...section, left: 0, right: 0 }
    const blocks = this.#writeInside({ section: inner }, () => this.#writeBlocks(element))
    const end = this.#pages.endColumns()
    if (above.length === 0) return [...blocks, ...end]
    // All columns begin below the space that the first one has above its text.
    const [space, text] = partSpaceAbove(blocks)
    return [...makeRoom('before', space), ...above, ...text, ...end]
  }

  #writeParagraph(element: XmlElement): XmlElement[] {
    const { section, shapeLook } = this.#inside
    // In a shape, paragraphs without a style look as the shape says.
    const style = shapeLook ? element.attributes['text:style-name'] : styleOf(element)
    const heading = headingLevel(element)
    const list = this.#lists.take(element, style, heading)
    const look = shapeLook
      ? overlay(shapeLook, this.#styles.changesOf('paragraph', style))
      : this.#styles.propertiesOf('paragraph', style)
    const written = new RunWriter(this.#around, look).writeContent(element, look)
    const large = takeInitial(written, look, style, this.#styles)
    const isInShape = shapeLook !== undefined
    const properties = this.#paragraphs.propertiesOf({
      element,
      style,
      look,
      list,
      heading,
      section,
      isInShape,
    })
    this.#keepsNext = look.get('fo:keep-with-next') === 'always'
    // Has to be asked before the page turns, as the next pages may have other columns.
    const beginsColumn = this.#beginsColumn(look)
    const { breaks, end } = this.#pages.begin('paragraph', style, look)
    const turnsPage = breaks || end.length > 0
    const notesBreak = turnsPage && !this.#pages.isInside && this.#notesBreaks
    const aside = this.#pages.isInside ? [] : this.#pages.drawings.take()
    const paragraph = makeElement('w:p', {}, [
      breaks && end.length === 0 ? withBreak(properties) : properties,
      ...aside,
      ...this.#pageStarts.take(notesBreak),
      ...(beginsColumn ? [columnBreak] : []),
      ...(large?.runs ?? written),
    ])
    return large ? [...end, large.initial, paragraph] : [...end, paragraph]
  }

  /** Columns within others aren't written, so none begins there. */
  #beginsColumn(look: Properties): boolean {
    const isInOthers = this.#inside.section.columns && this.#pages.hasColumns
    return !this.#pages.isInside && !isInOthers && look.get('fo:break-before') === 'column'
  }

  /** Has to be called where the author saw the next block at the top of a page. */
  #beginPage(): void {
    this.#pages.flowOn()
    if (this.#parts.knowsPageEnds) this.#pageStarts.add()
  }

  #writeDrawing(element: XmlElement, look: Properties): XmlElement[] {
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
    if (sheet) return this.#writeEmbedded(element, sheet, look)
    // Shapes within a frame are drawn with their words, and can't hold paragraphs of the text.
    const isDrawn = this.#inside.isInFrame && !childElement(element, 'draw:text-box')
    const writeText = isDrawn
      ? drawnTextWriter({ ...this.#parts, fieldText: () => undefined }, this.#styles)
      : textInShape((content, look, own) => this.#writeInFrame(content, look, own))
    const paper = groundOf(look) ?? this.#paper
    const source = { styles: this.#styles, parts: this.#parts, writeText, paper }
    return writeTextDrawing(element, source, look)
  }

  /** The colour behind frames whose paragraph has none. Unknown in cells and the like. */
  get #paper(): string | undefined {
    return this.#pages.isInside
      ? undefined
      : (this.#inside.section.ground ?? paperColor(this.#styles))
  }

  #writeInFrame(content: XmlElement, look: Properties, own?: OdfStyles): readonly XmlElement[] {
    if (own) return this.#writerOf(own, look).#writeApart(content)
    const shapeLook = isPartOfText(content, this.#styles) ? undefined : look
    return this.#writeInside({ shapeLook, isInFrame: true }, () =>
      trimFrame(this.#writeApart(content), this.#parts.habits),
    )
  }

  /** A sheet of another file, whose cells say how their text looks. Sheets in it, such as itself, aren't shown. */
  #writeEmbedded(
    frame: XmlElement,
    { table, styles }: EmbeddedSheet,
    look: Properties,
  ): XmlElement[] {
    const writer = this.#writerOf(styles)
    const writeCell = (cell: XmlElement) =>
      writer.#writeInside({ shapeLook: cellTextLook(cell, styles) }, () => writer.#writeCell(cell))
    const content = writeTable(table, styles, { writeCell })
    const box = { ...frame, children: [makeElement('draw:text-box')] }
    const writeText = textInShape(() => [content])
    return writeTextDrawing(box, { styles: this.#styles, parts: this.#parts, writeText }, look)
  }

  /** For the texts in what comes from another file, which has styles of its own. */
  #writerOf(styles: OdfStyles, shapeLook?: Properties): TextWriter {
    const parts = { ...this.#parts, readSheet: () => undefined }
    const writer = new TextWriter(styles, new ListNumbering(styles), parts)
    writer.#inside = { ...writer.#inside, shapeLook }
    return writer
  }

  #writeCell(cell: XmlElement): readonly XmlElement[] {
    const { habits } = this.#parts
    const blocks = trimCell(this.#writeApart(cell), habits)
    const endsBelowTable = blocks.at(-2)?.name === 'w:tbl' && blocks.at(-1)?.name === 'w:p'
    // In modern files, an empty paragraph that closes a cell below a table takes up no line, unless another one follows.
    return endsBelowTable && habits.hasLinesBelowTables ? [...blocks, unseenParagraph] : blocks
  }

  /** Cells, notes and frames have lists of their own. */
  #writeApart(parent: XmlElement | undefined): XmlElement[] {
    this.#parts.budget.addElements(elementsApart)
    const write = () => this.#writeInside({ section: noSection }, () => this.#writeBlocks(parent))
    return this.#lists.writeApart(() => this.#pages.writeInside(write))
  }
}

const breakBefore = makeElement('w:pageBreakBefore')

const withBreak = (properties: XmlElement): XmlElement =>
  childElement(properties, breakBefore.name)
    ? properties
    : { ...properties, children: [...properties.children, breakBefore] }
