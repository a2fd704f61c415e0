import { cleanText } from '../../clean-text.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { showIcons } from '../../fonts/icons.ts'
import { missingWidth } from '../../fonts/solid-signs.ts'
import { symbolText } from '../../fonts/symbol-fonts.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { type DocxSource, isDecoration, type Story } from '../docx-source.ts'
import { DrawingReader } from '../drawings/drawing-reader.ts'
import { chosenContent } from './chosen-content.ts'
import { EquationReader } from './equation-reader.ts'
import { formatOfRun } from './format-of-run.ts'
import { LineSigns } from './line-signs.ts'
import type { OpenParagraph } from './open-paragraph.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import { ReferenceReader } from './reference-reader.ts'
import type { RunFormat, TextStyle } from './run-format.ts'
import { TextWriter } from './text-writer.ts'
import { withoutText } from './without-text.ts'

/** What a form's check box is shown as; nobody slants it with the words beside it. */
const checkBox = /^[☐☒]$/

const drawingNames = ['w:drawing', 'w:pict', 'w:object'] as const

/** Some programs write these into the paragraph itself. */
const signsOfRuns: ReadonlySet<string> = new Set(['w:t', 'w:tab', 'w:br', 'w:cr', ...drawingNames])

/** Reads what stands in the lines of one paragraph. */
export class RunReader {
  readonly #element: XmlElement
  readonly #source: DocxSource
  readonly #story: Story
  readonly #style: TextStyle
  readonly #content: ParagraphContent
  readonly #texts: TextWriter
  readonly #equations: EquationReader
  readonly #drawings: DrawingReader
  readonly #references: ReferenceReader
  readonly #signs: LineSigns

  constructor(paragraph: OpenParagraph) {
    this.#element = paragraph.element
    this.#source = paragraph.source
    this.#story = paragraph.story
    this.#style = paragraph.style
    this.#content = paragraph.content
    this.#texts = new TextWriter(paragraph)
    this.#equations = new EquationReader(paragraph, this.#texts)
    this.#drawings = new DrawingReader(paragraph, this.#texts)
    this.#references = new ReferenceReader(paragraph, this.#texts)
    this.#signs = new LineSigns(paragraph, this.#texts, this.#drawings)
  }

  readParagraph(): void {
    this.#readAll(this.#element)
  }

