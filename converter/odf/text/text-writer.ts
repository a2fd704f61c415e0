import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { findFormula } from '../drawing/shape-writer.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import type { ListNumbering } from './list-styles.ts'
import { PageDrawings } from './page-drawings.ts'
import { type ListPlace, makeParagraphProperties } from './paragraph-properties.ts'
import { makeRunProperties } from './run-properties.ts'
import { type InnerTextWriter, writeTextDrawing } from './text-drawings.ts'
import { writeTable } from './write-table.ts'

/** Where a text leaves what doesn't stand in it. */
export interface TextParts extends DrawingParts {
  /** Gives the note's number. */
  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number
}

/** Gives what ends the pages before, where a paragraph begins others; `isFirst` where there are none. */
type MasterListener = (master: string, isFirst: boolean) => XmlElement | undefined

interface OpenList {
  readonly number: number | undefined
  readonly style: string | undefined
  readonly level: number
  /** The first paragraph of an item alone has its number. */
  isFresh: boolean
}

/** Elements of which nothing is shown, though they have text. */
const hidden = new Set([
  'text:tracked-changes',
  'office:annotation',
  'office:forms',
  'text:sequence-decls',
  'text:variable-decls',
  'text:user-field-decls',
  'text:note-citation',
  'text:ruby-text',
])
const paragraphs = new Set(['text:p', 'text:h'])
/** Runs of spaces are written with a count. */
const mostSpaces = 1000
/** What a cell, a note or a frame consists of, roughly */
const elementsApart = 40

/** Writes the text of a document, a page or a note as that of a modern file. */
export class TextWriter {
  readonly #styles: OdfStyles
  readonly #lists: ListNumbering
  readonly #parts: TextParts
  readonly #onMaster: MasterListener
  #list: OpenList | undefined
  /** by the style that paragraphs name for their lists */
  readonly #paragraphLists = new Map<string, number>()
  /** Whether any paragraph was written. */
  #isBegun = false
  /** how many cells, notes and frames lie around what is written */
  #depth = 0
  readonly #pages = new PageDrawings()
  /** what a shape says of the letters in it */
  #shapeLook: Properties | undefined

  constructor(
    styles: OdfStyles,
    lists: ListNumbering,
    parts: TextParts,
    onMaster: MasterListener = () => undefined,
  ) {
    this.#styles = styles
    this.#lists = lists
    this.#parts = parts
    this.#onMaster = onMaster
  }

  /** All of a text, with what belongs to its pages. */
  write(text: XmlElement): XmlElement[] {
    const blocks = this.writeBlocks(text)
    const rest = this.#pages.takeAll()
    return rest.length > 0 ? [...blocks, makeElement('w:p', {}, rest)] : blocks
  }

