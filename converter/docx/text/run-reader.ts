import { pxFromPt } from '#common/css-units.ts'
import { layoutCosts } from '#common/painting/costs.ts'
import { attempt } from '../../attempt.ts'
import type { DrawingJson, MarkJson, NodeJson } from '../../document-json.ts'
import {
  type DrawingSurroundings,
  nodesInLine,
  nodesOf,
  type PlacedDrawing,
} from '../../drawing/placed-drawing.ts'
import { readDrawing } from '../../drawing/read-drawing.ts'
import { drawEquation } from '../../equations/draw-equation.ts'
import { countTexts, type EquationLook } from '../../equations/equation-box.ts'
import { EquationLayout, type LookOf } from '../../equations/equation-layout.ts'
import type { DrawnPart, EquationPiece, PieceLook } from '../../equations/equation-pieces.ts'
import { equationText } from '../../equations/equation-text.ts'
import { fullSize } from '../../equations/full-size.ts'
import { hasOtherLetters } from '../../fonts/capital-fonts.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { hasStandIn } from '../../fonts/has-stand-in.ts'
import { showIcons } from '../../fonts/icons.ts'
import { symbolText, writtenSigns } from '../../fonts/symbol-fonts.ts'
import { inCapitals } from '../../in-capitals.ts'
import { round } from '../../round.ts'
import { withOrder } from '../../text-order.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import type { Note } from '../notes.ts'
import { pageNumberLook } from '../numbering/engine-format.ts'
import { propertyValue } from '../property-values.ts'
import type { ChapterTitle } from '../sections/chapters.ts'
import { isWatermark } from '../sections/watermark.ts'
import { readLeader } from '../styles/paragraph-properties.ts'
import { giveLists } from './box-lists.ts'
import { boxTexts, countBoxes } from './box-texts.ts'
import { chosenContent } from './chosen-content.ts'
import { cleanText } from './clean-text.ts'
import { isDecoration } from './drawing-places.ts'
import { equationProperties, raisedLetters } from './equation-properties.ts'
import type { ChapterField, FieldLink } from './field-stack.ts'
import { fitToText } from './fitted-box.ts'
import type { PageField } from './page-field.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import { readingAbove } from './reading-above.ts'
import type { RunFormat, TextStyle } from './run-formats.ts'
import { piecesOf } from './text-pieces.ts'
import { withoutText } from './without-text.ts'

/** of a text box, at least */
const costOfBox = layoutCosts.box + layoutCosts.line

/** Equations run to the right in any text: this mark says so, where they begin and end. */
const leftToRight: EquationPiece = {
  text: '\u200e',
  script: undefined,
  look: { slant: 'upright' },
}

/** The text has the room of a digit until all pages are there. */
const roomForPage = '\u2007'

/** What a form's check box is shown as; nobody slants it with the words beside it. */
const checkBox = /^[☐☒]$/

function upright(format: RunFormat): RunFormat {
  const marks = format.marks.filter(({ _ }) => _ !== 'em')
  // Text stays in one piece where its format does.
  return marks.length === format.marks.length ? format : { ...format, marks }
}

/** Some programs write these into the paragraph itself. */
const signsOfRuns: ReadonlySet<string> = new Set([
  'w:t',
  'w:tab',
  'w:br',
  'w:cr',
  'w:drawing',
  'w:pict',
  'w:object',
])

