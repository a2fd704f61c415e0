import { attempt } from '../attempt.ts'
import { endedByBreak } from '../own-attributes.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { CharacterFormat } from './character-format.ts'
import type { DocSource } from './doc-source.ts'
import type { TextRange } from './document-head.ts'
import { readFormData } from './form-data.ts'
import { readInlinePicture } from './inline-picture.ts'
import { MarkRow } from './mark-row.ts'
import { OpenFields } from './open-fields.ts'
import { BlockBuilder } from './tables/block-builder.ts'

/** Characters that stand for something else in the text. */
const sign = {
  pageNumber: 0x00,
  picture: 0x01,
  noteNumber: 0x02,
  comment: 0x05,
  cellEnd: 0x07,
  shape: 0x08,
  pageEnd: 0x0c,
  paragraphEnd: 0x0d,
  columnEnd: 0x0e,
  fieldBegin: 0x13,
  fieldResult: 0x14,
  fieldEnd: 0x15,
} as const

/** What a paragraph consists of beside its runs, roughly */
const elementsOfParagraph = 4

/** Writes one of the document's texts as the blocks of a modern file. */
export class StoryWriter {
  readonly #source: DocSource
  readonly #part: string
  /** what stands in a note for its own number */
  readonly #ownNumber: XmlElement | undefined
  readonly #fields = new OpenFields()
  /**
   * The place of the empty picture that follows a shape in its line. It keeps room for the shape in programs that
   * can't show it.
   */
  #standIn: number | undefined
  /** the number of the object whose picture comes next */
  #object: number | undefined

  /** `part` is the one of the modern file that the text goes to. */
  constructor(source: DocSource, part: string, ownNumber?: XmlElement) {
    this.#source = source
    this.#part = part
    this.#ownNumber = ownNumber
  }

  write({ from, to }: TextRange): XmlElement[] {
    const { formats, text, budget } = this.#source
    const last = Math.min(to, text.text.length)
    // Notes, headers and boxes may all name the same text.
    budget.readText(Math.max(0, last - from))
    const marks = new MarkRow(this.#source.marks.between, from)
    const blocks = new BlockBuilder()
    for (let at = from; at < last; ) {
      budget.addElements(elementsOfParagraph)
      const end = this.#endOfParagraph(at, last)
      const { properties, style, depth, endsInnerCell, row } = formats.paragraphAt(end - 1)
      const endsCell =
        endsInnerCell || (depth === 1 && text.text.charCodeAt(end - 1) === sign.cellEnd)
      const paragraph = row
        ? makeElement('w:p')
        : this.#paragraph({ from: at, to: end }, properties, style, marks)
      blocks.add(paragraph, { depth, endsCell, row })
      at = end
    }
    return blocks.finish()
  }

  /** The place after the sign that ends the paragraph. A page or column may end within a paragraph. */
  #endOfParagraph(from: number, last: number): number {
    const { formats, sections } = this.#source
    const { text } = this.#source.text
    for (let at = from; at < last; at++) {
      const code = text.charCodeAt(at)
      if (code > sign.columnEnd) continue
      if (code === sign.paragraphEnd || code === sign.cellEnd) return at + 1
      const mayEndIt = code === sign.pageEnd || code === sign.columnEnd
      if (mayEndIt && (sections.has(at + 1) || formats.endsParagraph(at))) return at + 1
    }
    return last
  }