  #readAll(parent: XmlElement): void {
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
        this.#texts.linkTo(this.#hyperlink(element), () => this.#readAll(element))
        return
      case 'w:fldSimple':
        this.#readSimpleField(element)
        return
      case 'w:bookmarkStart':
        this.#content.addBookmark(element.attributes['w:name'])
        return
      case 'w:commentRangeStart':
        this.#source.comments.begin(element.attributes['w:id'])
        return
      case 'w:commentRangeEnd':
        this.#source.comments.end(element.attributes['w:id'])
        return
      case 'm:oMath':
      case 'm:oMathPara':
        this.#equations.read(element)
        return
      case 'mc:AlternateContent':
        this.#readAll(chosenContent(element))
        return
      case 'w:altChunk':
        // An embedded file has blocks, which can't stand in a line.
        this.#content.textsBelow.push(makeElement('w:txbxContent', {}, [element]))
        return
      default:
        if (signsOfRuns.has(element.name)) {
          this.#readRunChild(element, this.#source.runs.of(this.#style, undefined))
        } else if (!withoutText.has(element.name)) {
          this.#readAll(this.#source.boundTexts.fill(element))
        }
    }
  }

  #readRun(run: XmlElement): void {
    const { isContents } = this.#story.fields
    const format = formatOfRun(run, { style: this.#style, isContents }, this.#source)
    for (const child of run.children) {
      if (isElement(child)) this.#readRunChild(child, format)
    }
  }

  #readRunChild(element: XmlElement, format: RunFormat): void {
    switch (element.name) {
      case 'w:t':
        this.#readText(element, format)
        return
      case 'w:noBreakHyphen':
        this.#texts.add('\u2011', format)
        return
      case 'w:softHyphen':
        this.#texts.add(partsArabic(this.#content.last.at(-1)) ? '\u200c' : '\u00ad', format)
        return
      case 'w:sym':
        this.#addSymbol(element, format)
        return
      case 'w:fldChar':
        this.#readFieldMark(element, format)
        return
      case 'w:instrText':
        this.#story.fields.innermost?.addCode(ownText(element), format.own)
        return
      case 'w:footnoteReference':
      case 'w:endnoteReference':
        this.#references.addNote(element, format)
        return
      case 'w:footnoteRef':
      case 'w:endnoteRef':
        this.#references.addNoteNumber(this.#story.note, format)
        return
      case 'w:commentReference':
        this.#references.addComment(element)
        return
      case 'w:pgNum':
        if (isDecoration(this.#story)) this.#texts.addPageField({ value: 'page' }, format, '1')
        return
      case 'w:ruby':
        this.#readRuby(element, format)
        return
      case 'mc:AlternateContent':
        this.#readAlternatives(element, format)
        return
      default:
        if (this.#texts.isShown(format)) this.#signs.read(element, format)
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
        if (index > 0 && this.#texts.isShown(format))
          this.#content.addTab(this.#texts.marksOf(format))
        this.#texts.add(cleanText(piece), format)
      })
    }
  }

  #addSymbol({ attributes }: XmlElement, format: RunFormat): void {
    const code = Number.parseInt(attributes['w:char'] ?? '', 16)
    if (!(code >= 0x20 && code <= 0xffff)) return
    const font = attributes['w:font'] ?? ''
    const text = symbolText(font, showIcons(font, String.fromCharCode(code)))
    const missing = missingWidth(font, text) * format.latin.size
    const marks = this.#source.runs.marks.widened(format.marks, missing)
    this.#texts.add(text, { ...format, marks, symbolFont: undefined })
  }

  #readFieldMark(element: XmlElement, format: RunFormat): void {
    const { fields } = this.#story
    switch (element.attributes['w:fldCharType']) {
      case 'begin':
        fields.begin(element)
        return
      case 'separate':
        fields.innermost?.beginResult(this.#element, this.#source.settings.updatesFields)
        return
      case 'end':
        this.#endField(format)
    }
  }

  #endField(format: RunFormat): void {
    const { fields } = this.#story
    const field = fields.innermost
    if (!field) return
    field.readCodeAtEnd()
    if (isDecoration(this.#story)) this.#texts.add(field.missingText, format)
    else if (field.missingNumber && this.#texts.isShown(format)) {
      this.#texts.addPageField(field.missingNumber, format)
    }
    const { equation, reading, emptyContents, missingPage } = field
    if (missingPage && this.#texts.isShown(format)) this.#texts.addPageOf(missingPage, format)
    if (emptyContents) this.#content.emptyContents = emptyContents
    const text = fields.end(this.#source.styles.language)
    if (equation && this.#texts.isShown(format)) this.#equations.read(equation, true)
    if (reading) this.#readRuby(reading, format)
    const { marks } = this.#source.runs
    const shown = checkBox.test(text)
      ? { ...format, marks: marks.without(format.marks, 'em') }
      : format
    this.#texts.add(text, shown)
  }

  #readSimpleField(element: XmlElement): void {
    const { fields } = this.#story
    const field = fields.begin(element)
    field.addCode(element.attributes['w:instr'] ?? '')
    field.beginResult()
    this.#readAll(element)
    this.#endField(this.#source.runs.of(this.#style, undefined))
  }

  #hyperlink({ attributes }: XmlElement): MarkJson | undefined {
    const relationship = this.#story.relationships.get(attributes['r:id'] ?? '')
    return this.#source.links.to({
      address: relationship?.target,
      bookmark: attributes['w:anchor'],
    })
  }

  /** Where the reading of a word can't stand above it, it follows in brackets. */
  #readRuby(ruby: XmlElement, format: RunFormat): void {
    if (!this.#texts.isShown(format) || this.#equations.addReading(ruby, format)) return
    const base = childElement(ruby, 'w:rubyBase')
    if (base) this.#readAll(base)
    const reading = childElement(ruby, 'w:rt')
    if (!reading) return
    this.#texts.add('(', format)
    this.#readAll(reading)
    this.#texts.add(')', format)
  }

  #readAlternatives(element: XmlElement, format: RunFormat): void {
    const content = chosenContent(element)
    const drawn = drawingNames.some(name => childElement(content, name))
    if (!drawn) for (const child of elements(content)) this.#readRunChild(child, format)
    else if (this.#texts.isShown(format)) this.#drawings.read(element, format)
  }
}

/** Persian words have such a hyphen between letters that don't join, and end no line there. */
const partsArabic = (node: NodeJson | undefined): boolean =>
  /\p{Script=Arabic}$/u.test(node?.text ?? '')

/** Wider blanks are text: forms are filled in on them. Long rows of others are looked at once, from their beginning. */
const withoutEdges = (text: string): string =>
  text.replace(/^[ \t\r\n]+/, '').replace(/(?<![ \t\r\n])[ \t\r\n]+$/, '')
