import { base64Bytes } from '#common/base64-bytes.ts'
import { type BuiltDocument, documentPart } from '../container/built-document.ts'
import { TextNotes } from '../text-notes.ts'
import { makeElement } from '../xml/make-element.ts'
import { newAttributes } from '../xml/new-attributes.ts'
import { childElement, elements, isElement, ownText, type XmlElement } from '../xml/xml-element.ts'

type Content = XmlElement | string

/** Parts that may show the same pictures and links as the text */
const sharing = ['footnotes', 'endnotes', 'numbering']

/** Names that differ from the modern ones by more than their hyphens: see `joined`. */
const otherNames: ReadonlyMap<string, string> = new Map([
  ['w:vmerge', 'w:vMerge'],
  ['w:hmerge', 'w:hMerge'],
  ['w:vanchor', 'w:vAnchor'],
  ['w:hanchor', 'w:hAnchor'],
  ['w:fareast', 'w:eastAsia'],
  ['w:listPr', 'w:numPr'],
  ['w:ilfo', 'w:numId'],
])

/** Elements whose value is one of a list, not a text of the author's. */
const withNamedValue =
  /^w:(?:highlight|u|shd|top|left|bottom|right|insideH|insideV|between|bar|tl2br|tr2bl|textDirection|jc)$/

const pageKinds: ReadonlyMap<string, string> = new Map([
  ['odd', 'default'],
  ['even', 'even'],
  ['first', 'first'],
])

/**
 * Brings elements of older Word files into the modern form. What modern ones keep in parts of their own stands where
 * it is used: pictures, headers, notes and the addresses of links.
 */
export class OlderElements {
  readonly #file: BuiltDocument
  readonly #notes = new TextNotes()
  /** the ids of pictures, by the names that they have in the text */
  readonly #pictures = new Map<string, string>()
  readonly #names = new Map<string, string>()
  #pictureCount = 0

  constructor(file: BuiltDocument) {
    this.#file = file
    for (const name of sharing) file.shareRelationships(file.mainPart, documentPart(name))
  }

  translateAll(content: readonly Content[]): Content[] {
    return content.flatMap(child => (isElement(child) ? this.#translate(child) : child))
  }

  /** Adds what was gathered, once all is read. */
  finish(): void {
    this.#notes.addTo(this.#file)
  }

  #translate(element: XmlElement): readonly Content[] {
    const { name, attributes, children } = element
    // Hints for programs that don't lay out text themselves. Some stand around elements of the text.
    if (name.startsWith('wx:')) return this.translateAll(elements(element))
    switch (name) {
      case 'aml:annotation':
        return this.#translateAnnotation(element)
      case 'w:binData':
        this.#addPicture(element)
        return []
      case 'v:imagedata': {
        const id = this.#pictures.get(attributes.src ?? '')
        return [makeElement(name, { ...attributes, 'r:id': id })]
      }
      case 'w:hlink': {
        const { 'w:dest': target, 'w:bookmark': anchor } = attributes
        const link = { type: 'hyperlink', target: target ?? '', external: true }
        const id = target ? this.#file.relate(this.#file.mainPart, link) : undefined
        const place = { 'r:id': id, 'w:anchor': anchor }
        return [makeElement('w:hyperlink', place, this.translateAll(children))]
      }
      case 'w:hdr':
      case 'w:ftr':
        return [this.#addPageText(element)]
      case 'w:footnote':
      case 'w:endnote': {
        const kind = name === 'w:footnote' ? 'footnote' : 'endnote'
        const number = this.#notes.add(kind, this.#blocksOf(element))
        return [makeElement(`${name}Reference`, { 'w:id': number })]
      }
      default:
        return [this.#rename(element)]
    }
  }

  #rename({ name, attributes, children }: XmlElement): XmlElement {
    const newName = this.#nameOf(name)
    const own = newAttributes()
    // Older files keep all spaces, and needn't say it.
    if (name === 'w:t') own['xml:space'] = 'preserve'
    for (const key in attributes) {
      const text = attributes[key]!
      const isNamed = key === 'w:val' && withNamedValue.test(newName)
      own[this.#nameOf(key)] = isNamed ? joined(text) : text
    }
    return { name: newName, attributes: own, children: this.translateAll(children) }
  }

  #nameOf(name: string): string {
    const known = this.#names.get(name)
    if (known !== undefined) return known
    const found = otherNames.get(name) ?? (name.startsWith('w:') ? joined(name) : name)
    this.#names.set(name, found)
    return found
  }

  /** What somebody has deleted isn't shown, nor are comments. */
  #translateAnnotation(element: XmlElement): readonly Content[] {
    const { 'w:type': type, 'w:name': name, 'aml:id': id } = element.attributes
    if (type === 'Word.Insertion') {
      return this.translateAll(childElement(element, 'aml:content')?.children ?? [])
    }
    if (type === 'Word.Bookmark.Start') {
      return [makeElement('w:bookmarkStart', { 'w:id': id, 'w:name': name })]
    }
    return type === 'Word.Bookmark.End' ? [makeElement('w:bookmarkEnd', { 'w:id': id })] : []
  }

  #addPicture(data: XmlElement): void {
    const name = data.attributes['w:name'] ?? ''
    const [extension = 'png'] = /[a-z]+$/i.exec(name) ?? []
    const target = `word/media/image${++this.#pictureCount}.${extension}`
    this.#file.addLater(target, () => base64Bytes(ownText(data)))
    const picture = { type: 'image', target, external: false }
    this.#pictures.set(name, this.#file.relate(this.#file.mainPart, picture))
  }

  #addPageText(element: XmlElement): XmlElement {
    const kind = element.name === 'w:hdr' ? 'header' : 'footer'
    const id = this.#file.addPageTextOfBody(kind, this.#blocksOf(element))
    const type = pageKinds.get(element.attributes['w:type'] ?? '') ?? 'default'
    return makeElement(`w:${kind}Reference`, { 'w:type': type, 'r:id': id })
  }

  #blocksOf({ children }: XmlElement): XmlElement[] {
    return this.translateAll(children).filter(isElement)
  }
}

/** Modern files write "sz-cs" as "szCs". */
const joined = (name: string) => name.replace(/-([a-z\d])/g, (_, letter) => letter.toUpperCase())