  #paragraph(
    { from, to }: TextRange,
    properties: readonly XmlElement[],
    style: number,
    marks: MarkRow,
  ): XmlElement {
    const { formats, sections, budget } = this.#source
    const children: XmlElement[] = []
    for (let at = from; at < to; ) {
      for (const mark of marks.takeUpTo(at)) children.push(mark)
      const { format, to: end } = formats.charactersAt(at, style)
      const next = Math.min(end, to, Math.max(at + 1, marks.nextPlace))
      const content = this.#contentOf({ from: at, to: next }, format)
      if (content.length > 0) {
        budget.addElements(content.length + 1)
        children.push(makeElement('w:r', {}, [format.properties, ...content]))
      }
      at = next
    }
    this.#fields.endParagraph()
    const end = formats.charactersAt(to - 1, style).format
    const section = sections.get(to)
    const own = makeElement('w:pPr', {}, [
      ...properties,
      this.#endLook(to - 1, end),
      ...(section ? [section] : []),
    ])
    return makeElement('w:p', {}, [own, ...children])
  }

  #endLook(at: number, { properties, isDeleted }: CharacterFormat): XmlElement {
    const { name, children } = properties
    if (isDeleted) return makeElement(name, {}, [...children, makeElement('w:del')])
    const endsColumn = this.#source.text.text.charCodeAt(at) === sign.columnEnd
    return endsColumn ? makeElement(name, { [endedByBreak]: 1 }, children) : properties
  }

  #contentOf({ from, to }: TextRange, format: CharacterFormat): XmlElement[] {
    const content: XmlElement[] = []
    if (format.isDeleted) return content
    const { text } = this.#source.text
    let plain = from
    const addPlain = (end: number) => {
      if (end > plain) content.push(this.#textElement(text.slice(plain, end)))
      plain = end + 1
    }
    for (let at = from; at < to; at++) {
      const code = text.charCodeAt(at)
      if (code >= 0x20 && !format.isSign) continue
      addPlain(at)
      const element = this.#signElement(code, at, format)
      if (element) content.push(element)
    }
    addPlain(to)
    return content
  }

  #textElement(text: string): XmlElement {
    const name = this.#fields.isCode ? 'w:instrText' : 'w:t'
    return makeElement(name, { 'xml:space': 'preserve' }, [text])
  }

  #signElement(code: number, at: number, format: CharacterFormat): XmlElement | undefined {
    switch (code) {
      case sign.fieldBegin:
        return this.#fields.begin()
      case sign.fieldResult:
        this.#object = format.isObject ? format.dataPlace : undefined
        return this.#fields.beginResult()
      case sign.fieldEnd:
        this.#object = undefined
        return this.#fields.end()
    }
    if (this.#fields.isCode) return this.#codeElement(code, format)
    // Damaged places are full of zeros. Only one that stands alone may be a page number, if the format says so.
    if (code === sign.pageNumber && (!format.isSign || this.#isAmongZeros(at))) return undefined
    if (format.symbol) return format.symbol
    // The end of a section is written like that of a page.
    if (code === sign.pageEnd && this.#source.sections.has(at + 1)) return undefined
    if (code < 0x20) return plainSigns.get(code) ?? this.#objectElement(code, at, format)
    // "<" and ">" enclose form controls.
    return code === 0x3c || code === 0x3e ? undefined : this.#textElement(String.fromCharCode(code))
  }

  #isAmongZeros(at: number): boolean {
    const { text } = this.#source.text
    return text[at - 1] === '\0' || text[at + 1] === '\0'
  }

  #codeElement(code: number, { isFormData, dataPlace }: CharacterFormat): XmlElement | undefined {
    if (code >= 0x20) return this.#textElement(String.fromCharCode(code))
    if (code !== sign.picture || !isFormData || dataPlace === undefined) return undefined
    const { head, budget } = this.#source
    const data = attempt('A form blank', () => readFormData(head.data, dataPlace, budget))
    if (data) this.#fields.describe(data)
    return undefined
  }

  /** Pictures, shapes, notes and comments. */
  #objectElement(code: number, at: number, format: CharacterFormat): XmlElement | undefined {
    const { head, media, budget, marks, objects } = this.#source
    const { dataPlace } = format
    switch (code) {
      case sign.picture:
        if (dataPlace === undefined || format.isFormData || at === this.#standIn) return undefined
        return attempt('A picture', () => {
          if (format.isObject) return objects.elementOf(dataPlace, this.#part)
          const chart = this.#chartOf(this.#object)
          return readInlinePicture(head.data, dataPlace, this.#part, media, budget, chart)
        })
      case sign.noteNumber:
        return marks.signs.get(at) ?? this.#ownNumber
      case sign.comment:
        return marks.signs.get(at)
      case sign.shape:
        return this.#shapeElement(at)
      default:
        return undefined
    }
  }

  #shapeElement(at: number): XmlElement | undefined {
    const shape = attempt('A shape', () =>
      this.#source.shapes?.takeAt(
        at,
        this.#part,
        (range, part) => this.#writeBox(range, part),
        range => this.#chartIn(range),
      ),
    )
    if (childElement(shape, 'wp:inline')) this.#standIn = at + 1
    return shape
  }

  #chartOf(object: number | undefined): string | undefined {
    return object === undefined ? undefined : this.#source.charts?.idOf(this.#part, object)
  }

  /** The first result of a field in the text of a box. */
  #chartIn({ from, to }: TextRange): string | undefined {
    const { text, formats, charts } = this.#source
    if (!charts) return undefined
    const at = text.text.slice(from, to).indexOf(String.fromCharCode(sign.fieldResult))
    if (at < 0) return undefined
    const { format } = formats.charactersAt(from + at, 0)
    return this.#chartOf(format.isObject ? format.dataPlace : undefined)
  }

  /** Boxes hold no shapes, so that none can hold itself. */
  #writeBox(range: TextRange, part: string): XmlElement[] {
    const blocks = new StoryWriter({ ...this.#source, shapes: undefined }, part).write(range)
    // The last paragraph only keeps the text apart from the next one.
    return blocks.length > 1 ? blocks.slice(0, -1) : blocks
  }
}

/** Signs that mean the same everywhere. */
const plainSigns: ReadonlyMap<number, XmlElement> = new Map([
  [sign.pageNumber, makeElement('w:pgNum')],
  [0x09, makeElement('w:tab')],
  [0x0b, makeElement('w:br')],
  [sign.pageEnd, makeElement('w:br', { 'w:type': 'page' })],
  [sign.columnEnd, makeElement('w:br', { 'w:type': 'column' })],
  [0x1e, makeElement('w:noBreakHyphen')],
  [0x1f, makeElement('w:softHyphen')],
])
