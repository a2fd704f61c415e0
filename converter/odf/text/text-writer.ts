import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readLength } from '../lengths.ts'
import { type OdfStyles, type Properties, scaleFont } from '../odf-styles.ts'
import type { ListNumbering } from './list-styles.ts'
import { type ListPlace, makeParagraphProperties } from './paragraph-properties.ts'
import { makeRunProperties } from './run-properties.ts'
import { writeTable } from './write-table.ts'

/** Where a text leaves what doesn't stand in it. */
export interface TextParts {
  /** Gives the note's number. */
  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number
  /** Gives the id by which the text refers to the picture, or nothing for one that is missing. */
  addPicture(path: string): string | undefined
  addLink(address: string): string
}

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

/** Writes the text of a document, a page or a note as that of a modern file. */
export class TextWriter {
  readonly #styles: OdfStyles
  readonly #lists: ListNumbering
  readonly #parts: TextParts
  readonly #onMaster: (master: string) => XmlElement | undefined
  #list: OpenList | undefined
  /** Texts of frames that stand in the paragraph; they come after it. */
  #boxes: XmlElement[] = []

  constructor(
    styles: OdfStyles,
    lists: ListNumbering,
    parts: TextParts,
    /** Gives what ends the pages before, where a paragraph begins others. */
    onMaster: (master: string) => XmlElement | undefined = () => undefined,
  ) {
    this.#styles = styles
    this.#lists = lists
    this.#parts = parts
    this.#onMaster = onMaster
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
    if (name === 'draw:frame') return this.#writeFrameAlone(element)
    // Sections, indexes and the like are only wrapped around their text.
    return this.writeBlocks(element)
  }

  #writeList(element: XmlElement): XmlElement[] {
    const outer = this.#list
    const style = element.attributes['text:style-name'] ?? outer?.style
    const isNew = style !== outer?.style || !outer
    const number = isNew ? (this.#lists.start(style) ?? outer?.number) : outer.number
    const level = outer ? outer.level + 1 : 0
    const blocks = elements(element).flatMap(item => {
      this.#list = { number, style, level, isFresh: item.name === 'text:list-item' }
      return this.writeBlocks(item)
    })
    this.#list = outer
    return blocks
  }

  #writeParagraph(element: XmlElement): XmlElement[] {
    const style = element.attributes['text:style-name']
    const list = this.#takeListPlace()
    const own = this.#styles.propertiesOf('paragraph', style)
    const runs = this.#writeRuns(element, own)
    const properties = makeParagraphProperties(style, this.#styles, list)
    const master = this.#styles.find('paragraph', style)?.attributes['style:master-page-name']
    const section = master ? this.#onMaster(master) : undefined
    const paragraph = makeElement('w:p', {}, [properties, ...runs])
    const end = section && makeElement('w:p', {}, [makeElement('w:pPr', {}, [section])])
    return [...(end ? [end] : []), paragraph, ...this.#boxes.splice(0)]
  }

  #takeListPlace(): ListPlace | undefined {
    const list = this.#list
    if (!list?.isFresh || list.number === undefined) return undefined
    list.isFresh = false
    return { number: list.number, level: Math.min(list.level, 8) }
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
    if (name === 'draw:frame') return this.#writeFrame(element, look)
    return this.#writeRuns(element, look)
  }

  /** What a span says counts over what its paragraph has. */
  #over(look: Properties, style: string | undefined): Properties {
    const own = this.#styles.propertiesOf('text', style)
    const size = scaleFont(own.get('fo:font-size'), look.get('fo:font-size'))
    return new Map([...look, ...own, ...(size ? [['fo:font-size', size] as const] : [])])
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

  #writeFrame(element: XmlElement, look: Properties): XmlElement[] {
    const { attributes } = element
    const box = childElement(element, 'draw:text-box')
    if (box) {
      this.#boxes.push(...this.#writeApart(box))
      return []
    }
    const path = childElement(element, 'draw:image')?.attributes['xlink:href']
    const id = path && this.#parts.addPicture(path)
    if (!id) return []
    const [width, height] = ['svg:width', 'svg:height'].map(
      name => readLength(attributes[name]) ?? 72,
    )
    const image = makeElement('v:imagedata', { 'r:id': id })
    const shape = makeElement('v:rect', { style: `width:${width}pt;height:${height}pt` }, [image])
    return [this.#makeRun(makeElement('w:pict', {}, [shape]), look)]
  }

  /** A frame that belongs to the page stands between paragraphs. */
  #writeFrameAlone(element: XmlElement): XmlElement[] {
    const runs = this.#writeFrame(element, new Map())
    const own = runs.length > 0 ? [makeElement('w:p', {}, runs)] : []
    return [...own, ...this.#boxes.splice(0)]
  }

  /** Cells, notes and frames have lists of their own. */
  #writeApart(parent: XmlElement | undefined): XmlElement[] {
    const [list, boxes] = [this.#list, this.#boxes]
    this.#list = undefined
    this.#boxes = []
    const blocks = this.writeBlocks(parent)
    this.#list = list
    this.#boxes = boxes
    return blocks
  }

  #makeRun(content: XmlElement, look: Properties): XmlElement {
    return makeElement('w:r', {}, [makeRunProperties(look, this.#styles), content])
  }
}