  writeBlocks(parent: XmlElement | undefined): XmlElement[] {
    return (parent ? elements(parent) : []).flatMap(child => this.#writeBlock(child))
  }

  #writeBlock(element: XmlElement): XmlElement[] {
    const { name } = element
    if (hidden.has(name)) return []
    if (paragraphs.has(name)) return this.#writeParagraph(element)
    if (name === 'text:list') return this.#writeList(element)
    if (name === 'table:table') {
      return [writeTable(element, this.#styles, cell => this.#writeApart(cell))]
    }
    if (name === 'text:soft-page-break') this.#pages.endPage()
    if (name.startsWith('draw:')) {
      const page = Number(element.attributes['text:anchor-page-number'] ?? 1) || 1
      this.#pages.add(page, this.#writeDrawing(element))
      return []
    }
    // Sections, indexes and the like are only wrapped around their text.
    return this.writeBlocks(element)
  }

  #writeList(element: XmlElement): XmlElement[] {
    const outer = this.#list
    const style = element.attributes['text:style-name'] ?? outer?.style
    const isNew = style !== outer?.style || !outer
    const number = isNew ? (this.#lists.start(style) ?? outer?.number) : outer.number
    const level = outer ? outer.level + 1 : 0
    /** Single items may look like those of other lists. */
    const others = new Map<string, number | undefined>()
    const blocks = elements(element).flatMap(item => {
      const other = item.attributes['text:style-override']
      if (other && !others.has(other)) others.set(other, this.#lists.start(other))
      const own = other ? (others.get(other) ?? number) : number
      this.#list = { number: own, style, level, isFresh: item.name === 'text:list-item' }
      return this.writeBlocks(item)
    })
    this.#list = outer
    return blocks
  }

  #writeParagraph(element: XmlElement): XmlElement[] {
    const style = element.attributes['text:style-name']
    const list = this.#takeListPlace(style)
    const own = this.#shapeLook
      ? overlay(this.#shapeLook, this.#styles.changesOf('paragraph', style))
      : this.#styles.propertiesOf('paragraph', style)
    const runs = this.#writeRuns(element, own)
    const properties = makeParagraphProperties(own, style, this.#styles, list)
    const master = this.#styles.find('paragraph', style)?.attributes['style:master-page-name']
    const section = master ? this.#onMaster(master, !this.#isBegun) : undefined
    this.#isBegun = true
    if (master || own.get('fo:break-before') === 'page') this.#pages.endPage()
    const aside = this.#depth === 0 ? this.#pages.take() : []
    const paragraph = makeElement('w:p', {}, [properties, ...aside, ...runs])
    const end = section && makeElement('w:p', {}, [makeElement('w:pPr', {}, [section])])
    return [...(end ? [end] : []), paragraph]
  }

  #takeListPlace(paragraphStyle: string | undefined): ListPlace | undefined {
    const list = this.#list
    if (!list?.isFresh) return undefined
    const number = list.number ?? this.#listOf(paragraphStyle)
    if (number === undefined) return undefined
    list.isFresh = false
    return { number, level: Math.min(list.level, 8) }
  }

  /** A list without a style looks as its paragraphs say. */
  #listOf(paragraphStyle: string | undefined): number | undefined {
    const style = this.#styles.attributeOf('paragraph', paragraphStyle, 'style:list-style-name')
    const known = style && this.#paragraphLists.get(style)
    if (!style || known) return known || undefined
    const number = this.#lists.start(style)
    if (number !== undefined) this.#paragraphLists.set(style, number)
    return number
  }

  /** White space counts once, whatever it is written as. */
  #writeRuns(parent: XmlElement, look: Properties): XmlElement[] {
    return parent.children.flatMap(child => {
      if (isElement(child)) return this.#writeInline(child, look)
      const text = child.replace(/[ \t\r\n]+/g, ' ')
      return [this.#makeRun(makeElement('w:t', { 'xml:space': 'preserve' }, [text]), look)]
    })
  }

  #writeInline(element: XmlElement, look: Properties): XmlElement[] {
    const { name, attributes } = element
    const run = (content: XmlElement) => [this.#makeRun(content, look)]
    if (hidden.has(name)) return []
    if (name === 'text:tab') return run(makeElement('w:tab'))
    if (name === 'text:line-break') return run(makeElement('w:br'))
    if (name === 'text:s') {
      const count = Math.min(Number(attributes['text:c'] ?? 1) || 1, mostSpaces)
      return run(makeElement('w:t', { 'xml:space': 'preserve' }, [' '.repeat(count)]))
    }
    if (name === 'text:span') {
      return this.#writeRuns(element, this.#over(look, attributes['text:style-name']))
    }
    if (name === 'text:a') return this.#writeLink(element, look)
    if (name === 'text:note') return run(this.#writeNote(element))
    if (name === 'text:page-number') return this.#writeField('PAGE', element, look)
    if (name === 'text:page-count') return this.#writeField('NUMPAGES', element, look)
    if (name.startsWith('draw:')) return this.#writeDrawing(element)
    if (name === 'text:soft-page-break') this.#pages.endPage()
    return this.#writeRuns(element, look)
  }

  /** What a span says counts over what its paragraph has. */
  #over(look: Properties, style: string | undefined): Properties {
    return overlay(look, this.#styles.changesOf('text', style))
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

  #writeNote(element: XmlElement): XmlElement {
    const kind = element.attributes['text:note-class'] === 'endnote' ? 'endnote' : 'footnote'
    const blocks = this.#writeApart(childElement(element, 'text:note-body'))
    return makeElement(`w:${kind}Reference`, { 'w:id': this.#parts.addNote(kind, blocks) })
  }

  #writeField(instruction: string, element: XmlElement, look: Properties): XmlElement[] {
    const runs = this.#writeRuns(element, look)
    return [makeElement('w:fldSimple', { 'w:instr': instruction }, runs)]
  }

  #writeDrawing(element: XmlElement): XmlElement[] {
    const formula = findFormula(element, this.#parts)
    if (formula) return [formula]
    const writeText: InnerTextWriter = (content, look) => {
      const outer = this.#shapeLook
      this.#shapeLook = content.name === 'draw:text-box' ? undefined : look
      const blocks = this.#writeApart(content)
      this.#shapeLook = outer
      return blocks
    }
    return writeTextDrawing(element, this.#styles, this.#parts, writeText).map(drawing =>
      makeElement('w:r', {}, [drawing]),
    )
  }

  /** Cells, notes and frames have lists of their own. */
  #writeApart(parent: XmlElement | undefined): XmlElement[] {
    this.#parts.budget.addElements(elementsApart)
    const list = this.#list
    this.#list = undefined
    this.#depth += 1
    const blocks = this.writeBlocks(parent)
    this.#depth -= 1
    this.#list = list
    return blocks
  }

  #makeRun(content: XmlElement, look: Properties): XmlElement {
    return makeElement('w:r', {}, [makeRunProperties(look, this.#styles), content])
  }
}