/** Reads what stands in the lines of one paragraph. */
export class RunReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #frame: Frame
  readonly #surroundings: () => DrawingSurroundings
  readonly #style: TextStyle
  readonly #content: ParagraphContent
  #link: MarkJson | undefined
  #paragraph: XmlElement | undefined

  constructor(
    source: DocxSource,
    story: Story,
    frame: Frame,
    surroundings: () => DrawingSurroundings,
    style: TextStyle,
    content: ParagraphContent,
  ) {
    this.#source = source
    this.#story = story
    this.#frame = frame
    this.#surroundings = surroundings
    this.#style = style
    this.#content = content
  }

  readParagraph(paragraph: XmlElement): void {
    this.#paragraph = paragraph
    this.readAll(paragraph)
  }

  readAll(parent: XmlElement): void {
    for (const child of parent.children) {
      if (isElement(child)) this.#read(child)
    }
  }

  #read(element: XmlElement): void {
    switch (element.name) {
      case 'w:r':
        this.#readRun(element)
        return
      case 'w:hyperlink':
        this.#readLinked(element, this.#hyperlink(element))
        return
      case 'w:fldSimple':
        this.#readSimpleField(element)
        return
      case 'w:bookmarkStart':
        this.#content.bookmarks.push(element.attributes['w:name'] ?? '')
        return
      case 'w:commentRangeStart':
        this.#source.comments.begin(element.attributes['w:id'])
        return
      case 'w:commentRangeEnd':
        this.#source.comments.end(element.attributes['w:id'])
        return
      case 'm:oMath':
      case 'm:oMathPara':
        this.#readEquation(element)
        return
      case 'mc:AlternateContent':
        this.readAll(chosenContent(element))
        return
      case 'w:altChunk':
        this.#content.textsBelow.push(makeElement('w:txbxContent', {}, [element]))
        return
      default:
        if (signsOfRuns.has(element.name)) {
          this.#readRunChild(element, this.#source.runs.of(this.#style, undefined))
        } else if (!withoutText.has(element.name)) {
          this.readAll(this.#source.boundTexts.fill(element))
        }
    }
  }

  #readRun(run: XmlElement): void {
    const properties = childElement(run, 'w:rPr')
    const own = this.#story.fields.isContents ? this.#withoutLinkStyle(properties) : properties
    const format = this.#inLanguage(this.#source.runs.of(this.#style, own), own)
    for (const child of run.children) {
      if (isElement(child)) this.#readRunChild(child, format)
    }
  }

  /** Only capitals and the order of numbers depend on it. */
  #inLanguage(format: RunFormat, own: XmlElement | undefined): RunFormat {
    if (format.capitals === 'none' && !format.runsLeft) return format
    const languages = childElement(own, 'w:lang')?.attributes
    return {
      ...format,
      language: languages?.['w:val'] ?? this.#source.styles.language,
      complexLanguage: languages?.['w:bidi'],
    }
  }

  /** The links of a table of contents look like its other text, whatever their style says. */
  #withoutLinkStyle(properties: XmlElement | undefined): XmlElement | undefined {
    const id = propertyValue(properties, 'w:rStyle')
    if (!properties || this.#source.styles.find(id, 'character')?.name !== 'hyperlink') {
      return properties
    }
    const children = properties.children.filter(child => {
      return !isElement(child) || child.name !== 'w:rStyle'
    })
    return { ...properties, children }
  }

  #readRunChild(element: XmlElement, format: RunFormat): void {
    switch (element.name) {
      case 'w:t':
        this.#readText(element, format)
        return
      case 'w:noBreakHyphen':
        this.#addText('\u2011', format)
        return
      case 'w:softHyphen':
        this.#addText(partsArabic(this.#content.last.at(-1)) ? '\u200c' : '\u00ad', format)
        return
      case 'w:sym':
        this.#addSymbol(element, format)
        return
      case 'w:fldChar':
        this.#readFieldMark(element, format)
        return
      case 'w:instrText':
        this.#story.fields.addCode(ownText(element), format.own)
        return
      case 'w:footnoteReference':
      case 'w:endnoteReference':
        this.#addNoteReference(element, format)
        return
      case 'w:footnoteRef':
      case 'w:endnoteRef':
        this.#addNoteNumber(this.#story.note, format)
        return
      case 'w:commentReference':
        this.#anchorComment(element)
        return
      case 'w:pgNum':
        if (isDecoration(this.#story)) this.#addPageField({ value: 'page' }, '1', format)
        return
      case 'w:ruby':
        this.#readRuby(element, format)
        return
      case 'mc:AlternateContent':
        this.#readAlternatives(element, format)
        return
      default:
        if (this.#isShown(format)) this.#readBetweenLetters(element, format)
    }
  }

  /** Programs that fill in templates put breaks among the letters, and tabs as signs. */
  #readText(element: XmlElement, format: RunFormat): void {
    const keepsBlanks = element.attributes['xml:space'] === 'preserve'
    for (const child of element.children) {
      if (isElement(child)) {
        this.#readRunChild(child, format)
        continue
      }
      const pieces = (keepsBlanks ? child : withoutEdges(child)).split('\t')
      pieces.forEach((piece, index) => {
        if (index > 0 && this.#isShown(format)) this.#content.addTab(this.#marks(format))
        this.#addText(cleanText(piece), format)
      })
    }
  }

  /** Tabs, breaks and drawings of text that is shown */
  #readBetweenLetters(element: XmlElement, format: RunFormat): void {
    switch (element.name) {
      case 'w:tab':
        this.#content.addTab(this.#marks(format))
        return
      case 'w:ptab':
        this.#addPositionedTab(element, format)
        return
      case 'w:lastRenderedPageBreak':
        // Columns are noted like pages, and shown as one.
        if (!this.#frame.hasColumns) this.#content.notePageStart()
        return
      case 'w:br':
      case 'w:cr':
        this.#readBreak(element, format)
        return
      case 'w:drawing':
      case 'w:pict':
      case 'w:object':
        this.#readDrawing(element, format)
        return
    }
  }

  #addText(written: string, format: RunFormat): void {
    if (written === '' || !this.#isShown(format)) return
    const { fields, titleOf } = this.#story
    if (fields.isPlaceholder(written)) return
    const field = isDecoration(this.#story) ? fields.page : undefined
    if (field) {
      if (!field.isWritten) this.#addPageField(field, written, format)
      return
    }
    const chapter = titleOf && fields.chapter
    const title = chapter && titleOf(chapter.level)
    const shown = title ? shownTitle(title, chapter) : written
    if (shown !== '' && !(title && chapter.isWritten)) this.#addWritten(shown, format)
    if (chapter) chapter.isWritten = true
  }

  #addWritten(written: string, named: RunFormat): void {
    const format = (eastAsianLetters.test(written) && named.ofWide) || named
    this.#story.fields.noteText()
    const { boxes } = this.#source
    if (boxes.depth > 0 && hasStandIn(written, format.font)) boxes.standIns++
    const text = writtenSigns(format.symbolFont, showIcons(format.font, written))
    const { letters = 0 } = this.#frame.grid ?? {}
    const spacing = letters && format.isOnGrid && eastAsianLetters.test(text) ? letters : 0
    const own = this.#marks(format)
    const { otherSize } = format
    const sized = otherSize && hasOtherLetters(text) ? this.#source.runs.sized(own, otherSize) : own
    const marks = this.#source.runs.spaced(sized, spacing)
    if (format.capitals === 'none') {
      for (const piece of piecesOf({ text, format, marks }, this.#style, this.#source.runs)) {
        this.#addMarked(piece.text, piece.format, piece.marks)
      }
    } else if (format.capitals === 'small') this.#addSmallCapitals(text, format, marks)
    else this.#addMarked(inCapitals(text, format.language), format, marks)
  }

  /** Small letters become capitals of four fifths the size. */
  #addSmallCapitals(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    const smallMarks = this.#source.runs.sized(marks, Math.round(format.latin.size * 0.8))
    for (const [piece] of text.matchAll(/\p{Ll}+|\P{Ll}+/gu)) {
      const capitals = inCapitals(piece, format.language)
      this.#addMarked(capitals, format, capitals === piece ? marks : smallMarks)
    }
  }

  #addMarked(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    const order = this.#source.orders?.of(text, format)
    const all = order ? withOrder(marks, order, this.#content.runsLeft) : marks
    this.#content.addText(text, format, all)
  }

  #addSymbol({ attributes }: XmlElement, format: RunFormat): void {
    const code = Number.parseInt(attributes['w:char'] ?? '', 16)
    if (!(code >= 0x20 && code <= 0xffff)) return
    const font = attributes['w:font'] ?? ''
    this.#addText(symbolText(font, showIcons(font, String.fromCharCode(code))), {
      ...format,
      symbolFont: undefined,
    })
  }

  #marks({ marks: own }: RunFormat): readonly MarkJson[] {
    const link = this.#openLink
    const tracking = this.#source.comments.openMark
    if (!link && !tracking) return own
    const added = [link, tracking].filter(mark => mark !== undefined)
    return this.#source.runs.with(own, added)
  }

  get #openLink(): MarkJson | undefined {
    return this.#link ?? this.#linkMark(this.#story.fields.link)
  }

  #isShown(format: RunFormat): boolean {
    return !format.hidden && this.#story.fields.showsText
  }

  #readFieldMark(element: XmlElement, format: RunFormat): void {
    const { fields } = this.#story
    switch (element.attributes['w:fldCharType']) {
      case 'begin':
        fields.begin(element)
        return
      case 'separate':
        fields.beginResult(this.#paragraph, this.#source.settings.updatesFields)
        return
      case 'end':
        this.#endField(format)
    }
  }

  #endField(format: RunFormat): void {
    const { fields } = this.#story
    if (isDecoration(this.#story)) this.#addText(fields.missingText, format)
    else if (fields.missingNumber && this.#isShown(format)) {
      this.#addPageField(fields.missingNumber, roomForPage, format)
    }
    const { equation, reading, emptyContents, missingPage } = fields
    if (missingPage && this.#isShown(format)) this.#addPageOf(missingPage, format)
    if (emptyContents) this.#content.emptyContents = emptyContents
    const text = fields.end(this.#source.styles.language)
    if (equation && this.#isShown(format)) this.#readEquation(equation, true)
    if (reading) this.#readRuby(reading, format)
    this.#addText(text, checkBox.test(text) ? upright(format) : format)
  }

  #readSimpleField(element: XmlElement): void {
    const { fields } = this.#story
    fields.begin(element)
    fields.addCode(element.attributes['w:instr'] ?? '')
    fields.beginResult()
    this.readAll(element)
    this.#endField(this.#source.runs.of(this.#style, undefined))
  }

  #readLinked(element: XmlElement, link: MarkJson | undefined): void {
    const outer = this.#link
    this.#link = link ?? outer
    this.readAll(element)
    this.#link = outer
  }

  #hyperlink({ attributes }: XmlElement): MarkJson | undefined {
    const relationship = this.#story.relationships.get(attributes['r:id'] ?? '')
    return this.#linkMark({ address: relationship?.target, bookmark: attributes['w:anchor'] })
  }

  #linkMark(link: FieldLink | undefined): MarkJson | undefined {
    if (!link) return undefined
    const { address, bookmark } = link
    if (address) return this.#source.links.toAddress(bookmark ? `${address}#${bookmark}` : address)
    return bookmark ? this.#source.links.toBookmark(bookmark) : undefined
  }

  #readBreak({ attributes }: XmlElement, format: RunFormat): void {
    const type = attributes['w:type']
    const breaksPage = type === 'page' || (type === 'column' && !this.#frame.hasColumns)
    if (breaksPage && this.#frame.isBody) {
      this.#content.breakPage()
    } else if (attributes['w:clear'] === 'all' && this.#content.last.length === 0) {
      this.#content.goBelowDrawings(this.#marks(format))
    } else if (!breaksPage && (type !== 'column' || this.#content.last.length > 0)) {
      // The next column begins below, at least on a line of its own.
      this.#content.addLineEnd(this.#marks(format))
    }
  }

  /** A tab to the middle or the end of the line, wherever the paragraph's own stops are. */
  #addPositionedTab({ attributes }: XmlElement, format: RunFormat): void {
    const type = attributes['w:alignment']
    const { width } = this.#frame
    this.#content.addTab(
      this.#marks(format),
      type === 'center' || type === 'right'
        ? { pos: type === 'center' ? width / 2 : width, type, leader: readLeader(attributes) }
        : undefined,
    )
  }

  /** Each page writes its own number in place of the text. */
  #addPageField(field: PageField, text: string, format: RunFormat): void {
    field.isWritten = true
    const marks = this.#marks(format)
    const { value } = field
    const isNumber = value === 'page' && isDecoration(this.#story)
    const section = isNumber ? this.#source.page.numberFormat : undefined
    const name = field.format ?? section
    const inDashes = name === 'numberInDash'
    const look = name && !inDashes ? pageNumberLook(name) : undefined
    const { signs, lastSign } = field
    // Those of all pages are long.
    const hasSigns = signs && this.#source.package.budget.affordElements(signs.length / 100)
    const mark: MarkJson = { _: 'page_field', value, ...(hasSigns ? { signs, lastSign } : look) }
    const chapter = isNumber ? this.#chapterBeforeNumber : ''
    if (chapter) this.#addMarked(chapter, format, marks)
    if (inDashes) this.#addMarked('- ', format, marks)
    this.#addMarked(text, format, this.#source.runs.with(marks, [mark]))
    if (inDashes) this.#addMarked(' -', format, marks)
  }

  /** "2-", where pages are numbered by chapters */
  get #chapterBeforeNumber(): string {
    const { chapterNumber } = this.#source.page
    const title = chapterNumber && this.#story.titleOf?.(chapterNumber.level)
    const number = title && shownTitle(title, { shows: 'plain number' })
    return number ? `${number}${chapterNumber!.separator}` : ''
  }

  #addPageOf(bookmark: string, format: RunFormat): void {
    const page = this.#source.links.toPageOf(bookmark)
    const marks = this.#source.runs.with(this.#marks(format), [page])
    this.#addMarked(roomForPage, format, marks)
  }

  #addNoteReference(element: XmlElement, format: RunFormat): void {
    const kind = element.name === 'w:footnoteReference' ? 'footnote' : 'endnote'
    const id = element.attributes['w:id'] ?? ''
    if (kind === 'footnote') this.#content.referToFootnote(id)
    const ownMark = element.attributes['w:customMarkFollows'] ?? '0'
    if (ownMark === '0' || ownMark === 'false') {
      this.#addNoteNumber(this.#source.notes.refer(kind, id), format)
    } else this.#source.notes.referBySign(kind, id)
  }

  #addNoteNumber(note: Note | undefined, format: RunFormat): void {
    if (!note?.number || !this.#isShown(format)) return
    const marks = this.#marks(format)
    const isPlaced = format.isOnLine || marks.some(mark => mark._ === 'superscript')
    const raised = isPlaced ? marks : this.#source.runs.scripted(marks, format.latin, 'superscript')
    const { number, mark } = note
    this.#addMarked(number, format, mark ? this.#source.runs.with(raised, [mark]) : raised)
  }

  /** A comment on no text in particular is shown at the text before its sign. */
  #anchorComment(element: XmlElement): void {
    const mark = this.#source.comments.markOfUnanchored(element.attributes['w:id'])
    const last = this.#content.last.findLast(node => node.type === 'text')
    if (!mark || !last) return
    const others = (last.marks ?? []).filter(other => other._ !== 'tracking')
    last.marks = this.#source.runs.with(others, [mark])
  }

  /** Those that have a line to themselves are drawn larger, and so are all of fields. */
  #readEquation(equation: XmlElement, isOfField = false): void {
    if (!this.#story.fields.showsText) return
    const isParagraph = equation.name === 'm:oMathPara'
    const isDisplay = isParagraph || isOfField || equation.attributes[fullSize] !== undefined
    const isAlone = isParagraph && this.#content.isEmpty
    if (isAlone) {
      const align = descendant(equation, 'm:oMathParaPr', 'm:jc')?.attributes['m:val']
      this.#content.equationAlign = align === 'left' || align === 'right' ? align : 'center'
    }
    const lookOf: LookOf = (look, scale) => this.#equationLook(look, scale)
    const lineWidth = isAlone ? this.#content.lineWidth : undefined
    const pieces = equationText(equation, new EquationLayout(lookOf, isDisplay, lineWidth))
    this.#addPieces(this.#content.runsLeft ? [leftToRight, ...pieces, leftToRight] : pieces)
  }

  #equationLook(look: PieceLook, scale: number): EquationLook {
    const format = this.#source.runs.of(this.#style, equationProperties(look))
    const px = pxFromPt(format.latin.size) * scale
    const place = look.slant ? { size: px } : raisedLetters(format, px)
    return { marks: this.#marks(format), font: format.latin.name, ...place }
  }

  #addPieces(pieces: readonly EquationPiece[]): void {
    for (const piece of pieces) {
      const { format, marks } = this.#lookOf(piece)
      if (format.hidden) continue
      if (piece.drawn) this.#addDrawn(piece.drawn, this.#equationLook(piece.look, 1))
      else if (piece.text === '\n') this.#content.addLineEnd(marks)
      else this.#addMarked(piece.text, { ...format, runsLeft: false }, marks)
    }
  }

  #lookOf({ script, look }: EquationPiece) {
    const format = this.#source.runs.of(this.#style, equationProperties(look))
    const marks = this.#marks(format)
    const kind = script === 'super' ? 'superscript' : 'subscript'
    return { format, marks: script ? this.#source.runs.scripted(marks, format.latin, kind) : marks }
  }

  #addDrawn({ box, instead }: DrawnPart, look: EquationLook): void {
    if (box.width === 0) return
    const isTooMuch =
      box.width > this.#frame.width ||
      box.ascent + box.descent > this.#source.page.contentHeight ||
      !this.#source.pages.budget.layOut('equations', countTexts(box) * layoutCosts.run)
    if (isTooMuch) this.#addPieces(instead())
    else this.#content.addNode(drawEquation(box, look, instead()))
  }

  /** Where the reading of a word can't stand above it, it follows in brackets. */
  #readRuby(ruby: XmlElement, format: RunFormat): void {
    if (!this.#isShown(format)) return
    const above = readingAbove(ruby, (run, text) => {
      const own = this.#source.runs.of(this.#style, childElement(run, 'w:rPr'))
      const { name } = eastAsianLetters.test(text) ? own.eastAsian : own.latin
      return { marks: this.#marks(own), font: name, size: pxFromPt(own.latin.size) }
    })
    const isAffordable =
      above &&
      this.#source.pages.budget.layOut('equations', countTexts(above.box) * layoutCosts.run)
    if (isAffordable) {
      const look = { marks: this.#marks(format), font: format.latin.name, size: 0 }
      const instead = { text: above.text, script: undefined, look: {} }
      const node = drawEquation(above.box, look, [instead])
      this.#content.addNode(node)
      this.#content.readings.push(node)
      return
    }
    const base = childElement(ruby, 'w:rubyBase')
    if (base) this.readAll(base)
    const reading = childElement(ruby, 'w:rt')
    if (!reading) return
    this.#addText('(', format)
    this.readAll(reading)
    this.#addText(')', format)
  }

  #readAlternatives(element: XmlElement, format: RunFormat): void {
    const content = chosenContent(element)
    const drawn = elements(content).some(({ name }) => /^w:(drawing|pict|object)$/.test(name))
    if (!drawn) for (const child of elements(content)) this.#readRunChild(child, format)
    else if (this.#isShown(format)) this.#readDrawing(element, format)
  }

  #readDrawing(element: XmlElement, { raise }: RunFormat): void {
    if (isWatermark(element)) return
    const { paragraphs, boxes } = this.#source
    const { standIns } = boxes
    const drawings = attempt('A drawing', () => this.#readWhatFits(element))
    if (!drawings) {
      for (const text of boxTexts(element)) this.#content.textsBelow.push(text)
      return
    }
    const hasStandIn = boxes.standIns > standIns
    const hasGrid = this.#frame.grid?.lines !== undefined
    const look = { usual: paragraphs.usual, hasStandIn, hasGrid }
    for (const stored of drawings) {
      const own = this.#story.linkedBoxes?.fill(stored, element, look.usual, boxes.lists) ?? stored
      const drawing = fitToText(own, element, look)
      for (const node of nodesOf(drawing)) giveLists(node, boxes.lists)
      this.#place(drawing, raise)
    }
  }

  /** Undefined for text boxes that the page has no room for. Those in another box go with it. */
  #readWhatFits(element: XmlElement): PlacedDrawing[] | undefined {
    const { boxes } = this.#source
    const surroundings = this.#surroundings()
    const { paint } = surroundings
    const count = boxes.depth > 0 || isDecoration(this.#story) ? 0 : countBoxes(element)
    if (count > 0 && !paint.hasRoomFor(count * costOfBox)) return undefined
    const { refusals } = paint
    const drawings = readDrawing(element, surroundings)
    return count > 0 && paint.refusals > refusals ? undefined : drawings
  }

  #place(drawing: PlacedDrawing, raise: number): void {
    const link = this.#openLink ?? this.#linkMark({ address: drawing.link })
    if (link) for (const node of nodesOf(drawing)) node.marks = [link]
    if (drawing.anchor) {
      this.#content.addAside(drawing)
      return
    }
    for (const node of nodesInLine(drawing, this.#frame.width)) {
      this.#content.addNode(raise ? raised(node, raise) : node)
    }
  }
}

/** Persian words have such a hyphen between letters that don't join, and end no line there. */
const partsArabic = (node: NodeJson | undefined): boolean =>
  /\p{Script=Arabic}$/u.test(node?.text ?? '')

/** `px` above its line, or below it. Charts always stand on theirs. */
function raised(node: NodeJson, px: number): NodeJson {
  const config = node.attrs?.config as DrawingJson | undefined
  if (!config || node.type === 'chart') return node
  const paddingBottom = round(Number(config.paddingBottom ?? 0) + px)
  return { ...node, attrs: { ...node.attrs, config: { ...config, paddingBottom } } }
}

function shownTitle(
  { text, number }: ChapterTitle,
  { shows }: Pick<ChapterField, 'shows'>,
): string {
  if (shows === 'text') return text
  return shows === 'number' ? number : (number.split(' ').at(-1) ?? '')
}

/** Wider blanks are text: forms are filled in on them. Long rows of others are looked at once, from their beginning. */
const withoutEdges = (text: string): string =>
  text.replace(/^[ \t\r\n]+/, '').replace(/(?<![ \t\r\n])[ \t\r\n]+$/, '')
